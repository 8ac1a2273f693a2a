#include "engine/physics/vehicle/BulletWheel.h"

#include "engine/core/scalar.h"
#include "engine/physics/BulletRigidBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/btmath.h"

#include <btBulletDynamicsCommon.h>

namespace Zelk
{

namespace
{

constexpr float INERTIA = 1.2f; // the same for every wheel
constexpr float MAX_STEER_ANGLE = 0.75f;
constexpr float MAX_SPIN = 200.0f;
constexpr float DISPLAY_SPEED = 2.0f; // units per second
constexpr float CAMBER_SPEED = 3.0f;  // radians per second

// Height of the normal. What is steeper stands beside a vehicle that has fallen over, and must not hold it there.
constexpr float STEEPEST_GROUND = 0.35f;

/// Turning about the place where the body is seen, which is also where the wheel looks for it.
btVector3 velocityAt(const btRigidBody& body, const btVector3& point)
{
    btTransform place = body.getWorldTransform();
    if (body.getMotionState())
        body.getMotionState()->getWorldTransform(place);
    return body.getVelocityInLocalPoint(point - place.getOrigin());
}

} // namespace

btRigidBody* getGround(const sPhysicsRayHit& hit, const BulletRigidBody& chassis)
{
    btRigidBody* body = hit.hit ? btRigidBody::upcast(hit.object) : nullptr;
    return body && body->hasContactResponse() && body != chassis.getBody() ? body : nullptr;
}

BulletWheel::BulletWheel(const WheelConstructionInfo& info, PhysicsWorld* world, BulletRigidBody* chassis)
    : mConnectionPoint(info.connectionPoint), mRadius(info.radius), mDriveRatio(info.driveRatio),
      mSteerFactor(info.steerFactor), mSteered(info.steered), mWorld(world), mChassis(chassis),
      mLocalDirection(info.direction),
      mLocalAxle(info.axle), mSpring{info.restLength, info.stiffness, info.dampingCompression, info.dampingRelaxation},
      mTravel(info.travel), mCamberMin(info.camberMin), mCamberMax(info.camberMax)
{
    pushData();
    calcPositionsNow(); // the wheel may be drawn before the first step
}

btRigidBody* BulletWheel::update(float dt)
{
    calcPositions();
    const float reach = mSpring.restLength + mRadius;
    const btVector3 ray = mDirection * reach;
    btRigidBody* ground = rayCast(mHardPoint, mHardPoint + ray);

    mSuspensionVelocity = 0.0f;
    mSuspensionForce = 0.0f;
    if (mContact)
    {
        const float shortest = mSpring.restLength - mTravel;
        const float longest = mSpring.restLength + mTravel;
        mSuspensionLength = std::min(std::max(reach * mHitFraction - mRadius, shortest), longest);
        mContactPoint = mHardPoint + ray * mHitFraction;
        mGroundVelocity = velocityAt(*ground, mContactPoint);

        // The spring works along its own axis, the ground along its normal.
        const float along = mDirection.dot(mContactNormal);
        float contactFactor = 10.0f;
        if (along < -0.1f)
        {
            contactFactor = -1.0f / along;
            const btVector3 arm = mContactPoint - mChassis->getMatrixNow().getOrigin();
            mSuspensionVelocity = mContactNormal.dot(mChassis->getPointVel(arm)) * contactFactor;
        }
        const float steepness = std::abs(along) < 0.7f ? 0.3f : 1.0f; // a wall must not throw the vehicle up
        const float damping = mSuspensionVelocity < 0.0f ? mSpring.dampingCompression : mSpring.dampingRelaxation;
        const float push = steepness * mSpring.stiffness * (mSpring.restLength - mSuspensionLength) * contactFactor -
                           mSuspensionVelocity * damping;
        mSuspensionForce = std::max(mChassis->getMass() * push, 0.0f);
        mCamber = std::max(mCamber - CAMBER_SPEED * dt, mCamberMin);
    }
    else
    {
        mSuspensionLength = mSpring.restLength;
        mContactPoint = mHardPoint + ray;
        mContactNormal = mDirection;
        if (mCamber < mCamberMax)
            mCamber += CAMBER_SPEED * dt;
    }

    mDisplayedLength =
        mSmoothing ? moveTowards(mDisplayedLength, mSuspensionLength, DISPLAY_SPEED * dt) : mSuspensionLength;
    return ground;
}

void BulletWheel::applyTorques(float dt, bool stopped)
{
    float spin = 0.0f;
    if (mActive && !stopped)
        spin = mSpin + mFrictionTorque * dt / (INERTIA + mEngineInertia);
    mFrictionTorque = 0.0f;

    // Friction brings a slipping tyre to rolling, never beyond it.
    if ((mSpin > mFreeRollingSpin && spin < mFreeRollingSpin) || (mSpin < mFreeRollingSpin && spin > mFreeRollingSpin))
        spin = mFreeRollingSpin;

    spin += mDriveTorque * dt / INERTIA;
    mDriveTorque = 0.0f;
    mSpin = std::clamp(spin, -MAX_SPIN, MAX_SPIN);
    mRollAngle = std::fmod(mRollAngle + mSpin * dt, SIMD_2_PI);
}

void BulletWheel::brake(float dt, float torque)
{
    if (mSpin == 0.0f)
        return;
    if (std::abs(mSpin) < torque * dt / INERTIA)
        mSpin = 0.0f;
    else
        mDriveTorque -= std::copysign(torque, mSpin);
}

void BulletWheel::resetRayInfo()
{
    mContact = false;
    mOnBareGround = false;
    mSuspensionLength = mSpring.restLength;
    mDisplayedLength = mSpring.restLength;
}

void BulletWheel::setSteerAngle(float angle)
{
    mSteerAngle = std::clamp(angle, -MAX_STEER_ANGLE, MAX_STEER_ANGLE);
}

void BulletWheel::calcPositions()
{
    placeBy(mChassis->getMatrix());
}

void BulletWheel::calcPositionsNow()
{
    placeBy(mChassis->getMatrixNow());
}

void BulletWheel::placeBy(const btTransform& chassis)
{
    mHardPoint = chassis * mConnectionPoint;
    mDirection = chassis.getBasis() * mLocalDirection;
    mAxle = chassis.getBasis() * mLocalAxle;
}

btVector3 BulletWheel::getHubPosLocal() const
{
    return mConnectionPoint + mLocalDirection * mSuspensionLength;
}

btTransform BulletWheel::getMatrix() const
{
    return getMatrix(mSteerAngle, mRollAngle);
}

btTransform BulletWheel::getMatrixNoSteer() const
{
    return getMatrix(0.0f, mRollAngle);
}

btTransform BulletWheel::getMatrixNoRoll() const
{
    return getMatrix(mSteerAngle, 0.0f);
}

btTransform BulletWheel::getMatrix(float steerAngle, float rollAngle) const
{
    const btVector3 up = -mDirection;
    const btVector3 forward = mAxle.cross(mDirection).normalized();
    const float camber = mConnectionPoint.x() < 0.0f ? mCamber : -mCamber;
    const btQuaternion turn =
        btQuaternion(forward, camber) * btQuaternion(up, steerAngle) * btQuaternion(mAxle, -rollAngle);

    btMatrix3x3 axes;
    btSetCol(axes, 0, quatRotate(turn, mAxle));
    btSetCol(axes, 1, quatRotate(turn, forward));
    btSetCol(axes, 2, quatRotate(turn, up));
    return btTransform(axes, mHardPoint + mDirection * mDisplayedLength);
}

btTransform BulletWheel::getBoneTransform(const btVector3& offset) const
{
    const btVector3 start(offset.x(), mConnectionPoint.y(), offset.z());
    return btTransform(btMatrix3x3::getIdentity(), start + mLocalDirection * mDisplayedLength);
}

void BulletWheel::pushData()
{
    mSavedSpring = mSpring;
    mSavedRadius = mRadius;
}

void BulletWheel::popData()
{
    mSpring = mSavedSpring;
    mRadius = mSavedRadius;
}

btRigidBody* BulletWheel::rayCast(const btVector3& from, const btVector3& to)
{
    const auto distanceOf = [](const sPhysicsRayHit& hit, const btVector3& start) {
        return hit.hit ? start.distance(toBullet(hit.point)) : std::numeric_limits<float>::max();
    };

    sPhysicsRayHit ground = mWorld->castRay(from, to, eCollisionGroup::Scenery);
    float distance = distanceOf(ground, from);
    if (distance > mPreviousGroundDistance + 0.1f)
    {
        // The ground has gone from under the hub, but a tyre is wide: its outer edge may still stand on something.
        const float half = std::max(0.3f * mRadius, 0.15f);
        const btVector3 forward = mAxle.cross(mDirection) * half;
        const btVector3 outwards = mAxle * (mConnectionPoint.x() < 0.0f ? 2.0f * half : -2.0f * half);
        for (const btVector3& offset : {outwards + forward, outwards - forward})
        {
            const sPhysicsRayHit edge = mWorld->castRay(from + offset, to + offset, eCollisionGroup::Scenery);
            const float edgeDistance = distanceOf(edge, from + offset);
            if (!getGround(edge, *mChassis) || edgeDistance >= distance)
                continue;
            ground = edge;
            distance = edgeDistance;
        }
    }
    mPreviousGroundDistance = distance;

    btRigidBody* body = ground.normal.y > STEEPEST_GROUND ? getGround(ground, *mChassis) : nullptr;
    mContact = body;
    mOnBareGround = body && !body->getUserPointer();
    if (!body)
        return nullptr;
    mContactNormal = toBullet(ground.normal);
    mHitFraction = ground.fraction;
    return body;
}

} // namespace Zelk
