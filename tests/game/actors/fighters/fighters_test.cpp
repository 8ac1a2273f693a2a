/*
 * Plays armed machines and soldiers against zombies, the car and each other: sentries that run out
 * of ammunition, toll tanks that guard, chase and patrol, a warden on foot and the convoy's gun.
 * Tests on the range call startOnRange() and then spawn their own cast, while others play a
 * prepared level or mission and look its actors up. Results are read from lost health through
 * harmOf(), from ammunition and AI states, and from the journal that watchDestruction() opens in
 * the current world, which therefore has to exist first.
 */
#include "game/actors/explosives/cActorProjectile.h"
#include "game/actors/fighters/cActorConvoyTurret.h"
#include "game/actors/fighters/cActorEnemySoldier.h"
#include "game/actors/fighters/cActorTurret.h"
#include "game/actors/fighters/cActorTurretReloadTrigger.h"
#include "tests/game/worlds/gameplay/RangeFixture.h"
#include "tests/support/ModeFixture.h"
#include "tests/support/cEventJournal.h"

namespace
{

// Enough to outlive the fire, so that harm can be added up: ten shots of 500 take 5000 of it.
constexpr int TOUGH = 100000; // health

class Fighters : public RangeFixture
{
protected:
    /// Unfolded, and looking along +Z.
    cActorTurret* raiseSentry(const char* kind, const vec3& place)
    {
        auto* sentry = spawn<cActorTurret>(kind, place);
        // A new sentry starts folded. EXPECT is used because ASSERT needs a function that returns
        // void; the sentry is handed back even if it failed to unfold in time.
        EXPECT_FALSE(sentry->isUnfolded());
        EXPECT_TRUE(mGame->waitUntil([&] { return sentry->isUnfolded(); }, 0.7f));
        return sentry;
    }

    static int harmOf(const cActorDestroyable* actor) { return actor->getMaxHealth() - actor->getHealth(); }

    cEventJournal& watchDestruction(cActorDestroyable* actor)
    {
        // Each call opens a journal in the world of the moment, so it has to follow the start of
        // the level.
        cEventJournal& journal = cEventJournal::openIn(world());
        journal.watch(actor->mDestroyedEvent, "destroyed");
        return journal;
    }
};

using ConvoyGunner = ModeFixture;

} // namespace

// --- sentries -------------------------------------------------------------------------------------------------------

TEST_F(Fighters, EveryKindOfSentryFiresUntilEmptyFoldsAndFiresAgainWhenReloaded)
{
    for (const char* kind : {"sentry_machine_gun_1", "sentry_shotgun_2", "sentry_rockets_1", "sentry_tesla_2"})
    {
        SCOPED_TRACE(kind);
        // Starting the range anew for each kind keeps the zombie and sentry of the last round out
        // of this one.
        startOnRange();
        cActorTurret* sentry = raiseSentry(kind, {-4.0f, 0.0f, 5.0f});
        // With a single round the first shot empties it, so folding can be seen without a long
        // fight.
        sentry->setTurretAmmo(1);
        mGame->wait(1.5f);
        cActorZombie* zombie = standZombie(2.0f, 15.0f, TOUGH);
        ASSERT_TRUE(mGame->waitUntil([&] { return sentry->getTurretAmmo() == 0; }, 1.5f));
        mGame->frame();
        mGame->snapshot(kind);

        mGame->wait(3.2f);
        EXPECT_FALSE(sentry->getActive());
        EXPECT_FALSE(sentry->isUnfolded());
        const int firstHarm = harmOf(zombie);
        // One point less than the weapon's damage is let through, and there is no upper bound.
        EXPECT_GE(firstHarm, sentry->getWeaponDamage() - 1);

        // The reload alone has to bring it back: nothing here activates or unfolds it, and the
        // zombie is still standing in its sight.
        sentry->reload();
        EXPECT_TRUE(mGame->waitUntil([&] { return harmOf(zombie) > firstHarm; }, 3.0f));
        EXPECT_EQ(harmOf(sentry), 0);
    }
}

