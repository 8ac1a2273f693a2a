#include "engine/core/cTimer.h"

#include <chrono>

namespace Zelk
{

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
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return uint64_t(std::chrono::duration_cast<std::chrono::microseconds>(now).count());
}

} // namespace Zelk
