#pragma once

#include "engine/core/FastDelegate.h"
#include "engine/gui/cGuiAction.h"

#include <initializer_list>
#include <vector>

/// The actions that time, order and repeat others:
///
///     widget->runAction(new cGuiSequence({new cGuiDelay(2.0f), fadeOut, new cGuiRemove}));

namespace Zelk
{

class cGuiDelay : public cGuiFiniteTimeAction
{
public:
    using cGuiFiniteTimeAction::cGuiFiniteTimeAction;
    void update(float t) override {}
};

/// Takes the widget from its parent.
class cGuiRemove : public cGuiFiniteTimeAction
{
public:
    void update(float t) override;
};

/// Calls the game with the widget and the fraction of time: once without a duration, else every frame.
class cGuiActionCallback : public cGuiFiniteTimeAction
{
public:
    using tCallback = fastdelegate::FastDelegate2<cWidget*, float>;

    cGuiActionCallback(const tCallback& callback, const cWeakPtrBase* owner, float duration = 0.0f);
    explicit cGuiActionCallback(void (*callback)(cWidget*, float), float duration = 0.0f);
    void update(float t) override;

private:
    tCallback mCallback;
    cWeakRef mOwner; // no calls without it
};

/// One action after the other. However long a frame is, none is left out.
class cGuiSequence : public cGuiFiniteTimeAction
{
public:
    cGuiSequence() = default;
    cGuiSequence(std::initializer_list<cGuiFiniteTimeAction*> actions); // a null ends the list
    void addAction(cGuiFiniteTimeAction* action);

    void start() override;
    void update(float t) override;

private:
    std::vector<shared_ptr<cGuiFiniteTimeAction>> mActions;
    size_t mCurrent = 0;
    float mCurrentStart = 0.0f; // seconds since the sequence's start
};

/// One action several times.
class cGuiRepeat : public cGuiFiniteTimeAction
{
public:
    cGuiRepeat(unsigned times, cGuiFiniteTimeAction* action);

    void start() override;
    void update(float t) override;

private:
    shared_ptr<cGuiFiniteTimeAction> mAction;
    unsigned mTimes;
    unsigned mDone = 0;
};

/// Actions that each begin after a delay of their own, and may overlap.
class cGuiTimeline : public cGuiFiniteTimeAction
{
public:
    void add(float delay, cGuiFiniteTimeAction* action);

    void start() override;
    void update(float t) override;

private:
    struct sDelayedAction
    {
        enum eState
        {
            Waiting,
            Running,
            Done,
        };

        float delay; // seconds
        shared_ptr<cGuiFiniteTimeAction> action;
        eState state = Waiting;
    };
    std::vector<sDelayedAction> mActions;
};

/// Actions of any kind side by side. Ends with the last one.
class cGuiActionGroup : public cGuiAction
{
public:
    cGuiActionGroup() = default;
    cGuiActionGroup(std::initializer_list<cGuiAction*> actions); // a null ends the list
    void addAction(cGuiAction* action) { mActions.push_back({action}); }

    void start() override;
    bool step(float dt) override;

private:
    struct sActionInfo
    {
        shared_ptr<cGuiAction> action;
        bool done = false;
    };
    std::vector<sActionInfo> mActions;
};

/// One action again and again, until it is stopped.
class cGuiRepeatForever : public cGuiAction
{
public:
    explicit cGuiRepeatForever(cGuiFiniteTimeAction* action) : mAction(action) {}

    void start() override;
    bool step(float dt) override;

private:
    shared_ptr<cGuiFiniteTimeAction> mAction;
};

} // namespace Zelk
