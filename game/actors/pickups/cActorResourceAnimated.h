#pragma once

#include "engine/world/cActorMesh.h"

/// A model that hops up like a piece of loot and is gone at the top of its hop. Levels don't know this class.
class cActorResourceAnimated : public Zelk::cActorMesh
{
public:
    void setVelocity(const Zelk::vec3& velocity) { mVelocity = velocity; }
    void update(float dt) override;

private:
    Zelk::vec3 mVelocity;
};
