/*
 * Gives three floats the arithmetic of vectors, with results returned by value and operands left
 * alone, except by `+=`.
 */
#pragma once

namespace PyroParticles
{

struct CVector3
{
    float x = 0.0f, y = 0.0f, z = 0.0f;

    CVector3& operator+=(const CVector3& v) { return *this = {x + v.x, y + v.y, z + v.z}; }
};

inline CVector3 operator+(const CVector3& a, const CVector3& b)
{
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
inline CVector3 operator-(const CVector3& a, const CVector3& b)
{
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
inline CVector3 operator*(const CVector3& v, float s)
{
    return {v.x * s, v.y * s, v.z * s};
}
inline float dot(const CVector3& a, const CVector3& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
// At right angles to both: x cross y is z. Swapping the operands flips the result, and parallel
// ones give zero.
inline CVector3 cross(const CVector3& a, const CVector3& b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

} // namespace PyroParticles
