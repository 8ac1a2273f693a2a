#pragma once

#include "game/level/objects/cActorDestroyable.h"

/// A blinking land mine that zombies set off and the player's car doesn't. One that has lost its health stays as a dud.
/// Neither end raises "Destroyed".
class cActorMine : public cActorDestroyable
{
    CLASS_DECL2(cActorMine, "cActorDestroyable")

public:
    cActorMine();

    void create(Zelk::cGameWorld* world) override;
    void update(float dt) override;
    void imDestroyed() override {}

    int getDamage() const { return mDamage; }
    void setDamage(int damage) { mDamage = damage; }
    float getProxyRadius() const { return mProxyRadius; }
    void setProxyRadius(float radius) { mProxyRadius = radius; }
    float getExplosionRadius() const { return mExplosionRadius; }
    void setExplosionRadius(float radius) { mExplosionRadius = radius; }
    float getSetOffTime() const { return mSetOffTime; }
    void setSetOffTime(float seconds) { mSetOffTime = seconds; }

protected:
    void checkVirtuality() override;

private:
    void checkProxy(float dt);
    void burnFuse(float dt);
    void blink(float dt);

    int mDamage = 500;
    float mProxyRadius = 1.5f;     // metres
    float mExplosionRadius = 3.0f; // metres
    float mSetOffTime = 0.0f;      // seconds from the step to the blast

    float mProximityTimer; // seconds since it last felt for zombies
    bool mTriggered = false;
    float mElapsed = 0.0f; // seconds since then

    float mBlinkTimer; // seconds left
    bool mFlareShown = false;
    int mFlare = 0; // the mesh; 0: none
};
