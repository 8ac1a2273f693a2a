/*
 * Tells the time in microseconds or whole seconds, from the system clock or, while gDrivenTime is
 * not 0, from that hand-driven value, which all timers share.
 */
#include "engine/core/cTimer.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>

namespace Zelk
{

static std::atomic<int64_t> gDrivenTime = 0; // nanoseconds of Unix time; 0 while the clock runs by itself

cTimer::cTimer()
{
    cSingleton<cTimer>::mSingleton = this;
}

cTimer::~cTimer()
{
    cSingleton<cTimer>::mSingleton = nullptr;
}

int64_t cTimer::getUnixTime() const
{
    return int64_t(getPC() / 1000000);
}

uint64_t cTimer::getPC() const
{
    const int64_t driven = gDrivenTime;
    return driven ? uint64_t(driven / 1000) : getRealPC();
}

void cTimer::setClock(int64_t unixTime)
{
    // At least 1, because 0 would let the clock run by itself. setClock(0) stores 1 nanosecond,
    // which getPC rounds down to 0.
    gDrivenTime = std::max<int64_t>(unixTime * 1000000000, 1);
}

void cTimer::advanceClock(double seconds)
{
    if (!gDrivenTime)
        gDrivenTime = int64_t(getRealPC() * 1000);
    gDrivenTime += std::llround(seconds * 1e9);
}

void cTimer::releaseClock()
{
    gDrivenTime = 0;
}

uint64_t cTimer::getRealPC()
{
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return uint64_t(std::chrono::duration_cast<std::chrono::microseconds>(now).count());
}

} // namespace Zelk
