/*
 * Drives each shipped car through the same set of manoeuvres and checks speed, heading, tilt and
 * wheels on the ground, mostly as bounds that must hold within a given time. The tests of Driving
 * run once per car; those of Aids use the buggy alone. A typical test takes the car out, parks or
 * drops it somewhere, sets the controls, and then either waits for a condition or keeps the worst
 * value seen over a stretch of frames. Controls stay as they were last set until drive is called
 * again, and takeOut, as well as park, puts them back to Coast.
 */
#include "engine/render/cRenderNodeCamera.h"
#include "game/actors/zombies/cActorZombie.h"
#include "tests/game/actors/player/ProvingGround.h"

/// What a player expects of each car as it is shipped.
class Driving : public ProvingGround, public testing::WithParamInterface<int>
{
protected:
    static constexpr int BEST_ENGINE = 4;

    void SetUp() override
    {
        // The packages are named before boot, which starts the game with them.
        mPackages = {"test_levels.obb"};
        boot();
    }
    // The speed is looked up in the car's own tuning curve, so the tests follow the shipped data
    // instead of fixed numbers.
    float topSpeed(int engineLevel) const
    {
        const cVehicleEngineTuning& engine = car().getVehicleData()->mEngineTuning;
        return engine.mTopSpeed.at(engine.getLevelFraction(engineLevel));
    }
    // The angle between where the nose points and where the car really moves. Wrapping matters
    // near the half turn: a heading of 3.1 and a course of -3.1 differ by 6.2, which wraps to
    // about 0.08.
    float slideAngle() const
    {
        return std::abs(wrapAngle(heading() - headingOf(toEngine(physics().getLinearVelocity()))));
    }
};
// The bare 1 is PICKUP, which is protected in ProvingGround and so cannot be named out here.
INSTANTIATE_TEST_SUITE_P(Cars, Driving, testing::Values(int(eVehicleID::Buggy), 1, int(eVehicleID::Tank)));

TEST_P(Driving, PullsAwayAtOnceReachesWhatTheGaragePromisesStopsAndBacksUp)
{
    for (const int engine : {0, BEST_ENGINE})
    {
        SCOPED_TRACE(engine);
        takeOut(GetParam(), engine);
        EXPECT_EQ(physics().getWheelsOnGround(), 4);
        EXPECT_LT(car().getSpeed(), 0.3f);

        drive(Gas);
        mGame->wait(0.5f);
        EXPECT_GT(car().getSpeed(), 2.5f);
        mGame->wait(4.5f);
        EXPECT_NEAR(car().getSpeed(), topSpeed(engine), 0.07f * topSpeed(engine));
        EXPECT_NEAR(heading(), 0.0f, 0.05f);

        drive(Brake);
        EXPECT_TRUE(mGame->waitUntil([&] { return physics().getSignedVehicleSpeed() < 0.0f; }, 2.0f));
        mGame->wait(1.0f);
        EXPECT_LT(physics().getSignedVehicleSpeed(), -3.0f);
    }
}

TEST_P(Driving, TurnsAtFullSpeedWithoutRollingOrSpinningAndRunsStraightWhenLetGo)
{
    takeOut(GetParam(), BEST_ENGINE);
    drive(Gas);
    mGame->wait(4.0f);

    for (const auto& [key, side] : {std::pair{Left, 1.0f}, {Right, -1.0f}})
    {
        drive(Gas | key);
        // The turn to the right gets more time because the car is still swinging left at that
        // moment and has to lose that spin first.
        EXPECT_TRUE(mGame->waitUntil([&] { return side * yawRate() > 0.5f; }, key == Left ? 0.3f : 0.8f));
        float tilt = 1.0f, slide = 0.0f;
        // Keeps the worst of each over the whole turn, so a short wobble or skid counts even if
        // the car has recovered by the end.
        during(2.5f, [&] { tilt = std::min(tilt, uprightness()), slide = std::max(slide, slideAngle()); });
        EXPECT_GT(tilt, 0.95f);
        EXPECT_LT(slide, 0.6f);
        EXPECT_GT(side * yawRate(), 1.0f);
        EXPECT_GT(car().getSpeed(), 0.5f * topSpeed(BEST_ENGINE));
    }

    drive(Gas);
    mGame->wait(0.9f);
    EXPECT_NEAR(yawRate(), 0.0f, 0.1f);
}

