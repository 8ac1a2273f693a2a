#include "game/actors/fighters/cActorTurret.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"
#include "engine/physics/btmath.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/audio/sounds.h"
#include "game/level/objects/meshes.h"
#include "game/level/objects/reach.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

namespace
{

enum class eWeaponMode
{
    MachineGun,
    Rocket,
    Electric,
    Shotgun,
};

struct sSentryWeapon
{
    const char* model;
    eWeaponMode mode;
};

// By "WeaponType".
constexpr sSentryWeapon WEAPONS[] = {
    {"models/gameobjects/sentry_machine_gun.h3d", eWeaponMode::MachineGun},
    {"models/gameobjects/sentry_machine_gun_big.h3d", eWeaponMode::MachineGun},
    {"models/gameobjects/sentry_shotgun.h3d", eWeaponMode::Shotgun},
    {"models/gameobjects/sentry_shotgun_big.h3d", eWeaponMode::Shotgun},
    {"models/gameobjects/sentry_rocket_launcher.h3d", eWeaponMode::Rocket},
    {"models/gameobjects/sentry_rocket_launcher_big.h3d", eWeaponMode::Rocket},
    {"models/gameobjects/sentry_tesla.h3d", eWeaponMode::Electric},
    {"models/gameobjects/sentry_tesla_big.h3d", eWeaponMode::Electric},
};

const sSentryWeapon& weaponOf(int type)
{
    return WEAPONS[size_t(type) < std::size(WEAPONS) ? type : 0];
}

constexpr sSight SIGHT = {.depth = 17.0f, .halfWidth = 18.0f};
constexpr float BLIND_MARGIN = 2.0f; // metres: who stands this near to the muzzle's circle can't be hit
constexpr float AIM_BONUS = 15.0f;   // for those that the gun points at already

constexpr float TURN_RATE = 3.0f, SWEEP_RATE = 1.0f, TILT_RATE = 0.7f; // radians a second
constexpr float LIFT_RATE = 0.25f;                                     // metres a second
constexpr float ALIGNED = 0.1f;                                        // radians
constexpr float LOW_AMMO = 0.25f;                                      // of a full load

} // namespace

void cActorTurret::registerClass()
{
    using T = cActorTurret;
    cClassInfo& info = addClass();
    info.property("WeaponType", &T::getWeaponType, &T::setWeaponType)
        .setGroup("WeaponParams")
        .editorEnum({{"MachineGunMk1", 0},
                     {"MachineGunMk2", 1},
                     {"ShotGunMk1", 2},
                     {"ShotGunMk2", 3},
                     {"RocketMk1", 4},
                     {"RocketMk2", 5},
                     {"TeslaMk1", 6},
                     {"TeslaMk2", 7}});
    info.property("Active", &T::getActive, &T::setActive).setGroup("WeaponParams");
    info.property("EmptyStart", &T::getEmptyStart, &T::setEmptyStart).setGroup("WeaponParams");
    info.property("WeaponDamage", &T::getWeaponDamage, &T::setWeaponDamage).setGroup("WeaponParams");
    info.property("TurretAmmo", &T::getTurretAmmo, &T::setTurretAmmo).setGroup("WeaponParams");
    info.property("TurretRpm", &T::getTurretRpm, &T::setTurretRpm).setGroup("WeaponParams");
    info.action("activate", &T::activate);
    info.action("reload", &T::reload);
}

cActorTurret::cActorTurret() : mAmmoSign(randomFloat(0.0f, 2.0f)) {}
cActorTurret::~cActorTurret() = default;

// --- life -----------------------------------------------------------------------------------------------------------

void cActorTurret::create(cGameWorld* world)
{
    if (mFirstCreation && mEmptyStart && !world->mEditMode)
        mAmmo = 0;
    cActorDestroyable::create(world);
    mVirtualization.mRadius = SIGHT.depth;
    mFireInterval = 60.0f / float(std::max(mFireRate, 1));

    createTurret();
    mAmmoSign.create(*world);
    mAmmoSign.update(0.0f, mPosition, isLowOnAmmo());
    if (mActive)
        keepSurroundingsAwake();
}

