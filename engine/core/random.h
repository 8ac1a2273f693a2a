#pragma once

#include <cstdlib>
#include <ctime>
#include <optional>

/// The game's dice. All draw from the process's one `rand`, so one seed repeats a run. Main thread only.

namespace Zelk
{

inline std::optional<unsigned> gFixedSeed; // for a run that is to be repeated

/// Makes this run differ from the last, unless its seed is fixed.
inline void seedRandom()
{
    std::srand(gFixedSeed.value_or(unsigned(std::time(nullptr))));
}

/// 0 to `count` - 1.
inline int randomInt(int count)
{
    return std::rand() % count;
}

/// Both ends included.
inline float randomFloat(float from = 0.0f, float to = 1.0f)
{
    return from + (to - from) * (float(std::rand()) / float(RAND_MAX));
}

/// From -`reach` to `reach`.
inline float randomSpread(float reach)
{
    return randomFloat(-reach, reach);
}

/// True so many times in a hundred.
inline bool randomPercent(int percent)
{
    return randomInt(100) < percent;
}

} // namespace Zelk
