/*
 * Drives scene nodes through transforms, boxes, sub-meshes, ownership, materials and animation,
 * then cameras through viewports, projections, rays and selection. The tests place nodes in the
 * fixture's mWorld, many of them by addBarrel, and compare what the node classes answer with known
 * values or with what the h3d functions hold under the same handle. A node made with a bare new is
 * left to its world, while those on the stack or in a unique_ptr go when the test body ends.
 */
#include "tests/engine/render/RenderFixture.h"

class cRenderNodeTest : public RenderFixture
{
protected:
    cRenderNodeModel* addBarrel(const vec3& place = {})
    {
        // The world keeps the barrel, so callers needn't delete it, though they may do so earlier.
        auto* barrel = new cRenderNodeModel(mWorld.get(), "models/gameobjects/barrel.h3d", 0);
        barrel->setTransform(place, quat(), {1.0f, 1.0f, 1.0f});
        return barrel;
    }

    static void expectNear(const vec3& a, const vec3& b, float tolerance = 1e-3f)
    {
        // A failure prints only a, so the measured value is the more useful first argument.
        EXPECT_LT(length(a - b), tolerance) << a.x << ' ' << a.y << ' ' << a.z;
    }
};

TEST_F(cRenderNodeTest, AnglesAndQuaternionsSayTheSame)
{
    cRenderNodeModel* node = addBarrel();
    const ypr angles = {0.3f, -1.2f, 0.5f};
    const vec3 place = {1, 2, 3}, size = {2, 2, 2};
    vec3 translation, scale;
    quat rotation;
    node->setTransform(place, angles, size);
    node->getTransform(&translation, &rotation, &scale);
    expectNear(translation, place);
    expectNear(scale, size);
    // q and -q are the same rotation, so the sign of the dot product is dropped; 1 then means
    // equal.
    EXPECT_NEAR(std::abs(dot(rotation, quat(angles))), 1.0f, 1e-4f);

    // Scaled to length one this is (0, 0, 0.707, 0.707), a quarter turn about Z, hence 1.5708 as
    // the third angle.
    node->setTransform(place, quat(0, 0, 3, 3), size); // has any length
    ypr back;
    node->getTransform(nullptr, &back, nullptr);
    expectNear({back.x, back.y, back.z}, {0, 0, 1.5708f});
}

TEST_F(cRenderNodeTest, BoxesFollowTheNode)
{
    cRenderNodeModel* node = addBarrel();
    const bbox2 local = node->getLocalAABB();
    // Before any move or scaling both boxes are the same.
    expectNear(local.min, node->getWorldAABB().min);
    node->setTransform({10, 0, 0}, quat(), {2, 2, 2});
    // Scale comes before translation: a corner at x = 1 would land at 1 * 2 + 10 = 12.
    expectNear(node->getWorldAABB().max, local.max * 2.0f + vec3{10, 0, 0});
    expectNear(node->getLocalAABB().max, local.max);
    // Asked again because reading the local box in between must not disturb the world box.
    expectNear(node->getWorldAABB().max, local.max * 2.0f + vec3{10, 0, 0});
}

TEST_F(cRenderNodeTest, PartsOfAModelGoWithIt)
{
    cRenderNodeModel* barrel = addBarrel();
    const std::vector<int> meshes = cRenderNodeModel::getSubMeshIDs(barrel->getHandle(), false);
    ASSERT_EQ(meshes.size(), 2u);
    EXPECT_STREQ(cRenderNodeModel::getMeshName(meshes[1]), "Flames");

    cRenderNode* flames = barrel->getChild(1);
    // One object stands for a mesh however it is reached: by index, by index again, or by its
    // handle.
    EXPECT_TRUE(flames && flames == barrel->getChild(1) && flames == cRenderNode::getNode(meshes[1]));
    EXPECT_EQ(barrel->getChild(2), nullptr);

    // The ids in meshes outlive the model as plain numbers, which lets the loop check that they
    // lead nowhere.
    delete barrel;
    for (const int mesh : meshes)
        EXPECT_EQ(cRenderNode::getNode(mesh), nullptr);
    // New nodes can be given freed handles. The light gets one that belonged to a mesh, so an
    // entry left behind for that mesh would be found instead of the light.
    const auto camera = addCamera({0, 0, 5}, {});
    const auto light = std::make_unique<cRenderNodeLight>(mWorld.get(), cRenderResMaterial());
    EXPECT_EQ(cRenderNode::getNode(light->getHandle()), light.get()) << "its handle was a mesh's";
}

