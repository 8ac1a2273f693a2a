#pragma once

#include <LinearMath/btTransform.h>

#include <limits>

class btRigidBody;
struct sPhysicsRayHit;

namespace Zelk
{

class BulletRigidBody;
class PhysicsWorld;

/// What a vehicle's description says about a wheel.
struct WheelConstructionInfo
{
    btVector3 connectionPoint = {0.0f, 0.0f, 0.0f}; // the suspension's upper end
    btVector3 direction = {0.0f, -1.0f, 0.0f};      // of the suspension
    btVector3 axle = {-1.0f, 0.0f, 0.0f};
    float restLength = 1.0f;
    float travel = 5.0f; // the suspension moves within the rest length -/+ this
    float stiffness = 25.0f;
    float dampingCompression = 1.0f;
    float dampingRelaxation = 3.0f;
    float camberMin = 0.0f;
    float camberMax = 0.0f;
    float radius = 0.3f;
    float steerFactor = 1.0f;
    bool steered = false;
    float driveRatio = 1.0f;
};

/// What a wheel stands on when its ray has hit this: no triggers, and never the own chassis. May be null.
btRigidBody* getGround(const sPhysicsRayHit& hit, const BulletRigidBody& chassis);

/// A wheel of a raycast vehicle. It has no body: a ray down its suspension finds the ground, and the spring pushes the
/// chassis up. Its spin follows from the torques that the tyre, the engine and the brakes leave on it.
class BulletWheel
{
public:
    BulletWheel(const WheelConstructionInfo& info, PhysicsWorld* world, BulletRigidBody* chassis);

    /// Finds the ground and how hard the spring pushes. Answers with the body it stands on, if any, which nobody may
    /// keep: it can be gone before the next step.
    btRigidBody* update(float dt);
    /// Turns the torques of this step into spin, and forgets them.
    void applyTorques(float dt, bool stopped);
    /// Slows the spin down, to a standstill at most.
    void brake(float dt, float torque);
    /// Fully extended, without ground.
    void resetRayInfo();

    void setSteerAngle(float angle); // radians; limited
    bool isDriven() const { return mDriveRatio > 0.0f; }

    /// Where the suspension is in the world, by the interpolated pose of the chassis or by the current one.
    void calcPositions();
    void calcPositionsNow();
    btVector3 getHubPosLocal() const;

    // For drawing. The wheel's X axis lies along the axle, Y points forwards and Z up.
    btTransform getMatrix() const;
    btTransform getMatrixNoSteer() const;
    btTransform getMatrixNoRoll() const;
    /// In the chassis: a bone that follows the suspension, `offset` away from the hub in x and z.
    btTransform getBoneTransform(const btVector3& offset) const;

    // For trying values out while driving.
    void tuneSetSuspensionDampingCompression(float damping) { mSpring.dampingCompression = damping; }
    float tuneGetSuspensionDampingCompression() const { return mSpring.dampingCompression; }
    void tuneSetSuspensionDampingRelaxation(float damping) { mSpring.dampingRelaxation = damping; }
    float tuneGetSuspensionDampingRelaxation() const { return mSpring.dampingRelaxation; }
    void tuneSetSuspensionStiffness(float stiffness) { mSpring.stiffness = stiffness; }
    float tuneGetSuspensionStiffness() const { return mSpring.stiffness; }
    void tuneSetSuspensionLen(float length) { mSpring.restLength = length; }
    float tuneGetSuspensionLen() const { return mSpring.restLength; }
    void tuneSetWheelRadius(float radius) { mRadius = radius; }
    float tuneGetWheelRadius() const { return mRadius; }
    void tuneSetConnectionPointY(float y) { mConnectionPoint.setY(y); }
    float tuneGetConnectionPointY() const { return mConnectionPoint.y(); }
    void tuneSetDriveRatio(float ratio) { mDriveRatio = ratio; }
    float tuneGetDriveRatio() const { return mDriveRatio; }
    void pushData(); // remembers the spring and the radius
    void popData();  // and puts them back

    btVector3 mConnectionPoint; // in the chassis; the suspension's upper end
    float mRadius;
    bool mActive = true;    // false once the wheel has come off
    bool mSmoothing = true; // the drawn wheel follows bumps at a limited speed

    // The ground, as of the last update
    bool mContact = false;
    btVector3 mContactPoint = {0.0f, 0.0f, 0.0f};
    btVector3 mContactNormal = {0.0f, 1.0f, 0.0f};
    btVector3 mGroundVelocity = {0.0f, 0.0f, 0.0f}; // at the contact point
    bool mOnBareGround = false;       // on a body that is no actor's: the terrain, or the level's own geometry
    float mSuspensionVelocity = 0.0f; // along the normal; below 0 while the spring is being compressed
    float mSuspensionForce = 0.0f;

    // The wheel's turning
    float mSpin = 0.0f;            // rad/s
    float mFreeRollingSpin = 0.0f; // at which the tyre wouldn't slip
    float mFrictionTorque = 0.0f;  // of the tyre, in this step
    float mDriveTorque = 0.0f;     // of engine and brakes, in this step
    float mDriveRatio;             // share of the engine's torque
    float mEngineInertia = 0.0f;   // what the wheel feels of the engine's
    float mSteerAngle = 0.0f;      // radians
    float mSteerFactor;            // on the steering of the vehicle
    bool mSteered;

private:
    struct sSpring
    {
        float restLength;
        float stiffness;
        float dampingCompression;
        float dampingRelaxation;
    };

    btRigidBody* rayCast(const btVector3& from, const btVector3& to);
    void placeBy(const btTransform& chassis);
    btTransform getMatrix(float steerAngle, float rollAngle) const;

    PhysicsWorld* mWorld;
    BulletRigidBody* mChassis;

    btVector3 mLocalDirection; // of the suspension, down, in the chassis
    btVector3 mLocalAxle;      // in the chassis
    btVector3 mHardPoint;      // the connection point, in the world
    btVector3 mDirection;      // of the suspension, in the world
    btVector3 mAxle;           // in the world

    sSpring mSpring;
    sSpring mSavedSpring;
    float mSavedRadius;
    float mTravel;
    float mSuspensionLength = 1.0f; // from the connection point to the hub
    float mDisplayedLength = 1.0f;
    float mHitFraction = 0.0f;                                         // of the ray that found the ground
    float mPreviousGroundDistance = std::numeric_limits<float>::max(); // along the last ray

    float mCamberMin; // on the ground
    float mCamberMax; // in the air
    float mCamber = 0.0f;
    float mRollAngle = 0.0f;
};

} // namespace Zelk
