/*
 * Answers how high the ground is and files a world's damageable actors by side and place.
 * `initWalkableMap` must come first: it picks the terrain and sizes both grids from it. After
 * that, `purgeActors` empties and refills every list and grid from `mActors`, through
 * `addDestroyable` and, for obstacles, `addObstacle`. The ground queries depend on none of this;
 * they combine the heightmap with the surfaces in `mWalkMap` at the moment of asking.
 */
#include "game/worlds/cGameWorldHmap.h"

#include "engine/core/cClassInfo.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/terrain/cLevelComponent_Heightmap.h"

using namespace Zelk;

namespace
{

// Metres.
constexpr float ZOMBIE_SQUARE = 4.0f;
// An obstacle is filed under its middle and reaches at most 8 m from there, so looking one square
// (16 m) around finds all that come within 8 m.
constexpr float OBSTACLE_SQUARE = 16.0f;
constexpr float THINNEST_OBSTACLE = 1.0f; // or zombies would step through it
constexpr float HIGHEST_STEP = 0.5f;      // who is further below a surface is under it

/// Asked of every actor in every frame, for which a `dynamic_cast` is too slow.
bool isDestroyable(const cActor& actor)
{
    // Climbs from the actor's own class to its parents and compares addresses, so subclasses of
    // `cActorDestroyable` count too.
    for (const cClassInfo* type = actor.getClass(); type; type = type->mParent)
        if (type == cActorDestroyable::mClassInfo)
            return true;
    return false;
}

bool isLoose(const cActorDestroyable& thing)
{
    // What has a non-walkable area is walked around, so it must not be shoved as well.
    if (thing.getNonWalkableArea() || thing.getKind() == eActorKind::PlayerVehicle)
        return false;
    // In Bullet a mass of 0 means a body that never moves, so only a positive one can be pushed.
    return thing.getBone() && thing.getBone()->getMass() > 0.0f;
}

/// Upright, and turned by whole quarters.
bool isAlongTheAxes(const float* matrix)
{
    // Looks for zeros and not for ones, so a scaled matrix passes too. Unturned, elements 2 and 8
    // vanish; after a quarter turn, 0 and 10 do. At 45 degrees none of the four does, and the
    // answer is false.
    const auto isZero = [&](int element) { return std::abs(matrix[element]) <= 0.00001f; };
    return isZero(1) && isZero(9) && ((isZero(0) && isZero(10)) || (isZero(2) && isZero(8)));
}

} // namespace

cGameWorldHmap::cGameWorldHmap() : cGameWorld(/*continuousCollision*/ false, /*softBodies*/ false, /*withPhysics*/ true)
{}

cGameWorldHmap::~cGameWorldHmap()
{
    // Done here and not left to the base class, whose destructor runs when `mWalkMap` and the
    // grids are already gone.
    mLevel.reset();
    destroyActors();
}

void cGameWorldHmap::purgeActors()
{
    // The base class goes first, so that the lists, which hold bare pointers, are built from the
    // actors that remain.
    cGameWorld::purgeActors();
    collectDestroyables();
}

void cGameWorldHmap::initWalkableMap(cLevel* level)
{
    // Held weakly: once the level is gone, the ground is at 0 again.
    mTerrain = level->getComponent<cLevelComponent_Heightmap>();
    const vec2 extent = getHeightmap() ? getHeightmap()->getExtent() : vec2();
    mZombieGrid.init(extent, ZOMBIE_SQUARE);
    mNonWalkableGrid.init(extent, OBSTACLE_SQUARE);
}

cLevelComponent_Heightmap* cGameWorldHmap::getTerrain() const
{
    return mTerrain.get();
}

// --- the ground -----------------------------------------------------------------------------------------------------

inline const cHeightmap* cGameWorldHmap::getHeightmap() const
{
    const cLevelComponent_Heightmap* terrain = mTerrain.get();
    return terrain ? terrain->getHeightmap() : nullptr;
}

