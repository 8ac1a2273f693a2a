/*
 * Builds a static physics box that collides with the vehicle group only and carries its owner as
 * user data.
 */
#include "game/level/objects/cCarBox.h"

#include "engine/world/cActor.h"
#include "engine/world/cGameWorld.h"

using namespace Zelk;

cCarBox::cCarBox(cActor& owner, const vec3& scaleMod, const btTransform& place)
{
    // An owner's scale of 2 and a `scaleMod` of 1.5 give 1.5.
    const vec3 edges = scaleMod * (0.5f * owner.getScale());
    const float size[] = {edges.x, edges.y, edges.z};
    mShape.init(btTransform::getIdentity(), size, /*mass*/ 0.0f);

    mBody = owner.getWorld()->mPhysicsWorld->createRigidBody(&mShape, place);
    mBody->setCollisionFiltering(eCollisionGroup::Trigger, eCollisionGroup::Vehicle);
    mBody->setUserData(&owner);
    mBody->setFriction(0.0f); // a car that runs into it slides along
}
