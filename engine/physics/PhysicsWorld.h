#pragma once

#include "engine/core/cSmartPtr.h"
#include "engine/core/vecmath.h"

#include <LinearMath/btVector3.h>

#include <cstdint>
#include <memory>
#include <vector>

class btBroadphaseInterface;
class btCollisionDispatcher;
class btCollisionObject;
class btCollisionShape;
class btConstraintSolver;
class btDefaultCollisionConfiguration;
class btDiscreteDynamicsWorld;
class btOverlappingPairCallback;
class btRigidBody;
class btSoftRigidDynamicsWorld;
class btTransform;
class btTypedConstraint;
struct btOverlapFilterCallback;
struct btSoftBodyWorldInfo;

/// The closest thing on a ray.
struct sPhysicsRayHit
{
    float fraction = 0.0f; // of the ray's length
    Zelk::vec3 point;
    Zelk::vec3 normal = {0.0f, 1.0f, 0.0f};
    bool hit = false;
    btCollisionObject* object = nullptr; // its user pointer is the owning actor
};

namespace Zelk
{

class BulletRigidBody;
class BulletShape;
class BulletSoftBody;

/// Every body has one group (or several) and a mask. Two bodies meet when each one's group is in the other's mask.
namespace eCollisionGroup
{
enum Enum : uint16_t
{
    Default = 1, // pickups, and every body until its owner says otherwise
    Vehicle = 2, // the player's
    Ray = 4,
    Debris = 8,
    Scenery = 16, // terrain, buildings, everything that stands about
    Trigger = 32,
    Projectile = 64, // slow ones; the fast ones are rays
    ConvoyPuller = 256,
    GhostVehicle = 512, // the player's while it passes through things
    LineOfFire = 2048,  // the ray from a gun to its target
    BulletStopper = 4096,
    Everything = 0xffff,
};
}

namespace eGlobalERPCFMType
{
enum Enum
{
    Stiff = 0,
    Soft = 1,
};
}

/// One simulated world of bodies, joints and, if asked for, ropes. It advances in steps of 1/60 s, however often it is
/// called, and leaves interpolated poses in between.
///
/// Bodies, joints and ropes belong to whoever made them, and should go before the world does.
class PhysicsWorld : public cSmartPtrBase
{
public:
    PhysicsWorld();
    ~PhysicsWorld() override;

    /// Once, before anything else.
    void init(const vec3& gravity, int solverIterations, bool continuousCollision, bool softBodies);
    /// What is still in the world leaves it.
    void destroy();

    /// Runs the steps that are due, at most `maxSubSteps`; time beyond them is lost. Every call forgets the forces that
    /// were added since the last one, whether it runs a step or not.
    void step(float dt, int maxSubSteps);
    /// Moves the interpolated poses on by time that has passed but is not stepped yet. The next step forgets it.
    void showAhead(float seconds);
    float getTimeAhead() const { return mTimeAhead; } // for whatever else is stepped with the physics and seen

    sPhysicsRayHit castRay(const btVector3& from, const btVector3& to, uint16_t mask) const;
    sPhysicsRayHit castRay(const btVector3& from, const btVector3& to, uint16_t group, uint16_t mask) const;

    std::unique_ptr<BulletRigidBody> createRigidBody(BulletShape* shape, const btTransform& transform);
    /// An endless floor at height 0. It belongs to the world.
    btRigidBody* createPlane();
    /// `resolution` nodes between the ends. `fixedEnds`: 1 holds the first node in place, 2 the last, 3 both.
    std::unique_ptr<BulletSoftBody> createSoftBodyRope(const btVector3& from, const btVector3& to, int resolution,
                                                       int fixedEnds, float mass);

    /// The linked bodies still collide with each other.
    void addConstraint(btTypedConstraint* constraint);
    /// Does nothing for a joint that left the world together with one of its bodies.
    void removeConstraint(btTypedConstraint* constraint);
    /// Disables every joint of a body that is about to go and takes it out of the world.
    void releaseConstraints(const btRigidBody* body);
    /// Bullet keeps what it foresees for swept bodies until its next step, even when one of the two has gone.
    void releasePredictedContacts(const btRigidBody* body);

    void setGravity(const btVector3& gravity);
    btVector3 getGravity() const;
    void setCCD(bool continuousCollision);
    void setNumIterations(int iterations);
    void setGlobalErpCfmType(eGlobalERPCFMType::Enum type);

    int getNumActiveBodies() const;
    /// Holds every body in the plane of x and y, for games seen from the side.
    void limitBodiesX();
    /// Forgets the body's contacts, as after it was moved elsewhere.
    void removeManifoldsForBody(const btRigidBody* body);

    btDiscreteDynamicsWorld* getDynamicsWorld() const { return mWorld.get(); }
    btSoftRigidDynamicsWorld* getBulletSoftBodyWorld() const; // null in a world without soft bodies
    btSoftBodyWorldInfo* getSoftBodyWorldInfo() const { return mSoftBodyInfo.get(); }

private:
    std::unique_ptr<btDefaultCollisionConfiguration> mConfiguration;
    std::unique_ptr<btCollisionDispatcher> mDispatcher;
    std::unique_ptr<btBroadphaseInterface> mBroadphase;
    std::unique_ptr<btConstraintSolver> mSolver;
    std::unique_ptr<btOverlapFilterCallback> mPairFilter;
    std::unique_ptr<btOverlappingPairCallback> mGhostPairs; // lets ghost objects know what they overlap
    std::unique_ptr<btSoftBodyWorldInfo> mSoftBodyInfo;
    std::unique_ptr<btDiscreteDynamicsWorld> mWorld;
    std::vector<std::unique_ptr<btCollisionShape>> mPlaneShapes;
    std::vector<std::unique_ptr<btRigidBody>> mPlanes;
    bool mSoft = false;
    float mTimeAhead = 0.0f; // seconds
};

} // namespace Zelk