float cGameWorldHmap::getGroundHeight(float x, float z) const
{
    const cHeightmap* heightmap = getHeightmap();
    return heightmap ? std::max(heightmap->getHeight(x, z), mWalkMap.getHeight(x, z)) : 0.0f;
}

float cGameWorldHmap::getGroundHeight(float x, float y, float z) const
{
    const cHeightmap* heightmap = getHeightmap();
    if (!heightmap)
        return 0.0f;
    const float terrain = heightmap->getHeight(x, z), top = std::max(terrain, mWalkMap.getHeight(x, z));
    // With terrain at 2 m and a bridge at 6 m, y = 5.6 gets 6 and y = 5.4 gets 2. The half metre
    // lets a walker step up onto a surface.
    return y < top - HIGHEST_STEP ? terrain : top;
}

void cGameWorldHmap::getGroundGridCenterPos(int column, int row, vec3& position) const
{
    if (const cHeightmap* heightmap = getHeightmap())
        heightmap->getGridCenterPos(column, row, position);
}

void cGameWorldHmap::getGroundGridPos(const vec3& position, int& column, int& row) const
{
    if (const cHeightmap* heightmap = getHeightmap())
        heightmap->getGridCoords(position.x, position.z, column, row);
}

// --- who is where ---------------------------------------------------------------------------------------------------

void cGameWorldHmap::collectDestroyables()
{
    mDestroyables.clear();
    mFriendlyDestroyables.clear();
    mHostileDestroyables.clear();
    mLooseDestroyables.clear();
    mCarriableDestroyables.clear();
    mLargeNonWalkableAreas.clear();
    mZombieGrid.clear();
    mNonWalkableGrid.clear();

    for (const shared_ptr<cActor>& actor : mActors)
        if (isDestroyable(*actor))
            addDestroyable(static_cast<cActorDestroyable&>(*actor));
}

void cGameWorldHmap::addDestroyable(cActorDestroyable& destroyable)
{
    mDestroyables.push_back(&destroyable);
    (destroyable.getSide() == eSide::Player ? mFriendlyDestroyables : mHostileDestroyables).push_back(&destroyable);
    if (isLoose(destroyable))
        mLooseDestroyables.push_back(&destroyable);
    if (destroyable.getCanBeCarried())
        mCarriableDestroyables.push_back(&destroyable);
    if (!destroyable.getNonWalkableArea())
        return;

    // The cast relies on the kind alone. Zombies have a finer grid of their own and never count as
    // obstacles.
    if (destroyable.getKind() == eActorKind::Zombie)
        mZombieGrid.add(destroyable.getPosition().x, destroyable.getPosition().z,
                        static_cast<cActorZombie*>(&destroyable));
    else if (destroyable.getRenderNode())
        addObstacle(destroyable);
}

void cGameWorldHmap::addObstacle(cActorDestroyable& destroyable)
{
    const cRenderNode& node = *destroyable.getRenderNode();
    const float *relative = nullptr, *absolute = nullptr;
    node.getTransformMatrices(&relative, &absolute);
    if (!absolute)
        return; // its model is missing

    const bbox2 box = node.getWorldAABB();
    const vec3 middle = (box.min + box.max) * 0.5f, size = box.max - box.min;
    // Widened about the middle: a fence 0.2 m thick at x = 10 covers 9.5 to 10.5.
    const float halfX = std::max(size.x, THINNEST_OBSTACLE) / 2.0f, halfZ = std::max(size.z, THINNEST_OBSTACLE) / 2.0f;
    const sNonWalkableArea area = {&destroyable,
                                   {middle.x - halfX, middle.x + halfX, middle.z - halfZ, middle.z + halfZ},
                                   !isAlongTheAxes(absolute)};
    // Measured before the widening. Exactly 16 m still fits the grid.
    if (size.x > OBSTACLE_SQUARE || size.z > OBSTACLE_SQUARE)
        mLargeNonWalkableAreas.push_back(area);
    else
        mNonWalkableGrid.add(middle.x, middle.z, area);
}
