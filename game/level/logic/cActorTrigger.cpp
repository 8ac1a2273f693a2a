/*
 * Turns the collision reports of a box into enter and leave events for the player's vehicle.
 * `handleHit` only notes that the vehicle touched the box; `update` compares this note with the
 * one from the frame before and raises an event on a change. Moving the actor moves the box, while
 * a new size means a new box.
 */
#include "game/level/logic/cActorTrigger.h"

#include "engine/core/cClassInfo.h"
#include "engine/physics/btmath.h"
#include "engine/world/cGameWorld.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/level/logic/surroundings.h"

using namespace Zelk;

static btTransform unturnedAt(const vec3& position)
{
    return btTransform(btQuaternion::getIdentity(), toBullet(position));
}

void cActorTrigger::registerClass()
{
    using T = cActorTrigger;
    cClassInfo& info = addClass();
    info.property("ScaleMod", &T::getScaleMod, &T::setScaleMod);
    info.property("OneHit", &T::getOneHit, &T::setOneHit);
    info.property("Active", &T::getActive, &T::setActive);
    info.event("Enter", &T::mEnterEvent);
    info.event("Leave", &T::mLeaveEvent);
    info.action("activate", &T::activate);
    info.action("deactivate", &T::deactivate);
}

void cActorTrigger::create(cGameWorld* world)
{
    cActor::create(world);
    recreateTrigger();
    mEditorIcon = createEditorIcon(*this, "editor/models/trigger.h3d");
}

void cActorTrigger::destroy()
{
    mBox.reset();
    mEditorIcon.reset();
}

void cActorTrigger::reset()
{
    mInside = false;
    mActive = true;
}

void cActorTrigger::update(float dt)
{
    if (mEditorIcon)
        mEditorIcon->place(mPosition);
    if (!mActive)
    {
        // Forgetting both notes means that switching off raises no leave event, and a car inside
        // at the next activation counts as entering.
        mInside = mWasInside = false;
        return;
    }
    if (mWorld->mEditMode)
        return;

    if (mInside && !mWasInside)
    {
        raiseInGame(mEnterEvent);
        // The next update then takes the inactive path, so a trigger of this kind raises no leave
        // event after its one entry.
        if (mOneHit)
            mActive = false;
    }
    else if (!mInside && mWasInside)
        raiseInGame(mLeaveEvent);
    // The note is used up here and has to be set again by a hit before the next update. With hits
    // in frames 1 and 2 but not in 3, enter is raised in 1, nothing in 2 and leave in 3.
    mWasInside = std::exchange(mInside, false);
}

void cActorTrigger::handleHit(cCollisionInfo& info, cActor* other)
{
    // The class must match exactly; an actor of a derived class is ignored.
    if (mActive && other && other->getClass() == cActorVehicle::mClassInfo)
        mInside = true;
}

void cActorTrigger::activate()
{
    mActive = true;
    mInside = mWasInside = false;
}

void cActorTrigger::deactivate()
{
    mActive = false;
    mInside = mWasInside = false;
}

void cActorTrigger::setPosition(const vec3& position)
{
    cActor::setPosition(position);
    setTriggerPos();
}

void cActorTrigger::setTriggerPos()
{
    if (mBox)
        mBox->moveTo(unturnedAt(mPosition));
}

void cActorTrigger::setScale(float scale)
{
    cActor::setScale(scale);
    // Before the actor is in the world the stored value is enough, as `create` builds the box from
    // it.
    if (mBox && getState() == eActorState::InWorld)
        recreateTrigger();
}

void cActorTrigger::setScaleMod(const vec3& factors)
{
    mScaleMod = factors;
    if (mBox && getState() == eActorState::InWorld)
        recreateTrigger();
}

void cActorTrigger::recreateTrigger()
{
    // `emplace` destroys the old box before it builds the new one, so what was set on the old one
    // is lost and `letCarThrough` is needed each time.
    mBox.emplace(*this, mScaleMod, unturnedAt(mPosition));
    mBox->letCarThrough();
}

void cActorTrigger::raiseInGame(cActorEvent& event)
{
    // Outside a running game the event is dropped, not kept for later, though `update` goes on
    // tracking the car.
    if (isInRunningGame(*this))
        event.raise(mWorld);
}
