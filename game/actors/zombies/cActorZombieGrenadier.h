#pragma once

#include "game/actors/zombies/cActorZombieCorrosive.h"

/// Keeps its distance like the spitter, but lobs bombs.
class cActorZombieGrenadier : public cActorZombieCorrosive
{
    CLASS_DECL2(cActorZombieGrenadier, "cActorZombieCorrosive")

public:
    cActorZombieGrenadier();

protected:
    void attack() override;
};
