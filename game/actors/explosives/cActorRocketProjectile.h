#pragma once

#include "engine/render/cRenderNodePyro.h"
#include "game/actors/explosives/cActorHomingProjectile.h"

/// Homes in with a trail of smoke. One that has flown past its target has hit it all the same.
class cActorRocketProjectile : public cActorHomingProjectile
{
public:
    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;

private:
    std::unique_ptr<Zelk::cRenderNodePyro> mSmokeTrail;
    Zelk::vec3 mPreviousWay; // to the target
};
