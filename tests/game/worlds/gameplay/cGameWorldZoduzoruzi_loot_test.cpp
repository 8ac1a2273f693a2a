/*
 * Drops loot or breaks what holds it, lets it fly to the car, and then compares coins, mission
 * counters, statistics and achievements with the amounts put in. Each test sets its missions
 * first, enters the range, and calls remove() on an actor or dropMoney() on the world. The results
 * can be read only after COLLECTING_TIME, since loot first has to settle and travel. Some tests
 * also count scene nodes before and after, to see that no piece is left behind.
 */
#include "game/actors/pickups/cActorPickable.h"
#include "game/actors/zombies/cActorRagdoll.h"
#include "game/data/save/cAchievementData.h"
#include "game/level/objects/cActorDestroyableContainer.h"
#include "tests/game/worlds/gameplay/RangeFixture.h"

namespace
{

constexpr float COLLECTING_TIME = 2.5f; // seconds in which loot settles and flies to the car

class Loot : public RangeFixture
{
protected:
    static int counted(eAchievementTypes::Enum type)
    {
        // The entry is found by its mType and read at once, so the type asked for must be in the
        // list.
        return std::ranges::find(achievements().getAchievements(), type, &cAchievement::mType)->mCounter;
    }
    static int statistic(eStatistic::Enum which) { return userData().getStatistic(which, true); }
};

TEST_F(Loot, MoneyFallsAsFewPiecesThatAddUp)
{
    struct sCase
    {
        int amount, fewestPieces, mostPieces;
    };
    startOnRange();
    // Taken before the first drop: all nodes above this number are counted as pieces of money.
    const int nodes = h3dGetNodeCount();
    // Amounts of zero or less make no pieces. 19 coins come as 6 pieces, so a piece can be worth
    // more than one coin; for 300 the split may vary, and a range is given.
    for (const auto& [amount, fewest, most] : {sCase{-30, 0, 0}, {0, 0, 0}, {9, 5, 5}, {19, 6, 6}, {300, 29, 110}})
    {
        const int balance = userData().getCurrency();
        world().dropMoney({5.0f, 1.0f, 15.0f}, amount, 1.0f);
        mGame->wait(0.95f);
        EXPECT_EQ(userData().getCurrency(), balance) << "nothing has settled yet";
        EXPECT_GE(h3dGetNodeCount() - nodes, fewest) << amount;
        EXPECT_LE(h3dGetNodeCount() - nodes, most) << amount;

        mGame->wait(COLLECTING_TIME);
        // For -30 the maximum is 0, so a negative amount must not take anything from the balance
        // either.
        EXPECT_EQ(userData().getCurrency(), balance + std::max(amount, 0));
        EXPECT_EQ(h3dGetNodeCount(), nodes);
    }
    // The sum of the cases that pay: 9 + 19 + 300.
    EXPECT_EQ(world().getCollectedCoins(), 328);
    EXPECT_EQ(statistic(eStatistic::CoinsCollected), 328);
    EXPECT_TRUE(mGame->shows("\1" + std::to_string(userData().getCurrency())));
}

TEST_F(Loot, WhatIsInReachArrivesEvenInSlowFramesAndTheRestIsLost)
{
    startOnRange();
    const int nodes = h3dGetNodeCount();
    // Long frames make a piece jump far in each step, so one that tests its arrival too narrowly
    // could fly past the car.
    mGame->setFrameTime(0.09f);
    world().dropMoney({0.0f, 1.0f, 28.0f}, 4, 1.0f);
    world().dropMoney({0.0f, 1.0f, 40.0f}, 3, 1.0f);
    mGame->wait(11.0f);
    // The 4 coins at 28 arrive and the 3 at 40 do not. The node count below shows that the lost
    // ones are cleared away as well.
    EXPECT_EQ(world().getCollectedCoins(), 4);
    EXPECT_EQ(h3dGetNodeCount(), nodes);
}

TEST_F(Loot, ZombiesThatAreRunOverFlyPayAndCount)
{
    useMissions({mission(0, eMissionType::Kill, eZombieType::Any, 10)});
    enterRange();
    int worth = 0;
    for (int i = 0; i < 6; i++)
        worth += standZombie(0.0f, 30.0f + 3.0f * i, 10)->getCoinsWorth();

    drive(Gas);
    ASSERT_TRUE(mGame->waitUntil([&] { return world().getKillCount() == 6; }, 8.0f));
    mGame->snapshot("run_over");
    EXPECT_FALSE(all<cActorRagdoll>().empty());
    EXPECT_TRUE(mGame->shows("COMBO"));
    // The counter holds what is still wanted: 10 - 6 = 4.
    EXPECT_EQ(userData().getMissionCounter(0), 4);
    EXPECT_EQ(statistic(eStatistic::ZombiesKilled), 6);

    drive(Brake);
    mGame->wait(COLLECTING_TIME + 1.0f);
    EXPECT_EQ(world().getCollectedCoins(), worth);
}

TEST_F(Loot, KillsAfterTheEndCountButDoNotPay)
{
    startOnRange();
    world().missionFailed();
    // Removing the zombie counts as a kill here, for its own kind as well as for zombies in
    // general. The spitter's counter shows that other kinds stay untouched.
    standZombie(0.0f, 10.0f, 10, "zombie_armored")->remove();
    mGame->wait(COLLECTING_TIME);
    EXPECT_EQ(world().getCollectedCoins(), 0);
    EXPECT_EQ(counted(eAchievementTypes::KillZombie), 1);
    EXPECT_EQ(counted(eAchievementTypes::KillArmored), 1);
    EXPECT_EQ(counted(eAchievementTypes::KillSpitter), 0);
}

TEST_F(Loot, AContainerSpillsCoinsAndWhatItHolds)
{
    useMissions({mission(0, eMissionType::Collect, eCollactableItem::Wood, 5),
                 mission(1, eMissionType::Collect, eCollactableItem::Food, 5)});
    startOnRange();
    const auto smash = [&](const char* kind, int type) {
        auto* container = spawn<cActorDestroyableContainer>(kind, {-3.0f, 1.0f, 12.0f});
        // Type and number have to be set before remove(), which spills the contents.
        container->setResourceType(type);
        container->setResourceCount(3);
        container->remove();
        mGame->wait(0.6f);
        mGame->snapshot(kind);
        mGame->wait(COLLECTING_TIME);
    };

    smash("container", eCollactableItem::Wood);
    EXPECT_EQ(world().getCollectedCoins(), 6);
    EXPECT_EQ(userData().getMissionCounter(0), 2);

    smash("container_large", eCollactableItem::Wood); // one more than is wanted
    EXPECT_EQ(world().getCollectedCoins(), 6 + 14);
    // 2 were still wanted and 3 came: the counter stops at 0 and does not go to -1.
    EXPECT_EQ(userData().getMissionCounter(0), 0);

    smash("comboBox", eCollactableItem::Money);
    // Money inside a container is paid as coins, so the 3 held come on top of the 6 that the box
    // itself spills.
    EXPECT_EQ(world().getCollectedCoins(), 6 + 14 + 6 + 3);
    EXPECT_EQ(userData().getMissionCounter(1), 5);
    EXPECT_EQ(statistic(eStatistic::CratesSmashed), 3);
}

TEST_F(Loot, ContainersOfAnythingFavourWhatAMissionWants)
{
    constexpr int CONTAINERS = 60;
    // As many are wanted as there are containers, so the mission cannot be completed early and
    // stop drawing its item.
    useMissions({mission(0, eMissionType::Collect, eCollactableItem::Wire, CONTAINERS)});
    startOnRange();
    for (int i = 0; i < CONTAINERS; i++)
    {
        // No type is set, which leaves the choice to the container. They stand ten across, from x
        // -15 to 12, and the whole-number division puts them between z 6 and 20.
        auto* container = spawn<cActorDestroyableContainer>("container", {i % 10 * 3.0f - 15.0f, 1.0f, 6.0f + i / 4});
        container->setResourceCount(1);
        container->remove();
    }
    mGame->wait(COLLECTING_TIME);
    // About half should hold wire. Chance decides, so anything from 13 to 47 still wanted will do.
    EXPECT_NEAR(userData().getMissionCounter(0), CONTAINERS / 2, 17);
}

TEST_F(Loot, AHealthBoxHealsAndFliesIntoTheCar)
{
    startOnRange();
    const int full = car().getHealth();
    world().addDamage(&car(), nullptr, full * 3 / 4, {});
    spawn("hpbox", {0.0f, 1.0f, 8.0f})->remove();
    mGame->wait(0.1f);
    // With a full health of 100, the damage leaves 25 and the box brings it to 75. The health is
    // there at once, while the box's pickup is still on its way to the car.
    EXPECT_NEAR(car().getHealth(), full * 3 / 4, 1);
    EXPECT_EQ(all<cActorPickable>().size(), 1u);
    mGame->wait(0.5f);
    EXPECT_TRUE(all<cActorPickable>().empty());
}

} // namespace
