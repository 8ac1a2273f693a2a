#pragma once

#include "engine/physics/vehicle/lookupTable.h"

#include <vector>

class BulletVehicleSim;
class BulletWheelSim;

/// Splits torque between two sides: the wheels of an axle, or two axles.
struct Differential
{
    enum eKind
    {
        Open,
        Closed,      // both sides turn alike
        LimitedSlip, // the lock table says how much so
        Average,     // between axles only: all four wheels turn alike
    };

    /// 0 for a free differential, 1 for a locked one.
    float getLock(float speedA, float speedB) const;

    eKind kind = Open;
    float torqueMin = -1000000.0f; // limits of the locking torque
    float torqueMax = 1000000.0f;
    float split = 0.5f;                        // share of the first side
    std::vector<Zelk::sLookupEntry> lockTable; // lock by the difference in speed
};

/// What turns between a `BulletVehicleSim`'s engine and the ground. A step finds the torque that the clutch passes on,
/// and from it the new speeds of the engine and of every wheel.
class cDriveTrainSim
{
public:
    /// The limit of the clutch's torque, while it is closed.
    void setClutchForce(float force) { mClutchForce = force; }

    /// Needs the wheels' tyre and brake torques, and the engine's torque.
    void calculateDriveTrain(BulletVehicleSim& vehicle, float dt);

    Differential mCenter; // used when four wheels are driven
    Differential mFront;
    Differential mRear;
    float mShaftSpeed = 0.0f; // rad/s, where the gearbox ends

private:
    void distributeTorque(BulletVehicleSim& vehicle, float clutchTorque, float dt);
    void calculateCenterDifferential(BulletVehicleSim& vehicle, float torque, float dt);
    void calculateDifferential(const Differential& differential, BulletWheelSim& a, BulletWheelSim& b, float dt);

    float mClutchForce = 500.0f;
};
