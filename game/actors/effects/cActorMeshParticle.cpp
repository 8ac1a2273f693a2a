/*
 * Draws the model at its body's transform plus an offset along the world's axes, which the body
 * never feels.
 */
#include "game/actors/effects/cActorMeshParticle.h"

#include "engine/physics/btmath.h"

void cActorMeshParticle::update(float dt)
{
    if (!mBody)
        return;
    btTransform place = mBody->getMatrix();
    stopInAbyss(place);
    place.getOrigin() += toBullet(mDrawOffset);
    if (mRenderNode)
        moveModel(*mRenderNode, toModelMatrix(place, mScale));
}
