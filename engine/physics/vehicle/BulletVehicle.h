#pragma once

#include "engine/physics/vehicle/cCarEngine.h"
#include "engine/physics/vehicle/cRaycastVehicle.h"

namespace Zelk
{

/// The raycast vehicle that the player drives, with an engine and an automatic gearbox. In reverse gear the pedals swap
/// their meaning: the brake drives backwards and the throttle brakes.
class BulletVehicle : public cRaycastVehicle
{
public:
    explicit BulletVehicle(PhysicsWorld* world) : cRaycastVehicle(world) {}

    /// Builds the vehicle from its file. Without a usable chassis there is none, and `getChassis` stays null.
    void create(const char* path, const btTransform& transform);

    void update(float dt);
    /// Back to rest, in neutral, where it stands.
    void reset();

    void setThrottle(float throttle) { mThrottle = throttle; } // 0 to 1
    float getThrottle() const { return mThrottle; }
    void setSteerAngle(float angle); // radians; each wheel takes its own factor of it
    float getSteerAngle() const;     // of the first steered wheel

    float getVehicleWheelSpeed() const; // as the wheels have it, on average

    // Averages over the driven wheels, in the air or not; 0 if there is none.
    int getDrivenWheelCount() const;
    float getDrivenWheelAngvel() const;
    float getDrivenWheelAngvel(int& count) const;
    float getDrivenWheelTorque() const;      // of the tyres
    float getDrivenWheelDriveTorque() const; // of engine and brakes

    /// A ghost passes through everything but the ground.
    void setGhostMode(bool on);
    /// Holds the vehicle upright in the plane x = 0, for games seen from the side.
    void limitToAxis();

    bool engineRunning() const { return mEngine && mEngine->isRunning(); }
    void setEngineRunning(bool running);
    void tuneSetTorqueMul(float factor);
    float tuneGetTorqueMul() const;
    void tuneSetForwardFriction(float friction) { mForwardFriction = friction; }
    float tuneGetForwardFriction() const { return mForwardFriction; }
    void setWheelHeightSmoothing(bool on);

    /// The description's slip curve. The tyres don't use it.
    float lookupSlipCurve(float slip) const { return lookupTable(mSlipCurve, slip); }

    std::unique_ptr<cCarEngine> mEngine;                                           // null if the file names none
    float mExtraSlipFactors[8] = {1.0f, 1.0f, 1.0f, 1.0f, 1.0f, 1.0f, 1.0f, 1.0f}; // on each wheel's grip
    float mExtraAirFactor = 1.0f;                                                  // on the air's drag

private:
    void parseEngine(const pugi::xml_node& engine);
    void handleFriction();
    void handleBrake(float dt, float brake);
    void handleAeroDynamics(float dt);

    float mThrottle = 0.0f;
    std::vector<sLookupEntry> mSlipCurve; // force by slip
};

} // namespace Zelk
