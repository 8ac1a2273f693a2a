/*
 * Ends a flight when time or range runs out, unless finishAt() was called before that.
 */
#include "game/actors/explosives/cActorProjectile.h"

#include "engine/physics/btmath.h"

using namespace Zelk;

void cActorProjectile::update(float dt)
{
    cActorMesh::update(dt);
    const bool outOfRange = mBody && length(toEngine(mBody->getMatrix().getOrigin()) - mStartPosition) > mMaxTravel;
    if (countDown(dt) || outOfRange)
        finishAt(nullptr);
}

void cActorProjectile::finishAt(cActor* hit)
{
    if (!std::exchange(mFinished, true))
        mActorHit = hit;
}

bool cActorProjectile::countDown(float dt)
{
    // Testing before subtracting lets 0 mean no limit and makes this true once: 0.01 less 0.02
    // answers true, the next call false.
    return mLifetime > 0.0f && (mLifetime -= dt) <= 0.0f;
}
