#pragma once

#include "engine/core/vecmath.h"

namespace Zelk
{
class BulletRigidBody;
class cGameWorld;
} // namespace Zelk

/// Lets a body float: below the world's water level it is lifted and slowed, and its first dive splashes.
class cBuoyancy
{
public:
    /// Once a frame. Nothing for a body without mass, or in a world without terrain.
    void update(Zelk::BulletRigidBody& body, const Zelk::vec3& position, Zelk::cGameWorld* world, float dt);

private:
    bool mSplashed = false;
};
