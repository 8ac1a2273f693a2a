#pragma once

#include "engine/core/random.h"
#include "engine/core/scalar.h"

/// The velocity of something that bursts upwards: a random direction, more often steep than flat, stretched along each
/// axis by `scale`.
inline Zelk::vec3 randomFountain(const Zelk::vec3& scale)
{
    const float angle = Zelk::randomFloat(0.0f, Zelk::TWO_PI);
    const float flatness = Zelk::randomFloat(); // the square of the part along the ground
    const float outwards = std::sqrt(flatness);
    return {scale.x * outwards * std::cos(angle), scale.y * std::sqrt(1.0f - flatness),
            scale.z * outwards * std::sin(angle)};
}
