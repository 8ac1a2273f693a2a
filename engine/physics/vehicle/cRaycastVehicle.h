#pragma once

#include "engine/physics/vehicle/BulletWheel.h"
#include "engine/physics/vehicle/cVehicleBody.h"

#include <vector>

namespace pugi
{
class xml_node;
}

namespace Zelk
{

/// What the raycast vehicles have in common: a chassis body that stands on the suspension rays of its wheels, and tyres
/// that push it.
///
/// The vehicle is built from a description file. Inputs are set by the game at any time and stay; `update` runs in each
/// physics step.
class cRaycastVehicle : public cVehicleBody
{
public:
    int getWheelsOnGround() const;
    float getWheelRadius(size_t index) const; // 1 for a wheel that isn't there

    void setBrake(float brake) { mBrake = brake; } // 0 to 1
    float getBrake() const { return mBrake; }
    void addTorqueToWheels(float torque); // wakes the vehicle

    std::vector<BulletWheel> mWheels; // in the order of the file
    bool mStopped = false;            // the wheels lose their spin

protected:
    explicit cRaycastVehicle(PhysicsWorld* world) { mWorld = world; }

    /// Chassis, wheels and tyres. False, and nothing built, without a usable chassis.
    bool build(const pugi::xml_node& vehicle, const btTransform& transform, bool detailedChassis, float travelUnit);

    /// Lets the wheels carry the chassis. What they stand on is pushed down by `reaction` of the force per unit of
    /// mass.
    void updateWheels(float dt, float reaction);

    struct sTyre
    {
        float sideGrip;
        float forwardGrip;
        float sideSlipRange;      // slip speed at which the side grip is fully used
        btVector3 groundVelocity; // at the contact
    };
    /// Pushes the chassis with the tyre's grip, and the wheel with what comes back.
    void applyTyre(BulletWheel& wheel, const sTyre& tyre);

    /// At rest where it stands.
    void resetMotion();

    float mBrake = 0.0f;
    float mBrakeTorque = 280.0f; // on each wheel, at full brake
    float mSideFriction = 4.0f;
    float mForwardFriction = 4.0f;
    float mRollingResistance = 2.5f;
    float mAirResistance = 0.5f;
};

} // namespace Zelk
