#pragma once

#include "engine/world/cActorMesh.h"
#include "game/actors/explosives/eBulletTypes.h"

class cActorDestroyable;

/// Carries a shot to where it takes effect. A projectile only flies, and decides when that is over and what it has hit.
/// The gameplay world, which makes them all, then deals with the impact and takes it away.
class cActorProjectile : public Zelk::cActorMesh
{
public:
    void update(float dt) override; // follows its body, until time or range run out

    /// Its flight ends on this actor, or on none. Only the first end counts. Also on the physics' thread.
    void finishAt(Zelk::cActor* hit);
    bool isFinished() const { return mFinished; }
    Zelk::cActor* getActorHit() const { return mActorHit.get(); }

    // The shot: set before it enters the world.
    eBulletTypes::Enum mBulletKind = eBulletTypes::Rocket; // what the impact does; heavy rockets are rockets
    int mDamage = 10;
    int mSecondaryValue = 5;       // of an orb: the weapon's level
    float mExplosionRadius = 5.0f; // of a rocket
    float mLifetime = 3.0f;        // seconds left; 0 from the start never runs out
    float mMaxTravel = 20.0f;      // metres from the start
    Zelk::vec3 mStartPosition;
    Zelk::weak_ptr<cActorDestroyable> mShooter; // whom it doesn't hurt

protected:
    bool countDown(float dt); // true when the lifetime runs out now

private:
    Zelk::weak_ptr<Zelk::cActor> mActorHit;
    bool mFinished = false;
};
