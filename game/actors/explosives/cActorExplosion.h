#pragma once

#include "game/actors/effects/eExplosionParticleType.h"
#include "game/level/logic/cActorVirtualObject.h"

/// A place that explodes as often as the script says so. It never hurts the player's car.
class cActorExplosion : public cActorVirtualObject
{
    CLASS_DECL2(cActorExplosion, "cActorVirtualObject")

public:
    cActorExplosion() : cActorVirtualObject("editor/models/explosion.h3d") {}

    virtual void activate(); // the script's action

    float getRadius() const { return mRadius; }
    void setRadius(float radius) { mRadius = radius; }
    float getForce() const { return mForce; }
    void setForce(float force) { mForce = force; }
    int getDamage() const { return mDamage; }
    void setDamage(int damage) { mDamage = damage; }
    int getExplosionSize() const { return mExplosionSize; }
    void setExplosionSize(int look) { mExplosionSize = look; }

private:
    float mRadius = 20.0f; // metres
    float mForce = 300.0f;
    int mDamage = 500;
    int mExplosionSize = eExplosionParticleType::Normal;
};
