#pragma once

#include "engine/core/cEventQueue.h"
#include "engine/core/cTaskManager.h"

#include <vector>

namespace Zelk
{

/// When a task that is registered for the frame runs.
namespace eGameEngineTask
{
enum Enum
{
    BeforeDraw = 0, // finished before the frame draws
    Physics = 1,    // overlaps the drawing, finished when the next frame begins
};
}

/// What is to happen later in the frame. This is all that the rooms below the engine know of it: they put their work
/// here, and the engine, which derives from it, says when that runs. Tools that draw without an engine have none.
class cFrameSchedule
{
public:
    enum eFlags
    {
        ThreadedTasks = 1, // without it worlds step their physics inline
    };

    /// Runs `body` in this frame, unless its owner is gone by then.
    void registerTask(eGameEngineTask::Enum kind, const cWeakPtrBase* owner, const fastdelegate::FastDelegate0<>& body)
    {
        mTasks.push_back({kind, cWeakRef(owner), body});
    }

    void waitForTasks(); // for those that overlap the drawing

    int mFlags = 0;
    cEventQueue mMainQueue;        // processed after the updates
    cEventQueue mAfterRenderQueue; // processed at the very end of the frame

protected:
    explicit cFrameSchedule(int flags);
    ~cFrameSchedule();

    void runTasks(); // on the workers; returns when those that come before the drawing are done

private:
    struct sTask
    {
        eGameEngineTask::Enum kind;
        cWeakRef owner;
        fastdelegate::FastDelegate0<> body;
    };

    tTask mPendingTasks = 0;   // the group that overlaps the drawing
    std::vector<sTask> mTasks; // for this frame only
};

} // namespace Zelk