void cActorTurret::destroy()
{
    cActorDestroyable::destroy();
    mGun.unload();
    mAmmoSign.destroy();
    if (cGameWorldZoduzoruzi* world = getGameplayWorld())
        world->mSleepers.removeNonVirtualArea(this);
}

void cActorTurret::update(float dt)
{
    cActorDestroyable::update(dt);
    handleWeapon(dt);
    updateTurret(dt);
    mAmmoSign.update(dt, mPosition, isLowOnAmmo());
    sleepOutOfSight();
}

bool cActorTurret::hasRenderNode(const cRenderNode* node) const
{
    return cActorDestroyable::hasRenderNode(node) || (node && node == mGun.model.get());
}

void cActorTurret::activate()
{
    mActive = true;
    playSound(eSoundTypes::TurretActivate, mPosition);
    keepSurroundingsAwake();
}

void cActorTurret::reload()
{
    mAmmo = mMaxAmmo;
    activate();
}

bool cActorTurret::isLowOnAmmo() const
{
    return float(mAmmo) <= LOW_AMMO * float(mMaxAmmo);
}

void cActorTurret::setWeaponType(int type)
{
    mWeaponType = type;
    if (getState() == eActorState::InWorld)
        createTurret();
}

void cActorTurret::createTurret()
{
    mGun.load(*mWorld, weaponOf(mWeaponType).model);
    mHeadMesh = findLastMesh(*mGun.model, "head");
    if (mHeadMesh)
        mHeadRest = getMeshTranslation(mHeadMesh);
    updateTurret(0.0f);
}

void cActorTurret::keepSurroundingsAwake()
{
    cGameWorldZoduzoruzi* world = getGameplayWorld();
    if (!world)
        return;
    world->mSleepers.removeNonVirtualArea(this); // a second one would outlast the ammunition
    world->mSleepers.addNonVirtualArea(this, mPosition.x, mPosition.z, SIGHT.depth);
}

void cActorTurret::updateTurret(float dt)
{
    if (!mGun.model || !mBody)
        return;
    mTilt = moveTowards(mTilt, mActive ? 0.0f : FOLDED_TILT, TILT_RATE * dt);
    mLift = moveTowards(mLift, mActive ? 0.0f : FOLDED_LIFT, LIFT_RATE * dt);
    if (mHeadMesh)
        cRenderNodeModel::setMeshTransformMatrix(mHeadMesh,
                                                 matrix4(quat(X_AXIS, mTilt), mHeadRest, {1.0f, 1.0f, 1.0f}).m);

    mGun.updateFlash(dt);
    mGun.turn((mScanning ? SWEEP_RATE : TURN_RATE) * dt);
    mGun.place(toModelMatrix(mBody->getMatrix()), Y_AXIS * mLift);
}

/// Its own circle would keep it awake for ever, so this asks only the camera.
void cActorTurret::sleepOutOfSight()
{
    constexpr float VIEW_MARGIN = 2.0f;   // metres
    constexpr float RESTING_SPEED = 0.5f; // metres a second

    cGameWorldZoduzoruzi* world = getGameplayWorld();
    if (!world || world->mView.isInCameraFrustum(mPosition, SIGHT.depth, VIEW_MARGIN))
        return;
    if (!mBody || mBody->getLinearVelocity().length2() <= square(RESTING_SPEED))
        world->mSleepers.virtualizeActor(this);
}

// --- firing ---------------------------------------------------------------------------------------------------------

void cActorTurret::handleWeapon(float dt)
{
    cGameWorldZoduzoruzi* world = mActive && mBody && isUnfolded() ? getGameplayWorld() : nullptr;
    if (!world || world->mEditMode || !world->isPlaying())
        return;
    if (mAmmo <= 0)
    {
        world->mSleepers.removeNonVirtualArea(this);
        mActive = false;
        return;
    }
    mFireCountdown -= dt;
    if (mFireCountdown > 0.0f)
        return;

    const btTransform base = mBody->getMatrix();
    findTargets(base, *world);
    if (mTargets.empty())
        return sweep(dt);

    mScanning = false;
    mIdleTime = 0.0f;
    mGun.aim(base, mTargets.front().target->getPosition());
    if (mGun.isAligned(ALIGNED))
        fireVolley(*world);
}

