/*
 * Runs the car's gun from mounting to firing. Loading sets ammunition, damage and fire interval,
 * and building the turret finds its meshes; updateTurret then moves it and handleWeapon picks
 * targets and shoots. The ammunition count ties the two together: when it reaches zero firing
 * stops and the gun is thrown off, unless the car is a tank, and when it rises again the turret is
 * rebuilt. The weapon id and level must be set before anything is loaded or built.
 */
#include "game/actors/player/cActorVehicle.h"

#include "engine/core/random.h"
#include "engine/core/scalar.h"
#include "engine/physics/btmath.h"
#include "engine/physics/vehicle/BulletVehicle.h"
#include "game/actors/effects/cMeshParticleSystem.h"
#include "game/actors/player/vehicleModels.h"
#include "game/audio/sounds.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr int BEST_LEVEL = 99;

static constexpr sSight SIGHT = {.depth = 17.0f, .halfWidth = 8.0f};

static constexpr float TURN_RATE = 4.0f;                    // radians a second
static constexpr float RECOIL = 0.5f, RECOIL_RETURN = 2.0f; // metres, and metres a second

static bool firesShells(const cWeaponData& weapon)
{
    return weapon.mType == eWeaponType::RocketLauncher || weapon.mType == eWeaponType::TankTurret;
}

// --- mounting -------------------------------------------------------------------------------------------------------

const cWeaponData* cActorVehicle::getWeapon() const
{
    return gameData().getWeaponByID(mWeaponId);
}

// Reads mWeaponLevel for the damage, so that has to be set before. A rate of 600 a minute gives an
// interval of 0.1 seconds, and the zero countdown lets the first volley go at once.
void cActorVehicle::loadWeapon(const cWeaponData& weapon, int ammo, int fireRate)
{
    mAmmo = mMaxAmmo = ammo;
    mWeaponDamage = weapon.getDamage(mWeaponLevel);
    mFireInterval = 60.0f / float(fireRate);
    mFireCountdown = 0.0f;
}

void cActorVehicle::createTurret()
{
    const int owned = userData().getWeaponUpgradeLevel(mWeaponId);
    // A negative level from the save means that the player doesn't own the weapon. The lent level
    // then decides the look, and a tank falls back to level 0.
    const int lent = mRecord->mIsTank ? 0 : mWeaponLevel; // by a mode, to a player who hasn't got it
    buildTurret(owned >= 0 ? owned : lent);
}

// Arms the car with a given weapon at its best, whatever the player owns. Weapons that fire shells
// get the first value of their ammunition range, the others the second.
void cActorVehicle::createTurretById(int weaponId)
{
    mWeaponId = weaponId;
    mWeaponLevel = BEST_LEVEL;
    buildTurret(BEST_LEVEL);
    if (const cWeaponData* weapon = getWeapon())
    {
        const cWeaponUpgradeData& upgrade = weapon->mUpgrade;
        loadWeapon(*weapon, firesShells(*weapon) ? upgrade.mAmmo.first : upgrade.mAmmo.second, upgrade.mRpm.second);
    }
    // With no time passing, this only puts the new turret in its place, so that it isn't seen
    // elsewhere before the next update.
    updateTurret(0.0f);
}

void cActorVehicle::buildTurret(int level)
{
    // The old turret goes even if the id names no weapon, which leaves the car without one.
    mTurret.unload();
    const cWeaponData* weapon = getWeapon();
    if (!weapon)
        return;

    mTurret.load(*mWorld, weapon->getMeshName(level));
    mTurret.parentMesh = findTurretParent(*mRenderNode, *mRecord);

    mTurret.barrelMesh = findLastMesh(*mTurret.model, BARREL_MESH);
    // Recoil is added to this rest position each time; adding it to the current one would make the
    // barrel wander off.
    if (mTurret.barrelMesh)
        mTurret.barrelRest = getMeshTranslation(mTurret.barrelMesh);
}

void cActorVehicle::removeTurret()
{
    mTurret.unload();
    // With the maximum at zero too, addAmmo can't raise the count, so updateTurret won't bring the
    // turret back.
    mAmmo = mMaxAmmo = 0;
}

// --- ammunition -----------------------------------------------------------------------------------------------------

void cActorVehicle::addAmmo(int volleys)
{
    mAmmo = std::min(mAmmo + volleys, mMaxAmmo);
}

