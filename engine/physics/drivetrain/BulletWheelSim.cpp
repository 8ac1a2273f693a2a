/*
 * Finds the ground under a wheel and turns spring length and slip into the load, force and torque
 * that the vehicle works with. updateWheel has to run before updateTyre in a step, since the tyre
 * takes its contact from the rays. The three rays take turns, so a stored result can be up to two
 * steps old, and the shortest spring among them decides. The physical length may jump from step to
 * step, while a second, smoothed length serves only for drawing.
 */
#include "engine/physics/drivetrain/BulletWheelSim.h"

#include "engine/physics/BulletRigidBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/btmath.h"

#include <btBulletDynamicsCommon.h>

using namespace Zelk;

namespace
{

constexpr float HIGH_SPEED = 3.0f;      // from here on the slip needs no smoothing
constexpr float REFERENCE_STEP = 0.02f; // seconds; the smoothing was tuned with it

/// Slip at low speed follows its cause like a spring that gives way.
constexpr float SLIP_MEMORY = 0.25f;

} // namespace

// The world and the chassis are not owned and have to outlive the wheel. Until a ray hits, the
// wheel counts as being in the air.
BulletWheelSim::BulletWheelSim(const WheelSimConstructionInfo& info, PhysicsWorld* world, BulletRigidBody* chassis)
    : mConnectionPoint(info.connectionPoint), mRadius(info.radius), mSteered(info.steered),
      mDriveRatio(info.driveRatio), mBrakeForce(info.brakeForce), mWorld(world), mChassis(chassis),
      mDirection(info.direction), mRestLength(info.restLength), mTravel(info.travel), mStiffness(info.stiffness),
      mDampingCompression(info.dampingCompression), mDampingRelaxation(info.dampingRelaxation),
      mDisplayedLength(info.restLength)
{}

void BulletWheelSim::updateWheel(float dt)
{
    if (!mEnabled)
        return;
    rayCast();
    calcSuspension(dt);
}

void BulletWheelSim::updateTyre(float dt)
{
    mTyreForce.setZero();
    mTyreTorque = 0.0f;
    mFreeRollingVelocity = 0.0f;
    mLoad = hasContact() ? calcLoad() : 0.0f;
    // Without load the slip is forgotten, so that a wheel that lands again does not start with a
    // force left over from its last contact.
    if (mLoad <= 0.0f)
    {
        mLongitudinalSpeed = 0.0f;
        mSlipAngle = 0.0f;
        mSlipRatio = 0.0f;
        mPreviousLateralVelocity = 0.0f;
        return;
    }
    const btMatrix3x3 basis = getTransform().getBasis();
    const btVector3 arm = getGroundPoint() - mChassis->getMatrix().getOrigin();
    // A vector times a matrix applies the transpose, which takes the world velocity into the
    // wheel's frame. It is the ground's velocity relative to the chassis, so it points backwards
    // while the vehicle drives forwards.
    calcSlip((chosenRay().velocity - mChassis->getPointVel(arm)) * basis, dt);
    mTyre.calculate(mLoad, *this, basis);
}

void BulletWheelSim::reset()
{
    mAngularVelocity = 0.0f;
    // Taken while the rays still have their hits, so the drawn wheel jumps to the present spring
    // length and not to the rest length.
    mDisplayedLength = getSuspensionLen();
    setEnabled(true);
    resetRayResults();
    setPacMultipliers(1.0f, 1.0f, 1.0f);
}

