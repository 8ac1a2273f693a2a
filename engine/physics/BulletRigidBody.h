#pragma once

#include "engine/physics/ZelkMotionState.h"

#include <LinearMath/btTransform.h>

#include <cstdint>
#include <memory>

class btRigidBody;

namespace Zelk
{

class BulletShape;
class PhysicsWorld;

/// One rigid body in a physics world, from `init` until it is deleted. Must go before its shape and its world.
///
/// There are two poses: the current one ("now") jumps with each internal step, the other one is interpolated for the
/// eye. Positions of forces are relative to the centre of mass, in world axes.
class BulletRigidBody
{
public:
    explicit BulletRigidBody(PhysicsWorld* world);
    virtual ~BulletRigidBody(); // takes the body's joints out of the world with it

    /// Static if the shape has no mass. Until `setCollisionFiltering` the body meets everything.
    virtual void init(BulletShape* shape, const btTransform& transform);

    // Placement
    btTransform getMatrix() const; // interpolated; all zero before `init`
    btTransform getMatrixNow() const;
    void setMatrix(const btTransform& transform);    // for what rests or is moved by hand; keeps the velocities
    void setMatrixNow(const btTransform& transform); // for what is moving

    // Motion. Setting a velocity or adding a force doesn't wake the body. A force or a torque ends with the next step
    // of the world, even if that simulates nothing: only what adds it after every step gets its full effect. Impulses
    // last.
    btVector3 getLinearVelocity() const;
    btVector3 getAngularVelocity() const;
    btVector3 getPointVel(const btVector3& position) const;
    void setLinearVelocity(const btVector3& velocity);
    void setAngularVelocity(const btVector3& velocity);
    void addForceAtPos(const btVector3& force, const btVector3& position);
    void applyImpulseAtPos(const btVector3& impulse, const btVector3& position);
    void addTorque(const btVector3& torque);
    void setGravity(const btVector3& acceleration); // in place of the world's
    btVector3 getGravity() const;
    void reset(); // stands still, and forgets the forces

    // What it is
    void setCollisionFiltering(uint16_t group, uint16_t mask);
    void setUserData(void* owner);   // whoever meets the body finds its owner by this
    void setKinematic();             // moved by `setMatrix` alone
    void clearKinematic(float mass); // 0 keeps the mass it has; puts Bullet's default group and mask back
    void setStaticObject();          // kinematic, and no other flag
    void setTrigger();               // contacts are reported but push nothing
    void clearTrigger();

    // Sleep
    void wake();
    void sleep();
    bool isSleeping() const;
    void disableDeactivation();
    void setActivationState(int state);
    void setSleepTresholds(float linear, float angular);

    // Surface and mass
    float getMass() const; // 0 when static
    void setFriction(float friction);
    float getFriction() const;
    void setRollingFriction(float friction);
    void setRestitution(float restitution);
    float getRestitution() const;
    void setDamping(float linear, float angular);
    /// Swept as a sphere in steps that move it further than `motionThreshold`.
    void setCCDParams(float motionThreshold, float sphereRadius);

    btRigidBody* getBody() const { return mBody.get(); }

    int mMaterial = 0; // the shape's

private:
    ZelkMotionState mMotionState{btTransform::getIdentity()};
    std::unique_ptr<btRigidBody> mBody;
    PhysicsWorld* mWorld;
};

} // namespace Zelk
