/*
 * Draws a small scene into pictures and checks pixels to see that shadows, models, debug shapes,
 * textures and effects appear where they should. SetUp chooses shader options, builds the scene in
 * mWorld and places mCamera; a test then changes something and draws again. Pictures are compared
 * whole where nothing may differ, and through lookAt, which finds the pixel of a world point,
 * where one place matters. Shapes added to mWorld last for one draw, so they must be added again
 * before each picture that should show them.
 */
#include "engine/render/cRenderNodePyro.h"
#include "engine/render/cRenderPrimitives.h"
#include "tests/engine/render/RenderFixture.h"

/// A house and a burning barrel on a plain, in the afternoon sun.
class cRenderWorldTest : public RenderFixture
{
protected:
    void SetUp() override
    {
        RenderFixture::SetUp();
        // Comes before the scene, so that what the scene loads is built with these defines.
        setDetail("#define _FLAG_SHADOWMAP\n#define _DISABLE_HW_SHADOW_PCF\n");
        mRoot->setOption(eRenderOption::PlainShadowSampling, 1.0f);

        addGround();
        mHouse = new cRenderNodeModel(mWorld.get(), "models/buildings/house.h3d", 0);
        mBarrel = new cRenderNodeModel(mWorld.get(), "models/gameobjects/barrel.h3d", 0);
        mBarrel->setTransform(BARREL, quat(), {1.5f, 1.5f, 1.5f});
        addSun();
        mCamera = addCamera({10.0f, 9.0f, 18.0f}, {1.0f, 1.5f, 0.0f});
    }

    void TearDown() override
    {
        // The camera goes first, while the world it belongs to still exists.
        mCamera.reset();
        setDetail("");
        RenderFixture::TearDown();
    }

    void setDetail(const char* preamble)
    {
        // Shaders and pipeline get the same text, so that both agree on which features are on.
        mRoot->setShaderPreambles(preamble, preamble, preamble);
        mRoot->setPipelinePreamble(preamble);
    }

    void addGround()
    {
        cRenderResGeometryData data;
        // In this order the corners run counter-clockwise seen from above, so the plain faces up.
        for (const vec3& corner : {vec3{-30, 0, -30}, vec3{-30, 0, 30}, vec3{30, 0, 30}, vec3{30, 0, -30}})
            data.positions.push_back(corner);
        data.normals.assign(4, {0.0f, 1.0f, 0.0f});
        // Red is the lowest byte, so this is a light grey with red 0xa0, green 0x98 and blue 0x90.
        data.colors.assign(4, 0xff9098a0);
        data.indices = {0, 1, 2, 2, 3, 0};
        cRenderResGeometry geometry("ground_geom");
        geometry.load(data);

        cRenderResModel model("ground", h3dBgfx::ResourceFlags::NotQueried);
        // The part uses 6 indices from 0 on and the vertices 0 to 3, the last one included. The
        // geometry is found by its name, so it is loaded first.
        model.load("ground_geom", {{"ground", "painted.material", 0, 6, 0, 3}});
        new cRenderNodeModel(mWorld.get(), model);
    }

    /// Its negative Z axis points to the sun, and the light reaches everywhere.
    void addSun()
    {
        mSun = new cRenderNodeLight(mWorld.get(), cRenderResMaterial());
        mSun->setTransform({}, ypr{0.7f, -0.9f, 0.0f}, {1.0f, 1.0f, 1.0f});
        mSun->setAttenuation(1.0f, 1e20f);
        mSun->setFov(0.0f);
        const float splitDistance = 61.0f;
        mSun->setShadowParams(1, &splitDistance, 0.0f, true, 50.0f);
        // The angles must match those of the light node, or the shaders would be told of a sun in
        // another place.
        const vec3 toSun = quat(ypr{0.7f, -0.9f, 0.0f}) * vec3{0.0f, 0.0f, -1.0f};
        // Loaded first, since reading the material's file later could replace the direction set
        // below.
        mRoot->loadResources(-1.0f);
        cRenderResMaterial("renderWorldGlobal.material")
            .setUniform("uview_sunDirection", toSun.x, toSun.y, toSun.z, 0.0f, false);
    }

    /// The system takes the graphics device away and gives a new one.
    void loseDevice()
    {
        // The two calls enclose the loss: the first comes while the old device is still there, the
        // second once the new one is.
        h3dHandleBgfxReset(true);
        mDevice.loseContext();
        h3dHandleBgfxReset(false);
        // Each round loads for a limited time and tells whether anything still waits, hence the
        // loop.
        while (!mRoot->loadResources(1.0f))
            ;
    }

