#pragma once

#include <span>

namespace Zelk
{

/// A point of a curve that a description gives.
struct sLookupEntry
{
    float input;
    float output;
};

/// The curve's value: straight between its points, level beyond the first and the last. The inputs must rise. A curve
/// without points is 0 everywhere.
float lookupTable(std::span<const sLookupEntry> curve, float input);

} // namespace Zelk