TEST_P(Driving, TheStickTakesItWhereItPoints)
{
    userData().setCurrentControlScheme(eControlScheme::Pad);
    takeOut(GetParam(), BEST_ENGINE);
    park({});
    const vec2 stick = userData().getControlButtonPosition(eControlScheme::Pad, eControlButtons::Left);
    drive(Gas);

    for (const float bearing : {0.0f, HALF_PI, -0.4f, PI})
    {
        // The thumb rests 80 units from the middle of the stick. The heading expected below is the
        // bearing plus a fixed angle: bearing 0 gives about 1.06, and PI gives about 4.20, which
        // wrapAngle treats as the same direction as -2.08.
        const sGuiVec2 thumb = {stick.x + 80.0f * std::cos(bearing), stick.y + 80.0f * std::sin(bearing)};
        mGame->touch(0, world().getHudRoot()->convertToWorldSpace(thumb));
        float tilt = 1.0f;
        during(3.5f, [&] { tilt = std::min(tilt, uprightness()); });
        mGame->lift(0);
        EXPECT_NEAR(wrapAngle(heading() - (bearing + HALF_PI - 0.51f)), 0.0f, 0.25f) << bearing;
        EXPECT_GT(tilt, 0.95f);
    }
}

TEST_P(Driving, LandsAJumpAndDrivesOn)
{
    takeOut(GetParam(), BEST_ENGINE);
    for (const float offCentre : {0.0f, 2.9f}) // the second with one side only
    {
        SCOPED_TRACE(offCentre);
        // Begins 50 before the ramp, for a run-up. The wait below ends 6 past the ramp's position,
        // where the car must still be in the air at least partly.
        park(RAMP + vec3{offCentre, 0.0f, -50.0f});
        drive(Gas);
        ASSERT_TRUE(mGame->waitUntil([&] { return car().getPosition().z > RAMP.z + 6.0f; }, 6.0f));
        EXPECT_LT(physics().getWheelsOnGround(), 4);
        EXPECT_GT(car().getPosition().y, offCentre ? 1.2f : 2.0f);
        if (!offCentre)
            mGame->snapshot("jump" + std::to_string(GetParam()));

        float tilt = 1.0f;
        during(2.5f, [&] { tilt = std::min(tilt, uprightness()); });
        // An uprightness of 0 means lying on the side. A jump off one side may tip the car almost
        // that far, as long as it is back on four wheels and at speed when the stretch ends.
        EXPECT_GT(tilt, offCentre ? 0.0f : 0.7f);
        EXPECT_EQ(physics().getWheelsOnGround(), 4);
        EXPECT_GT(car().getSpeed(), 0.7f * topSpeed(BEST_ENGINE));
    }
}

TEST_P(Driving, GetsOverARampFromBehind)
{
    takeOut(GetParam());
    // Starts beyond the ramp and faces back towards smaller z, hence the comparison with RAMP.z -
    // 10 below.
    park(RAMP + Z_AXIS * 20.0f, PI);
    drive(Gas);
    EXPECT_TRUE(mGame->waitUntil([&] { return car().getPosition().z < RAMP.z - 10.0f; }, 4.0f));
}

TEST_P(Driving, IsNeitherStoppedNorThrownByWhatIsLightOrLow)
{
    takeOut(GetParam());
    vec3 lane = PLAIN;
    for (const char* thing : {"fence", "goal_mouth", "sentry"})
    {
        SCOPED_TRACE(thing);
        // Each thing gets a lane of its own, at x = -20, -40 and -60, so what is left of the last
        // one is not in the way.
        lane.x -= 20.0f;
        park(lane);
        spawn(thing, lane + Z_AXIS * 40.0f);
        drive(Gas);
        ASSERT_TRUE(mGame->waitUntil([&] { return car().getPosition().z > lane.z + 30.0f; }, 5.0f));
        // Taken 10 before the thing, so that the slowest speed during the crossing is compared
        // with the speed just before it.
        const float speed = car().getSpeed();
        float slowest = speed, tilt = 1.0f;
        during(1.5f, [&] { slowest = std::min(slowest, car().getSpeed()), tilt = std::min(tilt, uprightness()); });
        EXPECT_GT(slowest, 0.6f * speed);
        EXPECT_GT(tilt, 0.9f);
    }
}

