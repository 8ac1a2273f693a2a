#pragma once

#include "game/actors/zombies/bosses/cBoss.h"
#include "game/actors/zombies/cActorZombieCorrosive.h"

/// The boss that spits a whole fan: one straight at the target, the others around it.
class cActorZombieBossCorrosive : public cBoss<cActorZombieCorrosive>
{
    CLASS_DECL2(cActorZombieBossCorrosive, "cActorZombieCorrosive")

public:
    cActorZombieBossCorrosive();

    int getNumProjectiles() const { return mNumProjectiles; }
    void setNumProjectiles(int count) { mNumProjectiles = count; }

protected:
    void attack() override;

private:
    int mNumProjectiles = 5;
};
