/*
 * Sets off a blast at the actor's own place each time activate() is called. The call leaves the
 * actor's settings as they were, so it can be repeated, and they are read at that moment: a
 * changed radius or damage counts from the next blast.
 */
#include "game/actors/explosives/cActorExplosion.h"

#include "engine/core/cClassInfo.h"
#include "game/actors/explosives/charges.h"
#include "game/level/logic/surroundings.h"

using namespace Zelk;

void cActorExplosion::registerClass()
{
    using T = cActorExplosion;
    cClassInfo& info = addClass();
    info.property("Radius", &T::getRadius, &T::setRadius);
    info.property("Force", &T::getForce, &T::setForce);
    info.property("Damage", &T::getDamage, &T::setDamage);
    info.property("ExplosionSize", &T::getExplosionSize, &T::setExplosionSize)
        .editorEnum({{"Small", eExplosionParticleType::Small},
                     {"Medium", eExplosionParticleType::Normal},
                     {"Smoke", eExplosionParticleType::Smoke}});
    info.action("activate", &T::activate);
}

void cActorExplosion::activate()
{
    cGameWorldZoduzoruzi* world = getGameplayWorld(*this);
    if (!world)
        return;
    // The look is kept as an int for the property, so it has to be cast back to the enum here.
    detonate(*world, {.center = mPosition,
                      .radius = mRadius,
                      .force = mForce,
                      .damage = mDamage,
                      .look = eExplosionParticleType::Enum(mExplosionSize),
                      .scorches = false,
                      .spares = eSpared::OwnCar});
}
