/*
 * Owns a hinge and takes it out of its physics world before freeing it, if that world still
 * exists.
 */
#include "game/actors/player/cFlap.h"

#include <BulletDynamics/ConstraintSolver/btHingeConstraint.h>

cFlap::cFlap(Zelk::PhysicsWorld* world, btHingeConstraint* hinge) : mHinge(hinge), mWorld(world) {}

cFlap::~cFlap()
{
    if (mHinge && mWorld)
        mWorld->removeConstraint(mHinge.get());
}

float cFlap::getAppliedImpulse() const
{
    return mHinge ? mHinge->getAppliedImpulse() : 0.0f;
}
