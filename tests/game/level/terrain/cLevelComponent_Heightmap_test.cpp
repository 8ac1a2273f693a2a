/*
 * Checks the terrain component from three sides: the height it answers, the mesh it draws and the
 * body in the physics. Heights and textures live in the heightmap; create() builds mesh and body
 * from them, so a change shows there only after another create() or a refresh(). The later tests
 * compare whole pictures, under two sets of shader options.
 */
#include "engine/io/cChunkReader.h"
#include "engine/io/cChunkWriter.h"
#include "tests/game/level/terrain/TerrainFixture.h"

#include <random>

class Terrain : public TerrainFixture
{
protected:
    /// Where a falling body would meet the ground.
    std::optional<float> physicsHeight(float x, float z) const
    {
        // Takes both ends of the ray and meets scenery only. Ground above 20 m or below -20 m is
        // not found.
        const sPhysicsRayHit hit = mWorld->mPhysicsWorld->castRay({x, 20.0f, z}, {x, -20.0f, z}, eCollisionGroup::Ray,
                                                                  eCollisionGroup::Scenery);
        return hit.hit ? std::optional(hit.point.y) : std::nullopt;
    }

    /// Of the chunk that is drawn there, or -1.
    int chunkAt(float x, float z, vec3* hit = nullptr) const
    {
        // Unlike the ray above, this takes a start and an offset, so both cover the same 40 m.
        return terrain().getGroundNodeIndex(
            mWorld->mRenderWorld->pickNode({x, 20.0f, z}, {0.0f, -40.0f, 0.0f}, nullptr, hit));
    }

    /// A grid of this size, with the bytes of one that is 3 by 3, cut off after `size` bytes.
    void readGrid(int width, int depth, float cellSize, size_t size = 36)
    {
        // The bytes as they stand in the chunk: 20 of header, 9 codes filled up to 12, then one
        // tile for each of the 2 by 2 cells, 36 in all.
        const struct
        {
            int width, depth;
            float cellSize, lowest = -1.0f, highest = 3.0f;
            // Code 0 is the lowest height and 254 the highest: 127 gives -1 + 127 * 4 / 254 = 1.
            // In a tile, 128 marks a plant and the rest is the texture.
            uint8_t codes[12] = {0, 0, 0, 0, 254, 127}, tiles[4] = {0, 8, 16, 24 + 128};
        } grid = {width, depth, cellSize};
        cChunkWriter writer;
        writer.writeChunkBegin(chunkTag("HMAP"));
        // The chunk itself is closed properly and tells its true size; only its content is too
        // short.
        writer.writeRaw(&grid, uint32_t(size));
        writer.writeChunkEnd();
        cChunkReader reader(writer.getData(), writer.getDataSize(), true);
        terrain().readFromFile(reader, "levels/test/grounds.lvl");
    }
};

TEST_F(Terrain, IsAsHighToTheQuestionToThePhysicsAndToTheEye)
{
    loadGrounds();
    terrain().setWaterLevel(-10.0f); // or the eye would see that
    // Seeded by default, so each run tries the same points. They fall anywhere within a cell,
    // where a mesh or a body split along the other diagonal would differ from the answer.
    std::mt19937 dice;
    std::uniform_real_distribution<float> anywhere(-255.0f, 255.0f);
    for (int i = 0; i < 2000; i++)
    {
        const float x = anywhere(dice), z = anywhere(dice), asked = terrain().getHeightmap()->getHeight(x, z);
        vec3 drawn;
        ASSERT_GE(chunkAt(x, z, &drawn), 0) << x << " " << z;
        ASSERT_NEAR(drawn.y, asked, 0.002f) << x << " " << z;
        // A ray that misses counts as -99 and fails here.
        ASSERT_NEAR(physicsHeight(x, z).value_or(-99.0f), asked, 0.002f) << x << " " << z;
    }
}

TEST_F(Terrain, ReadsHeightsAndGroundTypes)
{
    addTerrain(17);
    readGrid(3, 3, 2.0f);
    const cHeightmap& map = *terrain().getHeightmap();
    // The grid now reaches from -2 to 2, so this is its first corner. The code 254 is sample (1,
    // 1), the middle, and 127 is sample (2, 1).
    EXPECT_FLOAT_EQ(map.getHeight(-2.0f, -2.0f), -1.0f);
    EXPECT_FLOAT_EQ(map.getHeight(0.0f, 0.0f), 3.0f);
    EXPECT_FLOAT_EQ(map.getHeightSample(2, 1), 1.0f);
    EXPECT_EQ(terrain().getGroundType(1.0f, -1.0f), eGroundType::Grass);
    EXPECT_EQ(terrain().getGroundType(1.0f, 1.0f), eGroundType::Rock);
    EXPECT_TRUE(map.hasVegetation(1, 1));
}

