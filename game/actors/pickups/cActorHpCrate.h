#pragma once

#include "game/actors/pickups/crates.h"
#include "game/level/objects/cActorDestroyable.h"

/// A box of health that the player takes by driving into it, needed or not.
class cActorHpCrate : public cActorDestroyable
{
    CLASS_DECL2(cActorHpCrate, "cActorDestroyable")

public:
    cActorHpCrate() { mHealth = CRATE_HEALTH; }

    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;
    void imDestroyed() override; // taken; there is no "Destroyed"

    int getHpCrateType() const { return mHpCrateType; }
    void setHpCrateType(int size) { mHpCrateType = size; }

private:
    int mHpCrateType = eCrateSize::Small;
};