void BulletWheelSim::rayCast()
{
    mLastRay = (mLastRay + 1) % 3;
    sRay& ray = mRays[mLastRay];
    const btTransform chassis = mChassis->getMatrix();

    // The outer rays are shorter, so that the three end on the tyre's circle.
    const float offset = float(mLastRay - 1) * mRadius * 0.5f;
    const float reach = mRestLength + mRadius;
    // With a radius of 0.4 the outer rays start 0.2 from the hub and are 0.4 - 0.346 = 0.054
    // shorter.
    const float length = reach - (mRadius - std::sqrt(mRadius * mRadius - offset * offset));
    const btVector3 from = chassis * mConnectionPoint + chassis.getBasis().getColumn(2) * offset;
    const btVector3 path = chassis.getBasis() * mDirection * length;
    const sPhysicsRayHit hit = mWorld->castRay(from, from + path, eCollisionGroup::Scenery);

    const btVector3 normal = toBullet(hit.normal);
    const bool steep = std::abs(normal.dot(path)) <= 0.6f;
    mGroundObject = steep ? nullptr : getGround(hit, *mChassis);
    ray.hit = mGroundObject;
    if (ray.hit)
    {
        ray.point = from + path * hit.fraction;
        ray.normal = normal;
        ray.velocity = mGroundObject->getVelocityInLocalPoint(ray.point - mGroundObject->getCenterOfMassPosition());
        // The fraction is applied to the full reach for the outer rays too, so a hit at the very
        // end means the rest length for all three. With a reach of 0.7 and a radius of 0.4, a
        // fraction of 0.9 gives 0.63 - 0.4 = 0.23.
        ray.suspensionLength = std::clamp(reach * hit.fraction - mRadius, mRestLength - mTravel, mRestLength + mTravel);

        const float upright = normal.y();
        // On a slope the spring's push and speed are scaled up, by 1.25 for a normal with y = 0.8.
        // The limit of 10 keeps steep ground from making them huge.
        mClipFactor = upright > 0.1f ? 1.0f / upright : 10.0f;
        mRelativeVelocity =
            upright > 0.1f ? mClipFactor * normal.dot(mChassis->getPointVel(ray.point - chassis.getOrigin())) : 0.0f;
    }
    else
    {
        ray = sRay();
        ray.suspensionLength = mRestLength;
        mClipFactor = 1.0f;
        mRelativeVelocity = 0.0f;
    }

    // Only a hit that compresses the spring can be chosen. If there is none, the old choice stays,
    // and its hit flag still tells whether the wheel has contact.
    float shortest = mRestLength;
    for (int i = 0; i < 3; i++)
    {
        if (!mRays[i].hit || mRays[i].suspensionLength >= shortest)
            continue;
        shortest = mRays[i].suspensionLength;
        mChosenRay = i;
    }
}

void BulletWheelSim::calcSuspension(float dt)
{
    const float length = getSuspensionLen();
    const bool onGround = std::ranges::any_of(mRays, &sRay::hit);
    const float damping = mRelativeVelocity < 0.0f ? mDampingCompression : mDampingRelaxation;
    // The push is per unit of chassis mass. A stiffness of 30, compressed by 0.07 on level ground,
    // gives 2.1; closing at 0.5 with a damping of 2 adds 1, so 1000 kg are pushed with 3100. It is
    // cut off at 0 because a wheel cannot pull on the ground.
    const float push = mStiffness * (mRestLength - length) * mClipFactor - mRelativeVelocity * damping;
    mSuspensionForce = onGround ? std::max(mChassis->getMass() * push, 0.0f) : 0.0f;

    // The drawn wheel takes small steps slowly and large ones at 2 units a second.
    const float difference = length - mDisplayedLength;
    // From a difference of 0.05 on the wheel moves at full speed; at 0.01 the factor is 0.04, or
    // 0.08 units a second. The clamp below keeps it from overshooting.
    const float eagerness = std::min(difference * difference * 400.0f, 1.0f);
    const float step = eagerness * dt * 2.0f;
    mDisplayedLength += std::clamp(difference, -step, step);
}

