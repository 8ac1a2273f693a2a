/*
 * Checks the attacks peculiar to certain zombies and bosses, and what the game remembers of
 * bosses. Tests that measure the damage done by several kinds call begin() anew for each, so that
 * one kind's damage is not counted for the next. Typically an attacker is added on +Z, the test
 * waits for a state, a projectile or damage, and then measures speed, tilt or position. The last
 * two tests are about memory: health left in one run decides what stands in the next.
 */
#include "game/actors/explosives/cActorProjectile.h"
#include "game/actors/zombies/bosses/cActorZombieBossMother.h"
#include "game/actors/zombies/cActorRagdoll.h"
#include "game/actors/zombies/cActorZombieThrower.h"
#include "tests/game/actors/zombies/ZombieFixture.h"

namespace
{

using Specials = ZombieFixture;
using Bosses = ZombieFixture;

TEST_F(Specials, ChargersSprintAndRam)
{
    for (const auto& [kind, speed] : {std::pair{"heavy", 8.0f}, {"boss_charger", 10.0f}})
    {
        SCOPED_TRACE(kind);
        begin();
        cActorZombie* charger = add(kind, 0.0f, 19.0f);
        ASSERT_TRUE(mGame->waitUntil([&] { return charger->getAiState() == eAiState::AttackSpecial; }, 3.2f));
        EXPECT_EQ(charger->getMaxVelocity(), speed);

        ASSERT_TRUE(mGame->waitUntil([&] { return carDamage() > 0; }, 3.0f));
        // Equal, not more: a ram counts as a single blow. The car is pushed back towards -Z, and
        // the charger drops to walking speed.
        EXPECT_EQ(carDamage(), charger->getAttackDamage());
        EXPECT_LT(car().getBone()->getLinearVelocity().z(), -2.0f);
        EXPECT_LT(charger->getMaxVelocity(), 2.5f);
        mGame->wait(0.13f);
        mGame->snapshot(std::string("ram_") + kind);
        EXPECT_LT(upright(*charger, "body"), 0.9f) << "it puts its weight into it";
    }
}

TEST_F(Specials, ARunThatIsCutShortLeavesNoSpeedBehind)
{
    begin();
    cActorDestroyable* lure = spawn("crate", {40.0f, 1.0f, 40.0f});
    for (const char* kind : {"heavy", "exploding"})
    {
        cActorZombie* runner = add(kind, 0.0f, 19.0f);
        ASSERT_TRUE(mGame->waitUntil([&] { return runner->getAiState() == eAiState::AttackSpecial; }, 3.0f));
        // A new target breaks the run off. The speed is checked without a frame in between, so the
        // change of target itself must restore it.
        runner->setTargetBrain(lure);
        EXPECT_LE(runner->getMaxVelocity(), 2.5f) << kind;
        runner->remove();
    }
}

TEST_F(Specials, SpitAndBombsComeFromADistance)
{
    for (const auto& [kind, volley] : {std::pair{"corrosive", 1u}, {"mortar", 1u}, {"boss_corrosive", 5u}})
    {
        SCOPED_TRACE(kind);
        begin();
        const cActorZombie* shooter = add(kind, 0.0f, 19.0f);
        ASSERT_TRUE(mGame->waitUntil([&] { return !all<cActorProjectile>().empty(); }, 3.0f));
        EXPECT_EQ(all<cActorProjectile>().size(), volley);
        mGame->wait(0.6f);
        mGame->snapshot(std::string("shot_") + kind);
        EXPECT_TRUE(mGame->waitUntil([&] { return carDamage() > 0; }, 8.0f));
        // It set out at 19 and may have come no more than 4 closer, so the damage was done from
        // afar.
        EXPECT_GT(shooter->getPosition().z, 15.0f);
    }
}

TEST_F(Specials, WhoShootsStandsStill)
{
    for (const char* kind : {"corrosive", "mortar"})
    {
        SCOPED_TRACE(kind);
        begin();
        const cActorZombie* shooter = add(kind, 0.0f, 19.0f);
        ASSERT_TRUE(mGame->waitUntil([&] { return !all<cActorProjectile>().empty(); }, 3.0f));
        const vec3 place = shooter->getPosition();
        // The car shifts by just 1, too little for the shooter to walk after it.
        moveCar(0.0f, car().GetPosition().z - 1.0f);
        mGame->wait(0.1f);
        // The leg is looked at in each of 80 frames; 0.99 allows a tilt of about 8 degrees.
        for (int frame = 0; frame < 80; frame++, mGame->frame())
            ASSERT_GT(upright(*shooter, "l_leg"), 0.99f) << "after " << frame << " frames";
        EXPECT_LT(length(shooter->getPosition() - place), 0.1f) << "it doesn't follow every step";
    }
}

TEST_F(Bosses, TheSpitterHitsFromNearbyAndStopsACar)
{
    begin();
    const cActorZombie* boss = add("boss_corrosive", 0.0f, 7.0f);
    mGame->wait(4.0f);
    EXPECT_GE(carDamage(), 2 * boss->getAttackDamage());
    EXPECT_EQ(boss->getHealth(), boss->getMaxHealth()) << "none has burst on its own body";

    // rollAt() holds the speed for one frame, so it is repeated until the boss is hurt, for 60
    // frames at most.
    for (int i = 0; i < 60 && boss->getHealth() == boss->getMaxHealth(); i++)
        rollAt(15.0f);
    EXPECT_LT(boss->getHealth(), boss->getMaxHealth());
    EXPECT_LT(car().GetPosition().z, boss->getPosition().z);
}

TEST_F(Specials, AnExploderBlowsUpOnlyOnceItRuns)
{
    begin();
    cActorZombie* early = add("exploding", 3.0f, 10.0f);
    mGame->wait(1.0f);
    mGame->snapshot("warning");
    hurt(early, 1000);
    mGame->wait(0.1f);
    EXPECT_EQ(all<cActorRagdoll>().size(), 1u);
    EXPECT_EQ(carDamage(), 0);

    add("exploding", 0.0f, 19.0f);
    ASSERT_TRUE(mGame->waitUntil([&] { return all<cActorZombie>().empty(); }, 4.5f));
    mGame->wait(0.15f);
    mGame->snapshot("blast");
    EXPECT_GT(carDamage(), 0);
    // Still the one doll of the early death: a zombie that blows up leaves none.
    EXPECT_EQ(all<cActorRagdoll>().size(), 1u);
}

TEST_F(Specials, ThrowersFetchACrateAndHurlIt)
{
    for (const char* kind : {"thrower", "boss_thrower"})
    {
        SCOPED_TRACE(kind);
        begin();
        cActorDestroyable* crate = spawn("crate", {4.0f, 1.0f, 19.0f});
        auto* thrower = add<cActorZombieThrower>(kind, 0.0f, 26.0f);
        ASSERT_TRUE(mGame->waitUntil([&] { return thrower->getCarried() == crate; }, 5.0f));
        mGame->wait(0.8f);
        mGame->snapshot(std::string("carry_") + kind);
        // By now the crate is held overhead, higher than the thrower's whole box and within 0.5 of
        // its middle.
        EXPECT_GT(crate->getPosition().y, thrower->getBoxSize().y);
        EXPECT_LT(length(flat(crate->getPosition() - thrower->getPosition())), 0.5f);

        ASSERT_TRUE(mGame->waitUntil([&] { return crate->isThrown(); }, 4.0f));
        EXPECT_TRUE(mGame->waitUntil([&] { return carDamage() >= thrower->getAttackDamage(); }, 1.5f));
        EXPECT_TRUE(thrower->isAlive());
    }
}

TEST_F(Specials, AThrowerIsQuickAgainWhenItsCrateIsShotOutOfItsHands)
{
    begin();
    cActorDestroyable* crate = spawn("crate", {0.0f, 1.0f, 22.0f});
    auto* thrower = add<cActorZombieThrower>("thrower", 0.0f, 26.0f);
    const float free = thrower->getTurnSpeed();
    ASSERT_TRUE(mGame->waitUntil([&] { return thrower->getCarried(); }, 3.0f));
    EXPECT_LT(thrower->getTurnSpeed(), free);
    crate->setHealth(10);
    // 10 of damage against 10 of health destroys the crate while it is carried; the turn speed
    // must then return to exactly its old value.
    hurt(crate, 10);
    mGame->wait(0.2f);
    EXPECT_EQ(thrower->getTurnSpeed(), free);
}

TEST_F(Specials, AThrowerGivesUpWhatItGetsNoNearerTo)
{
    begin();
    const cActorDestroyable* crate = spawn("crate", {8.0f, 1.0f, 20.0f});
    mGame->wait(1.0f);
    cActorZombie* thrower = add("thrower", 0.0f, 20.0f);
    // Unable to walk, it gets no nearer, turns from the crate to the car within 2.5 s, and must
    // then leave the crate alone for a further 1.5 s.
    thrower->setMaxVelocity(0.0f);
    ASSERT_TRUE(mGame->waitUntil([&] { return thrower->getTarget() == crate; }, 1.0f));
    ASSERT_TRUE(mGame->waitUntil([&] { return thrower->getTarget() == &car(); }, 2.5f));
    EXPECT_FALSE(mGame->waitUntil([&] { return thrower->getTarget() == crate; }, 1.5f));
}

TEST_F(Specials, WhatAThrowerHoldsWhenItLeavesLandsOnTheGround)
{
    begin();
    cActorDestroyable* crate = spawn("crate", {0.0f, 1.0f, 22.0f});
    auto* thrower = add<cActorZombieThrower>("thrower", 0.0f, 26.0f);
    ASSERT_TRUE(mGame->waitUntil([&] { return thrower->getCarried(); }, 3.0f));
    mGame->wait(0.3f);
    thrower->removeFromWorld(); // as when it falls asleep
    mGame->wait(2.0f);
    EXPECT_FALSE(crate->isCarried());
    // A crate lying on ground at height 0 has its centre at half its own height.
    EXPECT_NEAR(crate->getPosition().y, 0.5f * crate->getBoxSize().y, 0.3f);
}

TEST_F(Bosses, TheBruteStopsTheCarAndKnocksItAway)
{
    begin();
    cActorZombie* boss = add("boss", 0.0f, 12.0f);
    // Short of z 6 the car is held at 15; beyond that it keeps whatever speed it has, so the boss
    // can stop it and throw it back. Holding 15 there would drive it on against the knock.
    for (int frame = 0; frame < 60 && boss->getHealth() == boss->getMaxHealth(); frame++)
        rollAt(car().GetPosition().z < 6.0f ? 15.0f : car().getBone()->getLinearVelocity().z());
    mGame->wait(0.3f);
    mGame->snapshot("boss");
    EXPECT_EQ(boss->getMaxHealth() - boss->getHealth(), 25) << "one crash, one bite";
    EXPECT_LT(car().GetPosition().z, boss->getPosition().z);

    EXPECT_EQ(carDamage(), boss->getAttackDamage());
    EXPECT_LT(car().getBone()->getLinearVelocity().z(), -3.0f);
}

TEST_F(Bosses, TheMotherSummonsHerRoundsAndThenComes)
{
    begin();
    auto* mother = add<cActorZombieBossMother>("mother", 0.0f, 20.0f);
    // Two rounds of three: the limit applies to a round, not to those alive, so the zombies go
    // from 1 to 4 and then to 7. The second round comes about 3 s after the first: not by 2.85,
    // but by 3.15.
    mother->setNumberOfSpawns(2);
    mother->setChildLimit(3);
    ASSERT_TRUE(mGame->waitUntil([&] { return all<cActorZombie>().size() == 4; }, 0.5f));
    mGame->wait(0.15f);
    mGame->snapshot("mother");
    const cActorZombie* child = all<cActorZombie>().back();
    EXPECT_LT(child->getWorldBoundingBoxCenter().y, child->getPosition().y - 0.5f) << "it is still rising";

    mGame->wait(2.7f);
    EXPECT_EQ(all<cActorZombie>().size(), 4u);
    mGame->wait(0.3f);
    EXPECT_EQ(all<cActorZombie>().size(), 7u);
    EXPECT_TRUE(mGame->waitUntil([&] { return mother->getPosition().z < 10.0f; }, 8.0f));
    EXPECT_EQ(mother->getNumberOfSpawns(), 0);
}

TEST_F(Bosses, HeHuntsOutOfSightAndGoesHomeWhenHeIsShakenOff)
{
    map().mVirtualization = true;
    // Not enter(), which would switch off the virtualization this test needs.
    play("graveyard");
    start();
    cActorZombie* boss = add("boss", 0.0f, 30.0f);
    boss->setTargetBrain(&car());
    // The half turn makes the car face -Z, away from the boss, who is then out of view.
    const auto flee = [&](float z) { car().setMatrix({0.0f, 1.0f, z}, quat(Y_AXIS, PI)); }; // the camera looks ahead
    flee(-5.0f);
    mGame->wait(3.0f);
    EXPECT_LT(boss->getPosition().z, 24.0f);
    EXPECT_EQ(boss->getState(), eActorState::InWorld);

    flee(-50.0f);
    mGame->wait(0.1f);
    // Shaken off, he leaves the world, and his place is again the one where he was added.
    EXPECT_NE(boss->getState(), eActorState::InWorld);
    EXPECT_NEAR(boss->getPosition().z, 30.0f, 0.1f);
}

TEST_F(Bosses, WoundsAndDeathsAreRememberedThroughTheSave)
{
    enter("lair");
    hurt(actor(1), 400);
    hurt(actor(2), 1000);
    mGame->leave(); // which saves

    boot();
    enter("lair");
    // 400 off 1000 leaves 600, and a tenth of the full 1000 comes on top.
    EXPECT_EQ(actor(1)->getHealth(), 700) << "a tenth has healed";
    EXPECT_FALSE(actor(2));
    EXPECT_TRUE(all<cActorRagdoll>().empty());

    // The healing has bounds: 10 + 100 would be 110 but is raised to 200, and 950 + 100 is held at
    // the full 1000.
    for (const auto& [left, next] : {std::pair{10, 200}, {950, 1000}})
    {
        userData().setActorValue(1, left);
        enter("lair");
        EXPECT_EQ(actor(1)->getHealth(), next);
    }
    hurt(actor(1), 1000);
    enter("lair");
    EXPECT_FALSE(actor(1));
}

TEST_F(Bosses, ThoseOfAnArenaKeepOutOfTheStory)
{
    userData().setActorValue(1, 500);
    map().mVirtualization = false;
    struct sArena : cGameWorldZoduzoruzi
    {
        using cGameWorldZoduzoruzi::cGameWorldZoduzoruzi;
        // While this is false, the saved 500 is not applied to the boss and the deaths here are
        // not kept.
        bool remembersActors() const override { return false; }
    };
    play<sArena>("lair");
    EXPECT_EQ(actor(1)->getHealth(), 1000);
    hurt(actor(1), 1000);
    hurt(actor(2), 1000);

    enter("lair");
    // The saved 500 plus a tenth of 1000, as if the arena had not taken place.
    EXPECT_EQ(actor(1)->getHealth(), 600);
    EXPECT_TRUE(actor(2));
}

} // namespace
