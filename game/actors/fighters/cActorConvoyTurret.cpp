/*
 * Drives a gun and its gunner on a mount that follows a vehicle, or stays where it was put. Each
 * update fetches the mount, turns and places the gun, and then, if mEngage is set, aims at
 * mTargetPosition and fires once the gun is aligned and the countdown is over. A volley collects
 * its targets in mTargets, shoots at each and restarts the countdown. mMount is the source of the
 * position: mPosition is copied from it every frame.
 */
#include "game/actors/fighters/cActorConvoyTurret.h"

#include "engine/core/cClassInfo.h"
#include "engine/physics/btmath.h"
#include "engine/physics/vehicle/BulletVehicle.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/audio/sounds.h"
#include "game/level/logic/surroundings.h"
#include "game/level/objects/meshes.h"
#include "game/level/terrain/eGroundType.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

namespace
{

constexpr int DAMAGE = 500;
// 60 / 400 = 0.15 seconds between volleys.
constexpr float FIRE_INTERVAL = 60.0f / 400.0f;        // seconds: 400 rounds a minute
constexpr float RANGE = 30.0f, LINE_HALF_WIDTH = 4.0f; // metres
constexpr float TURN_RATE = 6.0f;                      // radians a second
constexpr float ALIGNED = 0.1f;                        // radians
constexpr float RECOIL = 0.2f, RECOIL_RETURN = 4.0f;   // metres, and metres a second
constexpr int DUST_GRAINS = 2;

bool isWorthABullet(eActorKind::Enum kind)
{
    return kind == eActorKind::Zombie || kind == eActorKind::Container || kind == eActorKind::ExplodingObject;
}

vec3 getDustColor(eGroundType::Enum ground)
{
    static constexpr vec3 COLORS[] = {
        {0.48f, 0.33f, 0.12f},  // any other
        {0.75f, 0.843f, 0.98f}, // snow
        {0.92f, 0.55f, 0.27f},  // sand
        {0.69f, 0.74f, 0.188f}, // grass
        {0.52f, 0.47f, 0.56f},  // rock
        {0.52f, 0.47f, 0.56f},  // asphalt
        {0.34f, 0.58f, 0.83f},  // water
    };
    // A negative ground becomes huge as a size_t, so it fails the test like one past the table and
    // takes the colour of None.
    return COLORS[size_t(ground) < std::size(COLORS) ? ground : eGroundType::None];
}

} // namespace

void cActorConvoyTurret::registerClass()
{
    using T = cActorConvoyTurret;
    addClass().property("TurretRenderModelFilename", &T::getTurretRenderModelFilename,
                        &T::setTurretRenderModelFilename);
}

// --- life -----------------------------------------------------------------------------------------------------------

cActorConvoyTurret::cActorConvoyTurret()
{
    mGun.yaw = mGun.targetYaw = 0.0f;
    mGun.muzzleDistance = 1.0f;
}

cActorConvoyTurret::~cActorConvoyTurret() = default;

void cActorConvoyTurret::create(cGameWorld* world)
{
    cActor::create(world);
    // The actor's own placement serves until a vehicle supplies another.
    mMount = btTransform(toBullet(mOrientation), toBullet(mPosition));
    mGun.load(*world, mTurretRenderModelFilename);
    // The gun must be loaded first, as its model is dereferenced here.
    mGunnerMesh = findLastMesh(*mGun.model, "dude");
}

void cActorConvoyTurret::update(float dt)
{
    // The local mount is multiplied on the right because it is given in the vehicle's own frame.
    // If the vehicle or its physics is gone, the last mount stays in use.
    if (const cActorVehicle* vehicle = mVehicle.get(); vehicle && vehicle->getPhysicsVehicle())
        mMount = vehicle->getPhysicsVehicle()->getMatrix() * mLocalMount;
    updateTurret(dt);
}

// --- place ----------------------------------------------------------------------------------------------------------

void cActorConvoyTurret::setVehicle(cActorVehicle* vehicle)
{
    mVehicle = vehicle;
}

void cActorConvoyTurret::setTurretLocalPos(const vec3& position)
{
    mLocalMount.setOrigin(toBullet(position));
}

void cActorConvoyTurret::setTurretLocalOri(const quat& orientation)
{
    mLocalMount.setRotation(toBullet(orientation));
}

void cActorConvoyTurret::setPosition(const vec3& position)
{
    cActor::setPosition(position);
    // Without this the move would be lost, since updateTurret overwrites mPosition from the mount.
    mMount.setOrigin(toBullet(position));
}

void cActorConvoyTurret::setOrientation(const quat& orientation)
{
    cActor::setOrientation(orientation);
    mMount.setRotation(toBullet(orientation));
}