void BulletWheelSim::calcSlip(const btVector3& velocity, float dt)
{
    const float tread = mAngularVelocity * mRadius;

    if (std::hypot(velocity.x(), velocity.z()) > HIGH_SPEED)
    {
        mSlipAngle = std::atan2(velocity.x(), std::abs(velocity.z()));
    }
    else
    {
        const float half = mPreviousLateralVelocity * dt * 0.5f;
        // Rolling wipes out the stored slip: at a tread speed of 25 and a step of 0.02 nothing is
        // kept. A wheel that does not turn keeps all of it; drifting sideways at 0.1, its angle is
        // about 0.0067 after the first step and settles at 0.04.
        const float kept = std::max(1.0f - 2.0f * std::abs(tread) * dt, 0.0f);
        const float angle = (half + kept * (velocity.x() * dt + mSlipAngle * SLIP_MEMORY - half)) /
                            ((1.0f + 0.2f * dt / REFERENCE_STEP) * SLIP_MEMORY);
        mSlipAngle = std::clamp(angle, -1.57f, 1.57f);
    }
    mPreviousLateralVelocity = velocity.x();

    mLongitudinalSpeed = velocity.z();
    const float slipSpeed = tread + velocity.z();
    // Tests the forward speed alone, since it is the divisor: a wheel that slides straight
    // sideways is fast but has almost none. At a ground speed of -10, a locked wheel has a ratio
    // of -1 and a tread speed of 12 gives 0.2.
    if (std::abs(velocity.z()) > HIGH_SPEED)
    {
        mSlipRatio = slipSpeed / std::abs(velocity.z());
    }
    else
    {
        const float kept = std::max(1.0f - std::abs(tread) * dt / 5.0f, 0.1f);
        const float ratio =
            kept * (slipSpeed * dt + mSlipRatio * SLIP_MEMORY) / ((1.0f + 0.1f * dt / REFERENCE_STEP) * SLIP_MEMORY);
        mSlipRatio = std::clamp(ratio, -1.0f, 1.0f);
    }
}

void BulletWheelSim::resetRayResults()
{
    for (sRay& ray : mRays)
        ray.hit = false;
    mGroundObject = nullptr;
    mSuspensionForce = 0.0f;
}

void BulletWheelSim::setEnabled(bool enabled)
{
    mEnabled = enabled;
    if (!enabled)
        resetRayResults();
}

// The static spring load, without damping and without the chassis' mass. It is 0 at the rest
// length, which updateTyre treats like no contact.
float BulletWheelSim::calcLoad() const
{
    return (mRestLength - chosenRay().suspensionLength) * mStiffness * 1000.0f;
}

float BulletWheelSim::getSuspensionLen() const
{
    float length = mRestLength;
    for (const sRay& ray : mRays)
        if (ray.hit)
            length = std::min(length, ray.suspensionLength);
    return length;
}

btTransform BulletWheelSim::place(const btMatrix3x3& turn, float suspensionLength) const
{
    return btTransform(turn, mConnectionPoint + mDirection * suspensionLength);
}

static btMatrix3x3 turnAboutY(float angle)
{
    return btMatrix3x3(btQuaternion({0.0f, 1.0f, 0.0f}, angle));
}

btTransform BulletWheelSim::getLocalTransform() const
{
    return place(turnAboutY(mSteered ? mSteeringAngle : 0.0f), getSuspensionLen());
}

btTransform BulletWheelSim::getTransform() const
{
    return mChassis->getMatrix() * getLocalTransform();
}

// For drawing only: the wheel first rolls about its own axle and is then steered, and it sits at
// the smoothed length. The physics uses getTransform, which leaves out the roll.
btTransform BulletWheelSim::getRenderTransform() const
{
    const btMatrix3x3 roll(btQuaternion({1.0f, 0.0f, 0.0f}, -mRotationAngle));
    return mChassis->getMatrix() * place(turnAboutY(mSteeringAngle) * roll, mDisplayedLength);
}

btTransform BulletWheelSim::getBoneTransform(const btVector3& offset) const
{
    // The bone keeps its own place across and along the vehicle, and takes only its height from
    // the wheel's mounting.
    const btVector3 start(offset.x(), mConnectionPoint.y(), offset.z());
    return btTransform(btMatrix3x3::getIdentity(), start + mDirection * mDisplayedLength);
}

btVector3 BulletWheelSim::getWheelPosChassisLocal() const
{
    return mConnectionPoint + mDirection * chosenRay().suspensionLength;
}

btVector3 BulletWheelSim::getFeetPoint() const
{
    return mChassis->getMatrix().getBasis() * (mConnectionPoint + mDirection * (getSuspensionLen() + mRadius));
}
