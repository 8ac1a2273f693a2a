/*
 * Drives a vehicle with simple tyres and brakes that is built from an XML description. An update
 * moves the wheels, applies tyre forces where they touch the ground, then brakes, and finally
 * counts down a temporary change of the side friction. Methods that need the chassis do nothing
 * until create has built one.
 */
#include "engine/physics/vehicle/BulletSimpleVehicle.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/descriptionXml.h"

namespace Zelk
{

namespace
{

constexpr float TRAVEL_UNIT = 10.0f;
constexpr float PUSH_ON_GROUND = 0.001f;
constexpr float SIDE_SLIP_RANGE = 3.0f;
constexpr uint16_t CHASSIS_MASK = eCollisionGroup::Default | eCollisionGroup::Debris | eCollisionGroup::Scenery;

} // namespace

void cSimpleVehicleTemplate::load(const char* path)
{
    if (loadDescription(path, mDocument))
        mName = path;
}

void BulletSimpleVehicle::create(const cSimpleVehicleTemplate* source, const btTransform& transform)
{
    if (!source || !build(source->getDoc().child("VEHICLE"), transform, false, TRAVEL_UNIT))
        return;
    mChassis->setFriction(1.8f);
    mChassis->setCollisionFiltering(eCollisionGroup::Vehicle, CHASSIS_MASK);
}

void BulletSimpleVehicle::create(const char* path, const btTransform& transform)
{
    // The template ends with this call, so nothing that is kept from it may point into its
    // document.
    cSimpleVehicleTemplate source;
    source.load(path);
    create(&source, transform);
}

void BulletSimpleVehicle::update(float dt)
{
    if (!mChassis)
        return;
    updateWheels(dt, PUSH_ON_GROUND);
    for (BulletWheel& wheel : mWheels)
        if (wheel.mActive && wheel.mContact)
            applyTyre(wheel, {mSideFriction, mForwardFriction, SIDE_SLIP_RANGE, btVector3(0.0f, 0.0f, 0.0f)});

    if (mBrake >= 0.001f)
    {
        for (BulletWheel& wheel : mWheels)
        {
            if (wheel.mSpin < 0.0f)
                wheel.mSpin = 0.0f; // rolling back ends at once
            else
                wheel.brake(dt, mBrake * mBrakeTorque);
        }
    }

    // The time is lowered only while an effect runs. Otherwise endSlipEffect would overwrite the
    // side friction with a stored value that may be out of date.
    if (mSlipTimeLeft > 0.0f && (mSlipTimeLeft -= dt) <= 0.0f)
        endSlipEffect();
}

void BulletSimpleVehicle::simpleUpdateWheels()
{
    for (BulletWheel& wheel : mWheels)
        wheel.calcPositionsNow();
}

void BulletSimpleVehicle::reset()
{
    resetMotion();
    if (mSlipTimeLeft > 0.0f)
        endSlipEffect();
}

void BulletSimpleVehicle::setSteerAngle(float angle)
{
    for (BulletWheel& wheel : mWheels)
        if (wheel.mSteered)
            wheel.setSteerAngle(angle);
}

void BulletSimpleVehicle::slipEffect(float duration, float sideFriction)
{
    // A second effect during the first must not store the slippery value as the normal one: from
    // 1.0 to 0.2 and then 0.3, the friction still returns to 1.0.
    if (mSlipTimeLeft <= 0.0f)
        mNormalSideFriction = mSideFriction;
    mSideFriction = sideFriction;
    // A time above zero marks a running effect, so even a duration of 0 lasts until the next
    // update.
    mSlipTimeLeft = std::max(duration, std::numeric_limits<float>::min()); // `update` ends it
}

void BulletSimpleVehicle::endSlipEffect()
{
    mSlipTimeLeft = 0.0f;
    mSideFriction = mNormalSideFriction;
}

void BulletSimpleVehicle::setGhostMode(bool on)
{
    if (!mChassis)
        return;
    // The empty mask matches no collision group; switching back restores the filtering that create
    // has set.
    if (on)
        mChassis->setCollisionFiltering(eCollisionGroup::GhostVehicle, 0);
    else
        mChassis->setCollisionFiltering(eCollisionGroup::Vehicle, CHASSIS_MASK);
}

} // namespace Zelk
