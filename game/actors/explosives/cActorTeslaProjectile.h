#pragma once

#include "game/actors/explosives/cActorHomingProjectile.h"

/// The orb of the electric gun. It charges the zombie that it reaches.
class cActorTeslaProjectile : public cActorHomingProjectile
{
public:
    void update(float dt) override
    {
        const Zelk::vec3 way = trackTarget();
        fly(way, std::min(mSpeed * dt, length(way))); // in slow frames it would jump to and fro over its target
    }
};
