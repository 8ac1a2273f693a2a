/*
 * Checks models from file to picture: parsing their text, placing joints and meshes, casting rays,
 * skinning, batching, morphing and recovering from a lost device. Most tests build a small column
 * in memory with makeColumn() and COLUMN_TEXT, whose numbers have to agree, and load both under
 * the names by which they refer to each other. The drawing tests render to pictures and compare
 * either single places or the largest difference between two pictures. Such comparisons are paired
 * with one that must differ, so that an empty picture cannot pass.
 */
#include "h3d-bgfx/hbMesh.h"

#include "tests/h3d-bgfx/BinaryFile.h"
#include "tests/h3d-bgfx/SceneFixture.h"

using namespace h3dBgfx;

namespace
{

/// A square column, 2 high, that bends in the middle: its upper half follows the joint "tip".
std::string makeColumn()
{
    // Nine rings of four vertices make 36. Each of the eight bands between them has four sides of
    // two triangles, thus 24 indices and 192 in all. COLUMN_TEXT repeats these as batchCount=192
    // and vertREnd=35.
    constexpr uint32_t RING_COUNT = 9, VERTEX_COUNT = RING_COUNT * 4, INDEX_COUNT = (RING_COUNT - 1) * 24;
    constexpr float CORNERS[][2] = {{-0.3f, -0.3f}, {0.3f, -0.3f}, {0.3f, 0.3f}, {-0.3f, 0.3f}};
    BinaryFile positions, normals, joints, weights, places, colors, indices;
    for (uint32_t i = 0; i < VERTEX_COUNT; i++)
    {
        const float y = float(i / 4) * 0.25f, *corner = CORNERS[i % 4];
        // The ring at the joint, y = 1, is shared between both halves. The two weights add up to
        // 255 in each case.
        const uint8_t upper = y < 1 ? 0 : y > 1 ? 255 : 127;
        positions.put(Vec3f{corner[0], y, corner[1]});
        // 0.3 * 77000 is 23100, about 0.705 of the largest int16_t, so the diagonal normal has a
        // length of nearly one.
        normals.put(int16_t(corner[0] * 77000), int16_t(0), int16_t(corner[1] * 77000));
        // The numbers are the jointIndex values of "base" and "tip" in COLUMN_TEXT. The two unused
        // influences have no weight.
        joints.put(uint8_t(1), uint8_t(2), uint16_t(0));
        weights.put(uint8_t(255 - upper), upper, uint16_t(0));
        places.put(0.5f, y * 0.5f);
        colors.put(uint8_t(255), uint8_t(i * 7), uint8_t(60), uint8_t(255));
    }
    for (uint16_t i = 0; i < VERTEX_COUNT - 4; i++)
    {
        // The last corner of a ring joins up with its first: i = 3 gives next 0, above 7 and
        // nextAbove 4.
        const uint16_t next = i % 4 == 3 ? i - 3 : i + 1, above = i + 4, nextAbove = next + 4;
        indices.put(i, above, next, next, above, nextAbove);
    }
    BinaryFile file;
    // One matrix for each of the three joint slots. The last takes the tip's place at height 1
    // back to the origin, which undoes its ty=1, so the column stands straight until a joint is
    // moved.
    file.put(0x47443348, 6u, 3u, Matrix4f(), Matrix4f(), Matrix4f::translation({0, -1, 0})).put(6u, VERTEX_COUNT);
    // Each stream begins with its number and the bytes it takes per vertex, such as 12 for three
    // floats. That size has to match what the loop above has put in.
    file.put(0u, 12u).bytes += positions.bytes;
    file.put(1u, 6u).bytes += normals.bytes;
    file.put(4u, 4u).bytes += joints.bytes;
    file.put(5u, 4u).bytes += weights.bytes;
    file.put(6u, 8u).bytes += places.bytes;
    file.put(8u, 4u).bytes += colors.bytes;
    // The 2 is the size of one index in bytes, matching the uint16_t values.
    file.put(INDEX_COUNT, 2u).bytes += indices.bytes;
    // The closing zero stands for no morph targets; morphsAModelOfItsOwn writes a 1 there and a
    // target behind it.
    return file.put(0u).bytes;
}

constexpr char COLUMN_TEXT[] = R"(
Model "column"
{
    geometry="column.geo"
    Joint base { jointIndex=1 Joint tip { jointIndex=2 ty=1 } }
    Mesh body { material="painted.material" batchStart=0 batchCount=192 vertRStart=0 vertREnd=35 }
})";

