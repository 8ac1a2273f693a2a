/*
 * Drives a simulated buggy over flat ground and judges it by what can be measured: gears, wheel
 * slip, shifting load, steering and reverse. Each vehicle test builds its own sSimulation, which
 * lets the car settle for 3 s, then sets pedals or parts directly and lets time pass. World and
 * car advance in turn through sSmallWorld::drive, 100 times a second. The last test needs no world
 * and checks the tyre formula by its numbers.
 */
#include "engine/physics/drivetrain/BulletVehicleSim.h"

#include "tests/engine/physics/sSmallWorld.h"
#include "tests/support/sGameContent.h"

#include <btBulletDynamicsCommon.h>
#include <gtest/gtest.h>

using namespace Zelk;

namespace
{

/// The simulated buggy on the plain. Wheels 0 and 1 are in front, 2 and 3 are driven; the even ones are on the left.
struct sSimulation
{
    sSimulation()
    {
        // The plain reaches from z = -320 to 320, so a start near one end leaves about 600 units
        // to accelerate along +Z.
        const btTransform start(btQuaternion::getIdentity(), {0.0f, 1.2f, -300.0f});
        EXPECT_TRUE(car.create("vehicles/Buggy/buggy_sim.xml", &small.world, start));
        drive(3.0f);
    }

    void drive(float seconds) { small.drive(car, seconds); }

    // The angle of the car's forward axis from +Z in radians, growing towards +X, which is the
    // car's left.
    float heading() const
    {
        const btVector3 forward = car.getMatrix().getBasis().getColumn(2);
        return std::atan2(forward.x(), forward.z());
    }

    sGameContent content;
    // Declared before the car, so that the car is destroyed while its world still exists.
    sSmallWorld small{false, -11.0f};
    BulletVehicleSim car;
};

} // namespace

TEST(BulletVehicleSim, AcceleratesThroughItsGearsBrakesAndReverses)
{
    sSimulation test;
    EXPECT_NEAR(test.car.getVehicleSpeedXZ(), 0.0f, 0.05f);

    std::printf("gear  speed   rpm   spin front/rear   slip front/rear   load front/rear\n");
    test.car.mThrottle = 1.0f;
    float lastSpeed = 0.0f;
    for (int gear = 1; gear <= 4; gear++)
    {
        // Waits up to 15 s for the gear. If the time runs out, the gear check below fails instead
        // of the loop going on for ever. The second that follows lets slip and load calm down
        // after the shift.
        for (int tenth = 0; tenth < 150 && test.car.mGearBox.getCurrentGear() < gear; tenth++)
            test.drive(0.1f);
        test.drive(1.0f);
        const BulletWheelSim& front = test.car.mWheels[0];
        const BulletWheelSim& rear = test.car.mWheels[2];
        const float speed = test.car.getSignedVehicleSpeed();
        std::printf("%4d %6.1f %5.0f %8.1f /%5.1f %9.3f /%6.3f %9.0f /%5.0f\n", test.car.mGearBox.getCurrentGear(),
                    speed, test.car.mEngine.getRpm(), front.mAngularVelocity, rear.mAngularVelocity, front.mSlipRatio,
                    rear.mSlipRatio, front.mLoad, rear.mLoad);

        EXPECT_EQ(test.car.mGearBox.getCurrentGear(), gear);
        EXPECT_GT(speed, lastSpeed);
        // A wheel that rolls without slipping has a rim speed, spin times radius, equal to the
        // car's speed.
        EXPECT_NEAR(front.mAngularVelocity * front.mRadius, speed, 0.05f * speed) << "front wheels just roll";
        EXPECT_GT(rear.mSlipRatio, 0.01f) << "driven wheels slip a little";
        EXPECT_LT(rear.mSlipRatio, 0.4f);
        for (const BulletWheelSim& wheel : test.car.mWheels)
            EXPECT_NEAR(wheel.mLoad, 2750.0f, 1250.0f);
        // The lean is tested in first gear, where the pull is strongest; in higher gears the first
        // operand makes the check pass.
        EXPECT_TRUE(gear > 1 || rear.mLoad > front.mLoad + 500.0f) << "it leans back";
        lastSpeed = speed;
    }

    test.car.mThrottle = 0.0f;
    test.car.mBrake = 1.0f;
    test.drive(0.5f);
    EXPECT_GT(test.car.mWheels[0].mLoad, test.car.mWheels[2].mLoad + 500.0f) << "it dives";
    // The brake stays down for 8 s in all. Once the car has stopped, the same pedal has to take it
    // into reverse.
    test.drive(7.5f);
    EXPECT_EQ(test.car.mGearBox.getCurrentGear(), cGearBoxSim::REVERSE_GEAR);
    EXPECT_LT(test.car.getSignedVehicleSpeed(), -2.0f);
}