    /// The pixel that shows a point of the world.
    sPicture::sPixel lookAt(const sPicture& picture, const vec3& point) const
    {
        float x, y;
        EXPECT_TRUE(mCamera->project(point, x, y));
        // Projected y grows upwards while the rows of a picture grow downwards. The point must lie
        // within the view.
        return picture.at(int(x * picture.width), int((1.0f - y) * picture.height));
    }

    static constexpr vec3 BARREL = {6.0f, 0.0f, 4.0f};
    cRenderNodeModel* mHouse = nullptr;
    cRenderNodeModel* mBarrel = nullptr;
    cRenderNodeLight* mSun = nullptr;
    std::unique_ptr<cRenderNodeCamera> mCamera;
};

TEST_F(cRenderWorldTest, ModelsStandInTheSunAndCastShadows)
{
    const sPicture picture = draw(*mCamera);
    picture.save("render_world.png");
    const vec3 shadow = {-7.5f, 0.0f, 2.0f}, open = {2.0f, 0.0f, 8.0f};
    const int lit = lookAt(picture, open).r;
    // If the open ground has a red of 160, the shadow must stay below 120.
    EXPECT_LT(lookAt(picture, shadow).r, lit * 3 / 4);
    EXPECT_FALSE(lookAt(picture, {0.0f, 2.0f, 0.0f}).isNear(lookAt(picture, open), 20)) << "the house stands there";

    // The false doesn't clear the flag: the sun gets hidden, and the open ground turns as dark as
    // shadow.
    mSun->setNodeFlags(cRenderNode::HIDDEN, false);
    EXPECT_LT(lookAt(draw(*mCamera), open).r, lit * 3 / 4);
}

TEST_F(cRenderWorldTest, XmlAndTextModelsDrawTheSamePixels)
{
    // Uses the geometry of the text model, in two parts that follow each other: indices from 0 to
    // 977, then 216 from 978 on. The macro makes the material names begin with this file's own
    // path, which is how its embedded materials are named.
    writeFile("render_test/barrel.xml", R"(<Model name="barrel" geometry="models/gameobjects/barrel.geo">
        <Mesh name="body" material="$path_and_name$#skin" batchStart="0" batchCount="978" vertRStart="0" vertREnd="596"/>
        <Mesh name="Flames" material="$path_and_name$#fire" batchStart="978" batchCount="216" vertRStart="597"
              vertREnd="756"/>
        <Materials><Material name="skin"><Shader source="model.shader"/><ShaderFlag name="_F25_VoxelColoring"/>
        </Material><Material name="fire"><Shader source="model.shader"/><ShaderFlag name="_F25_VoxelColoring"/>
        <ShaderFlag name="_F04_Glowing"/></Material></Materials></Model>)");
    const sPicture text = draw(*mCamera);
    mBarrel->setFlags(cRenderNode::HIDDEN, true);
    // Proves that the barrel shows in the picture at all; otherwise the comparison below would
    // pass without one.
    EXPECT_FALSE(draw(*mCamera) == text);

    cRenderNodeModel xml(mWorld.get(), "render_test/barrel.xml", 0);
    // Must repeat the transform from SetUp for the pixels to match.
    xml.setTransform(BARREL, quat(), {1.5f, 1.5f, 1.5f});
    EXPECT_TRUE(draw(*mCamera) == text);
    loseDevice();
    EXPECT_TRUE(draw(*mCamera) == text) << "its materials are in no file of their own";
}

TEST_F(cRenderWorldTest, PicksTheModelUnderAPixel)
{
    const auto pick = [this](const vec3& point, vec3* hit = nullptr) {
        float x, y;
        mCamera->project(point, x, y);
        return mCamera->pickNode(x, y, hit);
    };
    vec3 hit;
    // The answer is the model itself, not the mesh that was hit.
    EXPECT_EQ(pick(BARREL + vec3{0.0f, 0.7f, 0.0f}, &hit), mBarrel);
    // The hit lies on the surface, so it is only near the barrel's foot.
    EXPECT_LT(length(hit - BARREL), 2.0f);
    EXPECT_EQ(pick({0.0f, 2.0f, 0.0f}), mHouse);
    EXPECT_EQ(mCamera->pickNode(0.5f, 0.99f, &hit), nullptr);
    // A ray that meets nothing sets the hit to zero instead of leaving the earlier one.
    EXPECT_EQ(hit, vec3());

    mBarrel->setFlags(cRenderNode::HIDDEN, true);
    // The ray may now go on to something behind the barrel, so the result needn't be null.
    EXPECT_NE(pick(BARREL + vec3{0.0f, 0.7f, 0.0f}), mBarrel);
}

