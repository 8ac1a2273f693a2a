#pragma once

#include "game/actors/zombies/bosses/cBoss.h"
#include "game/actors/zombies/cActorZombieCharger.h"

/// The boss that rams, faster than the others of its kind.
class cActorZombieBossCharger : public cBoss<cActorZombieCharger>
{
    CLASS_DECL2(cActorZombieBossCharger, "cActorZombieCharger")

public:
    cActorZombieBossCharger();
};
