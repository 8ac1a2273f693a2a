#pragma once

#include "engine/world/cGameWorld.h"
#include "game/level/terrain/cSquareGrid.h"
#include "game/level/terrain/cWalkMap.h"

#include <memory>
#include <vector>

class cActorDestroyable;
class cActorVehicle;
class cActorZombie;
class cHeightmap;
class cLevel;
class cLevelComponent_Heightmap;

/// A part of the ground, along the world's axes.
struct sRect
{
    float minX = 0.0f, maxX = 0.0f, minZ = 0.0f, maxZ = 0.0f;
};

/// Something that zombies must walk around.
struct sNonWalkableArea
{
    cActorDestroyable* destroyable = nullptr;
    sRect footprint;
    bool rotated = false; // stands askew in its footprint: its own box tells where it really is
};

/// A world that stands on a level's terrain: that of a run, the camp, the menu's backdrop. It tells how high the ground
/// is, and sorts all that can be damaged by side and by place. Main thread only.
///
/// The lists and grids are made anew when an update begins. They don't own their actors, and hold until the next one.
class cGameWorldHmap : public Zelk::cGameWorld
{
public:
    cGameWorldHmap();
    ~cGameWorldHmap() override;

    void purgeActors() override;
    virtual cActorVehicle* getPlayerVehicle() { return nullptr; } // a run has several, and tells them by number
    /// Puts the level's things on the ground that `initWalkableMap` has told. A run also makes and loads `mLevel` here.
    virtual void createLevel() {}

    /// From now on this level's terrain is the ground.
    void initWalkableMap(cLevel* level);
    cLevelComponent_Heightmap* getTerrain() const; // null without one

    // The ground. Without a terrain it is at 0.

    /// Of the terrain, or of a surface that a building lays over it.
    float getGroundHeight(float x, float z) const;
    /// For something at height y: who is under a bridge stays on the terrain.
    float getGroundHeight(float x, float y, float z) const;
    float getWalkMapHeight(float x, float z) const { return mWalkMap.getHeight(x, z); }

    /// A surface to walk on, from a corner along two edges. Answers its id.
    int addWalkMapRect(const Zelk::vec3& corner, const Zelk::vec3& edgeA, const Zelk::vec3& edgeB)
    {
        return mWalkMap.add(corner, edgeA, edgeB);
    }
    void removeWalkMapRect(int id) { mWalkMap.remove(id); }

    // The terrain's cells. Without one the results stay as they are.
    void getGroundGridCenterPos(int column, int row, Zelk::vec3& position) const;
    void getGroundGridPos(const Zelk::vec3& position, int& column, int& row) const;

    // Who is where. An answer holds until the same question is asked again.

    void collectDestroyables();
    /// All within 4 m, and some more.
    const std::vector<cActorZombie*>& getZombies(float x, float z) { return mZombieGrid.around(x, z); }
    /// All that reach within 8 m, and some more, but for `mLargeNonWalkableAreas`.
    const std::vector<sNonWalkableArea>& getNonWalkableAreas(float x, float z) { return mNonWalkableGrid.around(x, z); }

    std::unique_ptr<cLevel> mLevel;
    float mWaterLevel = -100.0f; // things float below it

    // In the order of the actors.
    std::vector<cActorDestroyable*> mDestroyables;
    std::vector<cActorDestroyable*> mFriendlyDestroyables;  // on the player's side
    std::vector<cActorDestroyable*> mHostileDestroyables;   // all others
    std::vector<cActorDestroyable*> mLooseDestroyables;     // walkers shove them aside
    std::vector<cActorDestroyable*> mCarriableDestroyables; // throwers fetch them
    std::vector<sNonWalkableArea> mLargeNonWalkableAreas;   // too wide for the grid: near to everybody

private:
    const cHeightmap* getHeightmap() const;
    void addDestroyable(cActorDestroyable& destroyable);
    void addObstacle(cActorDestroyable& destroyable);

    Zelk::weak_ptr<cLevelComponent_Heightmap> mTerrain; // the level's
    cWalkMap mWalkMap;
    cSquareGrid<cActorZombie*> mZombieGrid;
    cSquareGrid<sNonWalkableArea> mNonWalkableGrid;
};