TEST_P(Driving, BacksAwayFromAWallOrScrapesAlongIt)
{
    takeOut(GetParam(), BEST_ENGINE);
    park(WALL - Z_AXIS * 40.0f);
    drive(Gas);
    ASSERT_TRUE(mGame->waitUntil([&] { return car().getPosition().z > WALL.z - 6.0f; }, 5.0f));
    mGame->wait(0.5f);
    // These two are asserted because the rest makes sense only if the car was really stopped on
    // the near side of the wall.
    ASSERT_LT(car().getSpeed(), 5.0f); // and would now slide along it
    ASSERT_LT(car().getPosition().z, WALL.z);
    EXPECT_GT(uprightness(), 0.9f);

    const vec3 stuckAt = car().getPosition();
    drive(Brake);
    EXPECT_TRUE(mGame->waitUntil([&] { return length(car().getPosition() - stuckAt) > 3.0f; }, 2.5f));

    park(WALL + vec3{-19.0f, 0.0f, -8.0f}, 1.1f); // at a much steeper angle a corner digs in, and it must back off
    drive(Gas);
    // The place where the car stopped head-on serves as the measure of contact, less 0.7 because
    // it now comes in at an angle.
    ASSERT_TRUE(mGame->waitUntil([&] { return car().getPosition().z > stuckAt.z - 0.7f; }, 3.0f));
    mGame->wait(0.2f); // into it
    drive(Gas | Left);
    // A heading of HALF_PI runs along x, so beyond it the nose has turned from the wall; the speed
    // shows that the car is moving and not just pivoting.
    EXPECT_TRUE(mGame->waitUntil([&] { return heading() > HALF_PI && car().getSpeed() > 5.0f; }, 3.0f));
}

TEST_P(Driving, BacksAwayFromAWallThatItHasRearedUpAgainst)
{
    takeOut(GetParam());
    // Turned by -1.5 about x the nose points almost straight up, close before the wall. The car
    // has to be still leaning after two seconds of gas, or backing away would prove nothing.
    drop(WALL + vec3{0.0f, 2.5f, -2.2f}, quat(X_AXIS, -1.5f));
    drive(Gas);
    mGame->wait(2.0f);
    ASSERT_LT(uprightness(), 0.7f);
    drive(Brake);
    EXPECT_TRUE(mGame->waitUntil([&] { return uprightness() > 0.94f; }, 3.0f));
}

TEST_P(Driving, GetsBackOnItsWheels)
{
    takeOut(GetParam());
    // One car goes through all 32 falls, two settings times four compass points times four poses,
    // and damage must not add up and end it.
    car().makeInvulnerable();
    for (const bool surrounded : {false, true})
        for (const float compass : {0.0f, HALF_PI, PI, -HALF_PI})
            for (const auto& [name, fall] : {std::pair{"rearing", quat(X_AXIS, -0.9f)},
                                             {"on its side", quat(Z_AXIS, HALF_PI)},
                                             {"on its roof", quat(Z_AXIS, PI)},
                                             {"on its nose", quat(X_AXIS, HALF_PI)}})
            {
                // The fall is applied first and the compass turn after it, so each pose is the
                // same for the car and only the direction on the plain changes.
                drop(PLAIN + Y_AXIS * 2.2f, quat(Y_AXIS, compass) * fall);
                // Ten zombies, a tenth of a full turn apart, stand in a ring of radius 2.8 around
                // the car.
                for (int i = 0; surrounded && i < 10; i++)
                    spawn("zombie_heavy", PLAIN + directionOf(0.2f * PI * float(i)) * 2.8f);
                drive(Gas);
                // Both are needed: wheels can touch while the car leans, and 0.94 allows a tilt of
                // about 20 degrees.
                const auto standing = [&] { return physics().getWheelsOnGround() == 4 && uprightness() > 0.94f; };
                EXPECT_TRUE(mGame->waitUntil(standing, 3.0f))
                    << name << ", heading " << compass << (surrounded ? ", among zombies" : "");
                for (cActorZombie* zombie : all<cActorZombie>())
                    zombie->removeFromWorld();
            }
}

