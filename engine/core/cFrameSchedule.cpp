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
    const tTask beforeDraw = tasks.beginAdd({}, 0, 0);
    mPendingTasks = tasks.beginAdd({}, 0, beforeDraw);

    for (const sTask& task : mTasks)
    {
        if (!task.owner.isAlive())
            continue;
        const tTask group = task.kind == eGameEngineTask::BeforeDraw ? beforeDraw : mPendingTasks;
        tasks.finishAdd(tasks.beginAdd(task.body, group, 0));
    }
    mTasks.clear();

    tasks.finishAdd(mPendingTasks);
    tasks.finishAdd(beforeDraw);
    tasks.wait(beforeDraw);
}

void cFrameSchedule::waitForTasks()
{
    cSingleton<cTaskManager>::mSingleton->wait(mPendingTasks);
}

} // namespace Zelk