TEST_F(cRenderNodeTest, WorldsOwnWhatIsLeft)
{
    const shared_ptr<cRenderWorld> other = new cRenderWorld;
    cRenderNodeModel* mover = addBarrel();
    addBarrel();
    delete addBarrel();
    other->addChild(mover);
    // Assigning lets go of the first world and the barrel still in it. Of the three barrels one
    // was deleted and one goes here, which leaves mover, now in the other world, as the node
    // counted.
    mWorld = new cRenderWorld;
    EXPECT_EQ(mover->getWorld(), other.get());
    EXPECT_EQ(h3dGetNodeCount(), 1);
}

TEST_F(cRenderNodeTest, BrokenModelsLeaveNoNode)
{
    // A failed load still gives an object, with handle 0, and its queries answer false or null.
    const cRenderNodeModel missing(mWorld.get(), "models/none.h3d", 0);
    EXPECT_EQ(missing.getHandle(), 0);
    EXPECT_EQ(takeLog(), "Missing File:models/none.h3d\nInvalid Model resource\n");
    EXPECT_FALSE(missing.checkIntersection({0, 0, 5}, {0, 0, -9}) || missing.getGeometry() || missing.getMaterial());
    // Reading the error flag resets it, so the failure provoked here doesn't show up in a later
    // check.
    h3dGetError();
}

TEST_F(cRenderNodeTest, MaterialsOfOneModelCanBeItsOwn)
{
    cRenderNodeModel *first = addBarrel(), *second = addBarrel();
    const auto material = [](cRenderNodeModel* model) {
        return cRenderNodeModel::getMeshMaterialID(model->getChild(0)->getHandle());
    };
    EXPECT_EQ(material(first), material(second));
    // Until this call both barrels share one material, and a change to it would show on both.
    mRoot->cloneMaterials(second->getHandle());
    EXPECT_NE(material(first), material(second));
    mRoot->update();
    EXPECT_TRUE(h3dIsResLoaded(material(second))) << "its file hadn't been read before";
}

TEST_F(cRenderNodeTest, AnimationsMoveThePartsOfAModel)
{
    // On the stack, so it is gone before the fixture takes its world down.
    cRenderNodeModel survivor(mWorld.get(), "models/Npc/survivor.h3d", 0);
    const int arm = cRenderNodeModel::getSubMeshIDs(survivor.getHandle(), true).at(2);
    EXPECT_STREQ(cRenderNodeModel::getMeshName(arm), "l_arm");
    const auto getArm = [arm] {
        const float* relative = nullptr;
        cRenderNodeModel::getMeshTransformMatrices(arm, &relative, nullptr);
        // Copied out, so that an earlier pose can still be compared after the next update.
        return std::vector<float>(relative, relative + 16);
    };
    survivor.setupAnimStage(0, cRenderResAnimation("models/Npc/survivor.anim"), 0, "", false);
    const auto pose = [&](float frame) {
        survivor.setAnimParams(0, frame, 1.0f);
        // The new frame reaches the mesh matrices in update, so reading them must come after it.
        survivor.update(h3dBgfx::ModelUpdateFlags::Animation);
        return getArm();
    };
    const std::vector<float> walking = pose(5.0f);
    EXPECT_NE(pose(12.0f), walking);
    // Exactly equal floats: a pose depends on its frame and not on the poses before it.
    EXPECT_EQ(pose(5.0f), walking);
}

// --- cameras --------------------------------------------------------------------------------------------------------

TEST_F(cRenderNodeTest, ViewportsFollowTheWindow)
{
    const auto camera = addCamera({0, 0, 5}, {});
    const auto getViewport = [&] {
        std::vector<int> viewport;
        // Counts on the four parameters having consecutive values, in the order x, y, width,
        // height.
        for (int param = H3DCamera::ViewportXI; param <= H3DCamera::ViewportHeightI; param++)
            viewport.push_back(h3dGetNodeParamI(camera->getHandle(), param));
        return viewport;
    };
    mRoot->setWindowSize(1280, 720);
    camera->setViewport(0.25f, 0.5f, 0.5f, 0.5f);
    // 0.25 * 1280 = 320 and 0.5 * 720 = 360.
    EXPECT_EQ(getViewport(), (std::vector<int>{320, 360, 640, 360}));
    // The viewport isn't set again: the camera keeps the fractions and works out new pixels, 0.25
    // * 1920 = 480.
    mRoot->setWindowSize(1920, 1080);
    EXPECT_EQ(getViewport(), (std::vector<int>{480, 540, 960, 540}));
    const auto side = [&](int param) { return h3dGetNodeParamF(camera->getHandle(), param, 0); };
    // The picture's proportions follow the viewport's pixels too, here 960 to 540.
    EXPECT_NEAR(side(H3DCamera::RightPlaneF) / side(H3DCamera::TopPlaneF), 960.0f / 540.0f, 1e-4f);
}

