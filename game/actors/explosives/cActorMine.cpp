/*
 * Waits for a zombie to come near, burns a fuse and blows up. update() runs one of two stages:
 * checkProxy() until it sets mTriggered, then burnFuse() until the blast. The trigger isn't taken
 * back, even if the zombie walks off. Blinking runs ahead of the health test, so a dud blinks too.
 */
#include "game/actors/explosives/cActorMine.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"
#include "engine/core/scalar.h"
#include "game/actors/explosives/charges.h"
#include "game/level/objects/reach.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

namespace
{

constexpr int HEALTH = 2;
constexpr float PROXIMITY_INTERVAL = 0.1f; // seconds
constexpr float BLINK_INTERVAL = 0.3f;     // seconds
constexpr float ZOMBIE_RADIUS = 0.9f;      // metres

constexpr float BLAST_FORCE = 400.0f;
constexpr float SHAKE = 1.2f, SHAKE_DECAY = 5.0f; // softer than that of other blasts

/// Seconds. A field of mines twinkles instead of flashing as one.
float nextFirstBlink()
{
    static constexpr float DELAYS[] = {0.1f, 0.15f, 0.2f, 0.25f, 0.3f};
    // Shared by all mines: the sixth starts with 0.1 again, like the first.
    static size_t mines = 0;
    return DELAYS[mines++ % std::size(DELAYS)];
}

} // namespace

void cActorMine::registerClass()
{
    using T = cActorMine;
    cClassInfo& info = addClass();
    info.property("Damage", &T::getDamage, &T::setDamage).setGroup("LandMineParams");
    info.property("ProxyRadius", &T::getProxyRadius, &T::setProxyRadius).setGroup("LandMineParams");
    info.property("ExplosionRadius", &T::getExplosionRadius, &T::setExplosionRadius).setGroup("LandMineParams");
    info.property("SetOffTime", &T::getSetOffTime, &T::setSetOffTime).setGroup("LandMineParams");
}

// The random start spreads the search for zombies over different frames when many mines are
// created together.
cActorMine::cActorMine() : mProximityTimer(randomFloat(0.0f, PROXIMITY_INTERVAL)), mBlinkTimer(nextFirstBlink())
{
    mKind = eActorKind::Mine;
    mHealth = HEALTH;
}

void cActorMine::create(cGameWorld* world)
{
    cActorDestroyable::create(world);
    mFlare = findLamp(mRenderNode.get(), "flare");
}

void cActorMine::update(float dt)
{
    cActorDestroyable::update(dt);
    blink(dt);
    if (!isAlive() || getState() != eActorState::InWorld) // a dud, or it has just fallen asleep
        return;
    if (mTriggered)
        burnFuse(dt);
    else
        checkProxy(dt);
}

void cActorMine::checkVirtuality()
{
    // A live mine with a burning fuse must go on being updated; a dud may sleep, triggered or not.
    if (!mTriggered || !isAlive())
        cActorDestroyable::checkVirtuality();
}

void cActorMine::checkProxy(float dt)
{
    mProximityTimer += dt;
    if (mProximityTimer < PROXIMITY_INTERVAL)
        return;
    // What exceeds the interval is dropped: with steps of 0.04 seconds it feels for zombies every
    // 0.12 seconds, not every 0.1.
    mProximityTimer = 0.0f;

    const cGameWorldZoduzoruzi* world = getGameplayWorld();
    if (!world || world->mEditMode)
        return;
    const float reach = reachSquared(mProxyRadius, ZOMBIE_RADIUS);
    mTriggered = std::ranges::any_of(world->mDestroyables, [&](const cActorDestroyable* other) {
        return other->getKind() == eActorKind::Zombie && lengthSquared(flat(other->getPosition() - mPosition)) < reach;
    });
}

void cActorMine::burnFuse(float dt)
{
    mElapsed += dt;
    // With mSetOffTime at 0 the blast comes in the update after the trigger, as soon as a step is
    // longer than 0.
    if (mElapsed <= mSetOffTime)
        return;

    // There is no test for null because checkProxy() triggers only where it has found this world.
    cGameWorldZoduzoruzi& world = *getGameplayWorld();
    // imDestroyed() is empty for mines, so the world is told directly.
    world.destroyableDestroyed(this);
    detonate(world, {.center = mPosition,
                     .radius = mExplosionRadius,
                     .force = BLAST_FORCE,
                     .damage = mDamage,
                     .look = eExplosionParticleType::Small,
                     .scorches = false,
                     .spares = eSpared::OwnCar});
    world.mView.cameraShake(SHAKE, SHAKE_DECAY, mPosition);
}

void cActorMine::blink(float dt)
{
    mBlinkTimer -= dt;
    if (mBlinkTimer >= 0.0f)
        return;
    mBlinkTimer = BLINK_INTERVAL;
    mFlareShown = !mFlareShown;
    switchLamp(mFlare, mFlareShown);
}
