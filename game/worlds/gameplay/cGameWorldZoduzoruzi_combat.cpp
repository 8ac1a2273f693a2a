/*
 * Carries out the fighting in a run: projectiles, damage, explosions and slow motion. A projectile
 * is created from a table row, waits in mProjectiles until it is finished, and then deals its
 * direct damage before any blast. Blasts reach the actors in mDestroyables at once, while their
 * effects wait in a queue for handleExplosions(). Delayed hits wait in a list of their own.
 * resetCombat() empties these lists and ends slow motion, so that nothing pending is carried over.
 */
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

#include "engine/core/random.h"
#include "engine/physics/btmath.h"
#include "game/actors/effects/cActorMeshExplosionParticleSystem.h"
#include "game/actors/explosives/cActorGrenadeProjectile.h"
#include "game/actors/explosives/cActorRocketProjectile.h"
#include "game/actors/explosives/cActorTargetable.h"
#include "game/actors/explosives/cActorTeslaProjectile.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/actors/zombies/bosses/cActorZombieBossCorrosive.h"
#include "game/audio/sounds.h"
#include "game/level/objects/reach.h"
#include "game/level/terrain/cLightmapper.h"

using namespace Zelk;

namespace
{

// What sets one kind of bullet apart. The rows are found by the number of the type, so their order
// must follow the enum.
struct sBulletSpec
{
    // Decides the class and the effect on impact, and may differ from the row's own type: the last
    // row acts as a rocket with a blast radius of 15 instead of 10.
    eBulletTypes::Enum impact;
    const char* model;
    const char* body;
    float life;        // seconds; a bomb's count from its landing
    float blastRadius; // metres
    float gravity;     // of those that are lobbed
};

constexpr const char* HOMING_BODY = "models/gameobjects/ball.xml";
constexpr const char* LOBBED_BODY = "models/Projectiles/ball.xml";

/// By `eBulletTypes`.
constexpr sBulletSpec BULLETS[] = {
    {eBulletTypes::Rocket, "models/projectiles/rocket.h3d", HOMING_BODY, 5.0f, 10.0f, 0.0f},
    {eBulletTypes::SlowBall, "models/Projectiles/vomit.h3d", LOBBED_BODY, 5.0f, 5.0f, 2.0f},
    {eBulletTypes::TeslaOrb, "vehicles/weapons/tesla_orb.h3d", HOMING_BODY, 5.0f, 10.0f, 0.0f},
    {eBulletTypes::Bomb, "models/Projectiles/bomb.h3d", LOBBED_BODY, 0.01f, 5.0f, 8.0f},
    {eBulletTypes::Rocket, "models/projectiles/rocket.h3d", HOMING_BODY, 5.0f, 15.0f, 0.0f},
};

// Game time runs at a tenth of its normal pace.
constexpr float BULLET_TIME_SCALE = 0.1f;
constexpr float TARGET_RANGE = 30.0f; // metres from the car

// The caller gets a bare pointer and has to hand it to addActor(). Types without a case of their
// own become rockets.
cActorProjectile* newProjectile(eBulletTypes::Enum impact)
{
    switch (impact)
    {
    case eBulletTypes::SlowBall: return new cActorSlowProjectile;
    case eBulletTypes::TeslaOrb: return new cActorTeslaProjectile;
    case eBulletTypes::Bomb: return new cActorGrenadeProjectile;
    default: return new cActorRocketProjectile;
    }
}

cLightmapper& lightmapper()
{
    return *cSingleton<cLightmapper>::mSingleton;
}

} // namespace

