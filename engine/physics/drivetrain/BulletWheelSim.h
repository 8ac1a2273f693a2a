#pragma once

#include "engine/physics/drivetrain/cPacejka.h"
#include "engine/physics/vehicle/BulletWheel.h"

class btRigidBody;

/// -1, 0 or 1.
inline float signOf(float x)
{
    return float((x > 0.0f) - (x < 0.0f));
}

struct WheelSimConstructionInfo : Zelk::WheelConstructionInfo
{
    float brakeForce = 0.0f; // torque at full brake
};

/// A wheel of `BulletVehicleSim`; those of the game's own cars are `Zelk::BulletWheel`. Three rays, spread over the
/// tyre's length, look for the ground, one in each step; the one that finds it highest counts. The wheel carries the
/// state that the tyre model and the drivetrain work on.
///
/// A wheel that rolls freely turns at minus its speed along its own Z axis, divided by its radius.
class BulletWheelSim
{
public:
    BulletWheelSim(const WheelSimConstructionInfo& info, Zelk::PhysicsWorld* world, Zelk::BulletRigidBody* chassis);

    /// Looks for the ground and works out how hard the spring pushes.
    void updateWheel(float dt);
    /// Works out what the tyre does with its load and its slip.
    void updateTyre(float dt);
    /// Stands still, whole, and without ground.
    void reset();

    void resetRayResults();
    /// A disabled wheel touches nothing.
    void setEnabled(bool enabled);
    bool isEnabled() const { return mEnabled; }
    bool isDriven() const { return mDriveRatio > 0.0001f; }
    void setSteering(float angle) { mSteeringAngle = angle; }
    float getSteerAngle() const { return mSteeringAngle; }
    void setPacMultipliers(float shape, float friction, float rolling)
    {
        mTyre.setMultipliers(shape, friction, rolling);
    }

    // The ground
    bool hasContact() const { return chosenRay().hit; }
    const btVector3& getGroundNormal() const { return chosenRay().normal; }
    const btVector3& getGroundPoint() const { return chosenRay().point; }
    btRigidBody* getGroundObject() const { return mGroundObject; } // of the latest ray; may be null
    float calcLoad() const;
    float getSuspensionLen() const; // the shortest of the three rays
    float getSuspensionForce() const { return mSuspensionForce; }

    // Places: in the chassis ("local") or in the world
    btTransform getLocalTransform() const;
    btTransform getTransform() const;
    btTransform getRenderTransform() const; // turning, and smooth over bumps
    btTransform getBoneTransform(const btVector3& offset) const;
    btVector3 getWheelPosChassisLocal() const;
    btVector3 getFeetPoint() const; // the tyre's lowest point, from the chassis' centre but in world axes

    cPacejka mTyre;
    btVector3 mConnectionPoint; // in the chassis
    float mRadius;
    float mInertia = 5.7f;
    bool mSteered;
    float mDriveRatio; // share of the engine's torque
    float mBrakeForce;
    float mHandbrakeForce = 804.0f;

    // Motion
    float mAngularVelocity = 0.0f; // rad/s
    float mRotationAngle = 0.0f;   // 0 to 2 pi
    float mLongitudinalSpeed = 0.0f;
    float mSlipAngle = 0.0f;
    float mSlipRatio = 0.0f;

    // What the tyre does in this step
    float mLoad = 0.0f;
    btVector3 mTyreForce = {0.0f, 0.0f, 0.0f}; // in the wheel's frame
    float mTyreTorque = 0.0f;
    float mFreeRollingVelocity = 0.0f;
    float mBrakeTorque = 0.0f;

    // What the drivetrain does in this step
    float mNewAngularVelocity = 0.0f;
    float mVelocityWithoutClutch = 0.0f;
    float mTorqueSteepness = 0.0f;  // how the tyre's torque changes with the wheel's speed; never above 0
    float mActualDriveRatio = 0.0f; // after the centre differential
    float mDrivePercent = 0.0f;     // of all driven wheels' ratios; 0 while the clutch is open
    float mCenterDiffTorque = 0.0f;
    float mDiffTorque = 0.0f;
    float mLockingTorque = 0.0f;

private:
    struct sRay
    {
        bool hit = false;
        btVector3 point = {0.0f, 0.0f, 0.0f};
        btVector3 normal = {0.0f, 1.0f, 0.0f};
        btVector3 velocity = {0.0f, 0.0f, 0.0f}; // of the ground there
        float suspensionLength = 0.0f;
    };

    const sRay& chosenRay() const { return mRays[mChosenRay]; }
    void rayCast();
    void calcSuspension(float dt);
    /// By the speed of the ground in the wheel's frame. At low speed the slip builds up slowly, which lets a standing
    /// vehicle stand still.
    void calcSlip(const btVector3& velocity, float dt);
    btTransform place(const btMatrix3x3& turn, float suspensionLength) const;

    Zelk::PhysicsWorld* mWorld;
    Zelk::BulletRigidBody* mChassis;
    btVector3 mDirection; // of the suspension, in the chassis
    float mRestLength;
    float mTravel;
    float mStiffness;
    float mDampingCompression;
    float mDampingRelaxation;

    sRay mRays[3]; // behind, at and before the hub
    btRigidBody* mGroundObject = nullptr;
    int mLastRay = 0;
    int mChosenRay = 0;
    float mClipFactor = 1.0f;
    float mRelativeVelocity = 0.0f; // below 0 while the spring is being compressed
    float mSuspensionForce = 0.0f;
    float mDisplayedLength;
    float mSteeringAngle = 0.0f;
    float mPreviousLateralVelocity = 0.0f;
    bool mEnabled = true;
};
