#include "game/actors/zombies/cActorRagdoll.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"
#include "engine/physics/btmath.h"
#include "engine/physics/cornerCollision.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/audio/sounds.h"
#include "game/level/objects/meshes.h"
#include "game/worlds/gameplay/cCollisionInfo.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

namespace
{

// Seconds of its age.
constexpr float EARLIEST_REST = 1.0f;
constexpr float SINKING_AGE = 7.0f;
constexpr float LIFETIME = 8.0f;

// Metres a second.
constexpr float RESTING_SPEED = 0.1f;
constexpr float SINK_SPEED = 1.0f;
constexpr float FROZEN_SINK_SPEED = 2.0f;

constexpr float ANGULAR_DAMPING = 0.25f;
constexpr float STILL = 0.05f;                    // metres or radians a second: the limbs stop with the body
constexpr float STIFFNESS = 4.0f, DAMPING = 1.4f; // of a limb's spring

constexpr struct
{
    const char* name;
    float limit; // radians
} LIMBS[] = {{"head", 65.0f * RADIANS}, {"r_arm", PI}, {"r_leg", PI}, {"l_arm", PI}, {"l_leg", PI}};

constexpr float FROM_ABOVE = 0.7f; // the upright part of a contact's normal
constexpr float SQUASH_SOUND_CHANCE = 0.3f;

} // namespace

void cActorRagdoll::registerClass()
{
    addClass();
}

void cActorRagdoll::create(cGameWorld* world)
{
    cActorMesh::create(world);
    mDice.seed(randomInt(RAND_MAX));
    mPlace = btTransform(toBullet(mOrientation), toBullet(mPosition));
    if (mBody)
    {
        meetTerrainWithCorners(*mBody);
        mBody->setDamping(0.0f, ANGULAR_DAMPING);
        mBody->wake();
    }
    if (!mRenderNode)
        return;

    collectLimbs();
    mRenderNode->setDynamicBatching(true);
    mRenderNode->setInstanceParam(mHitFlash, 0.0f, 0.0f, mTextureVarianceOffset);
}

void cActorRagdoll::collectLimbs()
{
    mParts.clear();
    mParts.reserve(std::size(LIMBS));
    for (const auto& [name, limit] : LIMBS)
        for (const int mesh : mRenderNode->findMeshes(name))
            mParts.push_back({mesh, getMeshTranslation(mesh), limit});
}

void cActorRagdoll::addForce(const vec3& impulse)
{
    if (mBody)
        mBody->applyImpulseAtPos(toBullet(impulse), {0.0f, 0.0f, 0.0f});
}

// --- on the physics' thread -----------------------------------------------------------------------------------------

void cActorRagdoll::physicsUpdate(float dt)
{
    if (mBody)
        simulate(dt);
}

void cActorRagdoll::simulate(float dt)
{
    // Limbs lag behind: whenever the body's speed changes, they swing the other way.
    const btVector3 velocity = mBody->getLinearVelocity();
    const vec3 localVelocity = toEngine(btTransmul(mBody->getMatrix(), velocity));
    const vec3 jolt = localVelocity - std::exchange(mLocalVelocity, localVelocity);
    if (velocity.length2() < square(STILL) && mBody->getAngularVelocity().length2() < square(STILL))
        return;

    std::uniform_real_distribution<float> share; // each limb feels another part of it, or all would swing as one
    for (sRagdollPart& part : mParts)
    {
        part.swingZ.advance(jolt.x * share(mDice), part.limit, dt);
        part.swingX.advance(-jolt.z * share(mDice), part.limit, dt);
    }
}

void cActorRagdoll::sSwing::advance(float jolt, float limit, float dt)
{
    speed -= jolt;
    angle = std::clamp(angle + speed * dt, -limit, limit);
    speed -= (angle * STIFFNESS + speed * DAMPING) * dt;
}

void cActorRagdoll::handleHit(cCollisionInfo& info, cActor* other)
{
    // The sign of the normal only tells which of the two bodies the physics names first.
    const bool upright = info.point && std::abs(info.point->m_normalWorldOnB.y()) > FROM_ABOVE;
    if (upright && other && other->getClass() == cActorVehicle::mClassInfo)
        mPressingCar = static_cast<cActorVehicle*>(other);
}

// --- in the frame ---------------------------------------------------------------------------------------------------

void cActorRagdoll::update(float dt)
{
    mAge += dt;
    if (mAge > LIFETIME)
        removeFromWorld();
    updateMatrix(dt);
    if (mRenderNode && mHitFlash > 0.0f)
    {
        mHitFlash = moveTowards(mHitFlash, 0.0f, cActorZombie::FLASH_FADE * dt);
        mRenderNode->setInstanceParam(mHitFlash, 0.0f, 0.0f, mTextureVarianceOffset);
    }
    if (!mBody)
        return;

    updateParts();
    if (isUnderCar())
        squash();
    else if (mAge > EARLIEST_REST && mBody->getLinearVelocity().length2() < square(RESTING_SPEED))
        mBody.reset(); // the dead are many, and cost no physics from here on
    else
        mBuoyancy.update(*mBody, mPosition, mWorld, dt);
}

void cActorRagdoll::updateMatrix(float dt)
{
    if (mAge > SINKING_AGE)
        mSinkOffset -= (mBody ? SINK_SPEED : FROZEN_SINK_SPEED) * dt;
    if (mBody)
    {
        mPlace = mBody->getMatrix();
        mPosition = toEngine(mPlace.getOrigin());
        stopInAbyss(mPlace);
    }
    if (!mRenderNode)
        return;

    matrix4 matrix = toModelMatrix(mPlace, mScale);
    matrix.m[13] += mSinkOffset;
    moveModel(*mRenderNode, matrix);
}

void cActorRagdoll::updateParts()
{
    for (const sRagdollPart& part : mParts)
    {
        const quat swing = quat(Z_AXIS, -part.swingZ.angle) * quat(X_AXIS, -part.swingX.angle);
        cRenderNodeModel::setMeshTransformMatrix(part.mesh, matrix4(swing, part.pivot, {1.0f, 1.0f, 1.0f}).m);
    }
}

bool cActorRagdoll::isUnderCar()
{
    const cActorMesh* car = std::exchange(mPressingCar, {}).get();
    return car && car->getWorldBoundingBoxCenter().y > mPosition.y;
}

void cActorRagdoll::squash()
{
    mAge = LIFETIME;
    mBody.reset();
    if (auto* run = dynamic_cast<cGameWorldZoduzoruzi*>(mWorld))
        run->mEffects.meshParticleZombieSquish(getWorldBoundingBoxSize(), mPosition);
    if (randomFloat() < SQUASH_SOUND_CHANCE)
        playSound(eSoundTypes::RagdollHit, mPosition);
}