// --- projectiles ----------------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::createBullet(eBulletTypes::Enum type, cActorDestroyable* other, const vec3& position,
                                        const vec3& direction, float speed, int damage, int secondary, float range)
{
    // The cast also catches negative values, which turn into huge ones and fail the same test.
    if (!isPlaying() || size_t(type) >= std::size(BULLETS))
        return;

    const sBulletSpec& spec = BULLETS[type];
    cActorProjectile* projectile = newProjectile(spec.impact);
    projectile->setRenderModelFilename(spec.model);
    projectile->setPhysicsFilename(spec.body);
    projectile->mBulletKind = spec.impact;
    projectile->mLifetime = spec.life;
    projectile->mExplosionRadius = spec.blastRadius;
    projectile->mDamage = damage;
    projectile->mSecondaryValue = secondary;
    projectile->mMaxTravel = range;
    projectile->mStartPosition = position;
    projectile->setPosition(position);
    // The direction points against the flight, hence the minus here and at the launch below: with
    // direction (0, 0, 1) and speed 20 a lobbed projectile starts at (0, 0, -20).
    if (type != eBulletTypes::Bomb)
        projectile->setOrientation(quat(Y_AXIS, headingOf(-direction)));

    // The meaning of "other" depends on the class: for a homing projectile it is the target, for
    // the rest the shooter.
    if (auto* homing = dynamic_cast<cActorHomingProjectile*>(projectile))
    {
        homing->mTarget = other;
        // A projectile aimed at the car has no shooter. Otherwise bulletImpact() would take the
        // car for the one that fired and let the hit pass.
        homing->mShooter = other == mPlayerVehicle ? nullptr : mPlayerVehicle; // machines fire them at the car, too
        if (type == eBulletTypes::HeavyRocket) // the others keep their own pace, which outruns any car
            homing->mSpeed = speed;
    }
    else
        projectile->mShooter = other;

    addActor(projectile);
    mProjectiles.emplace_back(projectile);

    // Gravity and launch follow only once the projectile has been added to the world.
    if (auto* lobbed = dynamic_cast<cActorSlowProjectile*>(projectile))
    {
        lobbed->setGravity(Y_AXIS * -spec.gravity);
        lobbed->launch(direction * -speed);
    }
}

void cGameWorldZoduzoruzi::updateProjectiles()
{
    // The count is taken once, so projectiles added by an impact wait for the next update. Access
    // goes by index because adding may move the list's storage.
    for (size_t i = 0, count = mProjectiles.size(); i < count; i++) // an impact may add more
    {
        cActorProjectile* projectile = mProjectiles[i].get();
        if (!projectile || !projectile->isFinished())
            continue;
        bulletImpact(projectile, projectile->getActorHit());
        // Released only after the impact, which still reads the projectile's damage, body and
        // shooter.
        releaseActor(projectile);
    }
    // Entries are removed after the loop, so that the indices above stay valid.
    std::erase_if(mProjectiles, [](const weak_ptr<cActorProjectile>& projectile) { return !projectile; });
}

void cGameWorldZoduzoruzi::bulletImpact(cActorProjectile* projectile, cActor* hit)
{
    constexpr float CHARGE_TIME = 0.1f; // seconds

    cActorDestroyable* shooter = projectile->mShooter.get();
    // With neither a hit nor a shooter both pointers are null and equal, so such a projectile ends
    // without any effect.
    if (!projectile->getBone() || hit == shooter) // a bomb that has landed has gone off by itself
        return;

    const vec3 point = toEngine(projectile->getBone()->getMatrix().getOrigin());
    auto* victim = dynamic_cast<cActorDestroyable*>(hit);
    // The direct damage comes first, and a null victim is accepted. A rocket's blast then spares
    // this victim, so it isn't hurt twice: with damage 50 it loses 50 here and is only thrown by
    // the blast.
    addDamage(victim, shooter, projectile->mDamage, point);

    switch (projectile->mBulletKind)
    {
    case eBulletTypes::Rocket:
    case eBulletTypes::HeavyRocket: explodeRocket(*projectile, victim); break;
    case eBulletTypes::SlowBall:
        mEffects.meshParticleSplash(point);
        // Only spit that hit no actor can breed, and only while the boss that spat it still
        // exists.
        if (!hit && dynamic_cast<cActorZombieBossCorrosive*>(shooter))
            breedFromSpit(point);
        break;
    case eBulletTypes::TeslaOrb:
        // static_cast checks nothing, so the test of the kind must stay in front: an actor of kind
        // Zombie has to be a cActorZombie.
        if (victim && victim->getKind() == eActorKind::Zombie)
            static_cast<cActorZombie*>(victim)->startCharge(projectile->mDamage, CHARGE_TIME,
                                                            projectile->mSecondaryValue);
        break;
    case eBulletTypes::Bomb:
        // This only shows the explosion; the damage was dealt above.
        doExplosion(point, eExplosionParticleType::Small);
        playSound(eSoundTypes::Explosion, point);
        break;
    }
}

