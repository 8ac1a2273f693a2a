#pragma once

#include "engine/core/vecmath.h"
#include "game/actors/effects/eExplosionParticleType.h"

class cActorDestroyable;

/// Whom of the player's side a blast pushes without hurting.
enum class eSpared
{
    Nobody,
    OwnCar,
    AllVehicles, // a convoy's trucks, too
};

/// A blast that hurts and throws all within its radius.
struct sExplosion
{
    Zelk::vec3 center;
    float radius; // metres
    float force;
    int damage;
    eExplosionParticleType::Enum look = eExplosionParticleType::Normal;
    bool scorches = false; // the ground
    bool shakes = false;   // the camera, if it is in view
    eSpared spares = eSpared::Nobody;
    const cActorDestroyable* victim = nullptr; // has had its share, and is only pushed
};
