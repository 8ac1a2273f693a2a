#pragma once

#include "game/actors/zombies/cActorZombie.h"

/// The heavy one. It never strikes: every few seconds it breaks into a sprint, and rams what it reaches. While it
/// sprints no car can run it over.
class cActorZombieCharger : public cActorZombie
{
    CLASS_DECL2(cActorZombieCharger, "cActorZombie")

public:
    cActorZombieCharger();

protected:
    void updateAttack(float dt) override;
    void updateAttackSpecial(float dt) override; // the sprint
    void onAttackSpecialEnded() override;
    void onHitWhileAttackSpecial() override;
    void attack() override {}

    float mChargeTimer = 2.5f;    // seconds until the next sprint, or left of this one
    float mChargeSpeed = 8.0f;    // metres a second
    float mChargeTime = 5.0f;     // seconds
    float mChargeCooldown = 2.5f; // seconds

private:
    void ram(bool level);

    const float mNormalSpeed = mMaxVelocity; // its own pace; what a level says lasts until the first sprint
};
