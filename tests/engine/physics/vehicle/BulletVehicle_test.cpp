/*
 * Puts the game's cars through driving tests on a plain and compares them with measured reference
 * values, then checks tyre grip, wheel drawing and awkward situations one by one. sTestDrive
 * creates a car and lets it settle for 3 s; sRoadTest adds measurements of gear changes and
 * steering. Tests set throttle, brake or steering, let time pass with drive and read the car's
 * state. Settings stay until they are changed, so the order of the manoeuvres within a test
 * matters. BulletSimpleVehicle runs on the same test bed but is pushed by torque added from
 * outside.
 */
#include "engine/physics/vehicle/BulletSimpleVehicle.h"
#include "engine/physics/vehicle/BulletVehicle.h"
#include "tests/engine/physics/sSmallWorld.h"
#include "tests/support/sGameContent.h"

#include <btBulletDynamicsCommon.h>
#include <gtest/gtest.h>

using namespace Zelk;

namespace
{

constexpr float GRAVITY = -11.0f;
constexpr const char* GAME_CARS[] = {"vehicles/Buggy/buggy.xml", "vehicles/Pickup/pickup.xml",
                                     "vehicles/Tank/tank.xml"};

/// One of the game's cars on the plain.
template <class Vehicle>
struct sTestDrive
{
    explicit sTestDrive(const char* file) : car(&small.world)
    {
        car.create(file, btTransform(btQuaternion::getIdentity(), {0.0f, 1.2f, -300.0f}));
        drive(3.0f);
    }

    void drive(float seconds) { small.drive(car, seconds); }

    btVector3 position() const { return car.getMatrix().getOrigin(); }

    sGameContent content;
    // Has to stand before car, whose constructor takes the address of this world.
    sSmallWorld small{false, GRAVITY};
    Vehicle car;
};

struct sRoadTest : sTestDrive<BulletVehicle>
{
    using sTestDrive::sTestDrive;

    /// The wheels' spin at each change to the next gear.
    std::vector<float> shiftUp(float seconds)
    {
        std::vector<float> spins;
        for (int i = 0; i < std::lround(seconds * 100.0f); i++)
        {
            // The gear is compared across a single step of 0.01 s, so the recorded spin is at most
            // that far from the moment of the shift.
            const int gear = car.mEngine->getCurrentGear();
            drive(0.01f);
            // Leaving gear 0 or a gear below it is no upshift, and shifts down don't count either.
            if (gear > 0 && car.mEngine->getCurrentGear() > gear)
                spins.push_back(car.getDrivenWheelAngvel());
        }
        return spins;
    }

    /// How far to the left a second of steering takes the car.
    float steer(float angle)
    {
        const btTransform start = car.getMatrix();
        car.setSteerAngle(angle);
        drive(1.0f);
        car.setSteerAngle(0.0f);
        // The inverse of the start matrix expresses the new position in the car's axes at the
        // start, so the result doesn't depend on where the car was heading. With Y up and Z
        // forwards, +X is left.
        return (start.inverse() * position()).x();
    }
};

} // namespace