// Takes a share of the maximum, rounded down. The argument's type picks the overload: 1 adds a
// single volley, 1.0f a full load.
void cActorVehicle::addAmmo(float fraction)
{
    addAmmo(int(float(mMaxAmmo) * fraction));
}

float cActorVehicle::getAmmoNormalized() const
{
    // Without a gun the maximum is zero, and the division must not happen.
    return mMaxAmmo ? float(mAmmo) / float(mMaxAmmo) : 0.0f;
}

// --- the turret -----------------------------------------------------------------------------------------------------

void cActorVehicle::updateTurret(float dt)
{
    // This brings back a gun that was thrown off when it ran empty, once ammunition has been
    // picked up.
    if (mAmmo > 0 && !mTurret.model)
        createTurret();
    if (!mTurret.model)
        return;

    // Recoil is negative after a shot and creeps up to zero: 0.5 metres at 2 metres a second take
    // a quarter of a second.
    mTurret.recoil = moveTowards(mTurret.recoil, 0.0f, RECOIL_RETURN * dt);
    // A tank keeps its empty turret, which goes on turning.
    if (mAmmo == 0 && !mRecord->mIsTank)
        return throwWeaponOff();

    mTurret.updateFlash(dt);
    mTurret.turn(TURN_RATE * dt);
    placeTurret();
}

void cActorVehicle::placeTurret()
{
    // A turret without a parent mesh sits on the chassis itself.
    const matrix4 parent =
        mTurret.parentMesh ? getWorldMatrix(mTurret.parentMesh) : toModelMatrix(mVehicle->getMatrix());
    mTurret.place(parent, mTurret.offset);
    if (mTurret.barrelMesh)
        cRenderNodeModel::setMeshTransform(mTurret.barrelMesh, mTurret.barrelRest + Z_AXIS * mTurret.recoil, {},
                                           {1.0f, 1.0f, 1.0f});
}

// The turret is unloaded in any case; a flying copy appears only if there is a gameplay world to
// hold it. The maximum ammunition stays, so the gun can return.
void cActorVehicle::throwWeaponOff()
{
    constexpr vec3 THROW = {2.0f, 5.0f, 2.0f}; // metres a second
    constexpr float MAX_SPIN = 5.0f;           // radians a second
    constexpr float LIFE = 8.0f;               // seconds

    // Kept alive until the end of the method, because its transform is still needed after the
    // turret is unloaded.
    const std::unique_ptr<cRenderNodeModel> gun = std::move(mTurret.model);
    mTurret.unload();
    mTurret.targetYaw = sTurret::AHEAD;

    cGameWorldZoduzoruzi* world = getGameplayWorld();
    if (!world || !getWeapon())
        return;
    vec3 position;
    quat orientation;
    gun->getTransform(&position, &orientation, nullptr);
    // The piece starts with the car's own velocity plus the throw, or it would seem to shoot
    // backwards from a fast car.
    cMeshParticleEntry* piece = world->mEffects.addUserMeshParticle(
        getWeapon()->getMeshName(mWeaponLevel), "vehicles/Weapons/weapon.xml", position, orientation,
        toEngine(mVehicle->getLinearVelocity()) + THROW, Y_AXIS * randomFloat(0.0f, MAX_SPIN), LIFE);
    if (piece && piece->getRenderNode())
        showGunAtRest(*piece->getRenderNode());
}

// --- firing ---------------------------------------------------------------------------------------------------------

void cActorVehicle::handleWeapon(float dt)
{
    cGameWorldZoduzoruzi* world = getGameplayWorld();
    if (!world || world->mEditMode || !world->isPlaying() || mAmmo == 0)
        return;
    // Goes on below zero while no target is in sight, so the first zombie to appear is shot at
    // without delay.
    mFireCountdown -= dt;
    const cWeaponData* weapon = getWeapon();
    if (mFireCountdown > 0.0f || !weapon)
        return;

    // Targets are sought only when the gun is ready, which spares the rays on the other steps.
    findTargets(*weapon, *world);
    if (mTargets.empty())
        return;

    // The shots don't wait for the turret.
    mTurret.aim(mVehicle->getMatrix(), mTargets.front().target->getPosition());
    for (const sTargetedZombie& each : mTargets)
        shoot(each.target, world);
    // One volley costs one unit, however many targets it has.
    mAmmo--;
    mFireCountdown = mFireInterval;

    // The shotgun's sound and casing belong here and not in shoot, which runs once for each target
    // and would repeat them.
    const bool shotgun = weapon->mType == eWeaponType::Shotgun;
    if (shotgun)
        playSound(eSoundTypes::ContinuousFire, mPosition);
    // Casings leave sideways, at right angles to the gun's direction; X_AXIS steps in if the gun
    // points straight up or down and the cross product vanishes.
    if (shotgun || weapon->mType == eWeaponType::MachineGun)
        world->mEffects.meshParticleShellCasing(toEngine(mVehicle->getLinearVelocity()), mTurret.getBarrelBase(),
                                                normalizedOr(cross(mTurret.forward, Y_AXIS), X_AXIS),
                                                shotgun ? eGameWorldMeshParticles::ShotgunShell
                                                        : eGameWorldMeshParticles::Shell);
}

