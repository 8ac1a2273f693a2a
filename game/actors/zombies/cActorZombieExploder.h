#pragma once

#include "game/actors/zombies/cActorZombie.h"

/// The living bomb. It shows a warning sign while its fuse burns, then runs at its target and blows up: there, on the
/// way when it is killed, or when its breath is spent. Killed before the run, it falls like any other.
class cActorZombieExploder : public cActorZombie
{
    CLASS_DECL2(cActorZombieExploder, "cActorZombie")

public:
    cActorZombieExploder();

    void destroy() override;
    void update(float dt) override;
    void imDestroyed() override;

protected:
    void taunt() override;
    void updateAttack(float dt) override;
    void updateAttackSpecial(float dt) override; // the run
    void onAttackSpecialEnded() override;
    void onHitWhileAttackSpecial() override { blowUp(); }
    void attack() override { mAttackTimer = mAttackInterval; }

private:
    static constexpr float FUSE_TIME = 2.0f; // seconds

    void updateWarning();
    void blowUp();

    float mFuseTimer = FUSE_TIME; // seconds until the run, or left of it
    float mNormalSpeed = 0.0f;    // from before the run
    std::unique_ptr<Zelk::cRenderNodeModel> mWarningNode;
};
