#pragma once

#include "engine/world/cActorEvent.h"
#include "game/level/logic/cActorArea.h"

class cSpawnRecipe;

/// Releases one pack of zombies: at once, after some time of play, or when a script says so. A pack that comes late is
/// heard, and rises from the ground. It can be sent hiking to a zombie trigger.
class cActorZombieSpawnerArea : public cActorArea
{
    CLASS_DECL2(cActorZombieSpawnerArea, "cActorArea")

public:
    void update(float dt) override;

    void activate(); // a spent one only makes its sound
    void addHikingArea(const Zelk::cActorRef& area) { mHikingArea = Zelk::cActorRef(area.getUID()); }

    int getChildLimit() const { return mChildLimit; }
    bool isSpawningEnabled() const { return mSpawnEnabled; }
    float getFirstSpawnDelay() const { return mFirstSpawnDelay; }
    void setFirstSpawnDelay(float seconds);

    Zelk::cActorEvent mZombieDeathEvent; // its links become those of each zombie's death

private:
    void countDelay(float dt);
    void spawnPack();
    void spawnUnit(const cSpawnRecipe& recipe, const Zelk::vec3& point);

    std::string mSpawnTemplate;
    int mChildLimit = 1;
    float mFirstSpawnDelay = 0.0f; // seconds of play
    int mSpawnChance = 100;        // percent, that the level has it at all
    bool mCircleSpawn = true;      // in the ellipse that fits the area
    bool mSpawnEnabled = false;
    int mSpawnSeed = 0; // of the spots; 0: others in every run
    Zelk::cActorRef mHikingArea;

    float mElapsed = 0.0f; // of the delay
    int mSpawnedCount = 0;
    bool mAnnounce = false;
};
