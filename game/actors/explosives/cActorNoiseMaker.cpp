/*
 * Plays a looping siren for a set time, draws zombies to it and may end in a blast. A tap is
 * answered in picked() at once, while a ram is only noted by handleHit() and answered in the next
 * update(). From then on howl() counts mSirenTime down, renews the lure as it goes and finishes
 * everything: siren, lamp, blast, lure. The time isn't refilled, so it is good for one run.
 */
#include "game/actors/explosives/cActorNoiseMaker.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/scalar.h"
#include "game/actors/explosives/charges.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/audio/sounds.h"
#include "game/worlds/gameplay/cCollisionInfo.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

namespace
{

constexpr float RAM_IMPULSE = 1000.0f; // newton seconds
constexpr float SIREN_VOLUME = 0.7f;
constexpr float LURE_RANGE = 25.0f;     // metres
constexpr float WAKEFUL_RADIUS = 50.0f; // metres
constexpr float WARNING_TIME = 0.5f;    // seconds before the blast

constexpr float BLAST_HEIGHT = 0.1f; // metres
constexpr float BLAST_FORCE = 300.0f;

} // namespace

void cActorNoiseMaker::registerClass()
{
    using T = cActorNoiseMaker;
    cClassInfo& info = addClass();
    info.property("Exploding", &T::getExploding, &T::setExploding).setGroup("GameLogic");
    info.property("ExplodeRadius", &T::getExplodeRadius, &T::setExplodeRadius).setGroup("GameLogic");
    info.property("Damage", &T::getDamage, &T::setDamage).setGroup("GameLogic");
    info.event("Activated", &T::mActivatedEvent);
}

cActorNoiseMaker::cActorNoiseMaker()
{
    mKind = eActorKind::NoiseMaker;
    mTargetable = true;
}

cActorNoiseMaker::~cActorNoiseMaker() = default;

void cActorNoiseMaker::create(cGameWorld* world)
{
    cActorTargetable::create(world);
    mFlare = findLamp(mRenderNode.get(), "index_flare");
}

void cActorNoiseMaker::destroy()
{
    // The siren loops, so it would play on if it weren't stopped.
    stopSiren();
    cActorTargetable::destroy();
    mFlare = 0;
}

void cActorNoiseMaker::update(float dt)
{
    cActorTargetable::update(dt);
    if (mHealth == DESTROYED)
        return;
    if (mActivated)
        howl(dt);
    // Clearing the note as it is read gives one answer to a ram. This comes after howl(), so the
    // siren's time starts to run in the next update.
    if (std::exchange(mRammed, false))
        picked();
}

void cActorNoiseMaker::handleHit(cCollisionInfo& info, cActor* other)
{
    cActorTargetable::handleHit(info, other);
    if (mTargetable && other && other->getClass() == cActorVehicle::mClassInfo && info.getImpulse() > RAM_IMPULSE)
        mRammed = true;
}

void cActorNoiseMaker::setTargeted(bool targeted)
{
    if (mTargetable)
        cActorTargetable::setTargeted(targeted);
}

void cActorNoiseMaker::picked()
{
    if (std::exchange(mActivated, true))
        return;
    mActivatedEvent.raise(mWorld);
    stopBeingTarget();
    switchLamp(mFlare, true);

    const shared_ptr<cSoundSource> siren = playSound("sounds/siren.wav", mPosition, eSoundFlag::Loop);
    siren->setVolume(SIREN_VOLUME);
    // Only a weak reference is kept: the siren may be gone by the time stopSiren() asks for it.
    mSiren = siren.get();

    cGameWorldZoduzoruzi* world = getGameplayWorld();
    if (!mExploding || !world)
        return;
    // The player may drive on: the trap must spring behind his back all the same.
    mVirtualization.mRadius = WAKEFUL_RADIUS;
    // The range is the lure's own, to cover the zombies that howl() calls.
    world->mSleepers.addNonVirtualArea(this, mPosition.x, mPosition.z, LURE_RANGE);
}

void cActorNoiseMaker::checkVirtuality()
{
    // A ram waiting for its answer counts too, or sleep could come before update() reads it.
    if (!mActivated && !mRammed)
        cActorTargetable::checkVirtuality();
}

void cActorNoiseMaker::howl(float dt)
{
    // Comparing before and after the step catches the crossing once: from 0.51 to 0.49 it plays
    // the warning, from 0.49 to 0.47 it doesn't.
    const bool warned = mSirenTime <= WARNING_TIME;
    mSirenTime -= dt;
    if (mExploding && !warned && mSirenTime <= WARNING_TIME)
    {
        stopSiren();
        playSound(eSoundTypes::NoiseMaker, mPosition);
    }
    if (mSirenTime > 0.0f)
    {
        // Repeated while the siren lasts, so that zombies that come into range later are drawn
        // too.
        lureZombiesTo(this);
        return;
    }

    mActivated = false;
    stopSiren();
    switchLamp(mFlare, false);
    if (mExploding)
        blowUp();
    lureZombiesTo(nullptr);
}

void cActorNoiseMaker::lureZombiesTo(cActorDestroyable* target) const
{
    const cGameWorldHmap* world = getHmapWorld();
    if (!world)
        return;
    // Squares are compared, 625 for 25 metres, which saves a root for each zombie. The kind must
    // be tested before the static cast, which tests nothing itself.
    for (cActorDestroyable* other : world->mDestroyables)
        if (other->getKind() == eActorKind::Zombie &&
            lengthSquared(other->getPosition() - mPosition) < square(LURE_RANGE))
            static_cast<cActorZombie*>(other)->setTargetBrain(target);
}

void cActorNoiseMaker::stopSiren()
{
    if (mSiren)
        mSiren->stop();
}

void cActorNoiseMaker::blowUp()
{
    if (cGameWorldZoduzoruzi* world = getGameplayWorld())
        detonate(*world, {.center = mPosition + Y_AXIS * BLAST_HEIGHT,
                          .radius = mExplodeRadius,
                          .force = BLAST_FORCE,
                          .damage = mDamage,
                          .look = eExplosionParticleType::Normal,
                          .scorches = true,
                          .shakes = true,
                          .spares = eSpared::AllVehicles});
    // Reached without a gameplay world too: then it is destroyed without a blast.
    imDestroyed();
}
