/*
 * Builds a Bullet world from its parts, steps it, and answers rays and housekeeping calls for the
 * bodies in it. `init` makes the parts in the order in which they refer to each other, and
 * `destroy` frees them in an order that never leaves a user without its part. In each frame `step`
 * comes first and `showAhead` after it, as `step` clears the lead. The world refers to bodies and
 * constraints without owning them, except for the planes from `createPlane`; so the release
 * methods take out whatever still points at a body that is about to go.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/physics/BulletRigidBody.h"
#include "engine/physics/BulletSoftBody.h"
#include "engine/physics/btmath.h"
#include "engine/physics/cornerCollision.h"

#include <BulletCollision/CollisionDispatch/btGhostObject.h>
#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletSoftBody/btSoftBodyRigidBodyCollisionConfiguration.h>
#include <BulletSoftBody/btSoftRigidDynamicsWorld.h>
#include <btBulletDynamicsCommon.h>

namespace Zelk
{

namespace
{

constexpr float INTERNAL_STEP = 1.0f / 60.0f; // seconds

/// Has room from the start for the heap that a blast throws together. Growing would fall into the very worst frame.
class RoomySolver : public btSequentialImpulseConstraintSolver
{
public:
    RoomySolver()
    {
        constexpr int CONTACTS = 2048;
        // Reserving raises the capacity and leaves the pools empty, so the solver fills them as
        // usual.
        for (btConstraintArray* pool : {&m_tmpSolverContactConstraintPool, &m_tmpSolverContactFrictionConstraintPool})
            pool->reserve(CONTACTS);
    }
};

/// Decides which bodies may touch, before Bullet spends time on the pair.
class BulletFilterCallback : public btOverlapFilterCallback
{
public:
    // Both sides must agree: with group 2 and mask 4 against group 4 and mask 1, the second
    // refuses the first and there is no pair. Bullet asks when the bounds of two objects begin to
    // overlap, so a later change of group or mask doesn't by itself end a pair that exists.
    bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override
    {
        if (!(a->m_collisionFilterGroup & b->m_collisionFilterMask) ||
            !(b->m_collisionFilterGroup & a->m_collisionFilterMask))
            return false;
        const auto isStatic = [](const btBroadphaseProxy* proxy) {
            return static_cast<const btCollisionObject*>(proxy->m_clientObject)->isStaticObject();
        };
        // Two static objects can't push each other. Only the static flag counts here, so a
        // kinematic body still pairs with static ground.
        return !isStatic(a) || !isStatic(b);
    }
};

/// Whatever slides over triangles catches on the edges between them, as if there were steps: cars would stop dead on a
/// smooth hill. So a triangle pushes where its surface faces. Bullet calls this for each contact, with the triangle as
/// the second object if there is one.
bool smoothEdges(btManifoldPoint& contact, const btCollisionObjectWrapper* body, int, int,
                 const btCollisionObjectWrapper* ground, int part, int index)
{
    if (ground->getCollisionShape()->getShapeType() != TRIANGLE_SHAPE_PROXYTYPE)
        return false;
    // The wrapper holds the single triangle being tested, its object the whole shape, so the
    // object's shape tells terrain from a mesh.
    if (ground->getCollisionObject()->getCollisionShape()->getShapeType() != TERRAIN_SHAPE_PROXYTYPE)
    {
        btAdjustInternalEdgeContacts(contact, ground, body, part, index); // a mesh knows which of its edges are sharp
        return true;
    }

    // The heights of terrain change while the game runs, so nothing can be known about its edges beforehand.
    btVector3 normal;
    // The normal comes in the terrain's own axes and is used as a world direction, which holds as
    // long as the terrain isn't rotated.
    static_cast<const btTriangleShape*>(ground->getCollisionShape())->calcNormal(normal);
    // The winding of the triangle decides the sign of its normal. Terrain is only met from above,
    // so (0, -1, 0) becomes (0, 1, 0).
    contact.m_normalWorldOnB = normal.y() < 0.0f ? -normal : normal;
    // The distance is negative in penetration. With the body's point at height 1.9, a normal
    // straight up and a distance of -0.1, the ground's point comes to 2.0.
    contact.m_positionWorldOnB = contact.m_positionWorldOnA - contact.m_normalWorldOnB * contact.m_distance1;
    // Bullet recomputes the world point from the local one when it refreshes a contact, so both
    // must describe the same place.
    contact.m_localPointB = ground->getWorldTransform().invXform(contact.m_positionWorldOnB);
    return true;
}

} // namespace

PhysicsWorld::PhysicsWorld() = default;

PhysicsWorld::~PhysicsWorld()
{
    destroy();
}

void PhysicsWorld::init(const vec3& gravity, int solverIterations, bool continuousCollision, bool softBodies)
{
    gContactAddedCallback = smoothEdges; // of all worlds
    mSoft = softBodies;
    // Soft bodies need collision algorithms that the default configuration doesn't have, so this
    // choice must match the world class made below.
    if (mSoft)
        mConfiguration = std::make_unique<btSoftBodyRigidBodyCollisionConfiguration>();
    else
        mConfiguration = std::make_unique<btDefaultCollisionConfiguration>();
    mDispatcher = std::make_unique<btCollisionDispatcher>(mConfiguration.get());
    registerCornerCollision(*mDispatcher);
    mBroadphase = std::make_unique<btDbvtBroadphase>();
    mSolver = std::make_unique<RoomySolver>();

    mSoftBodyInfo = std::make_unique<btSoftBodyWorldInfo>();
    if (mSoft)
    {
        mSoftBodyInfo->m_broadphase = mBroadphase.get();
        mSoftBodyInfo->m_dispatcher = mDispatcher.get();
        mSoftBodyInfo->m_sparsesdf.Initialize();
        mWorld = std::make_unique<btSoftRigidDynamicsWorld>(mDispatcher.get(), mBroadphase.get(), mSolver.get(),
                                                            mConfiguration.get());
    }
    else
    {
        mWorld = std::make_unique<btDiscreteDynamicsWorld>(mDispatcher.get(), mBroadphase.get(), mSolver.get(),
                                                           mConfiguration.get());
    }

    mPairFilter = std::make_unique<BulletFilterCallback>();
    mGhostPairs = std::make_unique<btGhostPairCallback>();
    btOverlappingPairCache* pairs = mBroadphase->getOverlappingPairCache();
    // The pair cache keeps plain pointers to both callbacks, which is why this object owns them.
    // Bullet's ghost objects learn of their overlaps through the second.
    pairs->setOverlapFilterCallback(mPairFilter.get());
    pairs->setInternalGhostPairCallback(mGhostPairs.get());

    btContactSolverInfo& solver = mWorld->getSolverInfo();
    // Each internal step corrects a fifth of a joint's error: of 10 cm, 2 cm.
    solver.m_erp = 0.2f;
    solver.m_numIterations = solverIterations;
    // The solver starts from this share of the last step's impulse: 100 before gives a first guess
    // of 5.
    solver.m_warmstartingFactor = 0.05f;
    solver.m_solverMode = SOLVER_USE_WARMSTARTING | SOLVER_SIMD;
    // Both setters do nothing while there is no world, so they must come after it is made.
    setCCD(continuousCollision);
    setGravity(toBullet(gravity));

    // Most bodies rest. Whoever moves a resting body updates its bounds himself.
    mWorld->setForceUpdateAllAabbs(false);
}

void PhysicsWorld::destroy()
{
    // The destructor calls this again after an explicit `destroy`; the second call ends here.
    if (!mWorld)
        return;

    // The reference follows the live array, which shrinks with each removal. The objects aren't
    // deleted, but they lose their entries in the broadphase, which is about to go.
    const btCollisionObjectArray& objects = mWorld->getCollisionObjectArray();
    while (objects.size() > 0)
        mWorld->removeCollisionObject(objects[objects.size() - 1]);

    // The world goes first, since it uses the solver, broadphase, dispatcher and configuration.
    // The callbacks must outlast the broadphase, whose pair cache points at them, and the plane
    // bodies go before their shapes.
    mWorld.reset();
    mSolver.reset();
    mBroadphase.reset();
    mDispatcher.reset();
    mConfiguration.reset();
    mPairFilter.reset();
    mGhostPairs.reset();
    mSoftBodyInfo.reset();
    mPlanes.clear();
    mPlaneShapes.clear();
}

void PhysicsWorld::step(float dt, int maxSubSteps)
{
    mTimeAhead = 0.0f;
    // Bullet runs whole internal steps and saves the rest for the next call: 0.04 seconds make two
    // steps and leave about 0.0067. Steps beyond `maxSubSteps` are dropped, so the simulation then
    // falls behind real time.
    mWorld->stepSimulation(dt, maxSubSteps, INTERNAL_STEP);
    if (mSoft)
        mSoftBodyInfo->m_sparsesdf.GarbageCollect();
}

void PhysicsWorld::showAhead(float seconds)
{
    mTimeAhead = seconds;
    mWorld->synchronizeMotionStates(); // a frame without a step must not add to the last one's lead
    const btAlignedObjectArray<btRigidBody*>& bodies = mWorld->getNonStaticRigidBodies();
    for (int i = 0; i < bodies.size(); i++)
    {
        btRigidBody& body = *bodies[i];
        // These are the bodies that the call above has just put back. A sleeping one isn't put
        // back, so moving it here would push it further with each frame.
        if (!body.isActive() || body.isStaticOrKinematicObject() || !body.getMotionState())
            continue;
        btTransform stepped, shown;
        body.getMotionState()->getWorldTransform(stepped);
        // Carries the pose on at the present velocity: 10 units per second for 0.01 seconds move
        // it 0.1 units. Only the motion state gets the result, so the simulation itself is
        // unaffected.
        btTransformUtil::integrateTransform(stepped, body.getInterpolationLinearVelocity(),
                                            body.getInterpolationAngularVelocity(), seconds, shown);
        body.getMotionState()->setWorldTransform(shown);
    }
}

sPhysicsRayHit PhysicsWorld::castRay(const btVector3& from, const btVector3& to, uint16_t mask) const
{
    return castRay(from, to, eCollisionGroup::Ray, mask);
}

sPhysicsRayHit PhysicsWorld::castRay(const btVector3& from, const btVector3& to, uint16_t group, uint16_t mask) const
{
    btCollisionWorld::ClosestRayResultCallback closest(from, to);
    // The filter works both ways: an object is hit if its group is in the ray's mask and the ray's
    // group is in its own mask.
    closest.m_collisionFilterGroup = group;
    closest.m_collisionFilterMask = mask;
    mWorld->rayTest(from, to, closest);
    if (!closest.hasHit())
        return {};
    // The fraction runs from 0 at `from` to 1 at `to`: a hit 2.5 units along a ray of 10 gives
    // 0.25.
    return {closest.m_closestHitFraction, toEngine(closest.m_hitPointWorld), toEngine(closest.m_hitNormalWorld), true,
            const_cast<btCollisionObject*>(closest.m_collisionObject)};
}

std::unique_ptr<BulletRigidBody> PhysicsWorld::createRigidBody(BulletShape* shape, const btTransform& transform)
{
    auto body = std::make_unique<BulletRigidBody>(this);
    body->init(shape, transform);
    return body;
}

btRigidBody* PhysicsWorld::createPlane()
{
    // The vector holds pointers, so the shapes stay where they are when it grows, and earlier
    // planes keep valid ones.
    mPlaneShapes.push_back(std::make_unique<btStaticPlaneShape>(btVector3(0.0f, 1.0f, 0.0f), 0.0f));
    // Zero mass makes the body static, so it needs neither inertia nor a motion state.
    btRigidBody::btRigidBodyConstructionInfo info(0.0f, nullptr, mPlaneShapes.back().get());
    info.m_friction = 0.85f;
    btRigidBody* plane = mPlanes.emplace_back(std::make_unique<btRigidBody>(info)).get();
    mWorld->addRigidBody(plane, eCollisionGroup::Scenery, eCollisionGroup::Everything);
    return plane;
}

std::unique_ptr<BulletSoftBody> PhysicsWorld::createSoftBodyRope(const btVector3& from, const btVector3& to,
                                                                 int resolution, int fixedEnds, float mass)
{
    auto rope = std::make_unique<BulletSoftBody>(this);
    rope->initRope(from, to, resolution, fixedEnds, mass);
    return rope;
}

void PhysicsWorld::addConstraint(btTypedConstraint* constraint)
{
    // Bullet's default applies here: the two joined bodies still collide with each other.
    mWorld->addConstraint(constraint);
}

void PhysicsWorld::removeConstraint(btTypedConstraint* constraint)
{
    // Looks the constraint up by address first, as `releaseConstraints` may have taken it out
    // already. Bullet's own removal would reach into the joined bodies, and one of them may be
    // gone by then.
    for (int i = 0; i < mWorld->getNumConstraints(); i++)
    {
        if (mWorld->getConstraint(i) == constraint)
        {
            mWorld->removeConstraint(constraint);
            return;
        }
    }
}

void PhysicsWorld::releaseConstraints(const btRigidBody* body)
{
    // Bullet fills a gap with the last entry. Going backwards, that entry has been checked
    // already, so none is skipped.
    for (int i = mWorld->getNumConstraints() - 1; i >= 0; i--)
    {
        btTypedConstraint* constraint = mWorld->getConstraint(i);
        if (&constraint->getRigidBodyA() != body && &constraint->getRigidBodyB() != body)
            continue;
        // The constraint stays with its owner and still refers to the body; disabled, it has no
        // effect even if it is added again.
        constraint->setEnabled(false);
        mWorld->removeConstraint(constraint);
    }
}

// Bullet makes these contacts ahead of time for fast bodies and keeps them until the next step,
// where they would still point at a body deleted in between.
void PhysicsWorld::releasePredictedContacts(const btRigidBody* body)
{
    struct sOpened : btDiscreteDynamicsWorld
    {
        using btDiscreteDynamicsWorld::m_predictiveManifolds;
    };
    // The list is protected in Bullet. A derived struct may name it, and the resulting member
    // pointer belongs to the base class, so it works on the real world without a cast.
    btAlignedObjectArray<btPersistentManifold*>& predicted = *mWorld.*&sOpened::m_predictiveManifolds;
    for (int i = predicted.size() - 1; i >= 0; i--)
    {
        if (predicted[i]->getBody0() != body && predicted[i]->getBody1() != body)
            continue;
        // The dispatcher gets the manifold back before its slot in the list is overwritten. This
        // loop also runs backwards because the last entry fills the gap.
        mDispatcher->releaseManifold(predicted[i]);
        predicted.removeAtIndex(i);
    }
}

void PhysicsWorld::setGravity(const btVector3& gravity)
{
    // Bullet hands the new gravity to bodies that are awake and to those added later; a sleeping
    // body keeps the old one.
    if (mWorld)
        mWorld->setGravity(gravity);
}

btVector3 PhysicsWorld::getGravity() const
{
    return mWorld ? mWorld->getGravity() : btVector3(0.0f, 0.0f, 0.0f);
}

void PhysicsWorld::setCCD(bool continuousCollision)
{
    // This only permits the sweep. A body also needs a motion threshold of its own, as from
    // `setCCDParams`.
    if (mWorld)
        mWorld->getDispatchInfo().m_useContinuous = continuousCollision;
}

void PhysicsWorld::setNumIterations(int iterations)
{
    mWorld->getSolverInfo().m_numIterations = iterations;
}

void PhysicsWorld::setGlobalErpCfmType(eGlobalERPCFMType::Enum type)
{
    if (!mWorld)
        return;
    btContactSolverInfo& solver = mWorld->getSolverInfo();
    switch (type)
    {
    case eGlobalERPCFMType::Stiff: solver.m_erp = 0.2f; break;
    case eGlobalERPCFMType::Soft:
        solver.m_erp = 0.8f;
        solver.m_globalCfm = 0.8f;
        break;
    }
}

int PhysicsWorld::getNumActiveBodies() const
{
    const btCollisionObjectArray& objects = mWorld->getCollisionObjectArray();
    int count = 0;
    for (int i = 0; i < objects.size(); i++)
        count += btRigidBody::upcast(objects[i]) && objects[i]->isActive();
    return count;
}

// Acts on velocities alone: (3, 1, 2) becomes (3, 1, 0), and a spin of (1, 2, 3) becomes (0, 2,
// 0). Positions stay, and whatever pushes a body along z afterwards lasts until the next call.
void PhysicsWorld::limitBodiesX()
{
    btCollisionObjectArray& objects = mWorld->getCollisionObjectArray();
    for (int i = 0; i < objects.size(); i++)
    {
        btRigidBody* body = btRigidBody::upcast(objects[i]);
        if (!body)
            continue;
        const btVector3 velocity = body->getLinearVelocity();
        body->setLinearVelocity({velocity.x(), velocity.y(), 0.0f});
        body->setAngularVelocity({0.0f, body->getAngularVelocity().y(), 0.0f});
    }
}

void PhysicsWorld::removeManifoldsForBody(const btRigidBody* body)
{
    for (int i = 0; i < mDispatcher->getNumManifolds(); i++)
    {
        btPersistentManifold* contacts = mDispatcher->getManifoldByIndexInternal(i);
        // Empties the manifold but leaves it in the dispatcher, so the count and the indices hold
        // during the loop. If the bodies still touch, the next collision pass fills it again.
        if (contacts->getBody0() == body || contacts->getBody1() == body)
            contacts->clearManifold();
    }
}

btSoftRigidDynamicsWorld* PhysicsWorld::getBulletSoftBodyWorld() const
{
    // The cast is right because `init` chose the world's class by the same flag. After `destroy`
    // this gives null as well.
    return mSoft ? static_cast<btSoftRigidDynamicsWorld*>(mWorld.get()) : nullptr;
}

} // namespace Zelk
