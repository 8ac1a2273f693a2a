/*
 * Keeps a part of the car that may be knocked off. Its box is carried into the chassis's frame,
 * where blows are tested against it; detaching gives the part a rigid body of its own, and
 * repairing removes that again.
 */
#include "game/actors/player/cPart.h"

#include "engine/physics/BulletRigidBody.h"
#include "engine/physics/BulletShape.h"
#include "game/actors/player/cFlap.h"

using namespace Zelk;

static constexpr float MASS = 5.0f; // kilograms

cPart::cPart(int mesh, bool detachable, bool deformable, std::string name)
    : mMesh(mesh), mDetachable(detachable), mDeformable(deformable), mName(std::move(name))
{}

cPart::~cPart() = default;

void cPart::setLocalMatrix(const float* matrix)
{
    mLocalMatrix.setFromOpenGLMatrix(matrix);
    // The box in the chassis's frame depends on this matrix, so it is worked out again with each
    // change; handleHit relies on it.
    mLocalBox.getTransformed(mLocalMatrix, mChassisBox.mMin, mChassisBox.mMax);
}

// Blows come in world space and are moved into the chassis's frame. One inside the box is enough,
// and a part that can't come off ignores them all.
bool cPart::handleHit(const btTransform& chassis, std::span<const sImpulseGroup* const> blows) const
{
    return mDetachable && std::ranges::any_of(blows, [&](const sImpulseGroup* blow) {
               return mChassisBox.contains(toEngine(btPointToLocalSpace(chassis, blow->position)));
           });
}

void cPart::detach(PhysicsWorld* world, const btTransform& chassis)
{
    // A part that is already loose keeps its body, so repeated calls do no harm.
    if (mBody || !mDetachable)
        return;
    const btVector3 size = toBullet(mLocalBox.mMax - mLocalBox.mMin).absolute();
    mShape = std::make_unique<BulletShapeBox>();
    mShape->init(btTransform::getIdentity(), size, MASS);
    // The body starts where the part sat on the car.
    mBody = world->createRigidBody(mShape.get(), chassis * mLocalMatrix);
    // Loose parts don't ask to collide with one another, as debris isn't in their own mask.
    mBody->setCollisionFiltering(eCollisionGroup::Debris, eCollisionGroup::Default | eCollisionGroup::Scenery);
}

void cPart::repair()
{
    mFlap.reset();
    // The body goes before the shape, which it still refers to.
    mBody.reset();
    mShape.reset();
}

void cPart::setVel(const vec3& linear, const vec3& angular)
{
    if (!mBody)
        return;
    mBody->setLinearVelocity(toBullet(linear));
    mBody->setAngularVelocity(toBullet(angular));
}

btTransform cPart::getBoneMatrix() const
{
    // While the part is attached there is no body to follow, and the result is the identity rather
    // than its place on the car.
    return mBody ? mBody->getMatrix() : btTransform::getIdentity();
}