// Both pictures need the same size, as b is read at the indices of a. Alpha counts like the
// colours.
int getLargestDifference(const sPicture& a, const sPicture& b)
{
    int largest = 0;
    for (size_t i = 0; i < a.rgba.size(); i++)
        largest = std::max(largest, std::abs(a.rgba[i] - b.rgba[i]));
    return largest;
}

} // namespace

class ModelTest : public SceneFixture
{
protected:
    // Data is given directly instead of being read from a file. A name that is already known
    // yields the same resource, which lets a test unload a model and load it again under its old
    // handle. It hides SceneFixture::load, so that one has to be called by its full name.
    static int load(int type, const std::string& name, const std::string& data)
    {
        const int resource = h3dAddResource(type, name.c_str(), 0);
        EXPECT_TRUE(h3dLoadResource(resource, data.data(), int(data.size())));
        return resource;
    }

    static std::string getNodeName(int node) { return h3dGetNodeParamStr(node, H3DNodeParams::NameStr); }
};

TEST_F(ModelTest, textsBecomeTrees)
{
    const int model = load(ResourceTypes::Model, "rig.h3d", R"(
        Model rig
        {
            geometry="rig.geo" lodDist1=20
            Joint hip { jointIndex=1 ty=1.5 Mesh "left leg" { material="#skin" batchStart=6 batchCount=3 lodLevel=1 } }
            Joint empty {}
            Mesh nothing { batchCount=3 }
            Mesh body { material="#skin" primType=1 }
        }
        Materials { Material skin { ShaderFlag _F03_Tinted = true } Material eye {} })");
    EXPECT_EQ(h3dGetResElemCount(model, H3DModelRes::MeshElem), 2) << "a mesh needs a material";
    // Elements follow the text, nested ones included: "left leg" inside the joint comes first,
    // "body" second.
    EXPECT_EQ(h3dGetResParamI(model, H3DModelRes::MeshElem, 0, H3DModelRes::BatchStartI), 6);
    const int skin = h3dGetResParamI(model, H3DModelRes::MeshElem, 1, H3DModelRes::MatResI);
    // A leading # points into the file's own Materials block, and the file's name is put in front.
    EXPECT_STREQ(h3dGetResName(skin), "rig.h3d#skin");
    EXPECT_TRUE(h3dIsResLoaded(skin));

    const int node = h3dAddModel(ROOT, model);
    const int hip = h3dGetNodeChild(node, 0);
    EXPECT_EQ(getNodeName(hip), "hip");
    EXPECT_EQ(getNodeName(h3dGetNodeChild(hip, 0)), "left leg");
    EXPECT_EQ(getNodeName(h3dGetNodeChild(node, 1)), "body") << "a joint without any attribute is left out";
    EXPECT_EQ(h3dGetNodeParamF(node, H3DModel::LodDist1F, 0), 20.0f);

    // The file is read again while its materials stay loaded.
    h3dUnloadResource(model);
    // "skin" is still loaded, so its block is passed over. The nested braces must be counted for
    // the Model behind it to be found.
    load(ResourceTypes::Model, "rig.h3d", "Materials { Material skin { a { b } } } Model rig { geometry=rig.geo }");
    EXPECT_NE(h3dGetResParamI(model, H3DModelRes::ModelElem, 0, H3DModelRes::GeoResI), 0);
}

