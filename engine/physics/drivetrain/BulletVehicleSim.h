#pragma once

#include "engine/physics/drivetrain/BulletWheelSim.h"
#include "engine/physics/drivetrain/cDriveTrainSim.h"
#include "engine/physics/drivetrain/cEngineSim.h"
#include "engine/physics/drivetrain/cGearBoxSim.h"
#include "engine/physics/vehicle/cVehicleBody.h"

#include <vector>

namespace pugi
{
class xml_node;
}

/// A vehicle whose whole power path is simulated: engine, clutch, gearbox, differentials and tyres. The game's own cars
/// are `Zelk::BulletVehicle`, which is simpler and more forgiving.
///
/// It is built from a file with the root "VEHICLESIM". With positive ratios it runs towards its local -Z; a negative
/// ratio of the rear end turns it round. Wheels form axles in pairs: 0 and 1 are the front.
class BulletVehicleSim : public Zelk::cVehicleBody
{
public:
    /// False, and no vehicle, without a readable file that describes a chassis.
    bool create(const char* path, Zelk::PhysicsWorld* world, const btTransform& transform);

    /// One step. The driver's inputs are read, never changed.
    void update(float dt);
    /// At rest in neutral, where it stands.
    void reset();

    void setSteerAxis(float axis); // -1 to 1
    void setStopped(bool stopped) { mStopped = stopped; }
    void setWheelsBlocked(bool blocked) { mWheelsBlocked = blocked; }

    float getSpeed() const { return getVehicleSpeed(); }
    int getWheelsOnGround() const;
    float getDrivenWheelAngvel() const;                                 // mean; 0 without driven wheels
    float getDrivenAxleVelocity() const { return mDrivenAxleVelocity; } // what the gearbox goes by
    float getGearBoxFinalRatio() const { return mGearBox.getGearRatio() * mGearBox.getRearEndRatio(); }
    float getShaftSpeed() const; // what the wheels' new speeds mean for the end of the gearbox
    bool hasFourDrivenWheels() const;

    /// What the engine gives at a speed. Below its idle torque it brakes itself.
    float lookupTorque(float rpm, float throttle, float dt) const;

    float mThrottle = 0.0f; // the pedals: 0 to 1
    float mBrake = 0.0f;
    float mHandbrake = 0.0f;

    std::vector<BulletWheelSim> mWheels; // in the order of the file
    cEngineSim mEngine;
    cGearBoxSim mGearBox;
    cDriveTrainSim mDriveTrain;

private:
    void parseWheels(const pugi::xml_node& wheels);
    void parseEngine(const pugi::xml_node& engine);

    void calculate(float dt);
    void calcEngine(float throttle, float dt);
    void calcBrakes(float brake);
    void splitDrive();
    void calcClutchSync();
    void applyTyreForce(BulletWheelSim& wheel, float dt);
    void applySuspensionForces(float dt);
    void handleAeroDynamics(float dt);
    void updateSteering();

    std::vector<Zelk::sLookupEntry> mTorqueTable;           // torque by rpm
    float mBrakeTorque[4] = {33.0f, 1.84f, 0.136f, 0.031f}; // the engine's own, as a cubic of rpm / 1000
    float mDrivenAxleVelocity = 0.0f;                       // rad/s
    float mTotalDriveRatio = 1.0f;                          // of all driven wheels
    float mAirDrag = 10.0f;
    float mSteerAxis = 0.0f;
    bool mStopped = false;
    bool mWheelsBlocked = false;
};
