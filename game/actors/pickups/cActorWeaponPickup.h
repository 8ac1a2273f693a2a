#pragma once

#include "game/actors/pickups/sHovering.h"
#include "game/data/records/cWeaponData.h"
#include "game/level/objects/cActorDestroyable.h"

/// What the two kinds of weapon pickups share: a gun that hovers above the ground and is taken by driving through it.
/// While it can't be had it is a ghost without a body. Levels don't know this class.
class cActorWeaponPickup : public cActorDestroyable
{
public:
    void update(float dt) override;
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;
    void setPosition(const Zelk::vec3& position) override;

    void animate(float dt);
    void refreshRenderNode(); // nothing without a world

    int getWeaponType() const { return mWeaponType; }
    void setWeaponType(int type);
    eWeaponID::Enum getWeaponID() const; // of the gun that it shows; `None` for an unknown type
    bool isGhost() const { return mGhost; }

protected:
    cActorWeaponPickup(int health, int touchDamage);
    static void registerWeaponType(Zelk::cClassInfo& info);

    void appearAsGhost(Zelk::cGameWorld* world);
    void appear(Zelk::cGameWorld* world);

private:
    const int mTouchDamage;
    int mWeaponType = eWeaponType::MachineGun;
    bool mGhost = false;
    sHovering mHovering;
};