/// The nearest zombies in the gun's sight that nothing covers, as many as a volley takes.
void cActorVehicle::findTargets(const cWeaponData& weapon, cGameWorldZoduzoruzi& world)
{
    SIGHT.findZombies(world, mVehicle->getMatrix(), weapon.mType == eWeaponType::Electric, mTargets);
    // Sorting comes before the rays, so that the search can stop at the first targets that are
    // free.
    std::ranges::sort(mTargets, {}, &sTargetedZombie::key);

    const auto isCovered = [&](const cActorDestroyable& zombie) {
        const btVector3 from = toBullet(mTurret.getMuzzle()), to = toBullet(zombie.getPosition());
        return world.mPhysicsWorld->castRay(from, to, eCollisionGroup::LineOfFire, eCollisionGroup::BulletStopper).hit;
    };
    const size_t volley = weapon.mType == eWeaponType::Shotgun ? sGun::SHOTGUN_TARGETS : 1;
    // Free targets are moved to the front of the same list. The write position never passes the
    // read position, so nothing unread is lost: if a single-target gun finds the first one covered
    // and the second free, the second moves to slot 0 and the loop ends.
    size_t chosen = 0;
    for (size_t i = 0; i < mTargets.size() && chosen < volley; i++) // rays are dear: no more than it takes
        if (!isCovered(*mTargets[i].target))
            mTargets[chosen++] = mTargets[i];
    mTargets.resize(chosen);
}

// Guns hit through the turret at once, while launchers put a bullet into the world that carries
// the damage to its target.
void cActorVehicle::shoot(cActorDestroyable* target, cGameWorldZoduzoruzi* world)
{
    constexpr float SHELL_SPEED = 120.0f; // metres a second

    mTurret.recoil = -RECOIL;
    const cWeaponData* weapon = getWeapon();
    if (!weapon)
        return;
    userData().countStatistic(eStatistic::BulletsFired);

    const auto fire = [&](const vec3& end, bool strongForce, float flashTime) {
        mTurret.fire(*world, *target, end, {this, mPosition, mWeaponDamage, strongForce});
        mTurret.flash(flashTime);
    };
    const int blastDamage = int(float(mWeaponDamage) * sGun::BLAST_SHARE);
    // The secondary value depends on the type: blast damage for rockets and shells, the weapon's
    // level for the tesla orb.
    const auto launch = [&](eBulletTypes::Enum type, float speed, int secondary, eSoundTypes::Enum sound) {
        world->createBullet(type, target, mTurret.getMuzzle(), {}, speed, mWeaponDamage, secondary, 0.0f);
        playSound(sound, mPosition);
    };

    switch (weapon->mType)
    {
    case eWeaponType::MachineGun:
        fire(sGun::stray(mVehicle->getMatrix(), target->getPosition()), /*strongForce*/ false, sGun::SHORT_FLASH);
        playSound(eSoundTypes::GunShot, mPosition);
        break;
    case eWeaponType::Shotgun: fire(target->getPosition(), /*strongForce*/ true, sGun::LONG_FLASH); break;
    case eWeaponType::RocketLauncher:
        launch(eBulletTypes::Rocket, sGun::ROCKET_SPEED, blastDamage, eSoundTypes::Rocket);
        break;
    case eWeaponType::TankTurret:
        launch(eBulletTypes::HeavyRocket, SHELL_SPEED, blastDamage, eSoundTypes::TankShot);
        break;
    case eWeaponType::Electric:
        if (target->getKind() == eActorKind::Zombie)
            launch(eBulletTypes::TeslaOrb, sGun::ROCKET_SPEED, mWeaponLevel, eSoundTypes::TeslaOrb);
        break;
    }
}
