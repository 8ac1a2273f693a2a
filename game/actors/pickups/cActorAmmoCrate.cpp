/*
 * A car that can use the ammunition destroys the crate by touching it. `imDestroyed` then hides
 * it, sinks its body and reports the pickup to the world; `respawn` undoes the hiding and puts it
 * back at the remembered place.
 */
#include "game/actors/pickups/cActorAmmoCrate.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/scalar.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/worlds/modes/cGameWorldSurvival.h"

using namespace Zelk;

static constexpr float HIDING_DEPTH = 50.0f; // metres
static constexpr float LINEAR_DAMPING = 0.8f, ANGULAR_DAMPING = 0.25f;

void cActorAmmoCrate::registerClass()
{
    addClass()
        .property("AmmoCrateType", &cActorAmmoCrate::getAmmoCrateType, &cActorAmmoCrate::setAmmoCrateType)
        .setGroup("GameLogic")
        .editorEnum({{"Small", eCrateSize::Small}, {"Large", eCrateSize::Large}});
}

cActorAmmoCrate::cActorAmmoCrate()
{
    mHealth = CRATE_HEALTH;
}

void cActorAmmoCrate::create(cGameWorld* world)
{
    // Only the first creation counts, as by a later one the crate may have been pushed about or
    // sunk.
    if (mFirstCreation)
    {
        mSpawnPosition = mPosition;
        mSpawnOrientation = mOrientation;
    }
    cActorDestroyable::create(world);
    if (mBody) // a car that has no use for it shall not kick it far
        mBody->setDamping(LINEAR_DAMPING, ANGULAR_DAMPING);
}

void cActorAmmoCrate::handleHit(cCollisionInfo& info, cActor* other)
{
    cActorDestroyable::handleHit(info, other);
    if (!isAlive() || mHidden)
        return;
    // One more than the full health, so a single touch is enough.
    if (const cActorVehicle* car = asRammingCar(other); car && isOfUseTo(*car))
        addDamage(CRATE_HEALTH + 1, {}, nullptr, 0);
}

void cActorAmmoCrate::imDestroyed()
{
    mHidden = true;
    mShadowStrength = 0.0f;
    if (mBody)
        putAtRest(mPosition - Y_AXIS * HIDING_DEPTH, mOrientation);

    cGameWorldZoduzoruzi* world = getGameplayWorld();
    // The world's answer decides: on false the crate isn't reported as destroyed and stays hidden,
    // ready for `respawn`.
    if (world && world->ammoPickup(getCrateContents(mAmmoCrateType), this))
        world->destroyableDestroyed(this);
}

void cActorAmmoCrate::respawn()
{
    mHidden = false;
    mShadowStrength = 1.0f;
    mHealth = CRATE_HEALTH;
    putAtRest(mSpawnPosition, mSpawnOrientation);
}

void cActorAmmoCrate::checkVirtuality()
{
    if (!mHidden) // or it would only wake when its hiding place is in view
        cActorDestroyable::checkVirtuality();
}

bool cActorAmmoCrate::isOfUseTo(const cActorVehicle& car) const
{
    // In survival a car with no ammunition left can't take the crate, however much room it has.
    const bool gunIsGone = car.getAmmo() == 0 && dynamic_cast<const cGameWorldSurvival*>(mWorld);
    return !gunIsGone && car.hasRoomForAmmo();
}

void cActorAmmoCrate::putAtRest(const vec3& position, const quat& orientation)
{
    // The fields come first: `setBonePosOri` is given no pose and has to find it in the actor.
    mPosition = position;
    mOrientation = orientation;
    setBonePosOri();
    reset();
}
