#pragma once

#include "game/level/logic/cActorArea.h"

class cNodeTemplate_Actor;

/// Where the waves of the survival mode rise from the ground. One zombie comes in each frame, so a wave makes no hitch.
class cActorSurvivalSpawnArea : public cActorArea
{
    CLASS_DECL2(cActorSurvivalSpawnArea, "cActorArea")

public:
    /// Queues zombies for random spots of the area, none nearer to `point` than `minDistance`. Nothing when the name is
    /// not that of an actor's template.
    void spawn(const std::string& templateName, int count, const Zelk::vec3& point, float minDistance,
               float coinsMultiplier, float damageMultiplier);
    int getQueuedCount() const { return int(mQueue.size()); }

    void update(float dt) override; // the last that was queued comes first

private:
    struct sSpawnInfo
    {
        const cNodeTemplate_Actor* kind;
        Zelk::vec3 position; // on the ground
        float coinsMultiplier, damageMultiplier;
    };

    void spawnUnit(const sSpawnInfo& order);

    std::vector<sSpawnInfo> mQueue;
};
