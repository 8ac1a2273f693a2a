/*
 * Follows people who are not to be fought: a survivor who leaves his hideout and gets into the
 * car, a bystander who strolls about in his box, and two figures for the menu. The rescue tests
 * move or turn the car to call the survivor out, send him back or take him in, and count his
 * rescue event. That counter hangs on an actor of the current world, so it is set up after play()
 * or restart() and before start().
 */
#include "game/actors/people/cActorMenuBenchSitter.h"
#include "game/actors/people/cActorMenuNpc.h"
#include "game/actors/people/cActorRescue.h"
#include "game/actors/people/cActorRescueNpc.h"
#include "game/actors/zombies/cActorRagdoll.h"
#include "tests/game/actors/zombies/ZombieFixture.h"
#include "tests/game/level/objects/scenery.h"

namespace
{

using People = ZombieFixture;

TEST_F(People, ASurvivorComesOutWhenItIsSafeAndIsRescuedOnce)
{
    map().mVirtualization = false;
    play("hideout");
    // Without ammunition the car cannot shoot the zombie whose presence has to keep the survivor
    // inside.
    car().dropAmmo();
    // Kept as a reference because the counter goes on counting; a copy would stay at its first
    // value and the waits below would never end early.
    const int& rescued = cEventCounter::on(actor<cActorRescue>(1)->mRescuedEvent, world());
    cActorZombie* zombie = add("basic", 8.0f, 16.0f);
    start();
    mGame->wait(1.0f);
    mGame->snapshot("rescue_red");
    EXPECT_TRUE(all<cActorRescueNpc>().empty());

    zombie->remove();
    mGame->wait(3.5f);
    mGame->snapshot("rescue_green");
    ASSERT_EQ(all<cActorRescueNpc>().size(), 1u);
    EXPECT_NEAR(all<cActorRescueNpc>()[0]->getPosition().z, 12.3f, 0.5f);

    // The car leaves while he is on his way. He has to be gone without counting as rescued, and
    // come out again once the car is back.
    moveCar(0.0f, -20.0f);
    EXPECT_TRUE(mGame->waitUntil([&] { return all<cActorRescueNpc>().empty(); }, 3.0f)) << "he runs home";
    EXPECT_EQ(rescued, 0);

    moveCar(0.0f, 8.0f);
    EXPECT_TRUE(mGame->waitUntil([&] { return rescued > 0; }, 6.0f));
    // Time for a second rescue to be counted by mistake.
    mGame->wait(1.0f);
    EXPECT_EQ(rescued, 1);
    EXPECT_TRUE(all<cActorRescueNpc>().empty());
}

TEST_F(People, ASurvivorComesToACarThatTurnsItsBackOnHim)
{
    map().mVirtualization = true;
    play("hideout");
    const int& rescued = cEventCounter::on(actor<cActorRescue>(1)->mRescuedEvent, world());
    car().setMatrix({0.0f, 1.0f, 8.0f}, quat(Y_AXIS, PI)); // the camera sees nothing of him
    start();
    EXPECT_TRUE(mGame->waitUntil([&] { return rescued > 0; }, 8.0f));
}

TEST_F(People, ASurvivorWhoIsCaughtInABlastIsNoKill)
{
    enter("hideout");
    moveCar(0.0f, 8.0f);
    start();
    ASSERT_TRUE(mGame->waitUntil([&] { return !all<cActorRescueNpc>().empty(); }, 2.0f));
    // Centred on the survivor, with a radius of 2. One ragdoll shows that he died of it, which
    // makes the kill count of 0 mean something.
    world().explosionOccured({.center = all<cActorRescueNpc>()[0]->getPosition(),
                              .radius = 2.0f,
                              .force = 100.0f,
                              .damage = 1000,
                              .spares = eSpared::OwnCar});
    mGame->wait(0.2f);
    EXPECT_EQ(all<cActorRagdoll>().size(), 1u);
    EXPECT_EQ(world().getKillCount(), 0);
}

TEST_F(People, ASurvivorGetsIntoEveryCarFromEverySide)
{
    // Has to happen before boot(), which brings the game up with the packages left in the list.
    std::erase(mPackages, "test_records.obb");
    boot();
    for (const int vehicle : {0, 1, 3})
    {
        userData().unlockVehicle(vehicle);
        userData().setCurrentVehicle(vehicle);
        play("hideout");
        for (int eighth = 0; eighth < 8; eighth++)
        {
            // A restart replaces the actors, so the counter is attached to the new hideout each
            // time.
            world().restart();
            const int& rescued = cEventCounter::on(actor<cActorRescue>(1)->mRescuedEvent, world());
            // Eighths of a turn: 2 gives 90 degrees, 4 turns the car right round.
            car().setMatrix({0.0f, 1.0f, 12.0f}, quat(Y_AXIS, float(eighth) * PI / 4.0f));
            start();
            EXPECT_TRUE(mGame->waitUntil([&] { return rescued > 0; }, 5.0f)) << vehicle << ", turned " << eighth;
        }
    }
}

TEST_F(People, ABystanderWhoIsPushedAwayStrollsBackIntoHisBox)
{
    enter("hideout");
    moveCar(-25.0f, 5.0f);
    start();
    cActorZombie* farmer = actor<cActorZombie>(2);
    // The push of 12 takes him well outside his box, which reaches no more than 4.8 to either side
    // of x = -25.
    farmer->setPosition(farmer->getPosition() + X_AXIS * 12.0f);
    mGame->setFrameTime(0.05f);
    mGame->wait(20.0f);
    // He has had 20 s to return; now his place is checked once a second for 20 more, as a single
    // look could catch him just passing through.
    for (int second = 0; second < 20; second++, mGame->wait(1.0f))
    {
        EXPECT_NEAR(farmer->getPosition().x, -25.0f, 4.8f);
        EXPECT_NEAR(farmer->getPosition().z, 20.0f, 2.8f);
    }
    EXPECT_FALSE(farmer->getTarget());
}

TEST_F(People, ABystanderWhoStandsBreathes)
{
    enter("hideout");
    moveCar(-25.0f, 5.0f);
    const cActorZombie* farmer = actor<cActorZombie>(2);
    // Waiting for a stroll first makes sure that the idle state is a pause on his round and not
    // the one he started in.
    ASSERT_TRUE(mGame->waitUntil([&] { return farmer->getAiState() == eAiState::Wander; }, 1.0f));
    ASSERT_TRUE(mGame->waitUntil([&] { return farmer->getAiState() == eAiState::Idle; }, 20.0f));
    mGame->wait(0.1f);
    const float arm = upright(*farmer, "l_arm");
    EXPECT_GT(upright(*farmer, "l_leg"), 0.99f);
    mGame->wait(1.0f);
    // The leg was upright at the start of the pause, so he stands; the arm has to have moved a
    // second later, so he is not frozen.
    EXPECT_GT(std::abs(upright(*farmer, "l_arm") - arm), 0.01f);
}

TEST_F(People, AMenuWalkerKeepsHisFeetOnTheGroundAndLeavesAtTheEnd)
{
    enter("hideout");
    auto* walker = new cActorMenuNpc;
    walker->setRenderModelFilename("models/Npc/doctor.h3d");
    walker->setAnimFile("models/Npc/anim_npc.json");
    walker->setWanderParams({-4.0f, 1.0f, 8.0f}, {5.0f, 1.0f, 8.0f}, 3.0f, 0.0f);
    world().addActor(walker);

    mGame->wait(2.9f);
    // The 9 units from -4 to 5 take 3 s, so after 2.9 s he is at -4 + 8.7 = 4.7, and at 3.1 s he
    // has left the world.
    EXPECT_NEAR(walker->getPosition().x, 4.7f, 0.06f);
    EXPECT_NEAR(walker->getPosition().y, 0.5f * walker->getBoxSize().y, 0.05f);
    mGame->wait(0.2f);
    EXPECT_TRUE(all<cActorMenuNpc>().empty());
}

TEST_F(People, TheSitterHasAClipForEveryGesture)
{
    enter("hideout");
    auto* sitter = spawn<cActorMenuBenchSitter>("benchSitter", {5.0f, 1.0f, 5.0f});
    // Feeding the time in by hand passes 420 s without playing them. An empty log then stands for
    // a clip found each time.
    for (int gesture = 0; gesture < 40; gesture++)
        sitter->update(10.5f);
    EXPECT_EQ(mLog.take(), "");
}

} // namespace