TEST_F(cRenderWorldTest, ShapesForDebuggingShowInTheirFrameOnly)
{
    const vec3 red = {1.0f, 0.0f, 0.0f}, blue = {0.0f, 0.0f, 1.0f};
    const vec3 from = {-9.0f, 4.0f, 6.0f}, to = {9.0f, 4.0f, 6.0f};
    const sPicture plain = draw(*mCamera);
    const auto drawShapes = [&](int boxes) {
        // The boxes stand 3 apart, at x = 6, 3 and 0 when there are three.
        for (int i = 0; i < boxes; i++)
            mWorld->cube(BARREL + vec3{-3.0f * float(i), 1.0f, 0.0f}, {2.0f, 2.0f, 2.0f}, quat(), red);
        mWorld->line(from, to, 0.3f, blue);
        // Dividing by its length of zero would give invalid numbers, so this call checks that such
        // a line does no harm.
        mWorld->line(from, from, 0.3f, blue); // has no direction
        return draw(*mCamera);
    };

    const sPicture three = drawShapes(3);
    EXPECT_TRUE(lookAt(three, (from + to) * 0.5f).isNear({0, 0, 255}, 20)); // a little fog
    // Counted after the fullest frame, so drawing one box and then three again must make do with
    // these nodes.
    const int nodes = h3dGetNodeCount();
    const sPicture one = drawShapes(1);
    // Two boxes of the frame before are left over and must not show.
    EXPECT_FALSE(one == three);
    EXPECT_FALSE(one == plain);
    EXPECT_TRUE(draw(*mCamera) == plain);
    EXPECT_TRUE(drawShapes(3) == three);
    EXPECT_EQ(h3dGetNodeCount(), nodes) << "shapes are used again";
}

TEST_F(cRenderWorldTest, LooksTheSameAfterTheDeviceWasLost)
{
    const auto drawAll = [this] {
        mWorld->cube(BARREL, {3.0f, 3.0f, 3.0f}, quat(), {1.0f, 1.0f, 0.0f});
        return draw(*mCamera);
    };
    // One cube is in use before the loss, so the picture afterwards tests an existing shape on the
    // new device.
    const sPicture before = drawAll();

    loseDevice();
    EXPECT_TRUE(drawAll() == before);
    // With the one in drawAll this makes two cubes in a frame, more than before, so another is
    // needed after the loss.
    mWorld->cube({-6.0f, 2.0f, 6.0f}, {3.0f, 3.0f, 3.0f}, quat(), {1.0f, 1.0f, 0.0f});
    EXPECT_FALSE(drawAll() == before) << "new shapes are still made";
}

TEST_F(cRenderWorldTest, TexturesShowWhatIsPaintedAndWhatCamerasSee)
{
    // The clone has a name of its own, by which the model below finds it, and its changes leave
    // the original material alone.
    cRenderResMaterial material(cRenderResMaterial("flat_color.material").clone("screen.material"));
    material.setShaderFlag("_F01_Textured", true);
    cRenderResGeometryData data;
    data.positions = {{-4, 4, 8}, {0, 4, 8}, {0, 7, 8}, {-4, 7, 8}};
    // The lower edge gets 1 and the upper 0, so the first row of a texture is at the top.
    data.texCoords = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
    data.indices = {0, 1, 2, 2, 3, 0};
    cRenderResGeometry("screen_geom", h3dBgfx::ResourceFlags::NotQueried).load(data);
    cRenderResModel model("screen", h3dBgfx::ResourceFlags::NotQueried);
    model.load("screen_geom", {{"screen", "screen.material", 0, 6, 0, 3}});
    const cRenderNodeModel screen(mWorld.get(), model);
    // The middles of the two pixels: the screen is 4 wide, so each of them covers 2.
    const vec3 left = {-3, 5.5f, 8}, right = {-1, 5.5f, 8};

    cRenderResTexture painting("painting", 2, 1, h3dBgfx::ResourceFlags::NoTexMipmaps);
    const uint32_t pixels[] = {0xff0000ff, 0xff00ff00}; // red, green
    std::memcpy(painting.mapImage(0), pixels, sizeof pixels);
    // The pixels are written between mapImage and unmap, before the texture is drawn with.
    painting.unmap();
    material.setTexture("albedoMap", painting, 0, true);
    const sPicture painted = draw(*mCamera);
    EXPECT_TRUE(lookAt(painted, left).isNear({255, 0, 0}, 60)) << lookAt(painted, left);
    EXPECT_TRUE(lookAt(painted, right).isNear({0, 255, 0}, 60)) << lookAt(painted, right);

    using Flags = h3dBgfx::ResourceFlags;
    const cRenderResTexture film("film", 320, 240, Flags::TexRenderable | Flags::NoTexMipmaps);
    // The camera draws into the film, frame carries that out, and the output is reset so that the
    // next draw doesn't go there too.
    mCamera->setOutputTexture(&film);
    mCamera->render();
    bgfx::frame();
    mCamera->setOutputTexture(nullptr);
    material.setTexture("albedoMap", film, 0, true);
    const sPicture filmed = draw(*mCamera);
    // The edge is 0.2 below the top of a screen 3 high, so it shows the film at 0.2 / 3 = 0.07
    // from its top, where the plain is seen.
    const vec3 edge = {-2.0f, 6.8f, 8.0f}, ground = {2.0f, 0.0f, 8.0f};
    EXPECT_TRUE(lookAt(filmed, edge).isNear(lookAt(filmed, ground), 25)) << lookAt(filmed, edge);
}

