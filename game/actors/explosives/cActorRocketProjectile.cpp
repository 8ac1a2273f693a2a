#include "game/actors/explosives/cActorRocketProjectile.h"

#include "engine/world/cGameWorld.h"

using namespace Zelk;

void cActorRocketProjectile::create(cGameWorld* world)
{
    cActorHomingProjectile::create(world);
    mPreviousWay = trackTarget();

    cRenderResPyro smoke("particles/smoke.pyro");
    smoke.loadFromFile();
    cRenderResMaterial material("particle.material");
    material.loadFromFile();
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
    if (dot(way, std::exchange(mPreviousWay, way)) < 0.0f)
        finishAt(mTarget.get());
    fly(way, mSpeed * dt);

    mSmokeTrail->place(mPosition);
    mSmokeTrail->update(dt);
}
