#include "game/actors/zombies/bosses/cActorZombieBossCharger.h"

void cActorZombieBossCharger::registerClass()
{
    addClass();
}

cActorZombieBossCharger::cActorZombieBossCharger()
{
    makeBurly();
    mMaxVelocity = 2.0f;
    mChargeTimer = 3.0f;
    mChargeSpeed = 10.0f;
    mChargeTime = 4.5f;
}
