#pragma once

#include "game/actors/explosives/cActorProjectile.h"

/// A ball that the physics carries, slowly enough to be dodged. Its flight ends on the first thing it touches; what
/// can be dented decides that itself.
class cActorSlowProjectile : public cActorProjectile
{
public:
    void create(Zelk::cGameWorld* world) override;
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;

    // Once it is in the world; nothing without a body.
    void setGravity(const Zelk::vec3& gravity);
    void launch(const Zelk::vec3& velocity);
};