TEST(BulletVehicle, TheGamesCarsPassTheRoadTest)
{
    // Measured figures. The number of shifts is checked as well as their spins, so the buggy has
    // to change up exactly three times within the 16 s.
    const struct
    {
        const char* file;
        float restHeight;
        std::vector<float> shifts; // where the next gear pulls harder than this one
        float topSpeed, brakingDistance;
    } cars[] = {
        {"vehicles/Buggy/buggy.xml", 0.74f, {40.4f, 50.4f, 58.5f}, 27.5f, 39.0f},
        {"vehicles/Pickup/pickup.xml", 0.79f, {42.1f, 50.5f}, 25.5f, 24.0f},
        {"vehicles/Tank/tank.xml", 0.79f, {38.2f}, 16.1f, 12.0f},
    };
    std::printf("%-28s %5s %-17s %5s %6s %8s %6s %6s\n", "car", "rest", "spin at shifts", "top", "brake", "reverse",
                "left", "right");
    for (const auto& expected : cars)
    {
        sRoadTest test(expected.file);
        // The measurements below need a chassis, and a car whose file fails to load has none.
        ASSERT_TRUE(test.car.getChassis()) << expected.file;
        const float rest = test.position().y();

        test.car.setThrottle(1.0f);
        // Even at 27.5 units a second from the first moment, 16 s lead from z = -300 to 140, far
        // from the plain's end at 320.
        const std::vector<float> shifts = test.shiftUp(16.0f);
        const float top = test.car.getSignedVehicleSpeed();

        const float start = test.position().z();
        test.car.setThrottle(0.0f);
        test.car.setBrake(1.0f);
        // Stops at the first step without forward speed, so the distance holds no part of the
        // reversing that the same pedal brings about afterwards.
        while (test.car.getSignedVehicleSpeed() > 0.0f)
            test.drive(0.01f);
        const float braking = test.position().z() - start;
        test.drive(3.0f);
        const float reverse = test.car.getSignedVehicleSpeed();

        test.car.setBrake(0.0f);
        test.car.setThrottle(1.0f);
        // The car is still rolling backwards here. It needs these seconds to gain forward speed,
        // or the steering would be measured in reverse.
        test.drive(3.0f);
        const float left = test.steer(0.3f);
        test.drive(1.0f);
        const float right = test.steer(-0.3f);

        std::string spins;
        for (float spin : shifts)
            spins += std::to_string(spin).substr(0, 5) + ' ';
        // Printed before the checks, since ASSERT_EQ leaves the test on failure and the measured
        // row is most useful then.
        std::printf("%-28s %5.3f %-17s %5.1f %6.1f %8.1f %6.2f %6.2f\n", expected.file, rest, spins.c_str(), top,
                    braking, reverse, left, right);

        EXPECT_NEAR(rest, expected.restHeight, 0.02f);
        ASSERT_EQ(shifts.size(), expected.shifts.size());
        for (size_t i = 0; i < shifts.size(); i++)
            EXPECT_NEAR(shifts[i], expected.shifts[i], 0.3f);
        EXPECT_NEAR(top, expected.topSpeed, 1.0f);
        EXPECT_NEAR(braking, expected.brakingDistance, 4.0f);
        EXPECT_LT(reverse, -5.0f);
        EXPECT_GT(left, 2.0f);
        EXPECT_LT(right, -2.0f);
        EXPECT_GT(test.car.getMatrix().getBasis().getColumn(1).y(), 0.98f) << "it stands on its wheels";
    }
}

/// Square noses dig into every slope, and a car that stops at each hill is no fun.
TEST(BulletVehicle, TheGamesCarsCrossHills)
{
    for (const char* file : GAME_CARS)
    {
        sRoadTest test(file);
        // The samples change in place beneath the existing terrain body and stay inside the limits
        // of -1 and 1 given to setData. The quotient is the row, which runs along z: odd rows are
        // crests, even ones troughs, a climb of 1.8 over 10 units.
        for (size_t i = 0; i < test.small.heights.size(); i++)
            test.small.heights[i] = i / sSmallWorld::SIDE % 2 ? 0.9f : -0.9f; // ridges across the way, 20 metres apart
        // The ground has moved under the settled car. z = -290 is row 3, a crest at 0.9, so the
        // car is put down from above it.
        test.car.setMatrix(btTransform(btQuaternion::getIdentity(), {0.0f, 2.0f, -290.0f}));

        test.car.setThrottle(1.0f);
        test.drive(5.0f);
        float slowest = test.car.getSignedVehicleSpeed();
        for (int i = 0; i < 100; i++)
        {
            test.drive(0.1f);
            // Taken ten times a second over 10 s, so the slow moment before a crest can't fall
            // between two samples unnoticed.
            slowest = std::min(slowest, test.car.getSignedVehicleSpeed());
        }
        EXPECT_GT(slowest, 8.0f) << file;
    }
}