// --- aiming ----------------------------------------------------------------------------------------------------------

void cActorConvoyTurret::updateTurret(float dt)
{
    mPosition = toEngine(mMount.getOrigin());
    mGun.turn(TURN_RATE * dt);
    mGun.place(toModelMatrix(mMount));
    mGun.updateFlash(dt);
    updateGunner(dt);
    // Runs while not engaged, too, so the first volley need not wait once the gun is aligned.
    mFireCountdown -= dt;

    cGameWorldZoduzoruzi* world = mEngage ? getGameplayWorld(*this) : nullptr;
    if (!world)
        return;
    // Aimed before the alignment is tested, so that the test is about this frame's target. The gun
    // itself starts to turn towards it in the next frame.
    mGun.aim(mMount, mTargetPosition);
    if (mFireCountdown <= 0.0f && mGun.isAligned(ALIGNED))
        fireVolley(*world);
}

void cActorConvoyTurret::updateGunner(float dt)
{
    if (!mGunnerMesh)
        return;
    // From -0.2 metres at 4 metres a second he is back in 0.05 seconds, well before the next
    // volley.
    mRecoil = moveTowards(mRecoil, 0.0f, RECOIL_RETURN * dt);
    matrix4 matrix = getMeshMatrix(mGunnerMesh);
    // Elements 12 to 14 hold the translation. Only this is replaced, and the mesh's rotation is
    // kept.
    matrix.m[12] = matrix.m[13] = 0.0f;
    matrix.m[14] = mRecoil;
    cRenderNodeModel::setMeshTransformMatrix(mGunnerMesh, matrix.m);
}

// --- firing ---------------------------------------------------------------------------------------------------------

/// The nearest along the line of fire, as many as a volley takes.
void cActorConvoyTurret::findTargets(const cGameWorldZoduzoruzi& world)
{
    // The line runs level for 30 metres. If the target lies straight above or below, the barrel's
    // direction is used instead.
    const vec3 end = mPosition + normalizedOr(flat(mTargetPosition - mPosition), mGun.forward) * RANGE;
    mTargets.clear();
    for (cActorDestroyable* hostile : world.mHostileDestroyables)
    {
        if (!isWorthABullet(hostile->getKind()))
            continue;
        const vec3 place = hostile->getPosition();
        // Squared distances sort in the same order as true ones and save the roots; the limit is
        // 30 * 30 = 900. Height counts here, but not in the distance from the line, which uses x
        // and z alone.
        const float key = lengthSquared(place - mGun.position);
        if (key <= square(RANGE) &&
            PointLineDist({place.x, place.z}, {mPosition.x, mPosition.z}, {end.x, end.z}) < LINE_HALF_WIDTH)
            mTargets.push_back({hostile, key});
    }
    std::ranges::sort(mTargets, {}, &sTargetedZombie::key);
    // The min keeps resize from adding empty entries. Of five in line, a machine gun keeps the
    // nearest one.
    mTargets.resize(std::min(mTargets.size(), mWeaponType == eWeaponType::Shotgun ? sGun::SHOTGUN_TARGETS : 1));
}

void cActorConvoyTurret::fireVolley(cGameWorldZoduzoruzi& world)
{
    findTargets(world);
    // A null entry makes the loop below run once, so that a volley without targets still fires at
    // mTargetPosition.
    if (mTargets.empty())
        mTargets.push_back({nullptr, 0.0f}); // the ground

    for (const sTargetedZombie& each : mTargets)
    {
        shoot(each.target, &world);
        mGun.spillCasing(world, mWeaponType == eWeaponType::MachineGun ? eGameWorldMeshParticles::Shell
                                                                       : eGameWorldMeshParticles::ShotgunShell);
    }
    mFireCountdown = FIRE_INTERVAL;
}

void cActorConvoyTurret::shoot(cActorDestroyable* target, cGameWorldZoduzoruzi* world)
{
    mRecoil = -RECOIL;
    if (mWeaponType != eWeaponType::MachineGun)
        return;

    // Shots at an actor are scattered about its position, while a shot at the ground goes exactly
    // to mTargetPosition and raises dust in that ground's colour.
    const vec3 end = target ? sGun::stray(mMount, target->getPosition()) : mTargetPosition;
    if (target)
        mGun.fire(*world, *target, end, {nullptr, mPosition, DAMAGE, /*strongForce*/ true});
    else
        world->mEffects.meshParticleBulletDust(DUST_GRAINS, end, getDustColor(world->getGroundType(end.x, end.z)));
    mGun.drawTrail(*world, end); // a hit's second: it shines brighter than a miss

    playSound(eSoundTypes::GunShot, mPosition);
    mGun.flash(sGun::SHORT_FLASH);
}
