#pragma once

#include "engine/core/cTimer.h"

#include <cstdlib>

inline constexpr int64_t DAY = 86400; // seconds

/// In seconds, by the device's clock, which the player can set.
inline int64_t getUnixTime()
{
    return cSingleton<Zelk::cTimer>::mSingleton->getUnixTime();
}

/// Whether so many seconds lie between then and now. Either way round, or a clock that was once years ahead would have
/// everybody wait for them.
inline bool hasElapsed(int64_t since, int64_t seconds)
{
    return std::abs(getUnixTime() - since) >= seconds;
}
