#pragma once

#include "game/actors/zombies/bosses/cBoss.h"

/// The brute: it walks up to the car, and every blow knocks that aside.
class cActorZombieBoss : public cBoss<cActorZombie>
{
    CLASS_DECL2(cActorZombieBoss, "cActorZombie")

public:
    cActorZombieBoss();

protected:
    void attack() override;
};
