#include "game/actors/pickups/cActorResourceAnimated.h"

#include "game/actors/effects/scatter.h"

void cActorResourceAnimated::update(float dt)
{
    cActorMesh::update(dt);
    stepLootFlight(mPosition, mVelocity, dt);
    setRenderNodeTransform();
    if (mVelocity.y < 0.0f)
        removeFromWorld();
}
