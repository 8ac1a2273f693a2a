#pragma once

#include "game/actors/player/cAmmoSign.h"
#include "game/actors/player/sGun.h"
#include "game/level/objects/cActorDestroyable.h"

/// A sentry: a gun on a base that defends the ground in front of it against zombies. It lies folded until it is
/// switched on, sweeps about while nobody comes, and folds again when it has run empty. A sign above it tells that the
/// ammunition is low. The base is the actor's own model and body; without a body the gun never moves.
class cActorTurret : public cActorDestroyable
{
    CLASS_DECL2(cActorTurret, "cActorDestroyable")

public:
    cActorTurret();
    ~cActorTurret() override;

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;
    bool hasRenderNode(const Zelk::cRenderNode* node) const override;

    // The script's actions.
    void activate();
    void reload(); // and activates

    bool isLowOnAmmo() const;
    bool isUnfolded() const { return mTilt <= 0.0f; }

    int getWeaponType() const { return mWeaponType; }
    void setWeaponType(int type); // an unknown one is the first machine gun
    bool getActive() const { return mActive; }
    void setActive(bool active) { mActive = active; }
    bool getEmptyStart() const { return mEmptyStart; }
    void setEmptyStart(bool empty) { mEmptyStart = empty; }
    int getWeaponDamage() const { return mWeaponDamage; }
    void setWeaponDamage(int damage) { mWeaponDamage = damage; }
    int getTurretAmmo() const { return mAmmo; }
    void setTurretAmmo(int volleys) { mAmmo = mMaxAmmo = volleys; }
    int getTurretRpm() const { return mFireRate; }
    void setTurretRpm(int rate) { mFireRate = rate; } // for the next `create`

private:
    static constexpr float FOLDED_TILT = 0.4f;  // radians
    static constexpr float FOLDED_LIFT = -0.5f; // metres

    void createTurret();
    void keepSurroundingsAwake();
    void updateTurret(float dt);
    void sleepOutOfSight();

    void handleWeapon(float dt);
    void findTargets(const btTransform& base, const cGameWorldZoduzoruzi& world);
    void sweep(float dt);
    void fireVolley(cGameWorldZoduzoruzi& world);
    void shoot(cActorDestroyable* target, cGameWorldZoduzoruzi* world);

    int mWeaponType = 0;
    int mWeaponDamage = 100;
    int mAmmo = 150; // volleys
    int mMaxAmmo = 150;
    int mFireRate = 50;          // volleys a minute
    float mFireInterval = 0.1f;  // seconds
    float mFireCountdown = 0.0f; // seconds
    bool mActive = false;
    bool mEmptyStart = false;

    sGun mGun;
    int mHeadMesh = 0;
    Zelk::vec3 mHeadRest;
    float mTilt = FOLDED_TILT; // of the head
    float mLift = FOLDED_LIFT; // of the gun above the base

    std::vector<sTargetedZombie> mTargets; // the best first; kept for its room
    bool mScanning = false;
    float mIdleTime = 0.0f; // seconds

    cAmmoSign mAmmoSign;
};
