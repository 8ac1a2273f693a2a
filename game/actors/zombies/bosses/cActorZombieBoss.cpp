#include "game/actors/zombies/bosses/cActorZombieBoss.h"

void cActorZombieBoss::registerClass()
{
    addClass();
}

cActorZombieBoss::cActorZombieBoss()
{
    makeBurly();
}

void cActorZombieBoss::attack()
{
    mAttackTimer = mAttackInterval;
    if (!shoveTarget(/*level*/ true))
        return;
    mTarget->addDamage(mAttackDamage, {}, nullptr, 0);
    playThenWalk("attack");
}
