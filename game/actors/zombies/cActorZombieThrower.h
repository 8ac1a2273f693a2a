#pragma once

#include "game/actors/zombies/cActorZombie.h"

/// Once it has seen the player it fetches loose things, carries them over its head and hurls them at the car. While it
/// fetches one, that is its target. It always has a body, by which it feels what it walks into.
class cActorZombieThrower : public cActorZombie
{
    CLASS_DECL2(cActorZombieThrower, "cActorZombie")

public:
    cActorZombieThrower();

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;
    void imDestroyed() override;

    cActorDestroyable* getCarried() const { return mCarried.get(); }

protected:
    void checkForEnemy(float dt) override;
    void walkToPlayer() override;
    void idleWalk() override;
    void updateAttack(float dt) override;
    void move(float dt) override;
    void onContact(const sContact& contact) override;
    void updatePhysicsLOD(float dt) override {}

    void pickUp(const sContact& contact, float holdTime); // unless its hands are full, or it is nothing to carry

    float mThrowCooldown = 0.0f; // seconds

private:
    bool isFetching() const;
    bool isWithinReach(const cActorDestroyable& thing) const;
    void findObject();
    void checkProgress(float dt);
    void holdObject(float dt);
    void throwObject();
    void dropObject();

    bool mSeenEnemy = false;
    float mSearchTimer = 0.0f;                                       // seconds until it asks whether it has come nearer
    float mLastObjectDistance = 0.0f;                                // squared; when it last asked
    std::vector<Zelk::weak_ptr<cActorDestroyable>> mRejectedObjects; // that it couldn't get to

    Zelk::weak_ptr<cActorDestroyable> mCarried;
    bool mLaden = false; // also when what it carried has just gone
    Zelk::vec3 mPickupPosition;
    float mLiftProgress = 0.0f; // 1: over its head
    float mThrowTimer = 0.0f;   // seconds until it may throw
    int mArmMesh = 0;           // whose swaying the thing follows
};
