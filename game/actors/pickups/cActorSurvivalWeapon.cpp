#include "game/actors/pickups/cActorSurvivalWeapon.h"

#include "engine/core/cClassInfo.h"
#include "game/worlds/modes/cGameWorldSurvival.h"

using namespace Zelk;

static constexpr int HEALTH = 5000, TOUCH_DAMAGE = 10000;
static constexpr float DIAL_EMPTY = 0.08f, DIAL_FULL = 0.92f; // shifts of its texture
static constexpr float GHOST_Z_OFFSET = -5.0f;                // metres: it is blended after the dial below it

void cActorSurvivalWeapon::registerClass()
{
    using T = cActorSurvivalWeapon;
    cClassInfo& info = addClass();
    registerWeaponType(info);
    info.property("CanRespawn", &T::getCanRespawn, &T::setCanRespawn);
    info.property("RespawnInterval", &T::getRespawnInterval, &T::setRespawnInterval);
    info.property("FirstSpawnDelay", &T::getFirstSpawnDelay, &T::setFirstSpawnDelay);
}

cActorSurvivalWeapon::cActorSurvivalWeapon() : cActorWeaponPickup(HEALTH, TOUCH_DAMAGE) {}

void cActorSurvivalWeapon::create(cGameWorld* world)
{
    cActor::create(world);
    if (!world->mEditMode)
    {
        mDial.emplace(*world, "models/gameobjects/weapon_spawn_timer.h3d");
        mDial->place(mPosition, 0.0f);
    }
    waitFor(mFirstSpawnDelay);
}

void cActorSurvivalWeapon::destroy()
{
    cActorWeaponPickup::destroy();
    mDial.reset();
}

void cActorSurvivalWeapon::update(float dt)
{
    cActorWeaponPickup::update(dt);
    if (isGhost() && mCanRespawn && !mWorld->mEditMode)
    {
        mCountdown -= dt;
        if (mCountdown <= 0.0f)
            respawn();
    }
    if (mDial)
        mDial->setLocalTime(mix(DIAL_FULL, DIAL_EMPTY, mCountdown > 0.0f ? mCountdown / mCountdownLength : 0.0f));
}

void cActorSurvivalWeapon::imDestroyed()
{
    picked();
    if (auto* survival = dynamic_cast<cGameWorldSurvival*>(mWorld))
        survival->survivalWeaponDestroyed(this);
}

void cActorSurvivalWeapon::picked()
{
    waitFor(mRespawnInterval);
}

void cActorSurvivalWeapon::respawn()
{
    appear(mWorld);
    mHealth = HEALTH;
    if (auto* survival = dynamic_cast<cGameWorldSurvival*>(mWorld))
        survival->survivalWeaponRespawn(this);
}

void cActorSurvivalWeapon::waitFor(float seconds)
{
    mCountdown = mCountdownLength = seconds;
    appearAsGhost(mWorld);
    if (mRenderNode)
        mRenderNode->setTransparentZOrderOffset(GHOST_Z_OFFSET);
}