TEST_F(Fighters, ASentrysShotgunHitsTheThreeBestInItsSightWithOneRound)
{
    startOnRange();
    cActorTurret* sentry = raiseSentry("sentry_shotgun_1", {0.0f, 0.0f, 10.0f});
    // The sentry stands at z = 10 and looks along +Z. The three that are hit are 7 to 10.2 away
    // and at most about 13 degrees off its line. The fourth is in line but 16 away, the near one
    // is 2 away, and the last is some 51 degrees off.
    const std::pair<cActorZombie*, bool> cases[] = {
        {standZombie(0.0f, 17.0f, TOUGH), true},  {standZombie(2.0f, 19.0f, TOUGH), true},
        {standZombie(-2.0f, 20.0f, TOUGH), true}, {standZombie(0.0f, 26.0f, TOUGH), false}, // the fourth
        {standZombie(0.0f, 12.0f, TOUGH), false},                                           // too near
        {standZombie(5.0f, 14.0f, TOUGH), false},                                           // beside its sight
    };
    mGame->wait(0.8f);
    // Three zombies hit have cost one round and not three.
    EXPECT_EQ(sentry->getTurretAmmo(), 11);
    // Exact equality also rules out a second hit on the same zombie.
    for (const auto& [zombie, hit] : cases)
        EXPECT_EQ(harmOf(zombie), hit ? sentry->getWeaponDamage() : 0) << zombie->getPosition().z;
}

TEST_F(Fighters, TheCrossReloadsASentryWheneverItIsLowAndAnEmptyOneKeepsNobodyAwake)
{
    map().mVirtualization = true;
    play("sentry_post");
    start();
    mGame->wait(0.5f);
    auto* sentry = actor<cActorTurret>(1);
    const auto* cross = actor<cActorTurretReloadTrigger>(2);
    EXPECT_EQ(sentry->getTurretAmmo(), 0);
    EXPECT_TRUE(cross->getActive());
    mGame->snapshot("sentry_folded");

    // Puts the car where the cross takes effect. It stays there to the end, which is what allows
    // the second refill without another visit.
    car().setMatrix({0.0f, 0.9f, 10.0f}, {});
    ASSERT_TRUE(mGame->waitUntil([&] { return sentry->getTurretAmmo() == 4; }, 2.0f));
    mGame->wait(0.1f);
    EXPECT_FALSE(cross->getActive());
    sentry->activate();
    // An active sentry keeps its surroundings from going to sleep. Once it has fired its four
    // rounds and gone inactive, the same query has to turn false.
    EXPECT_TRUE(world().mSleepers.isInNonVirtualArea(sentry->getPosition(), 1.0f));

    standZombie(-5.0f, 24.0f, TOUGH);
    // Firing the last round switches the sentry off, and the refill to 4 comes after that.
    ASSERT_TRUE(mGame->waitUntil([&] { return !sentry->getActive(); }, 2.5f));
    EXPECT_FALSE(world().mSleepers.isInNonVirtualArea(sentry->getPosition(), 1.0f));
    EXPECT_TRUE(mGame->waitUntil([&] { return sentry->getTurretAmmo() == 4; }, 2.0f));
}

// --- toll machines --------------------------------------------------------------------------------------------------

TEST_F(Fighters, AGuardingTankFiresOnlyWhenAttackedAndAScriptRemovesIt)
{
    play("toll_gate");
    start();
    auto* tank = actor<cActorAiVehicle>(1);
    const cEventJournal& journal = watchDestruction(tank);
    mGame->wait(3.0f);
    // Three seconds with the car in front of it bring no shot: guarding alone is no reason to
    // fire.
    EXPECT_EQ(tank->getAiState(), eAiState::ProtectArea);
    EXPECT_EQ(harmOf(&car()), 0);

    // One point of damage is enough, as it names the car as the attacker.
    tank->addDamage(1, {}, &car(), 0);
    ASSERT_TRUE(mGame->waitUntil([&] { return !all<cActorProjectile>().empty(); }, 2.5f));
    mGame->wait(0.3f);
    mGame->snapshot("toll_tank");
    EXPECT_TRUE(mGame->waitUntil([&] { return harmOf(&car()) > 0; }, 2.0f));

    drive(Gas);
    // The tank is looked up by its id each time, because the pointer from above must not be used
    // once it is gone.
    ASSERT_TRUE(mGame->waitUntil([&] { return !actor(1); }, 3.0f));
    mGame->wait(0.5f);
    EXPECT_EQ(journal.count("destroyed"), 1);
}

TEST_F(Fighters, ATanksRocketsHomeInOnItsEnemy)
{
    startOnRange();
    auto* tank = spawn<cActorAiVehicle>("tollTank", {0.0f, 0.0f, 18.0f});
    tank->setBulletType(eBulletTypes::Rocket);
    tank->setAttackInterval(0.5f);
    EXPECT_TRUE(mGame->waitUntil([&] { return harmOf(&car()) > 0; }, 3.0f));
    // Its own rockets must not hurt the tank that fires them.
    EXPECT_EQ(harmOf(tank), 0);
}