// The old grid has to remain the very same object, and each refusal has to be logged.
TEST_F(Terrain, ABrokenGridLeavesTheOldOne)
{
    const cHeightmap* old = &addTerrain(17);
    const auto expectRefused = [&](int width, int depth, float cellSize, size_t size) {
        readGrid(width, depth, cellSize, size);
        EXPECT_EQ(terrain().getHeightmap(), old) << width << " " << depth << " " << cellSize << " " << size;
        EXPECT_NE(mLog.take(), "");
    };
    for (size_t size = 0; size < 36; size++)
        expectRefused(3, 3, 2.0f, size);
    // Some of these pass a careless check: -3 * -3 is 9 again, and 65536 * 65536 wraps to 0 in 32
    // bits. A side of 1 has no cell, and 4 needs more codes than there are.
    for (const int side : {INT_MIN, -3, 0, 1, 4, 65536, INT_MAX})
        expectRefused(side, side, 2.0f, 36);
    // NaN fails every comparison, so a test for "too small" or "too large" alone would let it
    // through.
    for (const float cellSize : {0.0f, -2.0f, 1e6f, NAN, INFINITY})
        expectRefused(3, 3, cellSize, 36);
}

// With the grid destroyed, each of these calls has to do nothing instead of reaching for it.
TEST_F(Terrain, WithoutAGridThereIsNothing)
{
    addTerrain(17);
    terrain().destroy(true);
    terrain().create();
    terrain().resize(33, 33);
    terrain().setWaterLevel(1.0f);
    EXPECT_FALSE(terrain().createGroundRender(-1, -1));
    EXPECT_EQ(terrain().getGroundType(0.0f, 0.0f), eGroundType::None);
    EXPECT_FALSE(physicsHeight(1.0f, 0.5f));
}

TEST_F(Terrain, ResizingKeepsTheMiddleAndThePhysicsFollows)
{
    addTerrain(17).setHeightSamples(2.0f);
    terrain().getHeightmap()->setTileTexture(8, 8, 16);
    terrain().create();
    // The ground grows from 32 m to 96 m about its middle. Cell (8, 8) becomes (24, 24) but still
    // covers 0 to 2, so x = 15 keeps its height of 2 and x = 40 is new ground at 0.
    terrain().resize(49, 49);
    terrain().create();
    EXPECT_NEAR(physicsHeight(15.0f, 0.5f).value(), 2.0f, 0.002f);
    EXPECT_NEAR(physicsHeight(40.0f, 0.5f).value(), 0.0f, 0.002f);
    EXPECT_EQ(terrain().getGroundType(1.0f, 1.0f), eGroundType::Snow);

    // Down to -2 to 2, where the same spot is cell (1, 1).
    terrain().resize(3, 3);
    EXPECT_EQ(terrain().getGroundType(1.0f, 1.0f), eGroundType::Snow);
}

TEST_F(Terrain, ARefreshRebuildsOnlyWhatItTouches)
{
    cHeightmap& map = addTerrain(33);
    terrain().create();
    map.setHeightSamples(3.0f);
    // The range runs past the edge at 32 on purpose and must be cut there. Chunks are rebuilt
    // whole: z = -8.5 is outside the range but shares a chunk with it, so it shows 3, while the
    // neighbours still draw the old 0.
    terrain().refresh(5.0f, -20.0f, 500.0f, -10.0f);
    for (const vec3& expected : {vec3{9, 3, -8.5f}, {-9, 0, -8.5f}, {9, 0, 8.5f}})
    {
        vec3 drawn;
        EXPECT_GE(chunkAt(expected.x, expected.z, &drawn), 0);
        EXPECT_NEAR(drawn.y, expected.y, 0.002f);
    }
}

TEST_F(Terrain, HiddenWaterStaysHiddenWhenItRises)
{
    addTerrain(33);
    terrain().create();
    const sPicture dry = lookDownOn(0.0f, 0.0f);
    terrain().setWaterVisible(false);
    terrain().setWaterLevel(2.0f);
    // At 2 m the water would cover the flat ground, so an equal picture means that the new level
    // has not brought it back.
    EXPECT_TRUE(lookDownOn(0.0f, 0.0f) == dry);
    terrain().setWaterVisible(true);
    EXPECT_GT(lookAt(look(), {}).b, lookAt(look(), {}).r);
}