/// Players hardly ever leave the gas, least of all with the best engine.
TEST(BulletVehicle, TheGamesCarsTurnUnderFullPowerWithoutSpinning)
{
    for (const char* file : GAME_CARS)
    {
        sRoadTest test(file);
        // Half as much torque again as the car has by itself, the hardest case for tyres that have
        // to drive and corner at once.
        test.car.tuneSetTorqueMul(1.5f);
        test.car.setThrottle(1.0f);
        test.drive(2.0f);
        test.car.setSteerAngle(1.0f); // as far as it goes
        float slide = 0.0f;           // sideways, as part of the speed
        for (int i = 0; i < 30; i++)
        {
            test.drive(0.1f);
            const btVector3 velocity = test.car.getLinearVelocity();
            // The share of a unit velocity along the car's side axis is the sine of the slide
            // angle; 0.3 is about 17 degrees. The 2 s of throttle beforehand see to it that there
            // is a speed to normalize.
            slide = std::max(slide, std::abs(velocity.normalized().dot(test.car.getMatrix().getBasis().getColumn(0))));
        }
        EXPECT_LT(slide, 0.3f) << file;
        // Without this a car that scrubbed off its speed in the turn would pass as well.
        EXPECT_GT(test.car.getVehicleSpeedXZ(), 8.0f) << file;
    }
}

/// The game turns a car up again that leans to one side. One that lies flat on its roof would stay there for ever.
TEST(BulletVehicle, TheGamesCarsRollOffTheirRoofs)
{
    for (const char* file : GAME_CARS)
    {
        sRoadTest test(file);
        // A roll of 3 rad is about 172 degrees, which puts the up axis at cos 3 = -0.99. To reach
        // -0.85, about 148 degrees, the car has to roll some 24 degrees off its roof.
        test.car.setMatrix(btTransform(btQuaternion({0.0f, 0.0f, 1.0f}, 3.0f), {0.0f, 2.0f, 0.0f}));
        test.drive(4.0f);
        EXPECT_GT(test.car.getMatrix().getBasis().getColumn(1).y(), -0.85f) << file;
    }
}

TEST(BulletVehicle, ASlidingTyreLosesGrip)
{
    constexpr float BUGGY_SIDE_GRIP = 1.4f;
    // Up to a sideways speed of 0.5 the used share of the force grows in proportion, while the
    // grip already falls. At 0.3 that is 0.6 * 0.85 = 0.51 of the full force, at 0.5 and beyond 1
    // * 0.7.
    const struct
    {
        float slip, grip;
    } cases[] = {{0.2f, 1.0f}, {0.3f, 0.85f}, {0.5f, 0.7f}, {2.0f, 0.7f}};
    for (const auto& c : cases)
    {
        sTestDrive<BulletVehicle> test("vehicles/Buggy/buggy.xml");
        test.car.getChassis()->reset();
        test.car.getChassis()->setLinearVelocity({c.slip, 0.0f, 0.0f});
        // The car is updated without a world step, because Bullet clears the collected forces when
        // it steps and there would be nothing left to read.
        test.car.update(0.01f);
        const float used = std::min(c.slip / 0.5f, 1.0f);
        EXPECT_NEAR(test.car.getChassis()->getBody()->getTotalForce().x() / (-4.0f * 7000.0f * BUGGY_SIDE_GRIP),
                    used * c.grip, 0.01f)
            << "at a slip of " << c.slip;
    }
}

TEST(BulletVehicle, WheelsAreDrawnAsTheyRollAndSteer)
{
    sTestDrive<BulletVehicle> test("vehicles/Buggy/buggy.xml");
    test.car.setThrottle(1.0f);
    test.drive(1.0f);
    test.car.setSteerAngle(0.5f);
    // No step runs between setSteerAngle and the reading, so the drawn wheel has to follow a new
    // angle at once.
    const BulletWheel& front = test.car.mWheels[0];
    // The transpose of a rotation is its inverse. It brings the wheel's forward axis, column 1,
    // into the car's axes, where its angle is the steering alone.
    const btVector3 forward =
        test.car.getMatrix().getBasis().transpose() * front.getMatrixNoRoll().getBasis().getColumn(1);
    EXPECT_NEAR(std::atan2(forward.x(), forward.z()), 0.5f * front.mSteerFactor, 0.01f);

    const btMatrix3x3 before = front.getMatrix().getBasis();
    test.drive(0.01f);
    // The rotation between the two steps, in world axes. It can be set against forward, which is
    // in the car's axes, as the car still heads almost exactly along +Z.
    const btMatrix3x3 turn = front.getMatrix().getBasis() * before.transpose();
    const btVector3 top = turn * btVector3(0.0f, 1.0f, 0.0f);
    EXPECT_GT(front.mSpin, 5.0f);
    // A point at the top of a unit circle moves forwards by the sine of the angle turned, here
    // spin times 0.01 s. A wheel drawn rolling backwards would give the negative value.
    EXPECT_NEAR(top.dot(forward), std::sin(front.mSpin * 0.01f), 0.01f) << "the top of the wheel moves forwards";
    EXPECT_NEAR(front.getMatrix().getOrigin().y(), front.mRadius, 0.02f) << "it stands on the ground";
}