TEST_F(ModelTest, partsFollowTheirParents)
{
    load(ResourceTypes::Geometry, "column.geo", makeColumn());
    const int model = h3dAddModel(ROOT, load(ResourceTypes::Model, "column.h3d", COLUMN_TEXT));
    const int base = h3dGetNodeChild(model, 0), tip = h3dGetNodeChild(base, 0);
    const auto getTip = [&] {
        const float* matrix = nullptr;
        h3dGetNodeTransMats(tip, nullptr, &matrix);
        // Elements 12 to 14 are the translation of the absolute matrix.
        return Vec3f{matrix[12], matrix[13], matrix[14]};
    };
    h3dSetNodeTransform(model, 5, 0, 0, 0, 0, 0, 1, 1, 1);
    EXPECT_EQ(getTip(), Vec3f(5, 1, 0));
    h3dSetNodeTransform(base, 0, 0, 2, 0, 0, 0, 1, 1, 1);
    EXPECT_EQ(getTip(), Vec3f(5, 1, 2));

    // The box holds what the joints have carried away.
    h3dSetNodeTransform(tip, 0, 4, 0, 0, 0, 0, 1, 1, 1);
    float top = 0;
    h3dGetNodeAABB(model, nullptr, nullptr, nullptr, nullptr, &top, nullptr, false);
    EXPECT_GE(top, 5.0f);

    // Joints have no extent that could draw the origin in.
    float left = 0;
    h3dGetNodeAABB(model, &left, nullptr, nullptr, nullptr, nullptr, nullptr, true);
    // The model stands at x = 5 and the column reaches 0.3 to the left of it.
    EXPECT_NEAR(left, 4.7f, 1e-4f);
}

TEST_F(ModelTest, raysHitTriangles)
{
    load(ResourceTypes::Geometry, "column.geo", makeColumn());
    const int model = h3dAddModel(ROOT, load(ResourceTypes::Model, "column.h3d", COLUMN_TEXT));
    // Doubling x and z puts the front face at -5 + 0.6 = -4.4, hence the distance of 4.4 from the
    // origin.
    h3dSetNodeTransform(model, 0, 0, -5, 0, 0, 0, 2, 1, 2);
    // The direction also sets the length of the ray: -10 reaches the face, -4 does not.
    ASSERT_EQ(h3dCastRay(0, 0.1f, 0.6f, 0, 0, 0, -10), 1);
    int node = 0;
    float distance = 0, point[3];
    EXPECT_TRUE(h3dGetCastRayResult(0, &node, &distance, point));
    // The model is reported, although it is a mesh below it that was hit.
    EXPECT_EQ(node, model);
    EXPECT_NEAR(distance, 4.4f, 1e-4f);
    EXPECT_EQ(h3dCastRay(0, 0.1f, 0.6f, 0, 0, 0, -4), 0) << "the ray ends before it";
    EXPECT_EQ(h3dCastRay(0, 0.1f, 2.5f, 0, 0, 0, -10), 0) << "above it";
    h3dSetNodeFlags(h3dGetNodeChild(model, 1), SceneNodeFlags::SkipRayQuery, false);
    EXPECT_EQ(h3dCastRay(0, 0.1f, 0.6f, 0, 0, 0, -10), 0) << "a single mesh can keep out of it";
}

