#pragma once

#include "engine/core/cSingleton.h"

#include <cstdint>

namespace Zelk
{

/// Wall-clock time: Unix seconds for what outlives a run, microseconds for measuring.
///
/// The process's one clock can also be driven by hand, so that a run doesn't depend on the speed of the machine.
class cTimer
{
public:
    cTimer();
    ~cTimer();

    int64_t getUnixTime() const;
    int64_t getUnixDate() const { return getUnixTime(); }

    uint64_t getPC() const; // microseconds
    static double getPCDifference(uint64_t start, uint64_t end) { return double(end - start) / 1000000.0; }
    static uint64_t convertToPC(double seconds) { return uint64_t(seconds * 1000000.0); }

    /// The clock stands still at this moment, and from now on only `advanceClock` moves it.
    static void setClock(int64_t unixTime);
    /// Stops the clock if it still runs by itself, and puts it forward.
    static void advanceClock(double seconds);
    static void releaseClock();  // back to the real time
    static uint64_t getRealPC(); // even while the clock is driven

    float mFrameTime = 0.0f; // seconds; the shell's director writes it at the start of every frame
};

} // namespace Zelk
