#include "game/actors/effects/cMeshParticleSystem.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/btmath.h"
#include "engine/physics/cPhysicsMeshManager.h"
#include "platform/memory/prefetch.h"

#include <algorithm>

using namespace Zelk;

namespace
{

constexpr uint16_t MEETS_SCENERY = eCollisionGroup::Default | eCollisionGroup::Scenery;
constexpr uint16_t MEETS_CARS_TOO = MEETS_SCENERY | eCollisionGroup::Vehicle;
constexpr float SWEEP_THRESHOLD = 0.1f; // metres, as the next
constexpr float SWEEP_RADIUS = 0.2f;

void launch(BulletRigidBody& body, const vec3& velocity, const vec3& angularVelocity, uint16_t mask)
{
    body.setLinearVelocity(toBullet(velocity));
    body.setAngularVelocity(toBullet(angularVelocity));
    body.setCollisionFiltering(eCollisionGroup::Debris, mask);
}

/// For what is small and fast: it neither passes through the ground nor slides far on it.
void launchSwept(BulletRigidBody& body, const vec3& velocity, const vec3& angularVelocity)
{
    launch(body, velocity, angularVelocity, MEETS_SCENERY);
    body.setCCDParams(SWEEP_THRESHOLD, SWEEP_RADIUS);
    body.setFriction(1.0f);
    body.wake();
}

/// From 1 to 1.5, so that a heap doesn't sink as one.
float getSinkingPace(size_t index)
{
    const float halves = float(index) * 28.2704f;
    return 1.0f + 0.5f * (halves - std::floor(halves));
}

} // namespace

void cMeshParticleSystem::addType(int id, const std::string& modelName, const std::string& physicsName, float scale)
{
    mTypes.push_back({cRenderResModel(modelName), physicsName, id, scale});
    if (!physicsName.empty())
        cSingleton<cPhysicsMeshManager>::mSingleton->loadMesh(physicsName.c_str(), 1.0f, false);
}

const cMeshParticleType* cMeshParticleSystem::getTypeByID(int id) const
{
    const auto type = std::ranges::find(mTypes, id, &cMeshParticleType::id);
    return type != mTypes.end() ? &*type : nullptr;
}

void cMeshParticleSystem::emitParticle(const vec3& position, const vec3& velocity, int type, float lifetime)
{
    emitParticle(position, quat(), velocity, {}, type, lifetime);
}

void cMeshParticleSystem::emitParticle(const vec3& position, const quat& orientation, const vec3& velocity,
                                       const vec3& angularVelocity, int type, float lifetime)
{
    const cMeshParticleType* kind = getTypeByID(type);
    if (!kind)
        return;
    if (BulletRigidBody* body = addPiece(*kind, position, orientation, lifetime, /*withBody*/ true).getBody())
        launch(*body, velocity, angularVelocity, MEETS_CARS_TOO);
}

void cMeshParticleSystem::emitParticle(const vec3& position, const vec3& velocity, const vec3& angularVelocity,
                                       int type, float lifetime)
{
    const cMeshParticleType* kind = getTypeByID(type);
    if (!kind)
        return;
    if (BulletRigidBody* body = addPiece(*kind, position, {}, lifetime, /*withBody*/ true).getBody())
    {
        launch(*body, velocity, angularVelocity, MEETS_SCENERY);
        body->disableDeactivation();
    }
}

void cMeshParticleSystem::emitParticleColor(const vec3& position, const vec3& velocity, const vec3& angularVelocity,
                                            const vec3& color, int type, float lifetime, bool withBody, bool spreads,
                                            float spin)
{
    const cMeshParticleType* kind = getTypeByID(type);
    if (!kind)
        return;

    cMeshParticleEntry& piece = addPiece(*kind, position, {}, lifetime, withBody);
    if (cRenderNodeModel* model = piece.getRenderNode())
        model->setInstanceParam(color.x, color.y, color.z, 1.0f);
    if (BulletRigidBody* body = piece.getBody())
        launchSwept(*body, velocity, angularVelocity);
    else
        piece.toss(velocity, spin, spreads);
}

cMeshParticleEntry* cMeshParticleSystem::emitUserParticle(const std::string& modelName, const std::string& physicsName,
                                                          const vec3& position, const quat& orientation,
                                                          const vec3& velocity, const vec3& angularVelocity,
                                                          float lifetime)
{
    cMeshParticleEntry& piece =
        addPiece({cRenderResModel(modelName), physicsName}, position, orientation, lifetime, /*withBody*/ true);
    if (BulletRigidBody* body = piece.getBody())
        launchSwept(*body, velocity, angularVelocity);
    return &piece;
}

cMeshParticleEntry& cMeshParticleSystem::addPiece(const cMeshParticleType& type, const vec3& position,
                                                  const quat& orientation, float lifetime, bool withBody)
{
    return *mPieces.emplace_back(std::make_unique<cMeshParticleEntry>(
        lifetime, position, orientation, type.scale, type.model, withBody ? type.physicsName : "", mWorld));
}

void cMeshParticleSystem::update(float dt)
{
    size_t kept = 0;
    for (size_t i = 0; i < mPieces.size(); i++)
    {
        if (i + 2 * PREFETCH_STEP < mPieces.size())
        {
            prefetch(mPieces[i + 2 * PREFETCH_STEP].get(), sizeof(cMeshParticleEntry));
            mPieces[i + PREFETCH_STEP]->prefetch();
        }
        std::unique_ptr<cMeshParticleEntry>& piece = mPieces[i];
        piece->update(dt);
        if (piece->getTimeLeft() <= 0.0f)
            continue;
        if (piece->getTimeLeft() < mFadeTime)
            piece->sink(getSinkingPace(kept) * dt / mFadeTime);
        std::swap(mPieces[kept++], piece);
    }
    mPieces.resize(kept);
}