TEST_F(ModelTest, bendsInSunAndFogAtEveryLevelOfDetail)
{
    for (int level = 0; level < 4; level++)
    {
        SCOPED_TRACE(level);
        setDetail(level);
        const int halves = h3dCreateTexture("halves", 4, 4, 1, 1, ResourceFlags::NoTexMipmaps, nullptr);
        auto* pixels = static_cast<uint32_t*>(
            h3dMapResStream(halves, H3DTexRes::ImageElem, 0, H3DTexRes::ImgPixelStream, false, true));
        // Texture rows run with y, as makeColumn() sets v to half the height. The colours
        // therefore meet at y = 1, just where the column bends, and tell its halves apart.
        for (int i = 0; i < 16; i++)
            pixels[i] = i < 8 ? 0xFF0000FF : 0xFF00FF00; // red below, green above
        h3dUnmapResStream(halves);
        // The sampler finds the texture by its name, so the texture is created first.
        const int cloth = load(ResourceTypes::Material, "cloth.material",
                               "Shader=model.shader ShaderFlag _F01_Textured=true Sampler albedoMap { map=halves }");

        const int camera = addCamera();
        h3dSetNodeTransform(camera, 0, 1, 6, 0, 0, 0, 1, 1, 1);
        addSun(45, 150); // from behind the left shoulder
        addGround(250);
        load(ResourceTypes::Geometry, "column.geo", makeColumn());
        const int column = h3dAddModel(ROOT, load(ResourceTypes::Model, "column.h3d", COLUMN_TEXT));
        h3dSetNodeParamI(h3dGetNodeChild(column, 1), H3DMesh::MatResI, cloth);
        addModel("models/Resources/container.h3d", 1.8f, 0.8f, 0);
        addModel("models/buildings/barn.h3d", -60, 0, -170);

        const auto look = [&](const sPicture& picture, float x, float y) {
            // Turns metres in the plane z = 0 into pixels, for a camera 6 away at height 1 whose
            // view is 45 degrees high. Half the picture's height then covers 6 * tan(22.5), about
            // 2.49 metres. Rows count downwards, hence the minus for y.
            const float perMetre = 0.5f * float(picture.height) / (6 * std::tan(22.5f * DEG_TO_RAD));
            return picture.at(int(0.5f * float(picture.width) + x * perMetre),
                              int(0.5f * float(picture.height) - (y - 1) * perMetre));
        };
        const auto isRed = [](sPicture::sPixel pixel) { return pixel.r > 2 * pixel.g; };
        const auto isGreen = [](sPicture::sPixel pixel) { return pixel.g > 2 * pixel.r; };
        const sPicture straight = draw(camera);
        EXPECT_TRUE(isRed(look(straight, 0, 0.5f)));
        EXPECT_TRUE(isGreen(look(straight, 0, 1.8f)));
        EXPECT_FALSE(isGreen(look(straight, -0.8f, 1)));

        // The quarter turn about z lays the upper half towards negative x at height 1. Green
        // leaves (0, 1.8) and appears at (-0.8, 1).
        h3dSetNodeTransform(h3dGetNodeChild(h3dGetNodeChild(column, 0), 0), 0, 1, 0, 0, 0, 90, 1, 1, 1);
        const sPicture bent = draw(camera);
        EXPECT_TRUE(isRed(look(bent, 0, 0.5f)));
        EXPECT_FALSE(isGreen(look(bent, 0, 1.8f)));
        EXPECT_TRUE(isGreen(look(bent, -0.8f, 1)));

        EXPECT_GT(look(bent, 1.8f, 1).r, look(bent, 1.8f, 1).b + 30) << "the crate is of brown wood";
        // The barn is 176 away from the camera, so its x of -60 appears at -60 * 6 / 176, about
        // -2.05, in the plane that look() measures in.
        const sPicture::sPixel sky = look(bent, -2, 2), barn = look(bent, -2.05f, 1.1f), ground = look(bent, -2, 0);
        EXPECT_TRUE(barn.isNear(sky, 4)) << "the fog hides it: " << barn;
        EXPECT_FALSE(ground.isNear(sky, 10)) << ground;
        // Each level needs a fresh engine, since the same resource names are used again. The last
        // SetUp() leaves one for the test framework to tear down.
        TearDown();
        SetUp();
    }
}

