#pragma once

#include "game/actors/explosives/cActorTargetable.h"

/// A barrel. Rammed, it flies off burning and explodes a second later; tapped, shot, or thrown at something by a
/// zombie, it explodes at once. Blasts don't reach it: chains are made by linking "Destroyed" to the next one's
/// "explode".
class cActorExplodingObject : public cActorTargetable
{
    CLASS_DECL2(cActorExplodingObject, "cActorTargetable")

public:
    cActorExplodingObject();

    void create(Zelk::cGameWorld* world) override;
    void update(float dt) override;
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;
    int addDamage(int damage, const Zelk::vec3& position, cActorDestroyable* attacker, int bonus) override;
    void imDestroyed() override;
    void picked() override;

    void explode(); // the script's action: in the next update, whether it is seen or not
    void animate(float dt);
    bool isLit() const { return mLit; }

    int getDamage() const { return mDamage; }
    void setDamage(int damage) { mDamage = damage; }
    float getExplodeRadius() const { return mExplodeRadius; }
    void setExplodeRadius(float radius) { mExplodeRadius = radius; }
    bool getDamagesCar() const { return mDamagesCar; }
    void setDamagesCar(bool damages) { mDamagesCar = damages; }
    bool getExplodeOnTouch() const { return mExplodeOnTouch; }
    void setExplodeOnTouch(bool explode) { mExplodeOnTouch = explode; }

protected:
    void checkVirtuality() override;

private:
    void rammedBy(const Zelk::cActor& car, float impulse);
    void light(float fuse);
    void blowUp();

    int mDamage = 10;
    float mExplodeRadius = 10.0f; // metres
    bool mDamagesCar = false;
    bool mExplodeOnTouch = true; // levels carry it; nothing depends on it

    bool mLit = false;
    float mFuse = 0.0f;         // seconds left
    float mShakeTime = 0.0f;    // seconds it has burnt
    bool mHitItsTarget = false; // after a throw; then no car is spared
    int mFlames = 0;            // the mesh; 0: none
};
