#pragma once

#include "game/level/objects/cActorMovingMesh.h"

/// The gate of the player's base. It rattles under every blow, and with it the run is lost.
class cActorBaseGate : public cActorMovingMesh
{
    CLASS_DECL2(cActorBaseGate, "cActorMovingMesh")

public:
    void update(float dt) override;
    int addDamage(int damage, const Zelk::vec3& position, cActorDestroyable* attacker, int bonus) override;
    void imDestroyed() override;

private:
    float mShakeAmplitude = 0.0f; // metres; only the model shakes
};
