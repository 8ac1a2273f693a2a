/*
 * Runs delegates on worker threads, ordered by priority and held back by dependencies, and queues
 * plain calls for the main thread. beginAdd fills a slot and puts the task's id in mPending;
 * workers and threads inside wait take it from there through processTask, run the body without the
 * mutex and give back a work item through close. The item that brings the count to zero frees the
 * slot and takes one off the parent, so completion climbs the tree. A task therefore stays open
 * until finishAdd was called for it. mMutex guards this state, while the main-thread calls have a
 * mutex of their own.
 */
#include "engine/core/cTaskManager.h"

#include "engine/core/cLogger.h"

#include <algorithm>
#include <atomic>

namespace Zelk
{

// Java's threads, and workers that nobody joined, still run while the process exits. What they touch is therefore never
// destroyed.
static std::mutex& gMainThreadMutex = *new std::mutex;
static std::vector<std::function<void()>>& gMainThreadCalls = *new std::vector<std::function<void()>>;

cTaskManager::cTaskManager(int threadCount)
{
    cSingleton<cTaskManager>::mSingleton = this;
    setCurrentThreadAsMainThread();

    constexpr size_t EXPECTED_TASKS = 128;
    mSlots.reserve(EXPECTED_TASKS);
    mFreeSlots.reserve(EXPECTED_TASKS);
    mPending.reserve(EXPECTED_TASKS);

    // With 8 hardware threads this makes 7 workers. hardware_concurrency may return 0 for unknown,
    // which gives -1 and so no worker at all; tasks then run inside wait.
    if (threadCount < 0)
        threadCount = int(std::thread::hardware_concurrency()) - 1;
    for (int i = 0; i < threadCount; i++)
        mWorkers.emplace_back(RtThreadFunction, this);
}

cTaskManager::~cTaskManager()
{
    {
        const std::lock_guard lock(mMutex);
        mShutdown = true;
        while (!mIdleWorkers.empty())
            wakeWorker();
    }
    // Joined only after the mutex is released, since a worker needs it to leave its wait and see
    // mShutdown.
    for (std::thread& worker : mWorkers)
        worker.join();
    cSingleton<cTaskManager>::mSingleton = nullptr;
}

tTask cTaskManager::beginAdd(const fastdelegate::FastDelegate0<>& body, tTask parent, tTask dependency)
{
    const std::lock_guard lock(mMutex);
    if (mFreeSlots.empty())
    {
        mFreeSlots.push_back(uint32_t(mSlots.size()));
        mSlots.emplace_back();
    }
    const uint32_t index = mFreeSlots.back();
    mFreeSlots.pop_back();

    sSlot& slot = mSlots[index];
    // A new generation makes ids from the slot's earlier use count as closed. The mask keeps it to
    // the 16 bits that fit in an id.
    slot.generation = (slot.generation + 1) & 0xffff;
    slot.body = body;
    slot.parent = isOpenLocked(parent) ? parent : 0;
    slot.dependency = dependency;
    if (body.empty() && isOpenLocked(dependency))
        slot.body = [] {}; // something has to run, and so to wait, before the task can complete
    slot.work_item_count = slot.body.empty() ? 1 : 2;
    // Higher runs first. What depends on a task of priority 0 gets -1; a child without a
    // dependency takes its parent's priority, and a lone task gets 0.
    slot.priority = dependency ? getSlot(dependency).priority - 1 : slot.parent ? getSlot(slot.parent).priority : 0;
    // Counted under the same lock that found the parent open, so the parent cannot complete before
    // this child.
    if (slot.parent)
        getSlot(slot.parent).work_item_count++;

    // Slot 0 in its first use gives 0x10001. The + 1 keeps the low half of that id from being 0,
    // which stands for no task.
    const tTask task = (index + 1) | (slot.generation << 16);
    if (!slot.body.empty())
    {
        const auto runsFirst = [this](tTask a, tTask b) {
            const int priorityA = getSlot(a).priority, priorityB = getSlot(b).priority;
            return priorityA != priorityB ? priorityA > priorityB : getIndex(a) < getIndex(b);
        };
        mPending.insert(std::upper_bound(mPending.begin(), mPending.end(), task, runsFirst), task);
        wakeWorker();
        // A thread in wait may be able to run the new task, if it belongs to the group it waits
        // for.
        mGroupChanged.notify_all();
    }
    return task;
}

void cTaskManager::finishAdd(tTask task)
{
    const std::lock_guard lock(mMutex);
    close(task);
}

bool cTaskManager::isOpen(tTask task) const
{
    const std::lock_guard lock(mMutex);
    return isOpenLocked(task);
}

void cTaskManager::wait(tTask task)
{
    std::unique_lock lock(mMutex);
    // The check and the start of the wait happen under one lock, so a completion in between cannot
    // be missed.
    while (isOpenLocked(task))
        if (!processTask(lock, task))
            mGroupChanged.wait(lock);
}

bool cTaskManager::isOpenLocked(tTask task) const
{
    if (task == 0)
        return false;
    const sSlot& slot = getSlot(task);
    return slot.generation == task >> 16 && slot.work_item_count > 0;
}

void cTaskManager::close(tTask task)
{
    sSlot& slot = getSlot(task);
    if (slot.generation != task >> 16)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Already processed??");
        return;
    }
    if (slot.work_item_count < 1)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "work_item_count is too small");
        return;
    }
    if (--slot.work_item_count > 0)
        return;

    // The slot's contents stay intact until the next beginAdd, which needs the mutex held here, so
    // slot.parent can still be read below.
    mFreeSlots.push_back(getIndex(task));
    mGroupChanged.notify_all();
    for (size_t i = 0; i < std::min(mPending.size(), mWorkers.size()); i++)
        wakeWorker(); // what depended on this task can start now
    if (slot.parent)
        close(slot.parent);
}

