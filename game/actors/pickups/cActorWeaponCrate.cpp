#include "game/actors/pickups/cActorWeaponCrate.h"

#include "game/data/save/cUserData.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr int HEALTH = 10, TOUCH_DAMAGE = 1000;

void cActorWeaponCrate::registerClass()
{
    registerWeaponType(addClass());
}

cActorWeaponCrate::cActorWeaponCrate() : cActorWeaponPickup(HEALTH, TOUCH_DAMAGE) {}

void cActorWeaponCrate::create(cGameWorld* world)
{
    if (world->mEditMode || isUnlocked())
        appear(world);
    else
        appearAsGhost(world);

    if (!world->mEditMode && !std::exchange(mBasePlaced, true))
        placeBase();
}

void cActorWeaponCrate::imDestroyed()
{
    cGameWorldZoduzoruzi* world = getGameplayWorld();
    if (!world)
        return;
    world->destroyableDestroyed(this);
    world->weaponCrateDestroyed(this);
}

bool cActorWeaponCrate::isUnlocked() const
{
    const eWeaponID::Enum weapon = getWeaponID();
    return userData().isKillemallWeaponUnlocked(weapon == eWeaponID::None ? eWeaponID::MachineGun : weapon);
}

void cActorWeaponCrate::placeBase()
{
    vec3 position = mPosition;
    if (const cGameWorldHmap* land = getHmapWorld())
        position.y = land->getGroundHeight(position.x, position.z);

    auto* base = new cActorMesh;
    base->setRenderModelFilename("models/gameobjects/landmine.h3d");
    base->setPosition(position);
    mWorld->addActor(base);
}
