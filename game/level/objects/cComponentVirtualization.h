#pragma once

#include "engine/core/cObject.h"
#include "engine/core/vecmath.h"

namespace Zelk
{
class BulletRigidBody;
class cActor;
class cGameWorld;
} // namespace Zelk

class cGameWorldZoduzoruzi;

/// Lets its actor fall asleep while nobody can see it. The gameplay world then keeps the actor without model and body,
/// and creates it again when it comes into view. Actors hand theirs out through `getComponent_`.
class cComponentVirtualization : public Zelk::cObject
{
    CLASS_DECL2(cComponentVirtualization, "cObject")

public:
    static cComponentVirtualization* of(Zelk::cActor& actor); // null when it has none

    /// Once a frame: puts the actor to sleep unless it is in view, near something that keeps others awake, or moving.
    /// The body may be null.
    void checkVirtuality(Zelk::cActor* actor, Zelk::cGameWorld* world, const Zelk::BulletRigidBody* body,
                         const Zelk::vec3& position) const;

    /// Puts a sleeper back into its world at once, so that what a script does to it is done in full.
    void wake(Zelk::cActor* actor);

    float mRadius = 0.0f;                           // of a sphere about the actor's position that holds all of it
    Zelk::weak_ptr<cGameWorldZoduzoruzi> mSleepsIn; // null while it is awake
};