TEST_F(cRenderWorldTest, EffectsPlayUntilTheyAreSwitchedOff)
{
    const sPicture plain = draw(*mCamera);
    cRenderResPyro file("particles/smoke.pyro");
    file.loadFromFile();
    cRenderNodePyro smoke(mWorld.get(), file, "", cRenderResMaterial("particle.material"));
    smoke.setTransform(BARREL + vec3{0.0f, 2.0f, 0.0f}, quat(), {1.0f, 1.0f, 1.0f});
    smoke.setEmitterScale(2.0f);
    EXPECT_NEAR(smoke.getEmitterScale(), 2.0f, 1e-4f);

    const auto play = [&](float seconds) {
        // 1/32 is exact in binary, so the sum has no rounding error and 2 seconds are exactly 64
        // steps.
        for (float time = 0.0f; time < seconds; time += 1.0f / 32.0f)
            smoke.update(1.0f / 32.0f);
    };
    play(2.0f);
    EXPECT_TRUE(smoke.hasParticles() && smoke.hasInfiniteLife() && smoke.getEmitting());
    const sPicture picture = draw(*mCamera);
    EXPECT_FALSE(picture == plain);

    smoke.setEmitting(false);
    // Switching off ends only the supply: particles already flying live on, and 10 seconds let
    // them die out.
    play(10.0f);
    EXPECT_FALSE(smoke.hasParticles());
    EXPECT_TRUE(draw(*mCamera) == plain);
}

TEST_F(cRenderWorldTest, PhysicsMeshesShowThoughSomeTrianglesHaveNoArea)
{
    struct sVertex
    {
        vec3 position;
        float other;
    };
    // Each position is followed by another float, so the distance between vertices is 16 bytes,
    // not 12. The last vertex belongs to no triangle.
    const sVertex vertices[] = {{{-2, 6, 0}, 0}, {{2, 6, 0}, 0}, {{0, 9, 0}, 0}, {{5, 5, 5}, 0}};
    // The second triangle uses vertex 1 twice. Its normal has no length, and normalizing it alone
    // would spoil those of vertices 1 and 2.
    const uint32_t indices[] = {0, 1, 2, 1, 1, 2};
    cRenderResModel model = cRenderPrimitives::physicsMesh("hull", vertices, sizeof(sVertex), 4, indices, 6);
    new cRenderNodeModel(mWorld.get(), model);

    const auto* space =
        static_cast<const float*>(model.getGeometry().mapStream(eRenderResGeometryStream::TangentSpace, true, false));
    // The edges (4, 0, 0) and (2, 3, 0) have the cross product (0, 0, 12), which points along Z.
    EXPECT_NEAR(space[2], 1.0f, 1e-3f) << "the first normal looks along Z";
    // This stream has 7 floats for each vertex, beginning with the normal, so this is the normal's
    // y of vertex 3.
    EXPECT_EQ(space[3 * 7 + 1], 0.0f) << "a vertex of no triangle has none";
    const sPicture picture = draw(*mCamera);
    EXPECT_TRUE(lookAt(picture, {0.0f, 7.0f, 0.0f}).isNear(lookAt(picture, {0.0f, 6.5f, 0.0f}), 20));
}
