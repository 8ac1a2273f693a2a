#pragma once

#include "engine/core/vecmath.h"

#include <algorithm>
#include <numbers>

/// The small sums that every corner of a game needs: angles, values that follow others, distances on the ground.

namespace Zelk
{

inline constexpr float PI = std::numbers::pi_v<float>;
inline constexpr float TWO_PI = 2.0f * PI;
inline constexpr float HALF_PI = 0.5f * PI;

inline constexpr vec3 X_AXIS = {1.0f, 0.0f, 0.0f};
inline constexpr vec3 Y_AXIS = {0.0f, 1.0f, 0.0f}; // up
inline constexpr vec3 Z_AXIS = {0.0f, 0.0f, 1.0f};

constexpr float square(float value)
{
    return value * value;
}

/// Kept between 0 and 1.
constexpr float saturate(float value)
{
    return std::clamp(value, 0.0f, 1.0f);
}

/// `step` nearer to the goal, and never beyond it.
constexpr float moveTowards(float value, float goal, float step)
{
    return value < goal ? std::min(value + step, goal) : std::max(value - step, goal);
}

/// For numbers and vectors: `from` at 0, `to` at 1, and on beyond both.
template <class T>
constexpr T mix(const T& from, const T& to, float t)
{
    return from + (to - from) * t;
}

/// The same angle between -PI and PI.
inline float wrapAngle(float angle)
{
    return std::remainder(angle, TWO_PI);
}

/// A heading is the turn about the vertical that takes +Z to a direction.
inline float headingOf(const vec3& direction)
{
    return std::atan2(direction.x, direction.z);
}
inline vec3 directionOf(float heading)
{
    return {std::sin(heading), 0.0f, std::cos(heading)};
}

/// Without its height.
constexpr vec3 flat(const vec3& v)
{
    return {v.x, 0.0f, v.z};
}

inline float lengthSquared(const vec3& v)
{
    return dot(v, v);
}

/// Of length 1, or `fallback` for a vector too short to have a direction.
inline vec3 normalizedOr(const vec3& v, const vec3& fallback)
{
    return lengthSquared(v) > 1e-12f ? normalized(v) : fallback;
}

} // namespace Zelk