TEST_F(ModelTest, processorAndGraphicsDeviceSkinAlike)
{
    const int geometry = load(ResourceTypes::Geometry, "column.geo", makeColumn());
    const int camera = addCamera();
    addSun(41, 30);
    const int model = h3dAddModel(ROOT, load(ResourceTypes::Model, "column.h3d", COLUMN_TEXT));
    loadPending();
    h3dSetNodeTransform(model, 0, -1, -4, 0, 20, 0, 1, 1, 1);
    const sPicture straight = draw(camera);

    h3dSetNodeTransform(h3dGetNodeChild(h3dGetNodeChild(model, 0), 0), 0, 1, 0, 10, 0, 50, 1, 1, 1);
    const sPicture bent = draw(camera);
    // The pose must show in the picture, or the likenesses below would prove nothing.
    EXPECT_GT(getLargestDifference(straight, bent), 100);

    h3dSetNodeParamI(model, H3DModel::SWSkinningI, 1);
    // With software skinning the vertices are calculated in this call, so it has to come before
    // the drawing. The limit of 3 leaves room for rounding.
    h3dUpdateModel(model, ModelUpdateFlags::Geometry);
    EXPECT_LE(getLargestDifference(bent, draw(camera)), 3);

    h3dSetNodeParamI(model, H3DModel::SWSkinningI, 0);
    EXPECT_LE(getLargestDifference(bent, draw(camera)), 0) << "the shared vertices are as they were";

    h3dUnloadResource(geometry);
    h3dSetNodeParamI(model, H3DModel::SWSkinningI, 1);
    EXPECT_EQ(h3dGetUnloadedResourceCount(), 1) << "a copy without vertices would ask for a file of its own";
    const std::string file = makeColumn();
    h3dLoadResource(geometry, file.data(), int(file.size()));
    draw(camera);
    h3dUpdateModel(model, ModelUpdateFlags::Geometry);
    EXPECT_LE(getLargestDifference(bent, draw(camera)), 3);
}

TEST_F(ModelTest, sixteenCopiesTakeTwoDraws)
{
    const int camera = addCamera();
    addSun(41, 30);
    std::vector<int> coins;
    for (int i = 0; i < 16; i++)
    {
        // A grid of four by four around the middle: coin 5 lies at (-0.5, -0.5). Each coin is a
        // little further back and turned further than the one before.
        const float x = float(i % 4) - 1.5f, y = float(i / 4) - 1.5f;
        coins.push_back(addModel("models/Resources/coin.h3d", x, y, -5 - 0.1f * float(i), float(i) * 20));
    }
    const auto drawAndCount = [&] {
        // Reading with true also resets the counter, so only the draw that follows is counted.
        h3dGetStat(EngineStats::BatchCount, true);
        const sPicture picture = draw(camera);
        return std::pair(picture, int(h3dGetStat(EngineStats::BatchCount, true)));
    };
    const auto [single, singleDraws] = drawAndCount();
    for (int coin : coins)
        h3dSetNodeParamI(coin, H3DModel::DynamicBatchingI, 1);
    const auto [batched, batchedDraws] = drawAndCount();
    // Sixteen draws become two; whatever else is drawn cancels out in the difference.
    EXPECT_EQ(singleDraws - batchedDraws, 14);
    EXPECT_LE(getLargestDifference(single, batched), 1);
    // Compared with an all-zero picture of the same size, to show that the coins are visible at
    // all.
    EXPECT_GT(getLargestDifference(single, sPicture{0, 0, std::vector<uint8_t>(single.rgba.size())}), 100);

    // Reloading the file must not lose the copies.
    const int geometry = h3dGetNodeParamI(coins[0], H3DModel::GeoResI);
    h3dUnloadResource(geometry);
    EXPECT_EQ(drawAndCount().second, batchedDraws - 2) << "without a geometry there is nothing to draw";
    loadPending();
    EXPECT_EQ(drawAndCount(), std::pair(batched, batchedDraws));
}

