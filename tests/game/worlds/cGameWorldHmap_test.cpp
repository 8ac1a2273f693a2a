/*
 * Checks the height of the ground where terrain and added walkable rectangles overlap. The fixture
 * sets up a world with a level but no terrain; tests that need one call addTerrain, which also
 * initialises the walkable map, and add their rectangles afterwards. Rectangles are known by the
 * number they got when added.
 */
#include "game/worlds/cGameWorldHmap.h"

#include "game/app/gameClasses.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/terrain/cLevelComponent_Heightmap.h"
#include "game/level/terrain/cLevelResources.h"
#include "tests/support/EngineFixture.h"

#include <random>

class cGameWorldHmapTest : public EngineFixture
{
protected:
    void SetUp() override
    {
        registerGameClasses();
        mGround.mLevel = std::make_unique<cLevel>(&mGround);
    }

    /// Flat, at a height of 1 m.
    void addTerrain()
    {
        auto* terrain = new cLevelComponent_Heightmap;
        mGround.mLevel->addComponent(terrain);
        terrain->init(33, 33, 2.0f);
        terrain->getHeightmap()->setHeightSamples(1.0f);
        mGround.initWalkableMap(mGround.mLevel.get());
    }

    // Covers 0 to 8 in x and 0 to 4 in z, level at the given height.
    int addRoof(float height) { return mGround.addWalkMapRect({0, height, 0}, {8, 0, 0}, {0, 0, 4}); }

    cLevelResources mResources;
    cGameWorldHmap mGround;
};

TEST_F(cGameWorldHmapTest, WithoutATerrainTheGroundIsAtZeroAndNobodyIsNear)
{
    addRoof(5.0f);
    mGround.initWalkableMap(mGround.mLevel.get());
    EXPECT_EQ(mGround.getGroundHeight(1.0f, 1.0f), 0.0f);
    EXPECT_TRUE(mGround.getZombies(1.0f, 1.0f).empty());

    addTerrain();
    // Heights may still be asked for once the level is gone, and the answer is zero again.
    mGround.mLevel.reset();
    EXPECT_EQ(mGround.getGroundHeight(1.0f, 9.0f, 1.0f), 0.0f);
}

TEST_F(cGameWorldHmapTest, WhoIsUnderABridgeStaysOnTheTerrain)
{
    addTerrain();
    const int bridge = addRoof(5.0f);
    EXPECT_EQ(mGround.getGroundHeight(8.0f, 4.0f), 5.0f) << "its very corner";
    EXPECT_EQ(mGround.getGroundHeight(8.1f, 4.0f), 1.0f);
    // The middle number is the asker's own height. From 4.5 the bridge at 5 is half a metre up and
    // counts as ground; from 4.4 it is out of reach, which leaves the terrain.
    EXPECT_EQ(mGround.getGroundHeight(2.0f, 4.5f, 2.0f), 5.0f);
    EXPECT_EQ(mGround.getGroundHeight(2.0f, 4.4f, 2.0f), 1.0f);

    mGround.removeWalkMapRect(bridge);
    EXPECT_EQ(mGround.getGroundHeight(2.0f, 2.0f), 1.0f);
}

TEST_F(cGameWorldHmapTest, TheOldestSurfaceDecidesUnlessTheTerrainIsHigher)
{
    addTerrain();
    const int sunken = addRoof(0.5f);
    addRoof(3.0f);
    const int last = addRoof(6.0f);
    // The sunken roof is the oldest and hides the two above it, but at 0.5 it lies below the
    // terrain, so the terrain's 1 wins.
    EXPECT_EQ(mGround.getGroundHeight(2.0f, 2.0f), 1.0f);
    mGround.removeWalkMapRect(sunken);
    EXPECT_EQ(mGround.getGroundHeight(2.0f, 2.0f), 3.0f);

    mGround.removeWalkMapRect(last);
    // The number of a removed rectangle is given out again, so a number kept after removal may
    // come to mean another surface.
    EXPECT_EQ(addRoof(6.0f), last);
}

TEST_F(cGameWorldHmapTest, ARampIsFoundAllOverHoweverItLies)
{
    std::mt19937 dice;
    const auto spread = [&](float reach) { return std::uniform_real_distribution(-reach, reach)(dice); };
    for (int i = 0; i < 300; i++)
    {
        const vec3 corner = {spread(600.0f), 2.0f, spread(600.0f)}, up = {spread(60.0f), 4.0f, spread(60.0f)};
        // At right angles to the slope's run and level, a third as long as that run.
        const vec3 across = {up.z / 3.0f, 0.0f, -up.x / 3.0f};
        const int ramp = mGround.addWalkMapRect(corner, up, across);
        // Both shares stay between 0.01 and 0.99, so rounding cannot push the point over an edge.
        const vec3 point = corner + up * (0.5f + spread(0.49f)) + across * (0.5f + spread(0.49f));
        ASSERT_NEAR(mGround.getWalkMapHeight(point.x, point.z), point.y, 0.01f);
        mGround.removeWalkMapRect(ramp);
    }
}
