#pragma once

#include "game/actors/pickups/cActorWeaponPickup.h"

/// A gun that can be taken once, on a plate that stays. It is a ghost until the player has unlocked it for the kill-all
/// maps.
class cActorWeaponCrate : public cActorWeaponPickup
{
    CLASS_DECL2(cActorWeaponCrate, "cActorDestroyable")

public:
    cActorWeaponCrate();

    void create(Zelk::cGameWorld* world) override;
    void imDestroyed() override; // taken; there is no "Destroyed"

private:
    bool isUnlocked() const;
    void placeBase();

    bool mBasePlaced = false;
};
