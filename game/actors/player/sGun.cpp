#include "game/actors/player/sGun.h"

#include "engine/core/random.h"
#include "engine/physics/btmath.h"
#include "game/actors/fighters/flatCollision.h"
#include "game/actors/player/vehicleModels.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr vec3 TRAIL_COLOR = {1.0f, 0.74f, 0.0f};

void sSight::findZombies(const cGameWorldZoduzoruzi& world, const btTransform& mount, bool electric,
                         std::vector<sTargetedZombie>& found) const
{
    const vec3 origin = toEngine(mount.getOrigin());
    const vec3 farLeft = toEngine(mount * btVector3(halfWidth, 0.0f, depth));
    const vec3 farRight = toEngine(mount * btVector3(-halfWidth, 0.0f, depth));

    found.clear();
    for (cActorDestroyable* hostile : world.mHostileDestroyables)
    {
        if (hostile->getKind() != eActorKind::Zombie || (electric && static_cast<cActorZombie*>(hostile)->isCharged()))
            continue;
        if (const vec3 position = hostile->getPosition(); pointInTriangle(position, origin, farLeft, farRight))
            found.push_back({hostile, lengthSquared(position - origin)});
    }
}

// --- the model ------------------------------------------------------------------------------------------------------

sGun::sGun() = default;
sGun::~sGun() = default;

void sGun::load(cGameWorld& world, const std::string& file)
{
    unload();
    model = std::make_unique<cRenderNodeModel>(world.mRenderWorld.get(), file, 0);
    flashMesh = hideMeshes(*model, MUZZLE_FLASH_MESH);
    if (const int marker = hideMeshes(*model, MUZZLE_MESH))
    {
        const vec3 muzzle = getMeshTranslation(marker);
        muzzleHeight = muzzle.y;
        muzzleDistance = muzzle.z;
    }
}

void sGun::unload()
{
    model.reset();
    flashMesh = 0;
}

// --- aiming ---------------------------------------------------------------------------------------------------------

void sGun::aim(const btTransform& mount, const vec3& target)
{
    targetYaw = headingOf(-toEngine(btPointToLocalSpace(mount, toBullet(target))));
}

void sGun::turn(float step)
{
    yaw = wrapAngle(yaw + moveTowards(0.0f, wrapAngle(targetYaw - yaw), step));
}

void sGun::place(const matrix4& mount, const vec3& pivot, float scale)
{
    const matrix4 matrix = mount * matrix4(quat(Y_AXIS, yaw + PI), pivot, {scale, scale, scale});
    if (model)
        model->setTransformMatrix(matrix.m);
    position = matrix * vec3();
    forward = normalizedOr(matrix * Z_AXIS - position, Z_AXIS);
}

// --- firing ---------------------------------------------------------------------------------------------------------

vec3 sGun::stray(const btTransform& mount, const vec3& target)
{
    constexpr float STRAY = 0.5f, STRAY_UP = 1.0f; // metres

    const vec3 aside = toEngine(mount.getBasis().getColumn(0)) * randomSpread(STRAY);
    return target + aside + Y_AXIS * randomFloat(-STRAY, STRAY_UP);
}

void sGun::fire(cGameWorldZoduzoruzi& world, cActorDestroyable& target, const vec3& end, const sBullet& bullet) const
{
    const float flight = drawTrail(world, end);
    if (target.getKind() == eActorKind::Zombie)
        world.addDelayedDamage(&target, bullet.attacker, bullet.damage, bullet.origin, flight, /*explosive*/ true,
                               bullet.strongForce);
    else
        target.addDamage(bullet.damage, end, bullet.attacker, 0);
}

float sGun::drawTrail(cGameWorldZoduzoruzi& world, const vec3& end) const
{
    return world.mEffects.addBulletTrail(getMuzzle(), end, TRAIL_COLOR);
}

void sGun::spillCasing(cGameWorldZoduzoruzi& world, eGameWorldMeshParticles::Enum type) const
{
    constexpr float SCATTER = 0.5f, RISE = 0.265f;

    const vec3 scatter = {randomSpread(SCATTER), randomFloat(0.0f, RISE), randomSpread(SCATTER)};
    world.mEffects.meshParticleShellCasing({}, getBarrelBase(), normalizedOr(cross(forward, Y_AXIS) + scatter, X_AXIS),
                                           type);
}

void sGun::flash(float seconds)
{
    if (!flashMesh)
        return;
    flashTime = seconds;
    cRenderNodeModel::showMesh(flashMesh, true);
}

void sGun::updateFlash(float dt)
{
    if (flashMesh && flashTime > 0.0f && (flashTime -= dt) <= 0.0f)
        cRenderNodeModel::showMesh(flashMesh, false);
}
