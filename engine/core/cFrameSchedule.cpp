#include "engine/core/cFrameSchedule.h"

namespace Zelk
{

cFrameSchedule::cFrameSchedule(int flags) : mFlags(flags)
{
    cSingleton<cFrameSchedule>::mSingleton = this;
}

cFrameSchedule::~cFrameSchedule()
{
    cSingleton<cFrameSchedule>::mSingleton = nullptr;
}

void cFrameSchedule::runTasks()
{
    cTaskManager& tasks = *cSingleton<cTaskManager>::mSingleton;
    const auto addGroup = [&](bool beforeDrawing, tTask dependency) {
        const tTask group = tasks.beginAdd({}, 0, dependency);
        for (const sTask& task : mTasks)
            if (task.owner.isAlive() && (task.kind == eGameEngineTask::BeforeDraw) == beforeDrawing)
                tasks.finishAdd(tasks.beginAdd(task.body, group, 0));
        tasks.finishAdd(group);
        return group;
    };

    // One after the other: the first group is mostly empty, and then no worker is woken only to wait for it.
    const tTask beforeDraw = addGroup(true, 0);
    mPendingTasks = addGroup(false, beforeDraw);
    mTasks.clear();
    tasks.wait(beforeDraw);
}

void cFrameSchedule::waitForTasks()
{
    cSingleton<cTaskManager>::mSingleton->wait(mPendingTasks);
}

} // namespace Zelk
