#include "engine/core/cEventQueue.h"

#include "engine/core/cTaskManager.h"

namespace Zelk
{

void cEventQueue::schedule(const tCall& call, const cWeakPtrBase* owner, float interval, bool once)
{
    add({.owner = cWeakRef(owner), .call = call, .interval = interval, .once = once});
}

void cEventQueue::schedule(const tCallWithArgument& call, const cWeakPtrBase* owner, float interval, bool once,
                           cSmartPtrBase* argument)
{
    add({.owner = cWeakRef(owner), .callWithArgument = call, .argument = argument, .interval = interval, .once = once});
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
    drop([&](const sScheduleCall& scheduled) { return scheduled.call == call; });
}

void cEventQueue::unSchedule(const tCallWithArgument& call)
{
    drop([&](const sScheduleCall& scheduled) { return scheduled.callWithArgument == call; });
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
        if (advance(i, dt))
            i++;
        else
            mCalls[i] = std::move(mCalls[--remaining]); // which is looked at next
    }
    mCalls.erase(mCalls.begin() + remaining, mCalls.begin() + count);
}

void cEventQueue::add(sScheduleCall scheduled)
{
    _checkMainThread("cEventQueue");
    mCalls.push_back(std::move(scheduled));
}

template <class Matches>
void cEventQueue::drop(const Matches& matches)
{
    _checkMainThread("cEventQueue");
    for (sScheduleCall& scheduled : mCalls)
    {
        if (scheduled.owner.isAlive() && matches(scheduled))
        {
            scheduled.owner.reset(); // the next round removes it; this one may be running
            return;
        }
    }
}

void cEventQueue::setPaused(const cWeakPtrBase* owner, bool paused)
{
    _checkMainThread("cEventQueue");
    for (sScheduleCall& scheduled : mCalls)
        if (scheduled.owner.get() == owner)
            scheduled.paused = paused;
}

bool cEventQueue::advance(size_t index, float dt)
{
    sScheduleCall& scheduled = mCalls[index];
    if (!scheduled.owner.isAlive())
        return false;
    if (scheduled.paused)
        return true;

    float elapsed = dt;
    if (scheduled.interval > 0.0f)
    {
        scheduled.elapsed += dt;
        if (scheduled.elapsed <= scheduled.interval)
            return true;
        elapsed = std::exchange(scheduled.elapsed, 0.0f);
    }

    // The call may schedule others, which moves the array: nothing in it is touched from here on.
    const bool once = scheduled.once;
    if (const tCall call = scheduled.call)
    {
        call(elapsed);
    }
    else
    {
        const tCallWithArgument callWithArgument = scheduled.callWithArgument;
        const shared_ptr<cSmartPtrBase> argument = scheduled.argument;
        callWithArgument(elapsed, argument.get());
    }
    return !once;
}

} // namespace Zelk
