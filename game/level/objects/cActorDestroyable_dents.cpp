#include "game/level/objects/cActorDestroyable.h"

#include "engine/core/random.h"
#include "engine/core/scalar.h"
#include "engine/physics/btmath.h"
#include "game/actors/effects/cMeshParticleSystem.h"
#include "game/actors/explosives/cActorProjectile.h"
#include "game/level/objects/cVoxelCarver.h"
#include "game/level/voxels/voxelQueries.h"

#include <numeric>

using namespace Zelk;

namespace
{

// The dent of a projectile, in metres.
constexpr float SHOT_HIT_RADIUS = 1.0f;
constexpr float SHOT_REMOVAL_RADIUS = 2.5f;
constexpr float SHOT_DARKENING_RADIUS = 3.5f;

constexpr int VOXEL_PIECE = 0;
constexpr float DEBRIS_LIFE = 5.0f;      // seconds
constexpr float DEBRIS_SINK_TIME = 2.0f; // seconds
constexpr size_t DEBRIS_BODIES = 10;     // of one dent; the rest fall by themselves
constexpr float SLOWEST_BURST = 8.0f;    // metres a second
constexpr float FASTEST_BURST = 13.0f;   // metres a second
constexpr float LEAST_PUSH_SQUARED = 0.001f;

vec3 burstVelocity(const vec3& fromCenter)
{
    const vec3 outwards = normalizedOr(fromCenter, {});
    return {outwards.x * randomFloat(SLOWEST_BURST, FASTEST_BURST), 0.0f,
            outwards.z * randomFloat(SLOWEST_BURST, FASTEST_BURST)};
}

} // namespace

void cActorDestroyable::createMeshParticles()
{
    mDebris = std::make_unique<cMeshParticleSystem>(mWorld);
    mDebris->mFadeTime = DEBRIS_SINK_TIME;
    mDebris->addType(VOXEL_PIECE, "particles/voxel.h3d", "particles/voxel.xml", getModelScale());
}

void cActorDestroyable::destroyMeshParticles()
{
    mDebris.reset();
}

void cActorDestroyable::takeProjectiles()
{
    for (const weak_ptr<cActorProjectile>& projectile : mStruckProjectiles)
    {
        if (!projectile)
            continue;
        const BulletRigidBody* body = projectile->getBone();
        const vec3 point = body ? toEngine(body->getMatrix().getOrigin()) : projectile->getPosition();
        if (carve(point, {}, SHOT_HIT_RADIUS, SHOT_REMOVAL_RADIUS, SHOT_DARKENING_RADIUS, /*protectBottom*/ true))
            projectile->finishAt(this);
    }
    mStruckProjectiles.clear();
    showDents();
}

bool cActorDestroyable::handleDeform(const vec3& point, const vec3& direction, float hitRadius, float removalRadius,
                                     float darkeningRadius, bool protectBottom)
{
    const bool touched = carve(point, direction, hitRadius, removalRadius, darkeningRadius, protectBottom);
    showDents();
    return touched;
}

bool cActorDestroyable::carve(const vec3& point, const vec3& direction, float hitRadius, float removalRadius,
                              float darkeningRadius, bool protectBottom)
{
    if (!mVoxels || !mBody)
        return false;
    const float voxelSize = getModelScale();
    const vec3 center = toEngine(btPointToLocalSpace(mBody->getMatrix(), toBullet(point))) / voxelSize;
    if (!intersectVoxelSphere(*mVoxels, center, hitRadius / voxelSize))
        return false;

    if (!mCarver)
        mCarver = std::make_unique<cVoxelCarver>(*mVoxels, unsigned(getUID()));
    const std::span<const sRemovedVoxel> removed =
        mCarver->carve(center, removalRadius / voxelSize, darkeningRadius / voxelSize, protectBottom);
    mModelOutdated |= !removed.empty();
    spawnDebris(removed, direction);
    return true;
}

bool cActorDestroyable::showDents()
{
    if (!std::exchange(mModelOutdated, false))
        return false;

    const matrix4 place(mRenderNode->getWorldMatrix());
    mVoxels->calculateVisibilityMask();
    replaceVoxelModel();
    mRenderNode->setTransformMatrix(place.m);
    mAnimation.setRenderNode(mRenderNode.get());
    return true;
}

void cActorDestroyable::spawnDebris(std::span<const sRemovedVoxel> voxels, const vec3& direction)
{
    if (!mBody)
        return;
    if (!mDebris)
        createMeshParticles();

    // They were noted row by row: those with bodies would all come from one corner.
    std::vector<int> order(voxels.size());
    std::iota(order.begin(), order.end(), 0);
    shuffle(order);

    const btTransform place = mBody->getMatrix();
    const bool pushed = lengthSquared(direction) >= LEAST_PUSH_SQUARED;
    for (size_t i = 0; i < order.size(); i++)
    {
        const sRemovedVoxel& voxel = voxels[order[i]];
        const vec3 position = toEngine(place * toBullet(voxel.center * getModelScale()));
        const vec3 velocity = pushed ? direction : burstVelocity(position - toEngine(place.getOrigin()));
        const bool withBody = i % 2 == 0 && i / 2 < DEBRIS_BODIES;
        mDebris->emitParticleColor(position, velocity, velocity, voxel.color, VOXEL_PIECE, DEBRIS_LIFE, withBody,
                                   /*spreads*/ false, 0.0f);
    }
}

bool cActorDestroyable::voxelRayCast(const vec3& origin, const vec3& direction, float length, vec3& hit) const
{
    constexpr float ENDLESS = 1e10f;
    if (!mVoxels || !mBody)
        return false;

    const btTransform place = mBody->getMatrix();
    const vec3 from = toEngine(btPointToLocalSpace(place, toBullet(origin))) / getModelScale();
    const vec3 along = normalizedOr(toEngine(btTransmul(place, toBullet(direction))), {});
    sRaycastResult result;
    if (!mVoxels->rayCast(from, along, ENDLESS, result))
        return false;

    const vec3i before = result.voxel + result.normal;
    if (!mVoxels->isInside(before.x, before.y, before.z))
        return false;
    hit = toEngine(place * toBullet((before.toFloat() + vec3{0.5f, 0.5f, 0.5f}) * getModelScale()));
    return true;
}
