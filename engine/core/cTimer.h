#pragma once

#include "engine/core/cSingleton.h"

#include <cstdint>

namespace Zelk
{

/// Wall-clock time: Unix seconds for what outlives a run, microseconds for measuring.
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

    float mFrameTime = 0.0f; // seconds; the shell's director writes it at the start of every frame
};

} // namespace Zelk
