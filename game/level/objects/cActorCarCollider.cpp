#include "game/level/objects/cActorCarCollider.h"

#include "engine/core/cClassInfo.h"
#include "engine/physics/btmath.h"
#include "engine/world/cGameWorld.h"

using namespace Zelk;

void cActorCarCollider::registerClass()
{
    addClass().property("ScaleMod", &cActorCarCollider::getScaleMod, &cActorCarCollider::setScaleMod);
}

void cActorCarCollider::create(cGameWorld* world)
{
    cActor::create(world);
    recreateCollider();
    if (world->mShowLogic)
        mEditorIcon = std::make_unique<cRenderNodeModel>(world->mRenderWorld.get(), "editor/models/trigger.h3d", 0);
}

void cActorCarCollider::destroy()
{
    mBody.reset();
    mShape.reset();
    mEditorIcon.reset();
}

void cActorCarCollider::update(float dt)
{
    if (mEditorIcon)
        mEditorIcon->place(mPosition);
}

void cActorCarCollider::setPosition(const vec3& position)
{
    cActor::setPosition(position);
    if (mBody)
        mBody->setMatrix(getTransform());
}

void cActorCarCollider::setOrientation(const quat& orientation)
{
    cActor::setOrientation(orientation);
    if (mBody)
        mBody->setMatrix(getTransform());
}

void cActorCarCollider::setScale(float scale)
{
    cActor::setScale(scale);
    if (mBody && getState() == eActorState::InWorld)
        recreateCollider();
}

void cActorCarCollider::setScaleMod(const vec3& factors)
{
    mScaleMod = factors;
    if (mBody && getState() == eActorState::InWorld)
        recreateCollider();
}

void cActorCarCollider::recreateCollider()
{
    mBody.reset(); // before its shape
    const vec3 edges = mScaleMod * (0.5f * mScale);
    const float size[] = {edges.x, edges.y, edges.z};
    mShape = std::make_unique<BulletShapeBox>();
    mShape->init(btTransform::getIdentity(), size, 0.0f);

    mBody = mWorld->mPhysicsWorld->createRigidBody(mShape.get(), getTransform());
    mBody->setCollisionFiltering(eCollisionGroup::Trigger, eCollisionGroup::Vehicle);
    mBody->setUserData(static_cast<cActor*>(this));
}

btTransform cActorCarCollider::getTransform() const
{
    return btTransform(toBullet(mOrientation), toBullet(mPosition));
}
