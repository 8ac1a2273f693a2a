#pragma once

#include "game/actors/pickups/cActorWeaponPickup.h"
#include "game/level/logic/cGroundMark.h"

#include <optional>

/// A gun of the survival maps that comes back after it was taken. Meanwhile it is a ghost, and a dial on the ground
/// shows how long for.
class cActorSurvivalWeapon : public cActorWeaponPickup
{
    CLASS_DECL2(cActorSurvivalWeapon, "cActorDestroyable")

public:
    cActorSurvivalWeapon();

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;
    void imDestroyed() override; // taken; there is no "Destroyed"

    void picked(); // gone as if taken, but nobody gets it
    void respawn();

    bool getCanRespawn() const { return mCanRespawn; }
    void setCanRespawn(bool can) { mCanRespawn = can; }
    float getRespawnInterval() const { return mRespawnInterval; }
    void setRespawnInterval(float seconds) { mRespawnInterval = seconds; }
    float getFirstSpawnDelay() const { return mFirstSpawnDelay; }
    void setFirstSpawnDelay(float seconds) { mFirstSpawnDelay = seconds; }

private:
    void waitFor(float seconds);

    bool mCanRespawn = true;       // otherwise it doesn't even come the first time
    float mRespawnInterval = 3.0f; // seconds
    float mFirstSpawnDelay = 3.0f; // seconds
    float mCountdown = 3.0f;       // seconds
    float mCountdownLength = 3.0f; // seconds
    std::optional<cGroundMark> mDial;
};
