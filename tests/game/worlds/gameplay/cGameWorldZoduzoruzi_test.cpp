/*
 * Drives whole levels and checks what the world as a whole must keep to: which actors are awake,
 * what a restart leaves behind, which end of a run comes first, and that bad ground does not stop
 * play. The helpers look at the world from outside: sleepers() lists the actors put to sleep,
 * makeScreenTest() tells what the camera sees, and countBodies() and sCensus measure what exists.
 * Measurements are taken as a baseline before the action and compared after it, so each baseline
 * must be read once the level has come to rest.
 */
#include "engine/core/scalar.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/cRenderNodeCamera.h"
#include "game/actors/zombies/cActorZombie.h"
#include "tests/support/GameFixture.h"
#include "tests/support/sCensus.h"
#include "tests/support/tempFiles.h"

#include <btBulletDynamicsCommon.h>

#include <set>

namespace
{

class Run : public GameFixture
{
protected:
    void wreckCar() { car().addDamage(100000, car().getPosition(), nullptr, 0); }
    int countBodies() const { return world().mPhysicsWorld->getDynamicsWorld()->getNumCollisionObjects(); }

    std::set<cActor*> sleepers() const
    {
        std::set<cActor*> found;
        for (const auto& sleeper : world().mSleepers.getVirtualActors())
            if (dynamic_cast<cActorDestroyable*>(sleeper.actor.get())) // not the start's mark
                found.insert(sleeper.actor.get());
        return found;
    }
    /// By the camera's own rays, not by the planes that the world keeps.
    auto makeScreenTest() const
    {
        // The corners go round the screen in order, so each one and the next, with the last
        // leading back to the first, span one edge.
        constexpr vec2 CORNERS[] = {{0.0f, 0.0f}, {1.0f, 0.0f}, {1.0f, 1.0f}, {0.0f, 1.0f}};
        vec3 origin, middle;
        std::array<vec3, 4> rays, inwards;
        world().mView.getCamera().unproject(0.5f, 0.5f, origin, middle);
        for (int i = 0; i < 4; i++)
            world().mView.getCamera().unproject(CORNERS[i].x, CORNERS[i].y, origin, rays[i]);
        for (int i = 0; i < 4; i++)
        {
            // Two neighbouring corner rays span the plane through the eye and that edge. The cross
            // product may point either way, so its sign is taken from the middle ray, which lies
            // inside.
            const vec3 normal = normalized(cross(rays[i], rays[(i + 1) % 4]));
            inwards[i] = normal * std::copysign(1.0f, dot(normal, middle));
        }
        // The planes and the eye are copied, so the test holds for this camera position only and
        // must be made anew after each frame. A margin of 5 admits a point 3 metres outside an
        // edge, as -3 > -5, but not one 6 metres outside. Nothing limits the distance ahead.
        return [inwards, eye = world().mView.getCamera().getEyePos()](const vec3& point, float margin = 0.0f) {
            return std::ranges::all_of(inwards, [&](const vec3& side) { return dot(side, point - eye) > -margin; });
        };
    }
};

TEST_F(Run, OfThousandsOnlyThoseInViewAreAwakeAndNobodySeesThemComeOrGo)
{
    constexpr int LINKED_BOX = 1;
    constexpr int RISEN = 60;   // frames; the chase camera starts low, and sees the horizon
    constexpr float RIM = 5.0f; // metres beyond the screen's edge: a thing's size and its shadow

    for (const int camera : {1, 0})
    {
        SCOPED_TRACE(camera);
        config().setInt("CameraMode", camera);
        play("sleepy_plain");
        // Read before the first frame, while all 2500 are still asleep. The box that another
        // object is linked to is in the world from the start and not among them.
        const std::set<cActor*> everyone = sleepers();
        ASSERT_EQ(everyone.size(), 2500u);
        EXPECT_EQ(actor(LINKED_BOX)->getState(), eActorState::InWorld);
        // These references keep the actors alive to the end of the pass, because the sets hold
        // plain pointers that are followed again after the drive.
        const std::vector<shared_ptr<cActor>> kept(everyone.begin(), everyone.end());

        mGame->frame();
        EXPECT_LT(sleepers().size(), 2490u);
        // What has woken must be in view or within RIM of it; waking much more would waste the
        // work that sleeping saves.
        for (cActor* each : everyone)
            ASSERT_TRUE(each->getState() != eActorState::InWorld || makeScreenTest()(each->getPosition(), RIM));

        mGame->setFrameTime(1.0f / 30.0f);
        // 240 frames of a thirtieth are 8 seconds: 5 straight ahead and 3 in a left turn, which
        // sweeps the view sideways over new sleepers.
        for (int frame = 0; frame < 240; frame++)
        {
            // Refilled in each frame, so that hitting things on the way does not end the run.
            car().setHealth(1000);
            drive(frame < 150 ? Gas : Gas | Left);
            mGame->frame();
            const auto isOnScreen = makeScreenTest();
            size_t asleep = 0;
            for (const auto& sleeper : world().mSleepers.getVirtualActors())
            {
                // A place without an actor belongs to one that is awake, so only the filled ones
                // count as asleep.
                asleep += sleeper.actor != nullptr;
                // No margin here: a sleeper just beyond the edge is fine, but one on the screen
                // would be a gap that the player sees.
                ASSERT_FALSE(sleeper.actor && isOnScreen(sleeper.position)) << "frame " << frame;
            }
            ASSERT_TRUE(frame < RISEN || asleep > 2250) << asleep << " sleep in frame " << frame;
            if (frame == 149)
            {
                EXPECT_GT(car().GetPosition().z, -60.0f);
                mGame->snapshot("sleepers");
            }
        }

        const std::set<cActor*> asleep = sleepers();
        // Exactly one of the two must hold for each: asleep or in the world. Being both or neither
        // passes only for those destroyed on the way.
        for (cActor* each : everyone)
            EXPECT_TRUE(asleep.contains(each) != (each->getState() == eActorState::InWorld) ||
                        !static_cast<cActorDestroyable*>(each)->isAlive());
    }
}

TEST_F(Run, FiftyRestartsInMidActionLeaveNothingBehind)
{
    userData().unlockWeapon(0);
    userData().setCurrentWeapon(userData().getCurrentVehicle(), 0);
    play("brawl");
    mGame->setFrameTime(0.05f);
    mGame->wait(5.0f); // the day's banner
    const auto fight = [&](float seconds) {
        drive(Gas);
        mGame->wait(seconds);
        world().explosionOccured({.center = car().GetPosition() + Z_AXIS * 9.0f,
                                  .radius = 6.0f,
                                  .force = 300.0f,
                                  .damage = 100,
                                  .scorches = true});
        world().dropMoney(car().GetPosition() + Z_AXIS * 5.0f, 37, 1.0f);
        mGame->wait(0.2f);
        drive(Coast);
    };

    // The banner must be gone before these are read, or its parts would be missing from each later
    // count.
    const int bodies = countBodies();
    const sCensus census = sCensus::take();
    for (int round = 0; round < 50; round++)
    {
        SCOPED_TRACE(round);
        // Every tenth round lasts 3 seconds and ends in a wreck; the others last 0.7 to 1.5
        // seconds and are cut off by a pause. Restarts thus come at different points of the
        // action.
        fight(round % 10 == 0 ? 3.0f : 0.6f + 0.1f * float(round % 10));
        ASSERT_GT(world().getKillCount(), 0);
        // The fight must really have added something, or an equal census after the restart would
        // prove nothing.
        ASSERT_GT(sCensus::take().nodes, census.nodes);
        if (round % 10 == 0)
        {
            EXPECT_GT(car().GetPosition().z, -4.0f) << "in the house";
            wreckCar();
            ASSERT_TRUE(mGame->waitUntil([&] { return world().getPhase() == ePhase::Wrecked; }, 4.0f));
        }
        else
            world().pauseGame();

        world().restart();
        mGame->wait(0.2f);
        ASSERT_EQ(countBodies(), bodies);
        ASSERT_EQ(sCensus::take(), census);
        ASSERT_EQ(world().getKillCount() + world().getCollectedCoins(), 0);
        ASSERT_EQ(world().getPhase(), ePhase::WaitingForStart);
    }
}

TEST_F(Run, AWreckCountsBeforeAnEmptyTankAndThatBeforeDrowning)
{
    struct sCase
    {
        bool wrecked, dry;
        const char* title;
        ePhase outcome;
    };
    // The car is under water in all three cases, so each row takes away the cause that won in the
    // row before.
    constexpr sCase CASES[] = {
        {true, true, "WRECKED", ePhase::Wrecked},
        {false, true, "OUT OF FUEL", ePhase::Failed},
        {false, false, "OUT OF OXYGEN", ePhase::Failed},
    };
    mGame->setFrameTime(0.1f);
    for (const sCase& each : CASES)
    {
        SCOPED_TRACE(each.title);
        play("changing_yard");
        car().setMatrix({0.0f, -4.0f, 35.0f}, {});
        // Long enough for the air to run out while the run still waits for its start. All causes
        // then hold at once, and the first frame of play has to choose between them.
        mGame->wait(8.0f);
        if (each.dry)
            car().burnFuel(car().getFuel());
        if (each.wrecked)
            wreckCar();
        mGame->frame();
        ASSERT_EQ(world().getPhase(), ePhase::WaitingForStart) << "nothing ends a run that has not begun";

        start();
        // A success reported after the end has been decided must change neither the title nor the
        // outcome.
        world().missionSuccess(); // too late
        EXPECT_TRUE(mGame->shows(each.title));
        mGame->wait(2.8f);
        // The outcome is held back for a while: at 2.8 seconds it is still pending, at 3.2 it must
        // be there.
        EXPECT_EQ(world().getPhase(), ePhase::WaitingForResults);
        mGame->wait(0.4f);
        EXPECT_EQ(world().getPhase(), each.outcome);

        world().restart();
        start();
        mGame->frame();
        EXPECT_TRUE(world().isPlaying()) << "with a whole car, a full tank and fresh air";
    }
}

TEST_F(Run, ALevelWithoutUsableGroundIsPlayedOnNothing)
{
    const shared_ptr<cFile> level = cSingleton<cFileManager>::mSingleton->load(testLevel("brawl").c_str());
    // Built from pointer and size, because level data may contain zero bytes that would cut a
    // plain C string short.
    std::string bytes(level->getData(), level->getSize());
    const size_t terrain = bytes.find("HMAP");
    // If the tag were missing, the write below would go far outside the string.
    ASSERT_NE(terrain, bytes.npos);
    // One changed letter is enough to keep the tag from being recognised, and the file keeps its
    // length and all its offsets.
    bytes[terrain] = 'X';
    map().mLevel = writeFile("no_ground.lvl", bytes);

    play<cGameWorldZoduzoruzi>();
    start();
    mGame->wait(0.5f);
    EXPECT_LT(car().GetPosition().y, 0.0f) << "it falls";
    world().restart();
    mGame->wait(0.1f);
    mLog.take();
}

} // namespace
