#pragma once

#include <cmath>

/// The engine's vectors, rotations and matrices. 32-bit floats, angles in radians, column vectors: `A * B` applies B
/// first. The types are plain records, so arrays of them can be handed to the renderer as floats.

namespace Zelk
{

struct vec2
{
    float x = 0.0f, y = 0.0f;
};

struct vec3
{
    float x = 0.0f, y = 0.0f, z = 0.0f;

    vec3& operator+=(const vec3& v) { return *this = {x + v.x, y + v.y, z + v.z}; }
    vec3& operator-=(const vec3& v) { return *this = {x - v.x, y - v.y, z - v.z}; }
    vec3& operator*=(float s) { return *this = {x * s, y * s, z * s}; }
    bool operator==(const vec3&) const = default;
};

struct vec4
{
    float x = 0.0f, y = 0.0f, z = 0.0f, w = 0.0f;
};

inline vec2 operator+(vec2 a, vec2 b) { return {a.x + b.x, a.y + b.y}; }
inline vec2 operator-(vec2 a, vec2 b) { return {a.x - b.x, a.y - b.y}; }
inline vec2 operator*(vec2 v, float s) { return {v.x * s, v.y * s}; }
inline float dot(vec2 a, vec2 b) { return a.x * b.x + a.y * b.y; }
inline float length(vec2 v) { return std::sqrt(dot(v, v)); }

inline vec3 operator+(const vec3& a, const vec3& b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
inline vec3 operator-(const vec3& a, const vec3& b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
inline vec3 operator-(const vec3& v) { return {-v.x, -v.y, -v.z}; }
inline vec3 operator*(const vec3& v, float s) { return {v.x * s, v.y * s, v.z * s}; }
inline vec3 operator*(float s, const vec3& v) { return v * s; }
inline vec3 operator/(const vec3& v, float s) { return v * (1.0f / s); }
inline float dot(const vec3& a, const vec3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline vec3 cross(const vec3& a, const vec3& b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float length(const vec3& v) { return std::sqrt(dot(v, v)); }
inline vec3 normalized(const vec3& v) { return v / length(v); }

struct float2
{
    float v[2] = {};
};
struct float3
{
    float v[3] = {};
};
struct float4
{
    float v[4] = {};
};

/// Three angles: about X, about the vertical Y axis, about Z. The rotation is Ry * Rx * Rz.
struct ypr
{
    float x = 0.0f, y = 0.0f, z = 0.0f;
};

/// A rotation: the unit axis times sin(angle / 2), and cos(angle / 2).
struct quat
{
    float x = 0.0f, y = 0.0f, z = 0.0f, w = 1.0f;

    quat() = default;
    quat(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
    quat(const vec3& axis, float angle);       // the axis may have any length
    quat(float angleX, float angleY, float angleZ); // as `ypr`
    explicit quat(const ypr& angles) : quat(angles.x, angles.y, angles.z) {}

    void normalize();
    bool operator==(const quat&) const = default;
};

quat operator*(const quat& a, const quat& b);
vec3 operator*(const quat& q, const vec3& v);

/// Column-major: the images of the X, Y and Z axes, then the translation in elements 12 to 14.
struct matrix4
{
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    matrix4() = default;
    explicit matrix4(const quat& rotation);
    matrix4(const quat& rotation, const vec3& translation, const vec3& scale);
    explicit matrix4(const float* array) { setArray(array); }

    void setArray(const float* array);
    void getArray(float* array) const;
    void setIdentity() { *this = matrix4(); }
    void setRotation(const vec3& axis, float angle);   // the whole matrix becomes this rotation; the axis has length 1
    void setTranslation(float x, float y, float z);    // the whole matrix becomes this translation

    /// Undoes the constructor. A scale component of 0 leaves the rotation as it was.
    void decompose(quat& rotation, vec3& translation, vec3& scale) const;
    void decompose(ypr& angles, vec3& translation, vec3& scale) const;

    float determinant() const;
    matrix4 inverted() const; // the identity when there is no inverse
    matrix4 transposed() const;
};

matrix4 operator*(const matrix4& a, const matrix4& b);
vec4 operator*(const matrix4& m, const vec4& v);
vec3 operator*(const matrix4& m, const vec3& point); // divides by w

} // namespace Zelk
