/*
 * Gives a projectile's body its collision rules and its launch, and ends the flight on contact,
 * save with deformable destroyables.
 */
#include "game/actors/explosives/cActorSlowProjectile.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/btmath.h"
#include "game/level/objects/cActorDestroyable.h"

using namespace Zelk;

static constexpr float SWEEP_FROM = 0.1f, SWEPT_RADIUS = 0.2f; // metres: it must not slip through the ground

void cActorSlowProjectile::create(cGameWorld* world)
{
    cActorProjectile::create(world);
    if (!mBody)
        return;
    mBody->setCCDParams(SWEEP_FROM, SWEPT_RADIUS);
    mBody->setCollisionFiltering(eCollisionGroup::Projectile, eCollisionGroup::Vehicle | eCollisionGroup::Scenery);
}

void cActorSlowProjectile::handleHit(cCollisionInfo&, cActor* other)
{
    // With no actor the cast gives null as well, and the flight ends on none.
    const auto* destroyable = dynamic_cast<cActorDestroyable*>(other);
    if (!destroyable || !destroyable->getDeformable())
        finishAt(other);
}

void cActorSlowProjectile::setGravity(const vec3& gravity)
{
    if (mBody)
        mBody->setGravity(toBullet(gravity));
}

void cActorSlowProjectile::launch(const vec3& velocity)
{
    if (!mBody)
        return;
    mBody->setLinearVelocity(toBullet(velocity));
    // Bullet doesn't move a sleeping body, even one that has been given a velocity.
    mBody->wake();
}
