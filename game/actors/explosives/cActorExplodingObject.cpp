/*
 * Lets an object burn on a fuse and then explode. A hard ram, a throw that strikes something, lost
 * health and the script's action all end in light(), which only sets a flag and a time. update()
 * counts that time down and calls blowUp(), so no blast starts in the middle of a hit or of damage
 * being dealt. Once it is lit, further damage is refused and further hits don't light it anew;
 * explode() can still cut the fuse short.
 */
#include "game/actors/explosives/cActorExplodingObject.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/scalar.h"
#include "engine/physics/btmath.h"
#include "game/actors/explosives/charges.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/worlds/gameplay/cCollisionInfo.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

namespace
{

constexpr int HEALTH = 10, TAP_DAMAGE = 10000;
constexpr float LINEAR_DAMPING = 0.5f, ANGULAR_DAMPING = 0.25f;

constexpr float RAM_IMPULSE = 100.0f; // newton seconds
constexpr float RAM_KICK = 0.8f;      // of the ram's impulse: it shall explode ahead of the car
constexpr float RAM_FUSE = 1.0f;      // seconds

constexpr float TREMBLE = 0.035f;     // metres
constexpr float TREMBLE_RATE = 70.1f; // radians a second

constexpr float BLAST_FORCE = 300.0f;

} // namespace

void cActorExplodingObject::registerClass()
{
    using T = cActorExplodingObject;
    cClassInfo& info = addClass();
    info.property("ExplodeRadius", &T::getExplodeRadius, &T::setExplodeRadius);
    info.property("ExplodeOnTouch", &T::getExplodeOnTouch, &T::setExplodeOnTouch);
    info.property("DamagesCar", &T::getDamagesCar, &T::setDamagesCar);
    info.property("Damage", &T::getDamage, &T::setDamage);
    info.action("explode", &T::explode);
}

cActorExplodingObject::cActorExplodingObject()
{
    mKind = eActorKind::ExplodingObject;
    mCanBeCarried = true;
    mTargetable = true;
    mHealth = HEALTH;
}

void cActorExplodingObject::create(cGameWorld* world)
{
    cActorTargetable::create(world);
    mFlames = findLamp(mRenderNode.get(), "Flames");
    if (mBody)
        mBody->setDamping(LINEAR_DAMPING, ANGULAR_DAMPING);
}

void cActorExplodingObject::update(float dt)
{
    cActorTargetable::update(dt);
    if (!mLit)
        return;

    stopBeingTarget();
    mFuse -= dt;
    if (mFuse <= 0.0f)
    {
        blowUp();
        return;
    }
    switchLamp(mFlames, true);
    animate(dt);
}

void cActorExplodingObject::handleHit(cCollisionInfo& info, cActor* other)
{
    cActorTargetable::handleHit(info, other);
    if (!other || mLit)
        return;

    // A touch of 100 newton seconds or less is no ram and goes on to the test for a throw.
    if (other->getClass() == cActorVehicle::mClassInfo && info.getImpulse() > RAM_IMPULSE)
    {
        rammedBy(*other, info.getImpulse());
        return;
    }
    // Only in a throw does striking a destroyable set it off; a zombie doesn't count, nor does
    // anything that isn't destroyable.
    const auto* struck = isThrown() ? dynamic_cast<cActorDestroyable*>(other) : nullptr;
    if (struck && struck->getKind() != eActorKind::Zombie)
    {
        mHitItsTarget = true;
        light(0.0f);
    }
}

int cActorExplodingObject::addDamage(int damage, const vec3& position, cActorDestroyable* attacker, int bonus)
{
    if (!isAlive() || mLit)
        return 0;
    // Armour can't swallow a hit whole: 3 damage against 5 armour still costs 1 health.
    const int dealt = std::max(damage - mArmour, 1);
    mHealth -= dealt;
    if (!isAlive())
        explode();
    return dealt;
}

void cActorExplodingObject::imDestroyed()
{
    if (!mLit) // otherwise the explosion tells of it
        cActorTargetable::imDestroyed();
}

void cActorExplodingObject::picked()
{
    addDamage(TAP_DAMAGE, {}, nullptr, 0);
}

void cActorExplodingObject::explode()
{
    mVirtualization.wake(this);
    light(0.0f);
    mHealth = 0;
}

void cActorExplodingObject::animate(float dt)
{
    mShakeTime += dt;
    if (!mBody || !mRenderNode)
        return;
    // 70.1 radians a second is about 11 shakes a second. The offset is added to a fresh copy of
    // the body's place and goes to the drawn mesh only, so it neither adds up nor disturbs the
    // physics.
    const float phase = TREMBLE_RATE * mShakeTime;
    btTransform place = mBody->getMatrix();
    place.getOrigin() += btVector3(std::sin(phase), std::sin(phase), std::cos(phase)) * TREMBLE;
    mRenderNode->setTransformMatrix(toModelMatrix(place, getModelScale()).m);
}

void cActorExplodingObject::checkVirtuality()
{
    // The fuse burns only in update(), so a lit one isn't given the chance to fall asleep.
    if (!mLit)
        cActorTargetable::checkVirtuality();
}

void cActorExplodingObject::rammedBy(const cActor& car, float impulse)
{
    // Straight up when both are at the same spot and there is no direction to take. A ram of 200
    // newton seconds then gives a kick of 160.
    const vec3 away = normalizedOr(mPosition - car.getPosition(), Y_AXIS);
    if (mBody)
        mBody->applyImpulseAtPos(toBullet(away * (RAM_KICK * impulse)), {0.0f, 0.0f, 0.0f});
    light(isThrown() ? 0.0f : RAM_FUSE);
}

void cActorExplodingObject::light(float fuse)
{
    mLit = true;
    mFuse = fuse;
}

void cActorExplodingObject::blowUp()
{
    if (cGameWorldZoduzoruzi* world = getGameplayWorld())
        detonate(*world, {.center = mPosition,
                          .radius = mExplodeRadius,
                          .force = BLAST_FORCE,
                          .damage = mDamage,
                          .look = eExplosionParticleType::Small,
                          .scorches = true,
                          .shakes = true,
                          .spares = mDamagesCar || mHitItsTarget ? eSpared::Nobody : eSpared::AllVehicles});
    // The base's version is called by name because this class's own imDestroyed() stays silent
    // while lit.
    cActorTargetable::imDestroyed();
}
