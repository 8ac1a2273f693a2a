#pragma once

#include <cstdint>

/// A number above -1 and up to 1 that looks random, and is always the same for one `n`.
inline float integerNoise(uint32_t n)
{
    n ^= n << 13;
    const uint32_t mixed = (n * (n * n * 60493u + 19990303u) + 1376312589u) & 0x7fffffffu;
    return float(1.0 - mixed / 1073741824.0);
}