bool cTaskManager::processTask(std::unique_lock<std::mutex>& lock, tTask filter)
{
    const auto found = findRunnable(filter);
    if (found == mPending.end())
        return false;
    const tTask task = *found;
    mPending.erase(found);
    // A copy, because another thread may add a task while the mutex is free, and a growing mSlots
    // would move the slot. The id has already left mPending, so nobody else starts the same body.
    const fastdelegate::FastDelegate0<> body = getSlot(task).body;

    lock.unlock();
    body();
    lock.lock();
    close(task);
    return true;
}

std::vector<tTask>::const_iterator cTaskManager::findRunnable(tTask filter) const
{
    tTask blocker = 0;
    for (auto it = mPending.begin(); it != mPending.end(); ++it)
    {
        if (!needToCloseBefore(*it, filter))
            continue;
        const tTask dependency = getOpenDependency(*it);
        if (!dependency)
            return it;
        // Remembers the dependency of the first task in the group that is held back, to search
        // that one's group if nothing here can run.
        if (!blocker)
            blocker = dependency;
    }
    // The group itself waits for another one. Without workers nobody else would run that.
    return filter && blocker ? findRunnable(blocker) : mPending.end();
}

bool cTaskManager::needToCloseBefore(tTask task, tTask filter) const
{
    if (filter == 0)
        return true;
    // Climbs from the task to its root. The filter itself counts as part of its group.
    while (task && task != filter)
        task = getSlot(task).parent;
    return task;
}

tTask cTaskManager::getOpenDependency(tTask task) const
{
    // An ancestor's open dependency also holds back its children, so the whole chain is searched.
    for (; task; task = getSlot(task).parent)
        if (isOpenLocked(getSlot(task).dependency))
            return getSlot(task).dependency;
    return 0;
}

void cTaskManager::wakeWorker()
{
    if (mIdleWorkers.empty())
        return;
    mIdleWorkers.back()->notify_one();
    // Taken off the list by the waker, so that two calls in a row reach two different workers.
    mIdleWorkers.pop_back();
}

void cTaskManager::RtThreadFunction(cTaskManager* manager)
{
    // Lives on the worker's stack. Its pointer is therefore off mIdleWorkers again before the loop
    // can end.
    std::condition_variable woken;
    std::unique_lock lock(manager->mMutex);
    while (!manager->mShutdown)
    {
        if (manager->processTask(lock, 0))
            continue;
        manager->mIdleWorkers.push_back(&woken);
        woken.wait(lock);
        std::erase(manager->mIdleWorkers, &woken); // if it woke by itself
    }
}

// Every thread keeps the number it got when it first asked. The very first has 0, and is the main thread until another
// one takes its place.
static std::atomic<unsigned> gNextThreadNumber = 0;
static std::atomic<unsigned> gMainThreadNumber = 0;

static unsigned getOwnNumber()
{
    constexpr unsigned NONE = ~0u;
    static thread_local unsigned number = NONE;
    if (number == NONE)
        number = gNextThreadNumber++;
    return number;
}

unsigned cTaskManager::getThreadID()
{
    const unsigned own = getOwnNumber();
    const unsigned main = gMainThreadNumber;
    if (own == main)
        return 0;
    // If thread 5 becomes the main thread, it reports 0 and the first thread reports 5, so no two
    // threads share a number.
    return own == 0 ? main : own; // the first thread goes by the number that the new main thread has left free
}

void cTaskManager::setCurrentThreadAsMainThread()
{
    gMainThreadNumber = getOwnNumber();
}

void cTaskManager::runOnMainThread(std::function<void()> call)
{
    const std::lock_guard lock(gMainThreadMutex);
    gMainThreadCalls.push_back(std::move(call));
}

void cTaskManager::runMainThreadTasks()
{
    std::vector<std::function<void()>> calls;
    {
        const std::lock_guard lock(gMainThreadMutex);
        calls.swap(gMainThreadCalls); // what the calls queue themselves waits for the next frame
    }
    // Runs outside the lock, since a call that queues another one would otherwise lock the same
    // mutex twice.
    for (const std::function<void()>& call : calls)
        call();
}

void _checkMainThread(const char* name)
{
    if (cTaskManager::getThreadID() != 0)
        cLogger::logInternal(eLogSeverity::CodeError, "%s can be called only on main thread", name);
}

void runOnMainThread(std::function<void()> call)
{
    cTaskManager::runOnMainThread(std::move(call));
}

} // namespace Zelk