/// Some frames have one step of the physics and some have two, in an order that depends on when the first began.
TEST_P(Driving, KeepsItsTopSpeedAndItsFeetHoweverFramesAndStepsMeet)
{
    for (const float rate : {20.0f, 60.0f, 144.0f})
        for (int phase = 0; phase < 5; phase++)
        {
            SCOPED_TRACE(testing::Message() << rate << " frames a second, phase " << phase);
            takeOut(GetParam());
            // A single frame of odd length shifts the point within a physics step at which the
            // later frames fall. It runs from 16.7 ms in phase 0 to about 29.9 ms in phase 4.
            mGame->setFrameTime(1.0f / 60.0f + 0.0033f * float(phase));
            mGame->frame();
            mGame->setFrameTime(1.0f / rate);

            drive(Gas);
            mGame->wait(6.0f);
            EXPECT_NEAR(car().getSpeed(), topSpeed(0), 0.05f * topSpeed(0));

            drop(PLAIN + Y_AXIS * 1.4f, quat(Z_AXIS, HALF_PI));
            EXPECT_TRUE(mGame->waitUntil([&] { return uprightness() > 0.94f; }, 3.0f));
            // Put back so that takeOut settles the next car under the same frames each time.
            mGame->setFrameTime(1.0f / 60.0f);
        }
}

using Aids = ProvingGround;

TEST_F(Aids, ACarThatIsLeftInGearStaysWhereItStops)
{
    takeOut(eVehicleID::Buggy);
    for (const int pedal : {Gas, Brake})
    {
        drive(pedal);
        mGame->wait(0.1f);
        drive(Coast);
        // Long enough for a car that merely creeps on to be told from one that stands still.
        mGame->wait(8.0f);
        EXPECT_LT(car().getSpeed(), 0.05f) << pedal;
    }
}

TEST_F(Aids, NitroPushesWaterDragsAndTheAbyssGivesBack)
{
    takeOut(eVehicleID::Buggy);
    car().setNitroTime(1.0f);
    // Just outlasts the one second of nitro. The controls are at Coast, so the speed comes from
    // the nitro alone and must drop again in the following half second.
    mGame->wait(1.1f);
    const float pushed = car().getSpeed();
    EXPECT_GT(pushed, 6.0f);
    mGame->wait(0.5f);
    EXPECT_LT(car().getSpeed(), pushed);

    // Put far below the ground, the car must be returned at the same x and z, at rest height.
    drop({30.0f, -15.0f, 40.0f}, {});
    mGame->wait(1.5f);
    EXPECT_LT(length(car().getPosition() - vec3{30.0f, 0.8f, 40.0f}), 0.3f);

    park(LAKE - Y_AXIS * 1.5f);
    drive(Gas);
    mGame->wait(2.5f);
    EXPECT_TRUE(car().isUnderWater());
    // Bounded on both sides: the water must slow the car without holding it fast.
    EXPECT_LT(car().getSpeed(), 9.0f);
    EXPECT_GT(car().getSpeed(), 2.0f);
}

/// A frame has one step of the physics or two, or none at all. The eye must not be able to tell.
TEST_F(Aids, CarAndGroundMoveEvenlyOnTheScreenAtAnyFrameRate)
{
    takeOut(eVehicleID::Buggy);
    const auto onScreen = [&](const vec3& point) {
        vec2 at;
        world().mView.getCamera().project(point, at.x, at.y);
        return at;
    };

    for (const float rate : {60.0f, 120.0f, 30.0f})
        for (const int steering : {Coast, Left})
        {
            mGame->setFrameTime(1.0f / rate);
            park(PLAIN);
            drive(Gas | steering);
            mGame->wait(5.0f);

            // A point fixed on the ground ahead of the car. It travels over the screen as the
            // camera follows, while the car itself should stay almost in place.
            const vec3 stone = flat(car().getPosition() + axis(2) * 3.0f);
            std::vector<vec2> stones, cars;
            for (int frame = 0; frame < 10; frame++)
            {
                mGame->frame();
                stones.push_back(onScreen(stone));
                cars.push_back(onScreen(car().getPosition()));
            }
            for (size_t i = 2; i < stones.size(); i++)
            {
                SCOPED_TRACE(testing::Message() << rate << " frames a second, steering " << steering);
                const vec2 step = stones[i] - stones[i - 1], before = stones[i - 1] - stones[i - 2];
                // If the stone moves 10 units in a frame, its next step may differ by less than
                // 1.2 and the car may shift by less than 1. A frame in which the ground stood
                // still gives a step of zero, and that fails, since no length is below zero.
                EXPECT_LT(length(step - before), 0.12f * length(step));
                EXPECT_LT(length(cars[i] - cars[i - 1]), 0.1f * length(step));
            }
        }
}
