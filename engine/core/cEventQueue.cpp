/*
 * Keeps timed calls in one flat list and fires those that are due, round by round. A call with an
 * argument lives in a second list, and its `fire` is timed in the first like a plain call.
 * Unscheduling only clears an entry's owner; entries are erased at the end of `process`, so a
 * running call may change the schedule.
 */
#include "engine/core/cEventQueue.h"

#include "engine/core/cTaskManager.h"

namespace Zelk
{

inline bool cEventQueue::sScheduleCall::advance(float dt)
{
    if (paused)
        return true;
    if (interval > 0.0f)
    {
        // With an interval of 1 and rounds of 0.4 the sum goes 0.4, 0.8, 1.2: the call fires in
        // the third round, is given 1.2 and counts from 0 again, so the extra 0.2 is not carried
        // over.
        elapsed += dt;
        if (elapsed <= interval)
            return true;
        dt = std::exchange(elapsed, 0.0f);
    }
    // The call may schedule others, which moves this one: nothing of it is touched from here on.
    const bool goesOn = !once;
    call(dt);
    return goesOn;
}

void cEventQueue::sBoundCall::fire(float elapsed)
{
    call(elapsed, argument.get());
    if (once)
        owner = {}; // not before: a call that unschedules itself must not hit its equal
}

void cEventQueue::schedule(const tCall& call, const cWeakPtrBase* owner, float interval, bool once)
{
    _checkMainThread("cEventQueue");
    // A null owner makes a reference that is never alive, so the next round drops such a call
    // unfired.
    mCalls.push_back({.owner = cWeakRef(owner), .call = call, .interval = interval, .once = once});
}

void cEventQueue::schedule(const tCallWithArgument& call, const cWeakPtrBase* owner, float interval, bool once,
                           cSmartPtrBase* argument)
{
    // Each gets an allocation of its own because the plain call holds its address, which must stay
    // valid while the vector grows.
    mBoundCalls.emplace_back(new sBoundCall{cWeakRef(owner), call, argument, once});
    schedule(mBoundCalls.back()->getPlainCall(), owner, interval, once);
}

void cEventQueue::scheduleNonManaged(const tCall& call, float interval, bool once)
{
    schedule(call, &gDummyEventTarget, interval, once);
}

void cEventQueue::scheduleNonManaged(const tCallWithArgument& call, float interval, bool once, cSmartPtrBase* argument)
{
    schedule(call, &gDummyEventTarget, interval, once, argument);
}

void cEventQueue::unSchedule(const tCall& call)
{
    _checkMainThread("cEventQueue");
    for (sScheduleCall& scheduled : mCalls)
    {
        if (scheduled.owner.isAlive() && scheduled.call == call)
        {
            scheduled.owner = {}; // the next round removes it; this one may be running
            return;
        }
    }
}

void cEventQueue::unSchedule(const tCallWithArgument& call)
{
    for (const auto& bound : mBoundCalls)
    {
        if (bound->owner.isAlive() && bound->call == call)
        {
            bound->owner = {};
            // The plain call is bound to this one object, so it finds the right entry even among
            // equal calls.
            unSchedule(bound->getPlainCall());
            return;
        }
    }
}

void cEventQueue::pauseSchedules(const cWeakPtrBase* owner)
{
    setPaused(owner, true);
}

void cEventQueue::resumeSchedules(const cWeakPtrBase* owner)
{
    setPaused(owner, false);
}

void cEventQueue::process(float dt)
{
    _checkMainThread("cEventQueue");
    const size_t count = mCalls.size();
    size_t remaining = count;
    for (size_t i = 0; i < remaining;)
    {
        if (mCalls[i].owner.isAlive() && mCalls[i].advance(dt))
        {
            i++;
            continue;
        }
        // The last one that still lives takes the place, and is looked at next.
        do
            remaining--;
        while (remaining > i && !mCalls[remaining].owner.isAlive());
        // With A, a dead B and C, C is copied to index 1 and everything from index 2 up to the old
        // count is erased. The order of the calls is therefore not kept.
        mCalls[i] = mCalls[remaining];
    }
    mCalls.erase(mCalls.begin() + remaining, mCalls.begin() + count);
    std::erase_if(mBoundCalls, [](const auto& bound) { return !bound->owner.isAlive(); });
}

void cEventQueue::setPaused(const cWeakPtrBase* owner, bool paused)
{
    _checkMainThread("cEventQueue");
    const cWeakRef wanted(owner);
    // Marks only the entries that exist now: a call scheduled later for the same owner starts
    // unpaused.
    for (sScheduleCall& scheduled : mCalls)
        if (scheduled.owner == wanted)
            scheduled.paused = paused;
}

} // namespace Zelk