// The blast throws the player's car without hurting it, whoever fired the rocket. A direct hit on
// the car has already done its damage in bulletImpact().
void cGameWorldZoduzoruzi::explodeRocket(const cActorProjectile& rocket, const cActorDestroyable* victim)
{
    constexpr float FORCE = 360.0f;

    explosionOccured({.center = rocket.getPosition(),
                      .radius = rocket.mExplosionRadius,
                      .force = FORCE,
                      .damage = rocket.mDamage,
                      .look = eExplosionParticleType::Small,
                      .spares = eSpared::OwnCar,
                      .victim = victim});
    playSound(eSoundTypes::ProjectileHit, rocket.getPosition());
}

void cGameWorldZoduzoruzi::breedFromSpit(const vec3& point)
{
    constexpr int CHANCE = 10;            // percent
    constexpr float FIRST_UPDATE = 0.01f; // seconds: it is under the ground before it is drawn

    // A spawn can also fail, so null means either bad luck with the chance or no zombie created.
    cActor* spawned = randomPercent(CHANCE) ? spawnActorByTemplate("zombie_corrosive", point) : nullptr;
    if (!spawned)
        return;
    // The rise has to be set up before the first update below, which puts it into effect.
    if (auto* zombie = dynamic_cast<cActorZombie*>(spawned))
    {
        zombie->riseFromGroundAtCreate();
        zombie->restartVerticalAnim();
    }
    spawned->update(FIRST_UPDATE);
}

// --- damage ---------------------------------------------------------------------------------------------------------

/// The blow lands high above the car, which makes it rock.
static void rockCar(BulletRigidBody& chassis, const cActorDestroyable& zombie)
{
    // The impulse grows with the length of the zombie's velocity vector: length 2 gives 500, and a
    // zombie at rest gives none.
    constexpr float IMPULSE = 250.0f, LEVER = 5.0f;

    vec3 direction;
    zombie.getVelocityVector(direction);
    const btTransform place = chassis.getMatrix();
    const btVector3 offset = btTransmul(place, place.getOrigin() - toBullet(zombie.getPosition()));
    chassis.applyImpulseAtPos(toBullet(direction * IMPULSE), offset + toBullet(Y_AXIS * LEVER));
}

// Takes a null target, so callers can pass the result of a cast or a lookup unchecked. A missing
// attacker is fine, too; then nothing rocks.
void cGameWorldZoduzoruzi::addDamage(cActorDestroyable* target, cActorDestroyable* attacker, int damage,
                                     const vec3& position)
{
    if (!target)
        return;
    target->addDamage(damage, position, attacker, 0);
    if (attacker && attacker->getKind() == eActorKind::Zombie && target->getKind() == eActorKind::PlayerVehicle &&
        target->getBone())
        rockCar(*target->getBone(), *attacker);
}

void cGameWorldZoduzoruzi::addDelayedDamage(cActorDestroyable* target, cActorDestroyable* attacker, int damage,
                                            const vec3& position, float delay, bool explosive, bool strongForce)
{
    // The entry may outlive its target; handleDelayedDamages() then drops it without a hit.
    mDelayedDamages.push_back({target, attacker, damage, position, delay, explosive, strongForce});
}

void cGameWorldZoduzoruzi::handleDelayedDamages(float dt)
{
    for (size_t i = 0; i < mDelayedDamages.size();) // a hit may add more
    {
        mDelayedDamages[i].delay -= dt;
        // A copy, taken because the entry is erased before the hit is delivered, and because
        // delivery may add entries and move the storage.
        const sDelayedDamage hit = mDelayedDamages[i];
        // A delay of 0.05 s with steps of 0.02 s leaves 0.03, then 0.01, and lands on the third
        // step. An entry without a target is removed at once, whatever delay is left.
        if (hit.target && hit.delay > 0.0f)
        {
            i++;
            continue;
        }
        mDelayedDamages.erase(mDelayedDamages.begin() + i);
        if (hit.target)
            deliver(hit);
    }
}

