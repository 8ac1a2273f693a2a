/*
 * Moves one model, either with a rigid body or by a simple flight of its own. `begin` comes first,
 * as it resets the state that the others fill; then `addBody` ties the model to physics, or `toss`
 * gives it a velocity. `update` steps the flight if there is no body, and places the model when
 * needed.
 */
#include "game/actors/effects/cMeshParticleEntry.h"

#include "engine/core/random.h"
#include "engine/physics/btmath.h"
#include "engine/physics/cPhysicsMeshManager.h"
#include "engine/physics/cornerCollision.h"
#include "game/worlds/cGameWorldHmap.h"
#include "platform/memory/prefetch.h"

using namespace Zelk;

static constexpr vec3 GRAVITY = {0.0f, -10.0f, 0.0f};
static constexpr float MAX_TILT = 0.1f;    // radians
static constexpr float LEAST_SPIN = 1e-4f; // radians
static constexpr float SPIN_RATE = 10.0f;  // radians a second
static constexpr float SPREAD_RATE = 1.5f; // of its own width a second

static std::unique_ptr<BulletRigidBody> createBody(cGameWorld& world, const std::string& file, float scale,
                                                   const btTransform& place)
{
    // Without a mesh there is no body, and the entry falls back to its own flight.
    const cPhysicsMeshEntry* mesh = cSingleton<cPhysicsMeshManager>::mSingleton->loadMesh(file.c_str(), scale, false);
    if (!mesh)
        return nullptr;
    // The body only borrows the shape, which the mesh entry goes on owning.
    std::unique_ptr<BulletRigidBody> body = world.mPhysicsWorld->createRigidBody(mesh->shape.get(), place);
    body->setFriction(mesh->friction);
    body->setRestitution(mesh->restitution);
    meetTerrainWithCorners(*body);
    return body;
}

cMeshParticleEntry::cMeshParticleEntry(const cRenderResModel& model, float scale, cGameWorld* world)
    : mScale(scale), mGround(dynamic_cast<const cGameWorldHmap*>(world))
{
    // The parameter is const, so a copy does the loading.
    cRenderResModel(model).loadWithGeometry();
    mRenderNode.emplace(world->mRenderWorld.get(), model);
    if (mRenderNode->getHandle())
        mRenderNode->setDynamicBatching(true);
    else
        mRenderNode.reset();
}

void cMeshParticleEntry::begin(float lifetime, const vec3& position)
{
    mLife = {};
    mLife.length = lifetime;
    mLife.position = position;
    mLife.angles = {randomSpread(MAX_TILT), 0.0f, randomSpread(MAX_TILT)};
}

void cMeshParticleEntry::addBody(cGameWorld& world, const std::string& physicsName, const quat& orientation)
{
    if (!physicsName.empty())
        mBody = createBody(world, physicsName, mScale, btTransform(toBullet(orientation), toBullet(mLife.position)));
    placeModel(); // its owner may have had this frame's update
}

void cMeshParticleEntry::toss(const vec3& velocity, float spin, bool spreads)
{
    mLife.velocity = velocity;
    mLife.acceleration = GRAVITY;
    // `spin` gives the starting angle and whether the piece turns at all; the speed is
    // `SPIN_RATE`, whatever its size.
    mLife.angles.y = spin;
    mLife.spinning = std::abs(spin) > LEAST_SPIN;
    mLife.spreads = spreads;
    placeModel();
}

void cMeshParticleEntry::prefetch() const
{
    if (mRenderNode)
        mRenderNode->prefetch();
    if (mBody)
        ::prefetch(mBody.get(), sizeof(BulletRigidBody));
}

void cMeshParticleEntry::update(float dt)
{
    if (!mBody)
        stepSimulation(dt);
    // A landed model is placed again only after it has moved, sunk or spread. With a body
    // `stepSimulation` does not run, so nothing there marks it as landed and it keeps following.
    if (!mLife.landed || mLife.shownAt != mLife.position + mLife.drawOffset || mLife.shownStretch != mLife.stretch)
        placeModel();
    mLife.age += dt;
}

void cMeshParticleEntry::sink(float heights)
{
    if (!mModelHeight)
    {
        const bbox2 box = mRenderNode ? mRenderNode->getLocalAABB() : bbox2();
        mModelHeight = box.max.y - box.min.y;
    }
    // Only the drawing is lowered: a lower position would be lifted back to the ground by the next
    // step. Calls add up, so two of 0.25 sink it by half its height.
    mLife.drawOffset.y -= *mModelHeight * heights;
}

void cMeshParticleEntry::stepSimulation(float dt)
{
    // Velocity changes first: from rest under `GRAVITY`, a step of 0.1 seconds gives a speed of 1
    // and a fall of 0.1.
    mLife.velocity += mLife.acceleration * dt;
    mLife.position += mLife.velocity * dt;
    if (!mGround)
        return;

    const float ground = mGround->getGroundHeight(mLife.position.x, mLife.position.y, mLife.position.z);
    // Gravity goes on after landing and pulls the piece under level ground again in each step, so
    // this branch keeps holding it up. That is also what lets the stretch grow on, by 3 in 2
    // seconds.
    if (mLife.position.y < ground)
    {
        mLife.position.y = ground;
        mLife.velocity = {};
        mLife.landed = true;
        if (mLife.spreads)
            mLife.stretch += SPREAD_RATE * dt;
    }
    else if (mLife.spinning && !mLife.landed)
        mLife.angles.y -= SPIN_RATE * dt;
}

void cMeshParticleEntry::placeModel()
{
    if (!mRenderNode)
        return;
    if (mBody)
    {
        btTransform place = mBody->getMatrix();
        place.getOrigin() += toBullet(mLife.drawOffset);
        mRenderNode->setTransformMatrix(toModelMatrix(place, mScale).m);
        return;
    }
    mLife.shownAt = mLife.position + mLife.drawOffset;
    mLife.shownStretch = mLife.stretch;
    // The stretch widens the model sideways and leaves its height alone.
    mRenderNode->setTransform(mLife.shownAt, mLife.angles, vec3{mLife.stretch, 1.0f, mLife.stretch} * mScale);
}
