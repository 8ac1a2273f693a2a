#pragma once

#include "game/actors/explosives/cActorProjectile.h"

/// A projectile that flies straight at its target, however long that takes, or to where it saw it last. Its body only
/// follows it. Without a target from the start it is finished at once.
class cActorHomingProjectile : public cActorProjectile
{
public:
    void create(Zelk::cGameWorld* world) override;

    Zelk::weak_ptr<Zelk::cActor> mTarget;
    float mSpeed = 60.0f; // metres a second

protected:
    Zelk::vec3 trackTarget(); // answers the way to it
    /// Turns along the way and goes `step` metres, or has arrived.
    void fly(const Zelk::vec3& way, float step);

private:
    void face(const Zelk::vec3& way);

    Zelk::vec3 mTargetPosition = {0.0f, 1000.0f, 0.0f};
};