void cGameWorldZoduzoruzi::deliver(const sDelayedDamage& hit)
{
    // A bullet is felt like the rim of a blast at the gun, so that it throws its victim away from there.
    constexpr float RADIUS = 30.0f, DISTANCE = 29.0f, FORCE = 150.0f, STRONG_FORCE = 300.0f;
    constexpr int DROPS = 3;

    cActorDestroyable* target = hit.target.get();
    // Plain hits go through addDamage() and so can rock the car; the others push their victim by
    // way of inExplosionArea().
    if (!hit.explosive)
    {
        addDamage(target, hit.attacker.get(), hit.damage, hit.position);
        return;
    }

    target->inExplosionArea(hit.position, RADIUS, DISTANCE, hit.strongForce ? STRONG_FORCE : FORCE, hit.damage, true);
    if (target->getKind() != eActorKind::Zombie)
        return;
    const vec3 wound = target->getPosition();
    // The drops fly towards the point the hit came from, or straight up if that is where the
    // victim stands.
    mEffects.meshParticleSpark(DROPS, cCombatEffects::BLOOD_COLOR, wound, normalizedOr(hit.position - wound, Y_AXIS),
                               true);
    playSound(eSoundTypes::DelayedDamage, wound);
}

// --- explosions -----------------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::explosionOccured(const sExplosion& explosion)
{
    // Fades in about 1.3 / 6 = 0.22 seconds.
    constexpr float SHAKE = 1.3f, SHAKE_DECAY = 6.0f;

    const vec3& center = explosion.center;
    if (explosion.scorches)
        scorchGround(center);
    if (explosion.shakes)
        mView.cameraShake(SHAKE, SHAKE_DECAY, center);
    // Only noted here; handleExplosions() creates the effect later.
    mExplosionInfos.push_back({center, explosion.look});

    for (cActorDestroyable* actor : mDestroyables)
    {
        const float distanceSquared = lengthSquared(actor->getPosition() - center);
        // The actor's own size counts towards the reach, and the root is taken only for those that
        // are hit.
        if (distanceSquared >= reachSquared(explosion.radius, actor->getBoundingRadius()))
            continue;
        // To be spared means to take no damage; the force of the blast still applies.
        const int damage = isSpared(actor, explosion) ? 0 : explosion.damage;
        actor->inExplosionArea(center, explosion.radius, std::sqrt(distanceSquared), explosion.force, damage, false);
    }
}

bool cGameWorldZoduzoruzi::isSpared(const cActorDestroyable* actor, const sExplosion& explosion) const
{
    // Comes before the rule, so the actor that was hit directly is spared even when nobody else
    // is.
    if (actor == explosion.victim)
        return true;
    switch (explosion.spares)
    {
    case eSpared::Nobody: return false;
    case eSpared::OwnCar: return actor == mPlayerVehicle;
    case eSpared::AllVehicles: return std::ranges::count(mPlayerVehicles, actor) > 0;
    }
    return false;
}

// Unlike explosionOccured() this deals the full damage everywhere within the radius and adds no
// blast force. With radius 10 and damage 40 an actor at 9.9 metres takes 40 and one at 10 takes
// none; sizes don't count.
void cGameWorldZoduzoruzi::explosionDamage(cActorMovingVhc* source, const vec3& center, float radius, int damage,
                                           const cActor* ignored)
{
    for (cActorDestroyable* actor : mDestroyables)
    {
        const BulletRigidBody* body = actor->getBone();
        const vec3 position = body ? toEngine(body->getMatrix().getOrigin()) : actor->getPosition();
        if (actor != source && actor != ignored && length(position - center) < radius)
            addDamage(actor, source, damage, center);
    }
}

void cGameWorldZoduzoruzi::applyForceFieldToBody(BulletRigidBody* body, const vec3& center, float strength)
{
    constexpr float DEAD_CENTER = 0.001f; // metres

    if (!body)
        return;
    const vec3 way = toEngine(body->getMatrix().getOrigin()) - center;
    // A body right at the centre has no direction away from it, and normalizing a zero vector
    // would fail, so it goes up.
    const vec3 away = length(way) < DEAD_CENTER ? Y_AXIS : normalized(way);
    // A sleeping body isn't moved by the physics, so it is woken before the push.
    body->wake();
    // The zero offset sends the push through the centre of mass, which moves the body without
    // spinning it.
    body->applyImpulseAtPos(toBullet(away * strength), {0.0f, 0.0f, 0.0f});
}

