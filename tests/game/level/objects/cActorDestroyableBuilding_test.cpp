/*
 * Puts destructible buildings into the yard fixture and judges them by what the world then
 * reports: bounding box, body and voxel counts, ground height and log text. Every test adds its
 * own buildings and lets game time run between cause and check, since bursting, denting and
 * removal are read after an update.
 */
#include "tests/game/level/objects/scenery.h"
#include "tests/support/tempFiles.h"

using Building = YardFixture;

TEST_F(Building, BurstsIntoItsPartsAfterTheDelayAndStaysARuin)
{
    auto* house = add<cActorDestroyableBuilding>({}, HOUSE + tProperties{{"Health", "200"}, {"PartSpawnDelay", "0.5"}});
    const int& ends = cEventCounter::on(house->mDestroyedEvent, yard());
    const int bodies = countBodies();
    const auto height = [&] { return house->getWorldBoundingBoxSize().y; };
    const float width = house->getWorldBoundingBoxSize().x;

    house->inExplosionArea({2.0f, 2.0f, 4.0f}, 4.0f, 100.0f, 0.0f, 200, false);
    // 0.4 s lies within the delay of 0.5 s: the event has come, yet the house has its full height.
    // The next wait makes 0.7 s, past the delay.
    mGame->wait(0.4f);
    mGame->snapshot("ruin_0");
    EXPECT_EQ(ends, 1);
    EXPECT_GT(height(), 4.0f);

    mGame->wait(0.3f);
    mGame->snapshot("ruin_1");
    EXPECT_LT(height(), 3.0f);
    EXPECT_NEAR(house->getWorldBoundingBoxSize().x, width, 2.0f);
    EXPECT_EQ(countBodies(), bodies + 10 + 4);

    house->remove();
    house->inExplosionArea({}, 10.0f, 0.0f, 0.0f, 200, false);
    mGame->wait(0.6f);
    EXPECT_LT(height(), 3.0f);
    recreate(house);
    mGame->snapshot("ruin_2");
    EXPECT_LT(height(), 3.0f);
    // The 14 bodies added by the burst don't come back with the ruin.
    EXPECT_EQ(countBodies(), bodies);
    EXPECT_EQ(ends, 1);
}

TEST_F(Building, ASolidOneIsDentedByHardImpactsTwiceASecond)
{
    auto* house = add<cActorDestroyableBuilding>({}, HOUSE);
    auto* rammer = add<cActorDestroyable>({});
    const auto dents = [&](float impulse, const vec3& where) {
        const int before = house->getVoxelCount();
        strike(*house, rammer, impulse, where);
        mGame->frame();
        return house->getVoxelCount() < before;
    };
    // The bound is strict: 150 leaves no dent, 151 does. The third blow is as hard, but comes too
    // soon after the second, even though it lands elsewhere.
    EXPECT_FALSE(dents(150.0f, {0.0f, 1.0f, 3.0f}));
    EXPECT_TRUE(dents(151.0f, {0.0f, 1.0f, 3.0f}));
    EXPECT_FALSE(dents(151.0f, {0.0f, 1.0f, -3.0f}));
    mGame->wait(0.5f);
    EXPECT_TRUE(dents(151.0f, {0.0f, 1.0f, -3.0f}));
}

TEST_F(Building, ABridgeIsGroundForThoseOnItWhileItStands)
{
    auto* bridge = add<cActorDestroyableBuilding>({0.0f, 4.0f, 0.0f}, BRIDGE);
    // The quarter turn brings the deck over x = 8 and away from z = 8, which the probes below rely
    // on.
    bridge->setOrientation(quat(Y_AXIS, HALF_PI));
    recreate(bridge);
    EXPECT_NEAR(yard().getGroundHeight(8.0f, 4.5f, 0.0f), 4.1f, 0.05f);
    EXPECT_NEAR(yard().getGroundHeight(8.0f, 1.0f, 0.0f), 0.0f, 0.05f); // under it
    EXPECT_NEAR(yard().getGroundHeight(0.0f, 8.0f), 0.0f, 0.05f);       // beside it

    bridge->remove();
    mGame->frame();
    EXPECT_NEAR(yard().getGroundHeight(8.0f, 0.0f), 0.0f, 0.05f);
    EXPECT_FALSE(bridge->getRenderNode() || bridge->getBone());
}

TEST_F(Building, FaultyWalkMapsAreTold)
{
    const struct
    {
        const char *text, *message;
        float ground;
    } cases[] = {
        {"", "Walkmap file not found:", 0.0f},
        {"<Body><Shape", "Walkmap file parse error:", 0.0f},
        {"<Roof/>", "Walkmap file invalid format:", 0.0f},
        {R"(<Body><Shape type="sphere" a="4" b="4" c="4"/></Body>)", "Walkmap shape(sphere) in :", 0.0f},
        {R"(<Body><Shape type="Box" a="4" b="4" c="4"/><Shape/></Body>)", "Walkmap only one shape is supported:", 2.0f},
    };
    for (const auto& [text, message, ground] : cases)
    {
        // No building is removed between the rounds, so the only case with a usable shape comes
        // last: its box of height 4 around the origin has its top at 2.
        const std::string file = writeFile("walk.xml", text);
        add<cActorDestroyableBuilding>({}, {{"WalkMapFilename", file.c_str()}});
        EXPECT_NE(mLog.take().find(message + file), std::string::npos) << message;
        EXPECT_NEAR(yard().getGroundHeight(1.0f, 1.0f), ground, 0.05f) << message;
    }
}
