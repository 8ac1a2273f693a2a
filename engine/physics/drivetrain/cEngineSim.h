#pragma once

/// The turning parts of a `BulletVehicleSim`'s engine.
class cEngineSim
{
public:
    static constexpr float RPM_PER_ANGULAR_SPEED = 9.549296f; // from rad/s

    float getRpm() const { return mAngularVelocity * RPM_PER_ANGULAR_SPEED; }
    void setRpm(float rpm) { mAngularVelocity = rpm / RPM_PER_ANGULAR_SPEED; }
    void setIdleRpm(float rpm) { mIdleAngularVelocity = rpm / RPM_PER_ANGULAR_SPEED; }
    float getIdleRpm() const { return mIdleAngularVelocity * RPM_PER_ANGULAR_SPEED; }
    void reset() { mAngularVelocity = mNextAngularVelocity = mTorque = mClutchSyncTorque = 0.0f; }

    float mAngularVelocity = 0.0f; // rad/s
    float mIdleAngularVelocity = 83.77f;
    float mInertia = 0.125f;
    float mTorqueMultiplier = 1.0f;

    // Of the current step
    float mNextAngularVelocity = 0.0f;
    float mTorque = 0.0f;
    float mClutchSyncTorque = 0.0f; // would bring the engine to the speed of the gearbox
};
