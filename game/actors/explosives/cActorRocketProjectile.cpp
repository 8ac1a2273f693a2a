/*
 * Moves towards the target by setting the position itself, with no limit of time or range, and
 * pulls a smoke trail along.
 */
#include "game/actors/explosives/cActorRocketProjectile.h"

#include "engine/render/loadResource.h"
#include "engine/world/cGameWorld.h"

using namespace Zelk;

void cActorRocketProjectile::create(cGameWorld* world)
{
    cActorHomingProjectile::create(world);
    mPreviousWay = trackTarget();

    const auto smoke = loadResource<cRenderResPyro>("particles/smoke.pyro");
    const auto material = loadResource<cRenderResMaterial>("particle.material");
    mSmokeTrail = std::make_unique<cRenderNodePyro>(world->mRenderWorld.get(), smoke, "", material);
    mSmokeTrail->place(mPosition);
    mSmokeTrail->setEmitting(true);
}

void cActorRocketProjectile::destroy()
{
    mSmokeTrail.reset();
    cActorHomingProjectile::destroy();
}

void cActorRocketProjectile::update(float dt)
{
    const vec3 way = trackTarget();
    // A way that has turned round since the last update means the target was passed: from 2 metres
    // ahead to 1 behind, the product is -2. A long step could otherwise jump over the 1 metre
    // within which fly() counts a hit.
    if (dot(way, std::exchange(mPreviousWay, way)) < 0.0f)
        finishAt(mTarget.get());
    fly(way, mSpeed * dt);

    mSmokeTrail->place(mPosition);
    mSmokeTrail->update(dt);
}
