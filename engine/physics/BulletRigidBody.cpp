/*
 * Wraps one Bullet rigid body, from its creation out of a shape to its removal from the world.
 * init makes the body and adds it to the world; until then mBody is null, and the methods that
 * don't test for that must not be called. The pose exists twice: in the motion state, which Bullet
 * fills for drawing, and in the body itself, which the simulation uses. Joints and contacts that
 * refer to the body are released before it goes.
 */
#include "engine/physics/BulletRigidBody.h"

#include "engine/physics/BulletShape.h"
#include "engine/physics/PhysicsWorld.h"

#include <btBulletDynamicsCommon.h>

namespace Zelk
{

namespace
{

// The answer when there is no body: the zero matrix moves every point to the origin.
const btTransform nowhere(btMatrix3x3(0, 0, 0, 0, 0, 0, 0, 0, 0), btVector3(0, 0, 0));

btVector3 inertiaOf(const btCollisionShape* shape, float mass)
{
    // To Bullet a mass of zero means a body that forces can't move, and its inertia is zero as
    // well.
    btVector3 inertia(0.0f, 0.0f, 0.0f);
    if (mass != 0.0f)
        shape->calculateLocalInertia(mass, inertia);
    return inertia;
}

} // namespace

BulletRigidBody::BulletRigidBody(PhysicsWorld* world) : mWorld(world) {}

BulletRigidBody::~BulletRigidBody()
{
    if (!mBody)
        return;
    if (mBody->isInWorld())
    {
        // Constraints and predicted contacts hold pointers to the body, so they must go while it
        // still exists.
        mWorld->releaseConstraints(mBody.get());
        mWorld->releasePredictedContacts(mBody.get());
        mWorld->getDynamicsWorld()->removeRigidBody(mBody.get());
    }
}

void BulletRigidBody::init(BulletShape* shape, const btTransform& transform)
{
    const float mass = shape->getMass();
    btCollisionShape* collisionShape = shape->getCollisionShape();
    // Must come first: Bullet's constructor reads the starting pose from the motion state.
    mMotionState.setWorldTransform(transform);
    mBody = std::make_unique<btRigidBody>(
        btRigidBody::btRigidBodyConstructionInfo(mass, &mMotionState, collisionShape, inertiaOf(collisionShape, mass)));
    mBody->setCollisionFlags(mBody->getCollisionFlags() | btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
    mMaterial = shape->mMaterial;
    if (btDiscreteDynamicsWorld* world = mWorld->getDynamicsWorld())
        world->addRigidBody(mBody.get(), eCollisionGroup::Default, eCollisionGroup::Everything);
}

// The pose from the motion state, which Bullet may interpolate between two steps. getMatrixNow
// gives the one that the simulation has reached.
btTransform BulletRigidBody::getMatrix() const
{
    if (!mBody)
        return nowhere;
    btTransform transform;
    mMotionState.getWorldTransform(transform);
    return transform;
}

btTransform BulletRigidBody::getMatrixNow() const
{
    return mBody ? mBody->getWorldTransform() : nowhere;
}

void BulletRigidBody::setMatrix(const btTransform& transform)
{
    if (!mBody)
        return;
    mMotionState.setWorldTransform(transform);
    mBody->setWorldTransform(transform);
    if (mBody->isInWorld())
        mWorld->getDynamicsWorld()->updateSingleAabb(mBody.get()); // the world does it only for what moves by itself
}

// Leaves the motion state alone, so getMatrix still gives the old pose until Bullet next
// synchronizes it.
void BulletRigidBody::setMatrixNow(const btTransform& transform)
{
    if (mBody)
        mBody->setCenterOfMassTransform(transform);
}

btVector3 BulletRigidBody::getLinearVelocity() const
{
    return mBody->getLinearVelocity();
}

btVector3 BulletRigidBody::getAngularVelocity() const
{
    return mBody->getAngularVelocity();
}

// Takes an offset from the centre of mass along the world's axes, not a point in the world. The
// result is v + w x offset: with v = 0, w = (0, 1, 0) and offset (1, 0, 0) it is (0, 0, -1).
btVector3 BulletRigidBody::getPointVel(const btVector3& position) const
{
    return mBody->getVelocityInLocalPoint(position);
}

void BulletRigidBody::setLinearVelocity(const btVector3& velocity)
{
    mBody->setLinearVelocity(velocity);
}

void BulletRigidBody::setAngularVelocity(const btVector3& velocity)
{
    mBody->setAngularVelocity(velocity);
}

// The position is again an offset from the centre of mass. The force is added up and takes effect
// in the next step.
void BulletRigidBody::addForceAtPos(const btVector3& force, const btVector3& position)
{
    mBody->applyForce(force, position);
}

// Changes the velocity at once, by impulse / mass: 10 through the centre of a body of mass 2 adds
// 5.
void BulletRigidBody::applyImpulseAtPos(const btVector3& impulse, const btVector3& position)
{
    mBody->applyImpulse(impulse, position);
}

void BulletRigidBody::addTorque(const btVector3& torque)
{
    mBody->applyTorque(torque);
}

void BulletRigidBody::setGravity(const btVector3& acceleration)
{
    mBody->setGravity(acceleration);
}

btVector3 BulletRigidBody::getGravity() const
{
    return mBody->getGravity();
}

void BulletRigidBody::reset()
{
    if (!mBody)
        return;
    mBody->setLinearVelocity({0.0f, 0.0f, 0.0f});
    mBody->setAngularVelocity({0.0f, 0.0f, 0.0f});
    mBody->clearForces();
}

void BulletRigidBody::setCollisionFiltering(uint16_t group, uint16_t mask)
{
    if (!mBody || !mBody->isInWorld())
        return;
    // The proxy exists only while the body is in the world, hence the test above.
    btBroadphaseProxy* proxy = mBody->getBroadphaseHandle();
    if (proxy->m_collisionFilterGroup == group && proxy->m_collisionFilterMask == mask)
        return;
    proxy->m_collisionFilterGroup = group;
    proxy->m_collisionFilterMask = mask;
    // The pairs that the body has by now were chosen by the old mask.
    mWorld->getDynamicsWorld()->refreshBroadphaseProxy(mBody.get());
}

void BulletRigidBody::setUserData(void* owner)
{
    if (mBody)
        mBody->setUserPointer(owner);
}

void BulletRigidBody::setKinematic()
{
    if (mBody)
        mBody->setCollisionFlags(mBody->getCollisionFlags() | btCollisionObject::CF_KINEMATIC_OBJECT);
}

void BulletRigidBody::clearKinematic(float mass)
{
    if (!mBody || !mBody->isInWorld())
        return;
    if (mass <= 0.0f)
        mass = getMass();
    // Only a body that is added anew gets its place among the moving ones, and its gravity.
    btDiscreteDynamicsWorld* world = mWorld->getDynamicsWorld();
    world->removeRigidBody(mBody.get());
    // The flag must be gone before the body is added, because addRigidBody looks at it.
    mBody->setCollisionFlags(mBody->getCollisionFlags() & ~btCollisionObject::CF_KINEMATIC_OBJECT);
    mBody->setMassProps(mass, inertiaOf(mBody->getCollisionShape(), mass));
    // The inertia in world axes is derived from the one that setMassProps has just set, so the
    // order matters.
    mBody->updateInertiaTensor();
    world->addRigidBody(mBody.get());
}

void BulletRigidBody::setStaticObject()
{
    // Replaces all flags instead of adding one, so the material callback and a trigger's flag are
    // dropped too.
    mBody->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
}

void BulletRigidBody::setTrigger()
{
    // Contacts are still found, but they no longer push anything.
    mBody->setCollisionFlags(mBody->getCollisionFlags() | btCollisionObject::CF_NO_CONTACT_RESPONSE);
}

void BulletRigidBody::clearTrigger()
{
    mBody->setCollisionFlags(mBody->getCollisionFlags() & ~btCollisionObject::CF_NO_CONTACT_RESPONSE);
}

void BulletRigidBody::wake()
{
    if (mBody)
        mBody->activate(true);
}

void BulletRigidBody::sleep()
{
    // Forced, since a plain setActivationState is ignored after disableDeactivation. The forced
    // state also ends that exemption: once woken, the body can fall asleep by itself again.
    if (mBody)
        mBody->forceActivationState(ISLAND_SLEEPING);
}

bool BulletRigidBody::isSleeping() const
{
    return !mBody || mBody->getActivationState() == ISLAND_SLEEPING;
}

void BulletRigidBody::disableDeactivation()
{
    mBody->setActivationState(DISABLE_DEACTIVATION);
}

void BulletRigidBody::setActivationState(int state)
{
    mBody->setActivationState(state);
}

void BulletRigidBody::setSleepTresholds(float linear, float angular)
{
    if (mBody)
        mBody->setSleepingThresholds(linear, angular);
}

float BulletRigidBody::getMass() const
{
    return mBody->getMass();
}

void BulletRigidBody::setFriction(float friction)
{
    if (mBody)
        mBody->setFriction(friction);
}

float BulletRigidBody::getFriction() const
{
    return mBody ? mBody->getFriction() : 0.0f;
}

void BulletRigidBody::setRollingFriction(float friction)
{
    if (mBody)
        mBody->setRollingFriction(friction);
}

void BulletRigidBody::setRestitution(float restitution)
{
    if (mBody)
        mBody->setRestitution(restitution);
}

float BulletRigidBody::getRestitution() const
{
    return mBody ? mBody->getRestitution() : 0.0f;
}

void BulletRigidBody::setDamping(float linear, float angular)
{
    if (mBody)
        mBody->setDamping(linear, angular);
}

void BulletRigidBody::setCCDParams(float motionThreshold, float sphereRadius)
{
    if (!mBody)
        return;
    // Bullet sweeps the sphere only when the body moves farther than the threshold in one step;
    // zero turns this off. With 0.5 and 60 steps a second, that begins above a speed of 30.
    mBody->setCcdMotionThreshold(motionThreshold);
    mBody->setCcdSweptSphereRadius(sphereRadius);
}

} // namespace Zelk
