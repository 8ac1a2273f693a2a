#include "game/actors/pickups/cActorWeaponPickup.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"
#include "engine/world/cGameWorld.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/actors/player/vehicleModels.h"

using namespace Zelk;

namespace
{

constexpr float SPIN_RATE = -100.0f; // degrees a second

struct sWeaponLook
{
    eWeaponID::Enum weapon;
    const char* model;
    const char* ghost;
};
// By `eWeaponType`.
constexpr sWeaponLook LOOKS[] = {
    {eWeaponID::MachineGun, "vehicles/Weapons/machine_gun_mk3.h3d", "vehicles/Weapons/machine_gun_mk3_ghost.h3d"},
    {eWeaponID::RocketLauncher, "vehicles/weapons/rocket_launcher_mk3.h3d",
     "vehicles/weapons/rocket_launcher_mk3_ghost.h3d"},
    {eWeaponID::Electric, "vehicles/weapons/tesla_mk3.h3d", "vehicles/weapons/tesla_mk3_ghost.h3d"},
    {eWeaponID::Shotgun, "vehicles/weapons/shotgun_mk3.h3d", "vehicles/weapons/shotgun_mk3_ghost.h3d"},
};
constexpr sWeaponLook UNKNOWN_LOOK = {eWeaponID::None, LOOKS[0].model, LOOKS[0].model};

const sWeaponLook& getLook(int weaponType)
{
    return size_t(weaponType) < std::size(LOOKS) ? LOOKS[weaponType] : UNKNOWN_LOOK;
}

} // namespace

cActorWeaponPickup::cActorWeaponPickup(int health, int touchDamage)
    : mTouchDamage(touchDamage), mHovering{.spinRate = SPIN_RATE, .angle = randomFloat(0.0f, PI)}
{
    mHealth = health;
}

void cActorWeaponPickup::registerWeaponType(cClassInfo& info)
{
    info.property("WeaponType", &cActorWeaponPickup::getWeaponType, &cActorWeaponPickup::setWeaponType)
        .setGroup("WeaponParams")
        .editorEnum({{"MachineGun", eWeaponType::MachineGun},
                     {"ShotGun", eWeaponType::Shotgun},
                     {"Rocket", eWeaponType::RocketLauncher},
                     {"Tesla", eWeaponType::Electric}});
}

void cActorWeaponPickup::update(float dt)
{
    cActorDestroyable::update(dt);
    animate(dt);
}

void cActorWeaponPickup::handleHit(cCollisionInfo& info, cActor* other)
{
    if (isAlive() && dynamic_cast<cActorVehicle*>(other) && !mWorld->mEditMode)
        addDamage(mTouchDamage, {}, nullptr, 0);
}

void cActorWeaponPickup::setPosition(const vec3& position)
{
    cActorDestroyable::setPosition(position);
    mHovering.baseHeight = position.y;
}

void cActorWeaponPickup::animate(float dt)
{
    mHovering.advance(dt);
    if (mRenderNode)
        mHovering.place(*mRenderNode, mPosition);
}

void cActorWeaponPickup::refreshRenderNode()
{
    if (!mWorld)
        return;
    const sWeaponLook& look = getLook(mWeaponType);
    mRenderNode = loadModel(mGhost ? look.ghost : look.model);
    mAnimation.setRenderNode(mRenderNode.get());
    if (!mRenderNode)
        return;

    showGunAtRest(*mRenderNode);
    mHovering.place(*mRenderNode, mPosition);
}

void cActorWeaponPickup::setWeaponType(int type)
{
    mWeaponType = type;
    refreshRenderNode();
}

eWeaponID::Enum cActorWeaponPickup::getWeaponID() const
{
    return getLook(mWeaponType).weapon;
}

void cActorWeaponPickup::appearAsGhost(cGameWorld* world)
{
    cActor::create(world);
    removePhysics();
    mVirtualization.mRadius = mBoundingRadius * mScale;
    mGhost = true;
    refreshRenderNode();
}

void cActorWeaponPickup::appear(cGameWorld* world)
{
    cActorDestroyable::create(world);
    if (mBody)
        mBody->setTrigger();
    mGhost = false;
    refreshRenderNode();
}