TEST_F(Fighters, ATurretThatDoesNotTrackShootsWhereItHappensToLook)
{
    startOnRange();
    auto* tank = spawn<cActorAiVehicle>("tollTank", {15.0f, 0.0f, 0.0f}); // it looks along -Z, past the car
    tank->setTrackAimPoint(false);
    tank->setAttackInterval(1.0f);
    ASSERT_TRUE(mGame->waitUntil([&] { return !all<cActorProjectile>().empty(); }, 2.0f));
    // A turret turned towards the car would carry its muzzle away from x = 15, so a shot that
    // starts there shows that it was not aimed.
    EXPECT_NEAR(all<cActorProjectile>().front()->mStartPosition.x, 15.0f, 0.1f);
}

TEST_F(Fighters, TheWinnerOfTwoTanksStaysWhereItWasPlaced)
{
    startOnRange();
    const vec3 place = {40.0f, 0.0f, 40.0f};
    auto* winner = spawn<cActorAiVehicle>("tollTank", place);
    auto* loser = spawn<cActorAiVehicle>("tollTank", place + Z_AXIS * 14.0f);
    // Changing sides makes the two tanks enemies; the other one's low health keeps the duel short.
    winner->setSide(eSide::Player);
    loser->setHealth(15);
    const cEventJournal& journal = watchDestruction(loser);

    ASSERT_TRUE(mGame->waitUntil([&] { return journal.count("destroyed") > 0; }, 8.0f));
    EXPECT_GT(harmOf(winner), 0);
    // Three more seconds give a second report of the same destruction, a late shot or a drive
    // after the fight time to show up.
    mGame->wait(3.0f);
    EXPECT_EQ(journal.count("destroyed"), 1);
    EXPECT_EQ(all<cActorAiVehicle>(), std::vector{winner});
    EXPECT_TRUE(all<cActorProjectile>().empty());
    EXPECT_EQ(winner->getAiState(), eAiState::Idle);
    EXPECT_LT(length(flat(winner->getPosition()) - place), 0.01f);
}

TEST_F(Fighters, ATankDrivesWhereItIsSentWhicheverWayItMustTurn)
{
    startOnRange();
    auto* tank = spawn<cActorAiVehicle>("tollTank", {60.0f, 0.0f, 60.0f});
    // Each leg starts where the last one ended. The first two lead on towards smaller z, bending
    // to either side, and the third lies back at larger z, so the tank has to come about.
    for (const vec3& goal : {vec3{58.0f, 0.0f, 45.0f}, vec3{61.0f, 0.0f, 30.0f}, vec3{70.0f, 0.0f, 45.0f}})
    {
        tank->goToTarget(goal);
        ASSERT_TRUE(mGame->waitUntil([&] { return tank->getAiState() == eAiState::Idle; }, 8.0f));
        EXPECT_LT(length(flat(tank->getPosition()) - goal), 2.0f);
    }
}

TEST_F(Fighters, OneThatTurnsBeforeDrivingStaysOnTheSpotUntilItFacesItsGoal)
{
    startOnRange();
    const vec3 place = {60.0f, 0.0f, 60.0f}, goal = place + X_AXIS * 10.0f;
    auto* tank = spawn<cActorAiVehicle>("tollTank", place);
    tank->setTurnBeforeDriving(true);
    tank->goToTarget(goal);
    // The comparison is exact, so the slightest shift ends the wait. By then the heading must be a
    // quarter turn, which is +X.
    ASSERT_TRUE(mGame->waitUntil([&] { return flat(tank->getPosition()) != place; }, 4.0f));
    EXPECT_NEAR(tank->getHeading(), HALF_PI, 0.01f);
}

TEST_F(Fighters, APatrolWaitsAtItsPointsAndEndsUnlessItLoops)
{
    startOnRange();
    for (const bool loop : {false, true})
    {
        // Both rounds share one range, so the two tanks are kept 120 apart.
        auto* tank = spawn<cActorAiVehicle>("tollTank", {loop ? 60.0f : -60.0f, 0.0f, 60.0f});
        // The points count from the tank and not from the world's origin: that is some 85 away,
        // yet the tank is already waiting at a point after 0.2 s.
        tank->addPatrolPoint({}, 0.3f);
        tank->addPatrolPoint({}, 0.3f);
        tank->setLoopPatrol(loop);
        tank->setAiState(eAiState::Patrol);
        mGame->wait(0.2f);
        EXPECT_EQ(tank->getAiState(), eAiState::WaitAtPatrolPoint);
        // Without the loop the tank must turn idle, so true is compared with false; with the loop
        // the wait must run out, so false is compared with true. Two waits of 0.3 s fit well into
        // the time allowed.
        EXPECT_NE(mGame->waitUntil([&] { return tank->getAiState() == eAiState::Idle; }, 1.2f), loop);
    }
}

