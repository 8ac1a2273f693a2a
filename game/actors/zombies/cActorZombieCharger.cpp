/*
 * Alternates the common attack with a sprint, on one timer that first counts down to the sprint
 * and then through it. Arrival, a hit, lost prey or the time running out ends the sprint through
 * `setAiState`, whose hook restores the pace and starts the cooldown.
 */
#include "game/actors/zombies/cActorZombieCharger.h"

#include "game/data/records/eZombieType.h"

using namespace Zelk;

void cActorZombieCharger::registerClass()
{
    addClass();
}

cActorZombieCharger::cActorZombieCharger()
{
    mZombieType = eZombieType::Charger;
    mCoinsWorth = 5;
}

void cActorZombieCharger::updateAttack(float dt)
{
    cActorZombie::updateAttack(dt);
    if (!mTarget)
        return;

    mChargeTimer -= dt;
    if (mChargeTimer > 0.0f)
        return;
    setAiState(eAiState::AttackSpecial);
    mMaxVelocity = mChargeSpeed;
    mChargeTimer = mChargeTime;
}

void cActorZombieCharger::updateAttackSpecial(float dt)
{
    cActorZombie::updateAttack(dt);
    // The base class has already stood still, and so ended the sprint.
    if (!mTarget)
        return;

    mChargeTimer -= dt;
    const bool reached = getDistanceSquared(*getTarget()) < mTarget->getBoundingRadius(); // well inside its sphere
    if (reached || mChargeTimer <= 0.0f)
        setAiState(eAiState::Attack);
    if (reached)
        ram(/*level*/ false);
}

void cActorZombieCharger::onAttackSpecialEnded()
{
    mChargeTimer = mChargeCooldown;
    mMaxVelocity = mNormalSpeed;
}

void cActorZombieCharger::onHitWhileAttackSpecial()
{
    // Ends the sprint first, so the hook has restored the pace before the ramming.
    setAiState(eAiState::Attack);
    ram(/*level*/ true);
}

void cActorZombieCharger::ram(bool level)
{
    if (!shoveTarget(level))
        return;
    mTarget->addDamage(mAttackDamage, {}, this, 0);
    playThenWalk("attack_special");
}
