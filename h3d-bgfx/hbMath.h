#pragma once

#include <algorithm>
#include <cfloat>
#include <cmath>

/// The renderer's vectors, rotations, matrices and boxes: plain records of 32-bit floats, so that arrays of them go to
/// files and to the GPU as they are. Vectors are columns: `A * B` applies B first.

namespace h3dBgfx
{

constexpr float DEG_TO_RAD = 0.017453292f;
constexpr float RAD_TO_DEG = 57.29578f;

struct Vec3f
{
    float x = 0.0f, y = 0.0f, z = 0.0f;

    Vec3f& operator+=(const Vec3f& v) { return *this = {x + v.x, y + v.y, z + v.z}; }
    Vec3f& operator-=(const Vec3f& v) { return *this = {x - v.x, y - v.y, z - v.z}; }
    Vec3f& operator*=(float s) { return *this = {x * s, y * s, z * s}; }
    bool operator==(const Vec3f&) const = default;
};

inline Vec3f operator+(const Vec3f& a, const Vec3f& b)
{
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
inline Vec3f operator-(const Vec3f& a, const Vec3f& b)
{
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
inline Vec3f operator-(const Vec3f& v)
{
    return {-v.x, -v.y, -v.z};
}
inline Vec3f operator*(const Vec3f& v, float s)
{
    return {v.x * s, v.y * s, v.z * s};
}
inline Vec3f operator*(float s, const Vec3f& v)
{
    return v * s;
}
inline float dot(const Vec3f& a, const Vec3f& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
inline Vec3f cross(const Vec3f& a, const Vec3f& b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float length(const Vec3f& v)
{
    return std::sqrt(dot(v, v));
}
inline Vec3f normalized(const Vec3f& v)
{
    return v * (1.0f / length(v));
} // NaN for a zero vector
inline Vec3f min(const Vec3f& a, const Vec3f& b)
{
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}
inline Vec3f max(const Vec3f& a, const Vec3f& b)
{
    return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}

struct Vec4f
{
    float x = 0.0f, y = 0.0f, z = 0.0f, w = 0.0f;
};

/// A rotation: the unit axis times sin(angle / 2), and cos(angle / 2).
struct Quaternion
{
    float x = 0.0f, y = 0.0f, z = 0.0f, w = 1.0f;

    /// Rotates about Z first, then X, then Y.
    static Quaternion fromEuler(const Vec3f& degrees);

    Quaternion inverted() const { return {-x, -y, -z, w}; } // of a unit quaternion
    Quaternion normalized() const;
};

Quaternion operator*(const Quaternion& a, const Quaternion& b);

/// Blends from a to b along the shorter way, at a speed that is close enough to even between neighbouring key frames.
Quaternion nlerp(const Quaternion& a, const Quaternion& b, float t);

/// Column-major: the images of the X, Y and Z axes, then the translation in elements 12 to 14.
struct Matrix4f
{
    float x[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix4f translation(const Vec3f& t);
    static Matrix4f scaling(const Vec3f& s);
    static Matrix4f rotation(const Quaternion& q);
    static Matrix4f compose(const Vec3f& t, const Quaternion& r, const Vec3f& s); // t * r * s
    static Matrix4f compose(const Vec3f& t, const Vec3f& rotationDegrees, const Vec3f& s);
    static Matrix4f perspective(float left, float right, float bottom, float top, float near, float far);
    static Matrix4f orthographic(float left, float right, float bottom, float top, float near, float far);

    /// a * b for matrices whose bottom row is (0, 0, 0, 1), as nearly all are. The destination may not be a or b.
    static void fastMult43(Matrix4f& destination, const Matrix4f& a, const Matrix4f& b);

    Vec3f getTranslation() const { return {x[12], x[13], x[14]}; }
    Vec3f transformPoint(const Vec3f& p) const;     // without the division by w
    Vec3f transformDirection(const Vec3f& d) const; // without the translation
    Vec4f transform(const Vec4f& v) const;

    float determinant() const;
    Matrix4f inverted() const; // the identity when there is no inverse

    /// Undo `compose`. A mirrored matrix gets a negative X scale. A scale of 0 leaves the rotation untouched.
    void decompose(Vec3f& t, Vec3f& rotationRadians, Vec3f& s) const;
    void decompose(Vec3f& t, Quaternion& r, Vec3f& s) const;

private:
    bool decomposeScale(Vec3f& s) const;
};

Matrix4f operator*(const Matrix4f& a, const Matrix4f& b);

struct BoundingBox
{
    Vec3f min, max;

    /// Never culled: every plane test on it overflows to "inside".
    static constexpr BoundingBox infinite() { return {{-FLT_MAX, -FLT_MAX, -FLT_MAX}, {FLT_MAX, FLT_MAX, FLT_MAX}}; }

    BoundingBox transformed(const Matrix4f& m) const; // the axis-aligned box around the transformed box

    /// Widens this box to hold the other one, too; a box without any extent counts as empty. Tells whether it changed.
    bool makeUnion(const BoundingBox& other);
};

/// A point p lies outside when dot(normal, p) + distance > 0. Always test for "outside" this way and never for its
/// opposite: planes and boxes without an end hold infinities, and a comparison with the resulting NaN must not cull.
struct Plane
{
    Vec3f normal;
    float distance = 0.0f;

    /// Through three points; the normal is (b - a) x (c - a).
    static Plane fromPoints(const Vec3f& a, const Vec3f& b, const Vec3f& c);

    float distanceTo(const Vec3f& p) const { return dot(normal, p) + distance; }
};

} // namespace h3dBgfx