TEST_F(ModelTest, walksOnAfterTheLossOfTheDevice)
{
    setDetail(3);
    const int camera = addCamera();
    h3dSetNodeTransform(camera, 0, 5, 6, -25, 0, 0, 1, 1, 1);
    addSun(41, 30);
    addGround(100);
    addModel("models/buildings/house.h3d", 5, 0, -14);
    const int zombie = addModel("models/Enemies/Zombies/zombie_basic.h3d", 0, 0, -2, 40);
    const int walk = SceneFixture::load(ResourceTypes::Animation, "models/Enemies/Zombies/zombie_basic.anim");
    h3dSetupModelAnimStage(zombie, 0, walk, 0, "", false);
    const auto drawAt = [&](float time) {
        h3dSetModelAnimParams(zombie, 0, time, 1);
        h3dUpdateModel(zombie, ModelUpdateFlags::Animation);
        return draw(camera);
    };
    // Two times in the walk must look different, or a model that stopped moving would go
    // unnoticed.
    const sPicture left = drawAt(0), right = drawAt(15);
    EXPECT_GT(getLargestDifference(left, right), 100);

    h3dHandleBgfxReset(true);
    h3dUpdateModel(zombie, ModelUpdateFlags::Animation); // without its animation
    // The loss has to fall between the two reset calls. The second lets the engine start anew, and
    // loadPending() then brings the files back before anything is compared.
    mDevice.loseContext();
    h3dHandleBgfxReset(false);
    loadPending();
    EXPECT_EQ(drawAt(15), right);
    EXPECT_EQ(drawAt(0), left);
}

TEST_F(ModelTest, morphsAModelOfItsOwn)
{
    BinaryFile file;
    // No joints, two streams and three vertices; the positions come first.
    file.put(0x47443348, 5u, 0u, 2u, 3u).put(0u, 12u, Vec3f{0, 0, 0}, Vec3f{1, 0, 0}, Vec3f{0, 1, 0});
    file.put(1u, 6u, uint64_t(0), uint64_t(0), uint16_t(0)).put(3u, 0u, 1u, 2u);
    // One target, "tall", moves one vertex, number 2, by 4 upwards in stream 0.
    file.put(1u).name("tall").put(1u, 2u, 1u, 0u, 12u, Vec3f{0, 4, 0});
    const int geometry = load(ResourceTypes::Geometry, "flag.geo", file.bytes);
    const int model = h3dAddModelNode(ROOT, "flag", geometry);
    // Morphing writes into the vertices, so a model with targets gets its own geometry and others
    // that use the file stay unchanged.
    const int copy = h3dGetNodeParamI(model, H3DModel::GeoResI);
    ASSERT_NE(copy, geometry);

    EXPECT_FALSE(h3dSetModelMorpher(model, "wide", 1));
    EXPECT_TRUE(h3dSetModelMorpher(model, "tall", 0.5f));
    h3dUpdateModel(model, ModelUpdateFlags::Geometry);
    const auto getTop = [](int resource) {
        return static_cast<const Vec3f*>(
            h3dMapResStream(resource, H3DGeoRes::GeometryElem, 0, H3DGeoRes::PositionStream, true, false))[2];
    };
    // Half the weight adds half the offset: 1 + 0.5 * 4 = 3.
    EXPECT_EQ(getTop(copy), Vec3f(0, 3, 0));
    EXPECT_EQ(getTop(geometry), Vec3f(0, 1, 0));

    h3dRemoveNode(model);
    h3dReleaseUnusedResources();
    EXPECT_EQ(h3dGetResType(copy), 0) << "the copy goes with its node";
    takeErrors();
}

using ModelFile = SceneFixture;

// A parser that calls itself for each joint would run out of stack here, so the depth has to be
// limited. The model remains usable afterwards, merely without children.
TEST_F(ModelFile, IsRefusedWhenNestedWithoutEnd)
{
    std::string text = "Model m { geometry=g ";
    for (int i = 0; i < 30'000; i++)
        text += "Joint j { jointIndex=1 ";
    const int model = h3dAddResource(ResourceTypes::Model, "deep", 0);
    h3dLoadResource(model, text.data(), int(text.size()));
    EXPECT_EQ(takeErrors(), std::vector<std::string>{"Nodes are nested too deeply in deep"});
    EXPECT_EQ(h3dGetNodeChild(h3dAddModel(ROOT, model), 0), 0);
}
