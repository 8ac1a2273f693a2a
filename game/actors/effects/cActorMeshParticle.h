#pragma once

#include "engine/world/cActorMesh.h"

/// A mesh actor whose model may be drawn beside its body. No effect of the game needs that yet.
class cActorMeshParticle : public Zelk::cActorMesh
{
public:
    void update(float dt) override;

    Zelk::vec3 mDrawOffset;
};