TEST_F(Fighters, AnAttackerThatStaysOutOfSightIsForgottenAfterTwelveSeconds)
{
    startOnRange();
    auto* tank = spawn<cActorAiVehicle>("tollTank", {0.0f, 0.0f, 40.0f});
    tank->addDamage(1, {}, &car(), 0);
    // Longer frames make the long wait cheap: 12.5 s take 125 of them.
    mGame->setFrameTime(0.1f);
    mGame->wait(11.5f);
    // The limit is bracketed: still chasing at 11.5 s, idle at 12.5 s.
    EXPECT_EQ(tank->getAiState(), eAiState::Chase);
    mGame->wait(1.0f);
    EXPECT_EQ(tank->getAiState(), eAiState::Idle);
    EXPECT_EQ(harmOf(&car()), 0);
}

TEST_F(Fighters, AWardenShootsTheCarAndIsRunOver)
{
    startOnRange();
    auto* warden = spawn<cActorEnemySoldier>("warden", {0.0f, 0.0f, 15.0f});
    const cEventJournal& journal = watchDestruction(warden);
    EXPECT_TRUE(mGame->waitUntil([&] { return harmOf(&car()) > 0; }, 5.0f));
    mGame->snapshot("warden");

    drive(Gas);
    ASSERT_TRUE(mGame->waitUntil([&] { return journal.count("destroyed") > 0; }, 4.0f));
    // Leaves time for a second report before the count is checked.
    mGame->wait(1.0f);
    EXPECT_EQ(journal.count("destroyed"), 1);
    EXPECT_TRUE(all<cActorEnemySoldier>().empty());
    // The warden stood at z = 15, so the car has gone past him and was not stopped by the impact.
    EXPECT_GT(car().getPosition().z, 17.0f) << "it drives on";
}

// --- the convoy's gunner --------------------------------------------------------------------------------------------

TEST_F(Fighters, TheGunnerHitsOnlyTheNearestOnItsLineOfFireAtItsRate)
{
    startOnRange();
    auto* gun = spawn<cActorConvoyTurret>("convoyTurret", {5.0f, 1.0f, 5.0f});
    // This one is the closest, about 5.2 from the gun, but 54 degrees off its aim. The next is
    // 10.7 away and 21 degrees off and takes all the harm, while the last stands dead ahead at 15
    // and is spared.
    const cActorZombie* beside = standZombie(9.2f, 8.0f, TOUGH);
    const cActorZombie* nearest = standZombie(1.2f, 15.0f, TOUGH);
    const cActorZombie* behind = standZombie(5.0f, 20.0f, TOUGH);
    gun->setTurretTargetPos({5.0f, 0.0f, 12.0f});
    gun->setEngage(true);
    mGame->wait(0.5f + 1.5f); // half a turn, and ten shots
    gun->setEngage(false);
    mGame->wait(0.5f);

    // The tolerance is one shot of 500, so nine to eleven hits pass.
    EXPECT_NEAR(harmOf(nearest), 10 * 500, 500);
    EXPECT_EQ(harmOf(beside) + harmOf(behind), 0);

    // Taken after the gun has been disengaged for half a second, so that no late machine gun hit
    // is put down to the shotgun.
    const int harm = harmOf(nearest);
    gun->setWeaponType(eWeaponType::Shotgun);
    gun->setEngage(true);
    mGame->wait(0.5f);
    EXPECT_EQ(harmOf(nearest), harm) << "only the machine gun has bullets";
}

TEST_F(ConvoyGunner, RidesOnTheLeaderAndFiresWhereTheStickPoints)
{
    enterMission(2, 10);
    mGame->wait(0.5f);
    const sGuiVec2 stick = cRunningGame::middleOf(*hudWidget(256));
    mGame->tap(sGuiVec2{100.0f, 300.0f});
    mGame->wait(2.0f);

    const vec3 gun = everyone<cActorConvoyTurret>().at(0)->getPosition();
    // The gun sits about 4.1 from the leader's position, the length of an offset of 3.2 and 2.57.
    EXPECT_NEAR(length(gun - run().getPlayerVehicle(1)->GetPosition()), std::hypot(3.2f, 2.57f), 0.3f);
    // Eight zombies 45 degrees apart leave at most 22.5 degrees between the nearest one and
    // whatever direction the stick gives.
    for (int i = 0; i < 8; i++)
        run().spawnActorByTemplate("zombie_basic", flat(gun) + directionOf(float(i) * TWO_PI / 8.0f + 0.4f) * 12.0f);
    mGame->wait(0.1f);
    // Without a touch on the stick the gun must hold its fire, or the kill below would not be owed
    // to the stick.
    ASSERT_EQ(run().getKillCount(), 0);

    mGame->touch(THUMB, stick + sGuiVec2{40.0f, 0.0f});
    EXPECT_TRUE(mGame->waitUntil([&] { return run().getKillCount() > 0; }, 1.0f));
    mGame->snapshot("convoy_gunner");
}
