/*
 * Lets a body fly until its first contact, then either ends the flight on the actor it met or
 * starts a fuse on the ground. handleHit() only takes notes; update() removes the body and sets
 * off the blast.
 */
#include "game/actors/explosives/cActorGrenadeProjectile.h"

#include "engine/physics/btmath.h"
#include "game/actors/explosives/charges.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr float BLAST_RADIUS = 5.0f; // metres
static constexpr float BLAST_FORCE = 200.0f;

void cActorGrenadeProjectile::update(float dt)
{
    // This goes past cActorProjectile::update(), so neither range nor lifetime ends the flight in
    // the air, and the fuse is still full on landing.
    cActorMesh::update(dt);
    if (!mLanded)
        return;
    if (mBody)
        lieDown();
    // True only in the step in which the time runs out, so there is one blast.
    if (countDown(dt))
        explode();
}

void cActorGrenadeProjectile::handleHit(cCollisionInfo&, cActor* other)
{
    if (!other)
        mLanded = true;
    else if (!mLanded)
        finishAt(other);
}

void cActorGrenadeProjectile::lieDown()
{
    const vec3 at = toEngine(mBody->getMatrix().getOrigin());
    mBody.reset();
    setPosition({at.x, static_cast<cGameWorldHmap*>(mWorld)->getGroundHeight(at.x, at.y, at.z), at.z});
}

void cActorGrenadeProjectile::explode()
{
    detonate(*static_cast<cGameWorldZoduzoruzi*>(mWorld), {.center = mPosition,
                                                           .radius = BLAST_RADIUS,
                                                           .force = BLAST_FORCE,
                                                           .damage = mDamage,
                                                           .look = eExplosionParticleType::Small,
                                                           .scorches = true});
    finishAt(nullptr);
}
