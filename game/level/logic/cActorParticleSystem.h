#pragma once

#include "engine/world/cActorParticle.h"
#include "game/level/objects/cComponentVirtualization.h"

/// A particle effect of a level. The script switches it on and off, it sleeps out of sight, and unless the level says
/// otherwise it leaves when it has burnt out.
class cActorParticleSystem : public Zelk::cActorParticle
{
    CLASS_DECL2(cActorParticleSystem, "cActorParticle")

public:
    cActorParticleSystem() { setRemoveOnFinish(true); }

    void create(Zelk::cGameWorld* world) override;
    void update(float dt) override;
    using cActorParticle::getComponent_;
    Zelk::cObject* getComponent_(const Zelk::cClassInfo* type) override;

    // The script's actions.
    void enableEmitting() { setEmitting(true); }
    void disableEmitting() { setEmitting(false); }

protected:
    virtual void checkVirtuality();

private:
    cComponentVirtualization mVirtualization;
};
