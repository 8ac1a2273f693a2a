#pragma once

#include "game/actors/pickups/crates.h"
#include "game/level/objects/cActorDestroyable.h"

/// A box of ammunition that the player takes by driving into it, unless the gun is full. Taken, it waits below the
/// ground: the world decides whether it goes for good or comes back.
class cActorAmmoCrate : public cActorDestroyable
{
    CLASS_DECL2(cActorAmmoCrate, "cActorDestroyable")

public:
    cActorAmmoCrate();

    void create(Zelk::cGameWorld* world) override;
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;
    void imDestroyed() override; // taken; there is no "Destroyed"

    void respawn(); // where the level put it
    const Zelk::vec3& getSpawnPosition() const { return mSpawnPosition; }
    bool isHidden() const { return mHidden; }

    int getAmmoCrateType() const { return mAmmoCrateType; }
    void setAmmoCrateType(int size) { mAmmoCrateType = size; }

protected:
    void checkVirtuality() override;

private:
    bool isOfUseTo(const cActorVehicle& car) const;
    void putAtRest(const Zelk::vec3& position, const Zelk::quat& orientation);

    int mAmmoCrateType = eCrateSize::Small;
    Zelk::vec3 mSpawnPosition;
    Zelk::quat mSpawnOrientation;
    bool mHidden = false;
};