/// As many as a volley takes. It sees through walls.
void cActorTurret::findTargets(const btTransform& base, const cGameWorldZoduzoruzi& world)
{
    const eWeaponMode mode = weaponOf(mWeaponType).mode;
    SIGHT.findZombies(world, base, mode == eWeaponMode::Electric, mTargets);

    const float blindSquared = reachSquared(mGun.muzzleDistance, BLIND_MARGIN);
    std::erase_if(mTargets, [&](const sTargetedZombie& each) { return each.key < blindSquared; });
    for (sTargetedZombie& each : mTargets)
        each.key += AIM_BONUS * (1.0f - dot(each.target->getPosition() - toEngine(base.getOrigin()), mGun.forward));
    std::ranges::sort(mTargets, {}, &sTargetedZombie::key);
    mTargets.resize(std::min(mTargets.size(), mode == eWeaponMode::Shotgun ? sGun::SHOTGUN_TARGETS : 1));
}

void cActorTurret::sweep(float dt)
{
    constexpr float FIRST_PAUSE = 2.0f, PAUSE = 3.0f; // seconds
    constexpr float REACH = 1.0f;                     // radians to either side

    mIdleTime += dt;
    if (mIdleTime <= (mScanning ? PAUSE : FIRST_PAUSE))
        return;
    if (std::exchange(mScanning, true))
        mIdleTime = 0.0f;
    mGun.targetYaw = sGun::AHEAD + randomSpread(REACH);
}

void cActorTurret::fireVolley(cGameWorldZoduzoruzi& world)
{
    for (const sTargetedZombie& each : mTargets)
        shoot(each.target, &world);
    mAmmo--;
    mFireCountdown = mFireInterval;

    const eWeaponMode mode = weaponOf(mWeaponType).mode;
    if (mode == eWeaponMode::Shotgun)
        playSound(eSoundTypes::ContinuousFire, mPosition);
    mGun.spillCasing(world, mode == eWeaponMode::MachineGun ? eGameWorldMeshParticles::Shell
                                                            : eGameWorldMeshParticles::ShotgunShell);
}

void cActorTurret::shoot(cActorDestroyable* target, cGameWorldZoduzoruzi* world)
{
    constexpr float CHARGE_TIME = 3.0f; // seconds
    constexpr int CHARGE_LEVEL = 99;    // it jumps on as that of the best weapon does

    const sGun::sBullet bullet = {this, mPosition, mWeaponDamage, /*strongForce*/ false};
    switch (weaponOf(mWeaponType).mode)
    {
    case eWeaponMode::MachineGun: {
        const vec3 end = sGun::stray(mBody->getMatrix(), target->getPosition());
        mGun.fire(*world, *target, end, bullet);
        mGun.drawTrail(*world, end); // twice as bright as the car's
        mGun.flash(sGun::SHORT_FLASH);
        playSound(eSoundTypes::GunShot, mPosition);
        break;
    }
    case eWeaponMode::Shotgun:
        mGun.fire(*world, *target, target->getPosition(), bullet);
        mGun.flash(sGun::LONG_FLASH);
        break;
    case eWeaponMode::Rocket:
        world->createBullet(eBulletTypes::Rocket, target, mGun.getMuzzle(), {}, sGun::ROCKET_SPEED, mWeaponDamage,
                            int(float(mWeaponDamage) * sGun::BLAST_SHARE), 0.0f);
        break;
    case eWeaponMode::Electric:
        if (target->getKind() != eActorKind::Zombie)
            break;
        static_cast<cActorZombie*>(target)->startCharge(mWeaponDamage, CHARGE_TIME, CHARGE_LEVEL);
        mGun.drawTrail(*world, target->getPosition());
        break;
    }
}
