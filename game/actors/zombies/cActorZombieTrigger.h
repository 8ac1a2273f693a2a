#pragma once

#include "engine/world/cActorEvent.h"
#include "game/level/logic/cActorArea.h"

/// Tells the script, once, that a zombie has walked into it. Spawners send their packs hiking here.
class cActorZombieTrigger : public cActorArea
{
    CLASS_DECL2(cActorZombieTrigger, "cActorArea")

public:
    cActorZombieTrigger();

    void update(float dt) override;
    Zelk::vec3 getRandomPoint() const; // at height 0

    Zelk::cActorEvent mEnterEvent;

private:
    bool mArmed = true;
};
