#pragma once

#include "engine/core/FastDelegate.h"
#include "engine/core/cSmartPtr.h"

#include <memory>
#include <vector>

namespace Zelk
{

/// Scheduler of timed calls. Each call belongs to an owner and dies with it, so objects never need to unschedule
/// themselves before they go. Main thread only.
class cEventQueue
{
public:
    using tCall = fastdelegate::FastDelegate1<float>;
    using tCallWithArgument = fastdelegate::FastDelegate2<float, cSmartPtrBase*>;

    /// Calls with the time since the last firing, once more than `interval` seconds have passed; 0 fires every round.
    void schedule(const tCall& call, const cWeakPtrBase* owner, float interval, bool once);
    void schedule(const tCallWithArgument& call, const cWeakPtrBase* owner, float interval, bool once,
                  cSmartPtrBase* argument);

    /// The same without an owner: the call stays until it has fired once or is unscheduled.
    void scheduleNonManaged(const tCall& call, float interval, bool once);
    void scheduleNonManaged(const tCallWithArgument& call, float interval, bool once, cSmartPtrBase* argument);

    /// Takes the first live call that equals the given one off the queue.
    void unSchedule(const tCall& call);
    void unSchedule(const tCallWithArgument& call);

    /// A paused call neither fires nor counts time.
    void pauseSchedules(const cWeakPtrBase* owner);
    void resumeSchedules(const cWeakPtrBase* owner);

    /// Runs what is due. Calls scheduled meanwhile wait for the next round.
    void process(float dt);

private:
    /// A round walks thousands of these, so they are small and plain.
    struct sScheduleCall
    {
        bool advance(float dt); // makes the call when it is due; false when it is over

        cWeakRef owner = {};
        tCall call = {};
        float interval = 0.0f; // seconds; 0 fires every round
        float elapsed = 0.0f;  // since the last firing
        bool once = false;
        bool paused = false;
    };

    /// A call with an argument, which is scheduled as the plain call of `fire`.
    struct sBoundCall
    {
        void fire(float elapsed);
        tCall getPlainCall() { return {this, &sBoundCall::fire}; }

        cWeakRef owner; // gone: the call is over
        tCallWithArgument call;
        shared_ptr<cSmartPtrBase> argument;
        bool once;
    };

    void setPaused(const cWeakPtrBase* owner, bool paused);

    std::vector<sScheduleCall> mCalls;
    std::vector<std::unique_ptr<sBoundCall>> mBoundCalls;
};

} // namespace Zelk
