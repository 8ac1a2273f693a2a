#pragma once

#include "engine/core/vecmath.h"
#include "engine/physics/BulletRigidBody.h"
#include "engine/physics/BulletShape.h"

#include <memory>

namespace Zelk
{
class cActor;
}

/// An unseen, immovable box that only the player's car meets. Its contacts go to its owner, who must be in a world.
class cCarBox
{
public:
    /// The edges measure half of the owner's scale times `scaleMod`.
    cCarBox(Zelk::cActor& owner, const Zelk::vec3& scaleMod, const btTransform& place);

    void moveTo(const btTransform& place) { mBody->setMatrix(place); }
    void letCarThrough() { mBody->setTrigger(); } // its touches are still told

private:
    Zelk::BulletShapeBox mShape;
    std::unique_ptr<Zelk::BulletRigidBody> mBody;
};
