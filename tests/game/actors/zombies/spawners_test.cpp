/*
 * Checks where packs and waves of zombies appear, when they do and what they set off. Apart from
 * the bare point generator, the tests run on the "burrows" level and reach its spawners by number.
 * Those spawners count their delay from start(), so time spent before it must not bring a pack
 * closer.
 */
#include "game/actors/zombies/cActorSurvivalSpawnArea.h"
#include "game/actors/zombies/cActorZombieCharger.h"
#include "game/actors/zombies/cActorZombieCorrosive.h"
#include "game/actors/zombies/cActorZombieSpawnerArea.h"
#include "game/actors/zombies/cSpawnPoints.h"
#include "tests/game/actors/zombies/ZombieFixture.h"

namespace
{

using Spawners = ZombieFixture;

// The numerators are successive states of the generator: 7 * 16807 = 117649, and that times 16807
// = 1977326743. The first goes to x and the second to z, which gives about 0.0027 and 4.60;
// drawing in another order would move the spots.
TEST(SpawnPoints, ASeedGivesItsKnownSpots)
{
    cSpawnPoints points({0.0f, 0.0f, 0.0f}, {100.0f, 0.0f, 10.0f}, 7);
    const vec3 first = points.nextInBox();
    EXPECT_NEAR(first.x, 100.0 * 117649 / 0x1p32, 1e-4);
    EXPECT_NEAR(first.z, 10.0 * 1977326743 / 0x1p32, 1e-4);
}

TEST_F(Spawners, ASeededPackStandsInTheSamePlacesEveryRun)
{
    std::vector<vec3> homes[2];
    for (std::vector<vec3>& run : homes)
    {
        enter("burrows");
        // Homes are compared rather than positions, as the zombies may have walked during enter().
        for (const cActorZombie* zombie : all<cActorZombie>())
            run.push_back(zombie->getHomePosition());
    }
    ASSERT_EQ(homes[0].size(), 5u);
    EXPECT_EQ(homes[0], homes[1]);
    for (const vec3& home : homes[0])
        EXPECT_TRUE(std::abs(home.x + 60.0f) <= 10.0f && std::abs(home.z - 60.0f) <= 5.0f);
}

TEST_F(Spawners, ALatePackRisesHikesAndSetsOffTheNext)
{
    enter("burrows");
    mGame->wait(2.0f); // before the start, which doesn't count
    start();
    // Counted from start(), the pack is due at about 5 s: not by 4.8, but by 5.2.
    mGame->wait(4.8f);
    EXPECT_TRUE(all<cActorZombieCorrosive>().empty());
    ASSERT_TRUE(mGame->waitUntil([&] { return all<cActorZombieCorrosive>().size() == 3; }, 0.4f));
    cActorZombie* hiker = all<cActorZombieCorrosive>()[0];
    EXPECT_LT(hiker->getWorldBoundingBoxCenter().y, 0.0f);
    EXPECT_EQ(hiker->getAiState(), eAiState::Hiking);

    EXPECT_TRUE(mGame->waitUntil([&] { return all<cActorZombieCharger>().size() == 2; }, 15.0f));
    actor<cActorZombieSpawnerArea>(3)->activate();
    hurt(hiker, 1000);
    mGame->wait(0.1f);
    EXPECT_EQ(all<cActorZombieCharger>().size(), 2u) << "it is spent";
    EXPECT_FALSE(actor(6)) << "a death reaches what the spawner is linked to";
}

TEST_F(Spawners, AWaveComesOneByOneAndKeepsItsDistance)
{
    enter("burrows");
    auto* area = actor<cActorSurvivalSpawnArea>(5);
    // An unknown kind adds nothing to the queue: of the 20 and 1 that follow, one comes out in the
    // first frame and 20 are left.
    area->spawn("nobody", 3, {}, 0.0f, 1.0f, 1.0f);
    area->spawn("zombie_heavy", 20, car().getPosition(), 12.0f, 1.5f, 2.0f);
    area->spawn("zombie_corrosive", 1, car().getPosition(), 12.0f, 1.0f, 1.0f);

    mGame->frame();
    EXPECT_EQ(all<cActorZombieCorrosive>().size(), 1u);
    EXPECT_EQ(area->getQueuedCount(), 20);
    mGame->wait(0.5f);
    ASSERT_EQ(all<cActorZombieCharger>().size(), 20u);
    const cActorZombie* usual = add("heavy", 0.0f, 0.0f);
    // The zombie for comparison is of the same class and has to be left out.
    for (const cActorZombie* zombie : all<cActorZombieCharger>())
        if (zombie != usual)
        {
            EXPECT_GT(length(flat(zombie->getHomePosition() - car().getPosition())), 11.9f);
            EXPECT_EQ(zombie->getAttackDamage(), 2 * usual->getAttackDamage());
            EXPECT_GT(zombie->getCoinsWorth(), usual->getCoinsWorth());
        }
}

TEST_F(Spawners, APackOutOfSightSleepsUntilTheCarComes)
{
    map().mVirtualization = true;
    // Not enter(), which would switch virtualization off again.
    play("burrows");
    start();
    mGame->wait(5.5f);
    EXPECT_TRUE(all<cActorZombieCorrosive>().empty());
    moveCar(0.0f, 25.0f);
    ASSERT_TRUE(mGame->waitUntil([&] { return !all<cActorZombieCorrosive>().empty(); }, 4.0f));
    const cActorZombie* zombie = all<cActorZombieCorrosive>()[0];
    // Its centre is at half its height, so it already stands on the ground and is not rising from
    // below.
    EXPECT_NEAR(zombie->getPosition().y, 0.5f * zombie->getBoxSize().y, 0.1f);
}

} // namespace