TEST(BulletVehicleSim, SteersBothWays)
{
    for (float side : {1.0f, -1.0f})
    {
        sSimulation test;
        test.car.mThrottle = 0.5f;
        test.drive(3.0f);
        test.car.setSteerAxis(0.3f * side);
        test.drive(1.0f);
        // Multiplying by side mirrors the right turn onto the left one, so one limit of 0.2 rad,
        // about 11 degrees, serves both.
        EXPECT_GT(test.heading() * side, 0.2f);
        EXPECT_GT(test.car.getMatrix().getBasis().getColumn(1).y(), 0.98f);
    }
}

TEST(BulletVehicleSim, AWheelThatIsOffCarriesNothing)
{
    sSimulation test;
    const float standing = test.car.getMatrix().getOrigin().y();
    for (BulletWheelSim& wheel : test.car.mWheels)
        wheel.setEnabled(false);
    test.drive(0.2f);
    // Free fall from rest covers 0.5 * 11 * 0.2 * 0.2 = 0.22 in this time.
    EXPECT_NEAR(test.car.getMatrix().getOrigin().y(), standing - 0.22f, 0.05f) << "it falls";
}

TEST(BulletVehicleSim, OnlyALockedDifferentialTurnsBothWheelsOnIce)
{
    for (Differential::eKind kind : {Differential::Open, Differential::Closed})
    {
        sSimulation test;
        test.car.mDriveTrain.mRear.kind = kind;
        // Wheel 2 is the left driven wheel. It gets next to no grip while wheel 3 keeps its own,
        // so the two can share a speed only if the differential forces them to.
        test.car.mWheels[2].mTyre.setExtraFriction(0.05f);
        test.car.mThrottle = 0.8f;
        test.drive(2.0f);
        const float onIce = test.car.mWheels[2].mAngularVelocity;
        const float onSand = test.car.mWheels[3].mAngularVelocity;
        // Comparing two truth values covers both kinds in one line: the ratio has to exceed 3 when
        // open and must not when closed.
        EXPECT_EQ(onIce > 3.0f * onSand, kind == Differential::Open) << onIce << " and " << onSand;
        EXPECT_EQ(onIce < 1.1f * onSand, kind == Differential::Closed) << onIce << " and " << onSand;
    }
}

TEST(BulletVehicleSim, DrivesOnAfterTimeStoodStill)
{
    sSimulation test;
    test.car.mThrottle = 1.0f;
    test.drive(1.0f);
    // A step of no length. If a division by it left a NaN in the car's state, the speed check at
    // the end would fail, as no comparison with NaN holds.
    test.car.update(0.0f);
    test.drive(1.0f);
    EXPECT_GT(test.car.getSignedVehicleSpeed(), 2.0f);
}

TEST(BulletVehicleSim, StaysWhereItIsWithoutARearEnd)
{
    sSimulation test;
    test.car.mGearBox.init(4, -3.0f, 0.0f);
    test.car.mThrottle = 1.0f;
    test.drive(1.0f);
    EXPECT_NEAR(test.car.getVehicleSpeedXZ(), 0.0f, 0.05f);
}

TEST(cPacejka, TheLoadCarriesLessThanItWeighsAndSpeedCostsGrip)
{
    const cPacejka tyre;
    EXPECT_NEAR(cPacejka::calculateEffectiveLoad(6650.0f, 6650.0f, 1.0f), 0.639f * 6650.0f, 5.0f);

    // The largest force over slips from 0 to about 1 in steps of 0.01, so the checks don't depend
    // on where the curve has its top.
    const auto peak = [&tyre](float speed) {
        float force = 0.0f;
        for (float slip = 0.0f; slip < 1.0f; slip += 0.01f)
            force = std::max(force, tyre.pacejkaForce(slip, 1000.0f, speed, 20.0f));
        return force;
    };
    EXPECT_NEAR(peak(0.0f), 1300.0f, 5.0f);
    EXPECT_NEAR(peak(2000.0f), 650.0f, 5.0f);
}
