/*
 * A touch by a ramming car deals the crate far more damage than it needs, and its destruction is
 * the pickup: the world is told of both, and a sound is played.
 */
#include "game/actors/pickups/cActorHpCrate.h"

#include "engine/core/cClassInfo.h"
#include "game/audio/sounds.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr int RAMMING_DAMAGE = 10000;

void cActorHpCrate::registerClass()
{
    addClass()
        .property("HpCrateType", &cActorHpCrate::getHpCrateType, &cActorHpCrate::setHpCrateType)
        .setGroup("GameLogic")
        .editorEnum({{"Small", eCrateSize::Small}, {"Large", eCrateSize::Large}});
}

void cActorHpCrate::handleHit(cCollisionInfo& info, cActor* other)
{
    cActorDestroyable::handleHit(info, other);
    // Asked after the base class has had its turn, so a crate finished off there isn't damaged
    // again.
    if (isAlive() && asRammingCar(other))
        addDamage(RAMMING_DAMAGE, {}, nullptr, 0);
}

void cActorHpCrate::imDestroyed()
{
    cGameWorldZoduzoruzi* world = getGameplayWorld();
    if (!world)
        return;
    world->destroyableDestroyed(this);
    world->healthPickup(getCrateContents(mHpCrateType), this);
    playSound(eSoundTypes::HealthPickup, mPosition);
}
