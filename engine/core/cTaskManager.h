#pragma once

#include "engine/core/FastDelegate.h"
#include "engine/core/cSingleton.h"

#include <cstdint>
#include <functional>
#include <vector>

namespace Zelk
{

using tTask = uint32_t; // low half: slot index + 1, high half: the slot's generation. 0: no task

/// The engine's worker threads. Tasks form trees: a parent is complete when its body and all its children are, so one
/// `wait` covers a whole group. A thread that waits runs tasks of that group itself, so everything also works without
/// a single worker. Any thread may add, finish and wait.
class cTaskManager
{
public:
    /// `threadCount` below 0 means one worker fewer than the machine has hardware threads.
    /// The constructing thread becomes the main thread.
    explicit cTaskManager(int threadCount);
    ~cTaskManager();

    /// Creates a task that stays open at least until `finishAdd`. It starts once `dependency` is complete.
    tTask beginAdd(const fastdelegate::FastDelegate0<>& body, tTask parent, tTask dependency);
    void finishAdd(tTask task);

    bool isOpen(tTask task) const;
    void wait(tTask task);

    /// The calling thread's number; 0 is the main thread.
    unsigned getThreadID();
    /// After the shell re-created its rendering thread.
    void setCurrentThreadAsMainThread();

    /// Queues a call for the main thread's next frame. From any thread.
    void runOnMainThread(std::function<void()> call);
    /// Runs what was queued until now.
    void runMainThreadTasks();

private:
    struct sSlot
    {
        uint32_t generation = 0; // 16 bits count
        fastdelegate::FastDelegate0<> body;
        int priority = 0;
        tTask parent = 0;
        int work_item_count = 0; // the adder's hold, the body, and each open child
        tTask dependency = 0;
    };

    bool close(tTask task);
    bool processTask(tTask filter);
    bool needToCloseBefore(tTask task, tTask filter) const;
    static void RtThreadFunction(cTaskManager* manager);

    std::vector<sSlot> mSlots;
    std::vector<uint32_t> mFreeSlots;
};

/// Logs "<name> can be called only on main thread" when it is called elsewhere.
void _checkMainThread(const char* name);

/// Hands a call to the task manager's `runOnMainThread`.
void runOnMainThread(std::function<void()> call);

} // namespace Zelk
