/*
 * Hands life counters to objects and takes them back for reuse, all under one mutex, so that weak
 * references can tell a dead object from a later one.
 */
#include "engine/core/cSmartPtr.h"

#include <deque>
#include <mutex>
#include <vector>

namespace Zelk
{

namespace
{
struct sLifeCounters
{
    std::mutex mutex;
    std::deque<tLifeCounter> all; // never moves them
    std::vector<tLifeCounter*> free;
};
sLifeCounters& gLifeCounters = *new sLifeCounters; // objects still go while the process exits
} // namespace

const tLifeCounter* cWeakPtrBase::takeLifeCounter() const
{
    const std::lock_guard lock(gLifeCounters.mutex);
    if (mLifeCounter)
        return mLifeCounter; // another thread was faster
    if (gLifeCounters.free.empty())
        gLifeCounters.free.push_back(&gLifeCounters.all.emplace_back(0));
    mLifeCounter = gLifeCounters.free.back();
    gLifeCounters.free.pop_back();
    return mLifeCounter;
}

void cWeakPtrBase::returnLifeCounter()
{
    const std::lock_guard lock(gLifeCounters.mutex);
    tLifeCounter* counter = mLifeCounter.exchange(nullptr);
    // Raised before it can be reused: a reference that came at 5 now finds 6, and the next object
    // to take this counter begins at 6.
    ++*counter;
    gLifeCounters.free.push_back(counter);
}

} // namespace Zelk
