#pragma once

#include "game/actors/zombies/bosses/cBoss.h"
#include "game/actors/zombies/cActorZombieThrower.h"

/// The boss that hurls things. It throws sooner than the others of its kind, and takes a breath afterwards.
class cActorZombieBossThrower : public cBoss<cActorZombieThrower>
{
    CLASS_DECL2(cActorZombieBossThrower, "cActorZombieThrower")

public:
    cActorZombieBossThrower();

protected:
    void onContact(const sContact& contact) override;
};
