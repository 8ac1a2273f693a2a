/*
 * Keeps a physics box in step with the actor. A new position or orientation moves the existing
 * box, while a new scale or factor builds another, because a size is only given at construction.
 * Setters called before the box exists just store their value, and creation picks it up.
 */
#include "game/level/objects/cActorCarCollider.h"

#include "engine/core/cClassInfo.h"
#include "engine/physics/btmath.h"
#include "game/level/logic/surroundings.h"

using namespace Zelk;

void cActorCarCollider::registerClass()
{
    addClass().property("ScaleMod", &cActorCarCollider::getScaleMod, &cActorCarCollider::setScaleMod);
}

void cActorCarCollider::create(cGameWorld* world)
{
    cActor::create(world);
    recreateCollider();
    mEditorIcon = createEditorIcon(*this, "editor/models/trigger.h3d");
}

void cActorCarCollider::destroy()
{
    mBox.reset();
    mEditorIcon.reset();
}

void cActorCarCollider::update(float dt)
{
    if (mEditorIcon)
        mEditorIcon->place(mPosition);
}

void cActorCarCollider::setPosition(const vec3& position)
{
    // The base class goes first, because getTransform reads the position from the actor.
    cActor::setPosition(position);
    if (mBox)
        mBox->moveTo(getTransform());
}

void cActorCarCollider::setOrientation(const quat& orientation)
{
    cActor::setOrientation(orientation);
    if (mBox)
        mBox->moveTo(getTransform());
}

void cActorCarCollider::setScale(float scale)
{
    cActor::setScale(scale);
    if (mBox && getState() == eActorState::InWorld)
        recreateCollider();
}

void cActorCarCollider::setScaleMod(const vec3& factors)
{
    mScaleMod = factors;
    if (mBox && getState() == eActorState::InWorld)
        recreateCollider();
}

void cActorCarCollider::recreateCollider()
{
    // An optional's emplace destroys the old box before it constructs the new one, so the two
    // never stand in each other's place.
    mBox.emplace(*this, mScaleMod, getTransform());
}

btTransform cActorCarCollider::getTransform() const
{
    return btTransform(toBullet(mOrientation), toBullet(mPosition));
}
