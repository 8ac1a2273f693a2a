/*
 * Adds up frame time while the timer is active and the game is running, and raises an event once
 * the limit is reached.
 */
#include "game/level/logic/cActorTimer.h"

#include "engine/core/cClassInfo.h"
#include "game/level/logic/surroundings.h"

using namespace Zelk;

void cActorTimer::registerClass()
{
    using T = cActorTimer;
    cClassInfo& info = addClass();
    info.property("Timer", &T::getTimer, &T::setTimer);
    info.property("Active", &T::getActive, &T::setActive);
    info.event("TimerFinished", &T::mTimerFinishedEvent);
    info.action("activate", &T::activate);
    info.action("deactivate", &T::deactivate);
}

void cActorTimer::update(float dt)
{
    cActorVirtualObject::update(dt);
    if (!mActive || !isInRunningGame(*this))
        return;

    mElapsed += dt;
    // With a limit of 1 second and frames of 0.4, the sum reaches 1.2 in the third frame and the
    // event goes out then. A limit of 0 or less is met in the first counted frame.
    if (mElapsed < mTimer)
        return;
    mActive = false; // first: the script may start it again
    mTimerFinishedEvent.raise(mWorld);
}

void cActorTimer::setActive(bool active)
{
    mActive = active;
    mElapsed = 0.0f;
}
