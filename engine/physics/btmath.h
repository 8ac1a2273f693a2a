#pragma once

#include "engine/core/vecmath.h"

#include <LinearMath/btTransform.h>

/// Where the engine's math types meet Bullet's. The engine places things with its own types; whatever touches a body
/// speaks Bullet's.

inline btVector3 toBullet(const Zelk::vec3& v)
{
    return {v.x, v.y, v.z};
}

inline Zelk::vec3 toEngine(const btVector3& v)
{
    return {v.x(), v.y(), v.z()};
}

inline btQuaternion toBullet(const Zelk::quat& q)
{
    return {q.x, q.y, q.z, q.w};
}
inline Zelk::quat toEngine(const btQuaternion& q)
{
    return {q.x(), q.y(), q.z(), q.w()};
}

/// The matrix of a model that stands where a body does, at a size of its own.
inline Zelk::matrix4 toModelMatrix(const btTransform& place, const Zelk::vec3& scale)
{
    alignas(16) float elements[16];
    btTransform(place.getBasis().scaled({scale.x, scale.y, scale.z}), place.getOrigin()).getOpenGLMatrix(elements);
    return Zelk::matrix4(elements);
}
inline Zelk::matrix4 toModelMatrix(const btTransform& place, float scale = 1.0f)
{
    return toModelMatrix(place, {scale, scale, scale});
}

/// A world direction as the transform's own axes see it.
inline btVector3 btTransmul(const btTransform& transform, const btVector3& direction)
{
    return direction * transform.getBasis();
}

/// A world point in the transform's local frame.
inline btVector3 btPointToLocalSpace(const btTransform& transform, const btVector3& point)
{
    return btTransmul(transform, point - transform.getOrigin());
}

inline void btSetCol(btMatrix3x3& matrix, int column, const btVector3& v)
{
    for (int row = 0; row < 3; row++)
        matrix[row][column] = v[row];
}

/// Shortens a vector that is longer than `maxLength`.
inline void btVector3SetMaxLength(btVector3& v, float maxLength)
{
    const float length = v.length();
    if (length > maxLength)
        v *= maxLength / length;
}
