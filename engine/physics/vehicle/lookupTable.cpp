/*
 * Evaluates a curve by a linear search for the segment around the input.
 */
#include "engine/physics/vehicle/lookupTable.h"

namespace Zelk
{

float lookupTable(std::span<const sLookupEntry> curve, float input)
{
    if (curve.empty())
        return 0.0f;
    if (input <= curve.front().input)
        return curve.front().output;
    for (size_t i = 1; i < curve.size(); i++)
    {
        const sLookupEntry& a = curve[i - 1];
        const sLookupEntry& b = curve[i];
        // Between (1000, 100) and (3000, 200), an input of 2000 gives 150.
        if (input < b.input)
            return a.output + (b.output - a.output) * (input - a.input) / (b.input - a.input);
    }
    return curve.back().output;
}

} // namespace Zelk
