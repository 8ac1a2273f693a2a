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
    const cPhysicsMeshEntry* mesh = cSingleton<cPhysicsMeshManager>::mSingleton->loadMesh(file.c_str(), scale, false);
    if (!mesh)
        return nullptr;
    std::unique_ptr<BulletRigidBody> body = world.mPhysicsWorld->createRigidBody(mesh->shape.get(), place);
    body->setFriction(mesh->friction);
    body->setRestitution(mesh->restitution);
    meetTerrainWithCorners(*body);
    return body;
}

cMeshParticleEntry::cMeshParticleEntry(float lifetime, const vec3& position, const quat& orientation, float scale,
                                       const cRenderResModel& model, const std::string& physicsName, cGameWorld* world)
    : mLifetime(lifetime), mScale(scale), mGround(dynamic_cast<const cGameWorldHmap*>(world)),
      mPosition(position), mAngles{randomSpread(MAX_TILT), 0.0f, randomSpread(MAX_TILT)}
{
    if (!physicsName.empty())
        mBody = createBody(*world, physicsName, scale, btTransform(toBullet(orientation), toBullet(position)));

    cRenderResModel(model).loadWithGeometry();
    mRenderNode.emplace(world->mRenderWorld.get(), model);
    if (!mRenderNode->getHandle())
    {
        mRenderNode.reset();
        return;
    }
    mRenderNode->setDynamicBatching(true);
    placeModel(); // its owner may have had this frame's update
}

void cMeshParticleEntry::toss(const vec3& velocity, float spin, bool spreads)
{
    mVelocity = velocity;
    mAcceleration = GRAVITY;
    mAngles.y = spin;
    mSpinning = std::abs(spin) > LEAST_SPIN;
    mSpreads = spreads;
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
    if (!mLanded || mShownAt != mPosition + mDrawOffset || mShownStretch != mStretch)
        placeModel();
    mAge += dt;
}

void cMeshParticleEntry::sink(float heights)
{
    if (!mModelHeight)
    {
        const bbox2 box = mRenderNode ? mRenderNode->getLocalAABB() : bbox2();
        mModelHeight = box.max.y - box.min.y;
    }
    mDrawOffset.y -= *mModelHeight * heights;
}

void cMeshParticleEntry::stepSimulation(float dt)
{
    mVelocity += mAcceleration * dt;
    mPosition += mVelocity * dt;
    if (!mGround)
        return;

    const float ground = mGround->getGroundHeight(mPosition.x, mPosition.y, mPosition.z);
    if (mPosition.y < ground)
    {
        mPosition.y = ground;
        mVelocity = {};
        mLanded = true;
        if (mSpreads)
            mStretch += SPREAD_RATE * dt;
    }
    else if (mSpinning && !mLanded)
        mAngles.y -= SPIN_RATE * dt;
}

void cMeshParticleEntry::placeModel()
{
    if (!mRenderNode)
        return;
    if (mBody)
    {
        btTransform place = mBody->getMatrix();
        place.getOrigin() += toBullet(mDrawOffset);
        mRenderNode->setTransformMatrix(toModelMatrix(place, mScale).m);
        return;
    }
    mShownAt = mPosition + mDrawOffset;
    mShownStretch = mStretch;
    mRenderNode->setTransform(mShownAt, mAngles, vec3{mStretch, 1.0f, mStretch} * mScale);
}