void cGameWorldZoduzoruzi::handleExplosions()
{
    for (const sExplosionInfo& info : mExplosionInfos)
        doExplosion(info.position, info.particleType);
    mExplosionInfos.clear();
}

void cGameWorldZoduzoruzi::doExplosion(const vec3& position, eExplosionParticleType::Enum look)
{
    // The look and the position are set before the effect enters the world.
    auto* effect = new cActorMeshExplosionParticleSystem;
    effect->mExplosionType = look;
    effect->setPosition(position);
    addActor(effect);
}

void cGameWorldZoduzoruzi::scorchGround(const vec3& center)
{
    matrix4 place;
    // The mark lies on the ground below the blast, however high that was.
    place.setTranslation(center.x, getGroundHeight(center.x, center.z), center.z);
    const int decal = lightmapper().createProjectedRect(lightmapper().mShadowCasters, "decal_explosion");
    lightmapper().updateShadowCaster(decal, place.m, 1.0f);
    // The number is kept because cleanDecals() needs it to give the decal back.
    mExplosionDecals.push_back(decal);
}

void cGameWorldZoduzoruzi::cleanDecals()
{
    // The decals belong to the lightmapper, so clearing the list alone would leave them on the
    // ground.
    for (const int decal : mExplosionDecals)
        lightmapper().destroyProjectedRect(lightmapper().mShadowCasters, decal);
    mExplosionDecals.clear();
}

// --- bullet time ----------------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::bulletTimeStart(float seconds)
{
    mBulletTimeActive = true;
    // A new start sets the time anew and doesn't add to it: with 1 second left, a start with 3
    // leaves 3.
    mBulletTimeLeft = seconds;
    mTimeScale = BULLET_TIME_SCALE;
}

// Has the form the queue calls. resetCombat() cancels it by this same method, so the two must go
// on naming the same one.
void cGameWorldZoduzoruzi::bulletTimeStartSchedule(float)
{
    constexpr float DURATION = 3.0f; // seconds
    bulletTimeStart(DURATION);
}

// The time left counts in the seconds passed in: if these are already slowed to a tenth, 3 of them
// last 30 real ones.
void cGameWorldZoduzoruzi::updateBulletTime(float dt)
{
    if (!mBulletTimeActive)
        return;
    mBulletTimeLeft -= dt;
    if (mBulletTimeLeft <= 0.0f)
        bulletTimeEnd();
}

// May also be called when no slow motion is running, as resetCombat() does.
void cGameWorldZoduzoruzi::bulletTimeEnd()
{
    mBulletTimeActive = false;
    mBulletTimeLeft = 0.0f;
    mTimeScale = 1.0f;
}

// --- what a tap sets off ---------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::updateTargetables()
{
    const vec3 car = getPlayerPos();
    // Goes through the whole list, so targets that have fallen out of range lose their mark as
    // well.
    for (cActorDestroyable* destroyable : mDestroyables)
        if (destroyable->getKind() != eActorKind::Zombie) // most are, and none of them is a target
            if (auto* target = dynamic_cast<cActorTargetable*>(destroyable))
                target->setTargeted(target->getTargetable() &&
                                    lengthSquared(target->getPosition() - car) < square(TARGET_RANGE));
}

// --- setting things right -------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::rescueCar()
{
    constexpr float DROP = 5.0f; // metres

    // The rotation is kept and only the height changes: from 12 the car goes to 7. The car needs
    // to have its body by now.
    const btTransform place = mPlayerVehicle->getBone()->getMatrix();
    mPlayerVehicle->setMatrix(toEngine(place.getOrigin()) - Y_AXIS * DROP, toEngine(place.getRotation()));
}

void cGameWorldZoduzoruzi::resetCombat()
{
    // This drops only the references; the projectiles themselves aren't released here.
    mProjectiles.clear();
    mDelayedDamages.clear();
    mExplosionInfos.clear();
    cleanDecals();
    mView.stopShaking();

    // Cancelled along with the running one, or a start scheduled earlier would slow down the next
    // run.
    mQueue.unSchedule({this, &cGameWorldZoduzoruzi::bulletTimeStartSchedule});
    bulletTimeEnd();
}
