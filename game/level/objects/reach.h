#pragma once

#include "engine/core/scalar.h"

/// The square of the distance within which two round things count as touching. It is less than that of their radii's
/// sum: they must overlap a good deal, so nobody is caught by what has only brushed against him.
constexpr float reachSquared(float radius, float otherRadius)
{
    return Zelk::square(radius) + Zelk::square(otherRadius);
}
