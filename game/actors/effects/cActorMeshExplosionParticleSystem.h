#pragma once

#include "engine/world/cActor.h"
#include "game/actors/effects/eExplosionParticleType.h"
#include "game/level/objects/cComponentVirtualization.h"

#include <memory>

namespace Zelk
{
class cRenderNodeModel;
}
class cMeshExplosionParticleSystem;

/// An explosion or a fire in the world: only the sight of it, which hurts nobody. It begins when the actor is first
/// created, and waits while the actor sleeps. In the editor it repeats.
class cActorMeshExplosionParticleSystem : public Zelk::cActor
{
    CLASS_DECL2(cActorMeshExplosionParticleSystem, "cActor")

public:
    cActorMeshExplosionParticleSystem();
    ~cActorMeshExplosionParticleSystem() override;

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;

    bool hasRenderNode(const Zelk::cRenderNode* node) const override;
    using cActor::getComponent_;
    Zelk::cObject* getComponent_(const Zelk::cClassInfo* type) override;

    eExplosionParticleType::Enum mExplosionType = eExplosionParticleType::Normal; // before `create`
    bool mEmitting = true;                                                        // continuous smoke
    bool mRemoveOnFinish = true;

private:
    void checkVirtuality();
    void begin();

    cComponentVirtualization mVirtualization;
    std::unique_ptr<cMeshExplosionParticleSystem> mSystem;
    std::unique_ptr<Zelk::cRenderNodeModel> mEditorCube;
};