TEST_F(cRenderNodeTest, PicturesCanBeOffCentre)
{
    cRenderNodeCamera camera(mWorld.get(), cRenderResPipeline("forward.pipeline"), 0);
    // With 90 degrees and a near plane at 1 the half height is 1 and the half width 2. The shift
    // of 0.5 moves both sides by 0.5 * 2 = 1, from -2 and 2 to -1 and 3.
    camera.setProjection(90.0f, 2.0f, 1.0f, 100.0f, 0.5f, 0.0f);
    const float sides[] = {-1.0f, 3.0f, -1.0f, 1.0f};
    for (int i = 0; i < 4; i++)
        EXPECT_NEAR(h3dGetNodeParamF(camera.getHandle(), H3DCamera::LeftPlaneF + i, 0), sides[i], 1e-5f) << i;
}

TEST_F(cRenderNodeTest, ScreenPointsLeadBackIntoTheWorld)
{
    const vec3 eye = {3, 4, 10}, target = {0, 1, 0};
    const auto camera = addCamera(eye, target);
    expectNear(camera->getEyePos(), eye);
    // The eye direction points from the target back to the eye, against the view.
    expectNear(camera->getEyeDir(), normalized(eye - target));

    float x, y;
    EXPECT_TRUE(camera->project(target, x, y));
    EXPECT_TRUE(std::abs(x - 0.5f) < 1e-4f && std::abs(y - 0.5f) < 1e-4f) << x << ' ' << y;
    // This point is the target mirrored at the eye. It is refused, and x and y are set to zero
    // instead of keeping their old values.
    EXPECT_FALSE(camera->project(eye + (eye - target), x, y));
    EXPECT_TRUE(x == 0.0f && y == 0.0f) << "behind the camera";

    const vec3 point = {2, 2, 1};
    vec3 origin, direction;
    ASSERT_TRUE(camera->project(point, x, y));
    // The same ray is asked for twice, by fractions of the picture and by pixels of a 320 by 240
    // one.
    for (const bool pixels : {false, true})
    {
        if (pixels)
            camera->unprojectP(x * 320.0f, y * 240.0f, origin, direction);
        else
            camera->unproject(x, y, origin, direction);
        expectNear(origin, eye);
        // Normalized here, so the length of the direction given back doesn't matter.
        EXPECT_LT(RayPointDist(origin, normalized(direction), point), 0.01f);
    }
}

TEST_F(cRenderNodeTest, RectanglesOfTheScreenSelectModels)
{
    cRenderNodeModel *left = addBarrel({-3, 0, 0}), *right = addBarrel({3, 0, 0});
    const auto camera = addCamera({0, 0, 10}, {});
    const auto select = [&](float x0, float y0, float x1, float y1) {
        // A set, so the order of the results doesn't matter.
        std::set<cRenderNode*> found;
        const int count = camera->frustumTest(x0, y0, x1, y1);
        for (int i = 0; i < count; i++)
            found.insert(camera->getFrustumTestResult(i));
        return found;
    };
    using tFound = std::set<cRenderNode*>;
    EXPECT_EQ(select(0.0f, 0.0f, 1.0f, 1.0f), (tFound{left, right}));
    // Sorted, the corners span -0.5 to 0.4 across and 0.2 to 1.5 the other way, which takes in the
    // left barrel only.
    EXPECT_EQ(select(0.4f, 1.5f, -0.5f, 0.2f), tFound{left}) << "corners in any order, also beyond the screen";
    EXPECT_EQ(select(0.6f, 0.2f, 1.0f, 0.8f), tFound{right});
    EXPECT_EQ(select(0.0f, 0.9f, 1.0f, 1.0f), tFound{});
    EXPECT_EQ(select(0.0f, 0.0f, 1.0f, 1.0f).size(), 2u) << "the view itself stays";
}

TEST_F(cRenderNodeTest, OrbitsLookAtTheirCentre)
{
    matrix4 view;
    matrix4SetObjectViewTransform(view, 1, 2, 3, 10, 90, 0);
    // Elements 12 to 14 hold the position. At distance 10 the first angle swings the eye sideways,
    // to x = 1 - 10 = -9; below, the second lifts it, to y = 2 + 10 = 12.
    expectNear({view.m[12], view.m[13], view.m[14]}, {-9, 2, 3});
    matrix4SetObjectViewTransform(view, 1, 2, 3, 10, 0, 90);
    expectNear({view.m[12], view.m[13], view.m[14]}, {1, 12, 3});
    matrix4SetLookAtTransform(view, {0, 0, 10}, {}, {0, 1, 0});
    // Looking down the negative Z axis with Y up needs no rotation, so the diagonal is all ones.
    expectNear({view.m[0], view.m[5], view.m[10]}, {1, 1, 1});
}