/// A level of detail. It only holds for what is loaded later, so it has to be made before all else.
class cWithDetail : public testing::WithParamInterface<const char*>
{
protected:
    cWithDetail() { setDetail(GetParam()); }
    ~cWithDetail() override { setDetail(""); }

    // bgfx destroys a resource only when a frame ends, so without the frame its statistics would
    // still count what was released.
    static void dropUnusedResources()
    {
        cSingleton<cRenderRoot>::mSingleton->releaseUnusedResources();
        bgfx::frame();
    }

    static void setDetail(const char* preamble)
    {
        // Goes first, so that what the last level of detail left unused is not carried over.
        dropUnusedResources();
        cRenderRoot& root = *cSingleton<cRenderRoot>::mSingleton;
        root.setOption(eRenderOption::PlainShadowSampling, 1.0f);
        root.setShaderPreambles(preamble, preamble, preamble);
        root.setPipelinePreamble(preamble);
        cOffscreenEngine::loseDevice(); // shaders are kept until then
    }
};

// The order of the bases matters: the detail is set before the fixture makes its level and
// lightmapper, and is reset after they are gone.
class TerrainPicture : public cWithDetail, public TerrainFixture
{
protected:
    vec3 onGround(float x, float z) const { return {x, terrain().getHeightmap()->getHeight(x, z), z}; }
};

TEST_P(TerrainPicture, ShowsAllInItsPlaceAndTheSameAfterRestartsAndALostDevice)
{
    loadGrounds();
    const vec3 sand = onGround(-8, 6), car = onGround(-1.5f, 3), stain = onGround(-6, -6);
    // Taken before shadow and decal exist, to compare with. It also places the camera that look()
    // uses from here on.
    const sPicture bare = lookDownOn(4.0f, 0.0f);
    mLightmapper.updateShadowCaster(mLightmapper.createProjectedRect(mLightmapper.mShadowCasters, "buggy"),
                                    matrix4(quat(), car, {1, 1, 1}).m, 1.0f);
    // The colour has blue in its highest byte and red in its lowest, so this is a blue stain.
    mLightmapper.updateDecal(mLightmapper.createDecal("decal_scorch", 0xff0000), stain, {0, 0, 1}, 1.0f);
    const sPicture picture = look();

    const auto isBlue = [](sPicture::sPixel pixel) { return pixel.b > pixel.r + 40; };
    const sPicture::sPixel tar = lookAt(picture, onGround(1.5f, 0.0f));
    EXPECT_TRUE(tar.isNear({100, 96, 96}, 25)) << tar;
    EXPECT_GT(lookAt(picture, sand).r, lookAt(picture, sand).b + 60);
    EXPECT_TRUE(isBlue(lookAt(picture, {18.0f, -0.5f, 0.0f}))) << "the lake";
    EXPECT_TRUE(isBlue(lookAt(picture, stain)));
    EXPECT_LT(lookAt(picture, car).r, lookAt(bare, car).r / 2);
    // Shadow and decal must not tint ground they do not cover.
    EXPECT_TRUE(lookAt(picture, sand).isNear(lookAt(bare, sand)));

    terrain().setVegetationVisible(false);
    EXPECT_FALSE(look() == picture);
    terrain().setVegetationVisible(true);

    // Before counting, so that leftovers do not raise the limit and hide a leak.
    dropUnusedResources();
    const size_t groups = mLightmapper.getShadowCasterGroupCount();
    const int buffers = bgfx::getStats()->numVertexBuffers + bgfx::getStats()->numDynamicVertexBuffers;
    // Twice, since something left behind by each create() adds up.
    for (int restart = 0; restart < 2; restart++)
    {
        terrain().create();
        dropUnusedResources();
    }
    EXPECT_TRUE(look() == picture);
    EXPECT_EQ(mLightmapper.getShadowCasterGroupCount(), groups);
    EXPECT_LE(bgfx::getStats()->numVertexBuffers + bgfx::getStats()->numDynamicVertexBuffers, buffers);

    cOffscreenEngine::loseDevice();
    EXPECT_TRUE(look() == picture);
}

INSTANTIATE_TEST_SUITE_P(, TerrainPicture,
                         testing::Values("#define _DISABLE_NORMAL_AND_PARALLAX\n#define _DISABLE_REFRACT\n",
                                         "#define _FLAG_SHADOWMAP\n#define _DISABLE_HW_SHADOW_PCF\n"
                                         "#define _FLAG_COLORING\n#define _FLAG_VIGNETTE\n#define _FLAG_BLOOM\n"));
