/*
 * Runs actions that are made of other actions. `step` turns seconds into a fraction from 0 to 1
 * and hands it to `update`; sequences, repeats and timelines turn that into a fraction for each
 * member and call its `update` directly, not its `step`. Groups and endless repeats call `step`
 * instead, as their members keep their own time. A container hands its target to a member before
 * it starts it, so that nested containers can pass it on.
 */
#include "engine/gui/guiactions.h"

#include "engine/gui/cWidget.h"

namespace Zelk
{

namespace
{

/// How far a member of a container is, when the container is at `t`. What is over gets exactly 1: a nested container
/// that got a little less would never reach its last members.
float getMemberFraction(float t, float containerDuration, float start, float duration)
{
    if (t == 1.0f || duration <= 0.0f)
        return 1.0f;
    return std::clamp((t * containerDuration - start) / duration, 0.0f, 1.0f);
}

} // namespace

bool cGuiFiniteTimeAction::step(float dt)
{
    mElapsed += dt;
    // A duration of 0 gives 1 on the first step and is never divided by. The last step gets
    // exactly 1, however far the time is over.
    const float t = mElapsed < mDuration ? mElapsed / mDuration : 1.0f;
    update(t);
    return t == 1.0f;
}

void cGuiRemove::update(float t)
{
    if (cWidget* widget = mTarget.get())
        widget->removeFromParent();
}

// Without an owner a dummy is watched in its place, so `update` needs only one test.
cGuiActionCallback::cGuiActionCallback(const tCallback& callback, const cWeakPtrBase* owner, float duration)
    : cGuiFiniteTimeAction(duration), mCallback(callback), mOwner(owner ? owner : &gDummyEventTarget)
{}

cGuiActionCallback::cGuiActionCallback(void (*callback)(cWidget*, float), float duration)
    : cGuiActionCallback(tCallback(callback), nullptr, duration)
{}

void cGuiActionCallback::update(float t)
{
    if (mOwner.isAlive())
        mCallback(mTarget.get(), t);
}

cGuiSequence::cGuiSequence(std::initializer_list<cGuiFiniteTimeAction*> actions)
{
    for (auto action = actions.begin(); action != actions.end() && *action; ++action)
        addAction(*action);
}

void cGuiSequence::addAction(cGuiFiniteTimeAction* action)
{
    mActions.push_back(action);
    // The duration is read now: a nested container must have all its members before it is added.
    mDuration += action->getDuration();
}

void cGuiSequence::start()
{
    cGuiFiniteTimeAction::start();
    mCurrent = 0;
    mCurrentStart = 0.0f;
    for (const auto& action : mActions)
        action->mTarget = mTarget;
    if (!mActions.empty())
        mActions.front()->start();
}

void cGuiSequence::update(float t)
{
    // One long frame can finish several members. With a delay of 2 s and a fade of 1 s, t = 2.5 /
    // 3 gives the delay 1, starts the fade and gives it (2.5 - 2) / 1 = 0.5.
    while (mCurrent < mActions.size())
    {
        cGuiFiniteTimeAction& action = *mActions[mCurrent];
        const float fraction = getMemberFraction(t, mDuration, mCurrentStart, action.getDuration());
        action.update(fraction);
        if (fraction < 1.0f)
            return;
        mCurrentStart += action.getDuration();
        // Started only after the last update of the one before, so it begins from the state that
        // one left.
        if (++mCurrent < mActions.size())
            mActions[mCurrent]->start();
    }
}

cGuiRepeat::cGuiRepeat(unsigned times, cGuiFiniteTimeAction* action)
    : cGuiFiniteTimeAction(action->getDuration() * float(times)), mAction(action), mTimes(times)
{}

void cGuiRepeat::start()
{
    cGuiFiniteTimeAction::start();
    mDone = 0;
    mAction->mTarget = mTarget;
    mAction->start();
}

void cGuiRepeat::update(float t)
{
    // Three runs of 2 s last 6 s. At t = 0.5 the first run gets 1, and the second is started and
    // gets (3 - 2) / 2 = 0.5.
    while (mDone < mTimes)
    {
        const float duration = mAction->getDuration();
        const float fraction = getMemberFraction(t, mDuration, duration * float(mDone), duration);
        mAction->update(fraction);
        if (fraction < 1.0f)
            return;
        if (++mDone < mTimes)
            mAction->start();
    }
}

void cGuiTimeline::add(float delay, cGuiFiniteTimeAction* action)
{
    if (delay < 0.0f)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "delay must be greater than or equal to 0");
        delay = 0.0f;
    }
    mActions.push_back({delay, action});
    // The member that ends last sets the duration, whatever the order of adding: 2 s after a delay
    // of 1 s make it at least 3 s.
    mDuration = std::max(mDuration, delay + action->getDuration());
}

void cGuiTimeline::start()
{
    cGuiFiniteTimeAction::start();
    for (sDelayedAction& entry : mActions)
    {
        entry.action->mTarget = mTarget;
        entry.state = sDelayedAction::Waiting;
    }
}

void cGuiTimeline::update(float t)
{
    for (sDelayedAction& entry : mActions)
    {
        const bool isDue = t == 1.0f || entry.delay <= t * mDuration;
        if (entry.state == sDelayedAction::Done || !isDue)
            continue;
        // A member that a long frame skips over entirely is still started and then gets its final
        // 1 in the same call.
        if (entry.state == sDelayedAction::Waiting)
            entry.action->start();
        const float fraction = getMemberFraction(t, mDuration, entry.delay, entry.action->getDuration());
        entry.action->update(fraction);
        entry.state = fraction < 1.0f ? sDelayedAction::Running : sDelayedAction::Done;
    }
}

cGuiActionGroup::cGuiActionGroup(std::initializer_list<cGuiAction*> actions)
{
    for (auto action = actions.begin(); action != actions.end() && *action; ++action)
        addAction(*action);
}

void cGuiActionGroup::start()
{
    for (const sActionInfo& info : mActions)
    {
        info.action->mTarget = mTarget;
        info.action->start();
    }
}

bool cGuiActionGroup::step(float dt)
{
    bool allDone = true;
    for (sActionInfo& info : mActions)
    {
        // No early exit: the others must get their time even when one is still running. An empty
        // group is done on its first step.
        if (!info.done)
            info.done = info.action->step(dt);
        allDone = allDone && info.done;
    }
    return allDone;
}

void cGuiRepeatForever::start()
{
    mAction->mTarget = mTarget;
    mAction->start();
}

bool cGuiRepeatForever::step(float dt)
{
    // At most one restart a step, and time beyond the end is not handed to the next run.
    if (mAction->step(dt))
        mAction->start();
    return false;
}

} // namespace Zelk
