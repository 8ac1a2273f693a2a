#pragma once

#include "engine/core/FastDelegate.h"
#include "engine/core/cSingleton.h"

#include <condition_variable>
#include <cstdint>
#include <functional>
#include <mutex>
#include <thread>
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
    ~cTaskManager(); // joins the workers; tasks that did not start are dropped

    /// Creates a task that stays open at least until `finishAdd`. Neither it nor its children start before
    /// `dependency` is complete. Without a body it only holds its group together.
    tTask beginAdd(const fastdelegate::FastDelegate0<>& body, tTask parent, tTask dependency);
    void finishAdd(tTask task);

    bool isOpen(tTask task) const;
    void wait(tTask task);

    /// The calling thread's number; 0 is the main thread. Takes no lock.
    static unsigned getThreadID();
    /// After the shell re-created its rendering thread.
    static void setCurrentThreadAsMainThread();

    /// Queues a call for the main thread's next frame. From any thread.
    static void runOnMainThread(std::function<void()> call);
    /// Runs what was queued until now.
    static void runMainThreadTasks();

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

    static uint32_t getIndex(tTask task) { return (task & 0xffff) - 1; }
    sSlot& getSlot(tTask task) { return mSlots[getIndex(task)]; }
    const sSlot& getSlot(tTask task) const { return mSlots[getIndex(task)]; }

    // All of these are called with the mutex held.
    bool isOpenLocked(tTask task) const;
    void close(tTask task);                                              // one of its work items is done
    bool processTask(std::unique_lock<std::mutex>& lock, tTask filter);  // false when there was nothing to run
    std::vector<tTask>::const_iterator findRunnable(tTask filter) const; // filter 0: any task
    bool needToCloseBefore(tTask task, tTask filter) const;              // whether it belongs to the filter's group
    tTask getOpenDependency(tTask task) const;                           // its own, or one of its parents'

    void wakeWorker(); // the one that fell idle last: its caches still hold what the last frame's task worked on

    static void RtThreadFunction(cTaskManager* manager);

    mutable std::mutex mMutex;                          // guards all below
    std::vector<std::condition_variable*> mIdleWorkers; // what each waits on
    std::condition_variable mGroupChanged;              // for threads in `wait`
    std::vector<sSlot> mSlots;
    std::vector<uint32_t> mFreeSlots;
    std::vector<tTask> mPending; // those whose body has not started, in the order to run them
    std::vector<std::thread> mWorkers;
    bool mShutdown = false;
};

/// Logs "<name> can be called only on main thread" when it is called elsewhere.
void _checkMainThread(const char* name);

/// Hands a call to the task manager's `runOnMainThread`.
void runOnMainThread(std::function<void()> call);

} // namespace Zelk
