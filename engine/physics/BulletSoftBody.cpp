/*
 * Owns one Bullet soft body: `initRope` makes it and adds it to the world, and the destructor
 * takes it out before the pointer frees it. In a world without soft bodies the rope exists but
 * nothing simulates it.
 */
#include "engine/physics/BulletSoftBody.h"

#include "engine/physics/PhysicsWorld.h"

#include <BulletSoftBody/btSoftBodyHelpers.h>
#include <BulletSoftBody/btSoftRigidDynamicsWorld.h>

namespace Zelk
{

BulletSoftBody::BulletSoftBody(PhysicsWorld* world) : mWorld(world) {}

BulletSoftBody::~BulletSoftBody()
{
    btSoftRigidDynamicsWorld* world = mWorld->getBulletSoftBodyWorld();
    if (world && mBody)
        world->removeSoftBody(mBody.get());
}

void BulletSoftBody::initRope(const btVector3& from, const btVector3& to, int resolution, int fixedEnds, float mass)
{
    mBody.reset(btSoftBodyHelpers::CreateRope(*mWorld->getSoftBodyWorldInfo(), from, to, resolution, fixedEnds));
    mBody->setTotalMass(mass);
    if (btSoftRigidDynamicsWorld* world = mWorld->getBulletSoftBodyWorld())
        world->addSoftBody(mBody.get(), eCollisionGroup::Default, eCollisionGroup::Everything);
}

// Doesn't add the body to the world. If one is there already, the caller's pointer keeps its body.
void BulletSoftBody::setBulletBody(std::unique_ptr<btSoftBody>& body)
{
    if (!mBody)
        mBody = std::move(body);
}

} // namespace Zelk