TEST(BulletVehicle, WithoutItsFileThereIsNoVehicle)
{
    sGameContent content;
    sSmallWorld small;
    BulletVehicle car(&small.world);
    // A failed create leaves the vehicle without a chassis. The two calls after it have to get by
    // without one, as the test would crash otherwise.
    car.create("vehicles/nothing.xml", btTransform::getIdentity());
    car.update(0.01f);
    car.addTorqueToWheels(100.0f);
    EXPECT_FALSE(car.getChassis());
}

TEST(BulletSimpleVehicle, ItRunsOnAddedTorqueAndSlipsForAWhile)
{
    sTestDrive<BulletSimpleVehicle> test("vehicles/Buggy/buggy.xml");
    ASSERT_TRUE(test.car.getChassis());
    const auto push = [&test](float seconds) {
        for (int i = 0; i < seconds * 100.0f; i++)
        {
            test.car.addTorqueToWheels(300.0f);
            test.drive(0.01f);
        }
    };
    push(2.0f);
    EXPECT_GT(test.car.getSignedVehicleSpeed(), 5.0f);

    // How much sideways speed the tyres take away within a moment.
    const auto hold = [&test] {
        // Replaces the whole velocity, forward speed included, so every measurement begins alike.
        // The result lies near 0 when the tyres hold nothing and near 3 when they stop the slide.
        test.car.getChassis()->setLinearVelocity({3.0f, 0.0f, 0.0f});
        test.drive(0.1f);
        return 3.0f - test.car.getLinearVelocity().x();
    };
    const float normal = hold();
    // The second call arrives while the first is still in effect. The grip has to return to normal
    // after the second that both last, not to the reduced value that the first one had set.
    test.car.slipEffect(1.0f, 0.1f);
    test.car.slipEffect(1.0f, 0.2f);
    EXPECT_LT(hold(), 0.5f * normal);
    test.drive(1.0f);
    EXPECT_NEAR(hold(), normal, 0.1f * normal);
    test.car.slipEffect(0.0f, 0.1f);
    test.drive(0.1f);
    EXPECT_GT(hold(), 0.9f * normal) << "no time at all is over at once";
}

TEST(BulletVehicle, WhatAWheelStandsOnMayVanishBetweenSteps)
{
    sRoadTest test(GAME_CARS[0]);
    const BulletWheel& wheel = test.car.mWheels[0];
    EXPECT_TRUE(wheel.mOnBareGround);

    // The crate's half edge is 0.5 and its centre lies 0.45 below the contact point, so its top
    // sticks out by 0.05 and the wheel meets it before the terrain. Mass 0 makes it static.
    auto crate = test.small.addCrate(wheel.mContactPoint - btVector3(0.0f, 0.45f, 0.0f), 0.0f);
    crate->setCollisionFiltering(eCollisionGroup::Scenery, eCollisionGroup::Everything);
    crate->getBody()->setUserPointer(&test); // as an actor marks its body
    test.drive(0.1f);
    // The body is destroyed with no step in between, so the wheel still reports a contact. What it
    // says about the ground must not need the body that is gone.
    crate.reset();
    EXPECT_TRUE(wheel.mContact);
    EXPECT_FALSE(wheel.mOnBareGround);

    test.drive(0.5f);
    EXPECT_TRUE(wheel.mOnBareGround);
}

TEST(BulletRigidBody, StaysOutOfAWorldThatIsNotReady)
{
    PhysicsWorld world;
    BulletShapeBox box;
    const float edges[] = {1.0f, 1.0f, 1.0f};
    box.init(btTransform::getIdentity(), edges, 1.0f);
    // The world has had no init. The body still has to keep its own matrix, and it is declared
    // last so that it goes before its shape and the world.
    BulletRigidBody body(&world);
    body.init(&box, btTransform::getIdentity());
    body.setMatrix(btTransform(btQuaternion::getIdentity(), {1.0f, 2.0f, 3.0f}));
    EXPECT_EQ(body.getMatrix().getOrigin().y(), 2.0f);
}
