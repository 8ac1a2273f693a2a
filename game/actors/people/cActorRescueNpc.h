#pragma once

#include "game/actors/zombies/cActorZombie.h"

/// The survivor whom a `cActorRescue` calls out. He walks to the car, and runs back home when he is told to. Guns and
/// missions don't take him for a zombie.
class cActorRescueNpc : public cActorZombie
{
    CLASS_DECL2(cActorRescueNpc, "cActorZombie")

public:
    cActorRescueNpc();

    void setTarget(cActorDestroyable* target);
    void clearTarget() { mTarget.reset(); }
    bool hasTarget() const { return bool(mTarget); }
    void turnToTarget();                                   // at once
    void setHome(const Zelk::vec3& home) { mHome = home; } // where he goes without a target

    bool isRescued() const { return mRescued; } // he has touched a car
    bool hasReturned() const { return mReturned; }

protected:
    void checkVirtuality() override {} // he is always on his way: to the car, or home
    void checkForEnemy(float dt) override {}
    void updateAttack(float dt) override;
    void move(float dt) override;
    void onContact(const sContact& contact) override;

private:
    Zelk::vec3 mHome;
    float mStartDelay = 0.5f; // seconds that he hesitates
    bool mRescued = false;
    bool mReturned = false;
};
