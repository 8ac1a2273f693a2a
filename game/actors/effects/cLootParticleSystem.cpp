/*
 * Throws pieces of one model at intervals and steps those that exist. `startEmitting` sets the
 * count and a timer that is due at once; `update` throws when it runs out, then erases the pieces
 * that report their end.
 */
#include "game/actors/effects/cLootParticleSystem.h"

#include "game/actors/effects/scatter.h"

using namespace Zelk;

static constexpr float LIFETIME = 10.0f; // seconds

cLootParticleSystem::cLootParticleSystem(const std::string& modelName, cGameWorldHmap* world,
                                         eCollactableItem::Enum kind)
    : mModel(modelName), mWorld(world), mKind(kind)
{
    mModel.loadWithGeometry();
}

void cLootParticleSystem::startEmitting(int count, const vec3& origin, float interval, const vec3& velocityScale)
{
    mRemaining = count;
    mOrigin = origin;
    mInterval = interval;
    mVelocityScale = velocityScale;
    mTimer = 0.0f;
}

void cLootParticleSystem::update(float dt)
{
    if (mRemaining > 0 && (mTimer -= dt) <= 0.0f)
        emit();
    std::erase_if(mNodes, [dt](cLootNode& node) { return node.update(dt); });
}

void cLootParticleSystem::cleanup()
{
    mNodes.clear();
    mRemaining = 0;
}

void cLootParticleSystem::emit()
{
    mNodes.emplace_back().create(mWorld, mKind, mModel, LIFETIME, mOrigin, randomFountain(mVelocityScale));
    mRemaining--;
    // Lateness is not carried over: with an interval of 0.1 and frames of 0.25 seconds, pieces
    // come 0.25 apart.
    mTimer = mInterval;
}
