#pragma once

#include "game/actors/explosives/cActorSlowProjectile.h"

/// A lobbed bomb. What it meets in the air takes a direct hit, and there is no blast. On the ground it lies still
/// without a body, and its lifetime is the fuse.
class cActorGrenadeProjectile : public cActorSlowProjectile
{
public:
    void update(float dt) override;
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;

private:
    void lieDown();
    void explode();

    bool mLanded = false;
};
