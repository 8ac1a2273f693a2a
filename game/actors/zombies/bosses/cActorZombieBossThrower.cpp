#include "game/actors/zombies/bosses/cActorZombieBossThrower.h"

static constexpr float HOLD_TIME = 1.2f; // seconds

void cActorZombieBossThrower::registerClass()
{
    addClass();
}

cActorZombieBossThrower::cActorZombieBossThrower()
{
    makeBurly();
    mMaxVelocity = 4.0f;
    mAttackDamage = 40;
    mCoinsWorth = 6;
}

void cActorZombieBossThrower::onContact(const sContact& contact)
{
    if (mThrowCooldown <= 0.0f)
        pickUp(contact, HOLD_TIME);
    cBoss::onContact(contact);
}
