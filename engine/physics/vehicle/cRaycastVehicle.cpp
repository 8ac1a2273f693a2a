/*
 * Builds a vehicle from its description and passes forces between chassis, wheels and ground.
 * `build` has to succeed first, because the methods that move the vehicle use the chassis without
 * checking it. `updateWheels` turns the suspension force of each active wheel into impulses, while
 * `applyTyre` turns the slip at a contact into a force on the chassis and a torque on the wheel.
 * The wheels hold what these steps share: contact, spin and torques.
 */
#include "engine/physics/vehicle/cRaycastVehicle.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/descriptionXml.h"

#include <btBulletDynamicsCommon.h>

namespace Zelk
{

namespace
{

// Every tyre in contact grips as if it carried this, however the weight shifts: the vehicle stays easy to drive.
constexpr float TYRE_LOAD = 7000.0f;
// Caps the load that counts for rolling resistance, so a hard landing doesn't brake the vehicle
// abruptly.
constexpr float MAX_ROLLING_LOAD = 6500.0f;
constexpr float FORWARD_SLIP_RANGE = 3.0f;

/// What is left of a tyre's grip at a slip speed: it falls from 1 at the lower limit to 0.7 at the upper one.
float gripAtSlip(float slip)
{
    // The sign of the slip is dropped. A slip of 0.3 lies halfway between the limits and leaves
    // 0.85 of the grip.
    constexpr float LOWER_LIMIT = 0.2f;
    constexpr float UPPER_LIMIT = 0.4f;
    constexpr float SLIDING_GRIP = 0.7f;
    const float sliding = std::clamp((std::abs(slip) - LOWER_LIMIT) / (UPPER_LIMIT - LOWER_LIMIT), 0.0f, 1.0f);
    return 1.0f - (1.0f - SLIDING_GRIP) * sliding;
}

// The result has the sign of the slip, so callers subtract it. A slip of 1.5 with grip 4 and range
// 3 gives 0.5 * 4 * 0.7 * 7000 = 9800.
float tyreForce(float slip, float grip, float slipRange)
{
    return std::clamp(slip / slipRange, -1.0f, 1.0f) * grip * gripAtSlip(slip) * TYRE_LOAD;
}

} // namespace

int cRaycastVehicle::getWheelsOnGround() const
{
    return int(std::ranges::count(mWheels, true, &BulletWheel::mContact));
}

float cRaycastVehicle::getWheelRadius(size_t index) const
{
    return index < mWheels.size() ? mWheels[index].mRadius : 1.0f;
}

// Each wheel gets the full torque, not a share of it, and repeated calls add up.
void cRaycastVehicle::addTorqueToWheels(float torque)
{
    for (BulletWheel& wheel : mWheels)
        wheel.mDriveTorque += torque;
    if (mChassis)
        mChassis->wake();
}

bool cRaycastVehicle::build(const pugi::xml_node& vehicle, const btTransform& transform, bool detailedChassis,
                            float travelUnit)
{
    mChassisShape = readChassis(vehicle.child("CHASSIS"), detailedChassis);
    if (!mChassisShape)
        return false;
    mChassis = mWorld->createRigidBody(mChassisShape.get(), transform);

    for (const pugi::xml_node& wheel : vehicle.child("WHEELS").children("WHEEL"))
        mWheels.emplace_back(readWheel(wheel, travelUnit), mWorld, mChassis.get());

    // Without this element the defaults stay. Within it, a missing `side` or `forward` reads as 0,
    // while `air` and `rolling` keep their defaults.
    if (const pugi::xml_node friction = vehicle.child("FRICTION"))
    {
        mSideFriction = friction.attribute("side").as_float();
        mForwardFriction = friction.attribute("forward").as_float();
        mAirResistance = friction.attribute("air").as_float(mAirResistance);
        mRollingResistance = friction.attribute("rolling").as_float(mRollingResistance);
        // A factor, not a torque: 1.5 makes 420 of the default 280.
        mBrakeTorque *= friction.attribute("brakeforce").as_float(1.0f);
    }
    return true;
}

void cRaycastVehicle::updateWheels(float dt, float reaction)
{
    const btVector3 centre = mChassis->getMatrixNow().getOrigin();
    for (BulletWheel& wheel : mWheels)
    {
        if (!wheel.mActive)
        {
            wheel.mSpin = 0.0f;
            wheel.mOnBareGround = false;
            continue;
        }
        if (btRigidBody* ground = wheel.update(dt))
        {
            // Force times the step's length is an impulse, so the push doesn't depend on the step
            // rate.
            const btVector3 push = wheel.mContactNormal * (wheel.mSuspensionForce * dt);
            mChassis->applyImpulseAtPos(push, wheel.mContactPoint - centre);
            // Static ground has an inverse mass of 0 and is left alone. For the rest the push
            // grows with mass: with a reaction of 0.001, a body of mass 500 takes half of it.
            if (ground->getInvMass() > 0.0f)
                ground->applyImpulse(push * (-reaction * ground->getMass()),
                                     wheel.mContactPoint - ground->getCenterOfMassPosition());
        }
        // Runs for wheels in the air too.
        wheel.applyTorques(dt, mStopped);
    }
}

void cRaycastVehicle::applyTyre(BulletWheel& wheel, const sTyre& tyre)
{
    const btTransform chassis = getMatrix();
    const btMatrix3x3& basis = chassis.getBasis();
    const btVector3 up = basis.getColumn(1);
    // An angle of 0 points along +Z; a positive one turns towards +X, the left.
    const btVector3 forward = basis * btVector3(std::sin(wheel.mSteerAngle), 0.0f, std::cos(wheel.mSteerAngle));
    const btVector3 side = up.cross(forward).normalized();
    // The force has to lie in the ground's plane, so both directions are built from the contact
    // normal and not from the chassis' up.
    const btVector3 groundSide = wheel.mContactNormal.cross(forward).normalized();
    const btVector3 groundForward = groundSide.cross(wheel.mContactNormal);

    const btVector3 contact = wheel.mContactPoint - chassis.getOrigin();
    const btVector3 hub = basis * wheel.getHubPosLocal();
    // The tread at the contact runs backwards as the wheel rolls forwards. At speed 10, a radius
    // of 0.5 and a spin of 20 cancel out and leave no forward slip.
    const btVector3 treadVelocity = side.cross(contact - hub) * wheel.mSpin;
    const btVector3 slip = mChassis->getPointVel(contact) + treadVelocity - tyre.groundVelocity;
    const float sideForce = tyreForce(groundSide.dot(slip), tyre.sideGrip, tyre.sideSlipRange);
    const float forwardForce = tyreForce(groundForward.dot(slip), tyre.forwardGrip, FORWARD_SLIP_RANGE);

    // Half a unit above the contact, so that hard cornering rather slides than tips the vehicle over.
    mChassis->addForceAtPos(-groundSide * sideForce - groundForward * forwardForce, contact + up * 0.5f);

    const float rolling = std::min(wheel.mSuspensionForce, MAX_ROLLING_LOAD) * mRollingResistance *
                          groundForward.dot(mChassis->getPointVel(hub));
    // A chassis faster than the tread gives a positive force, which spins the wheel up until it
    // rolls along.
    wheel.mFrictionTorque += wheel.mRadius * (forwardForce - rolling);
    wheel.mFreeRollingSpin = groundForward.dot(mChassis->getPointVel(basis * wheel.mConnectionPoint)) / wheel.mRadius;
}

// The position and the brake input stay as they are.
void cRaycastVehicle::resetMotion()
{
    mChassis->setLinearVelocity({0.0f, 0.0f, 0.0f});
    mChassis->setAngularVelocity({0.0f, 0.0f, 0.0f});
    for (BulletWheel& wheel : mWheels)
    {
        wheel.resetRayInfo();
        wheel.mSpin = 0.0f;
        wheel.mDriveTorque = 0.0f;
        wheel.mSteerAngle = 0.0f;
    }
}

} // namespace Zelk
