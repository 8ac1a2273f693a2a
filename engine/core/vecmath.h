#pragma once

#include <cmath>

/// The engine's vectors, rotations and matrices, boxes, colours, and a few distance and intersection tests. 32-bit
/// floats, angles in radians, column vectors: `A * B` applies B first. The types are plain records, so arrays of them
/// can be handed to the renderer as floats.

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

inline vec2 operator+(vec2 a, vec2 b)
{
    return {a.x + b.x, a.y + b.y};
}
inline vec2 operator-(vec2 a, vec2 b)
{
    return {a.x - b.x, a.y - b.y};
}
inline vec2 operator*(vec2 v, float s)
{
    return {v.x * s, v.y * s};
}
inline float dot(vec2 a, vec2 b)
{
    return a.x * b.x + a.y * b.y;
}
inline float length(vec2 v)
{
    return std::sqrt(dot(v, v));
}

inline vec3 operator+(const vec3& a, const vec3& b)
{
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
inline vec3 operator-(const vec3& a, const vec3& b)
{
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
inline vec3 operator-(const vec3& v)
{
    return {-v.x, -v.y, -v.z};
}
inline vec3 operator*(const vec3& v, float s)
{
    return {v.x * s, v.y * s, v.z * s};
}
inline vec3 operator*(float s, const vec3& v)
{
    return v * s;
}
inline vec3 operator/(const vec3& v, float s)
{
    return v * (1.0f / s);
}
inline float dot(const vec3& a, const vec3& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
inline vec3 cross(const vec3& a, const vec3& b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float length(const vec3& v)
{
    return std::sqrt(dot(v, v));
}
inline vec3 normalized(const vec3& v)
{
    return v / length(v);
}
inline vec3 min(const vec3& a, const vec3& b)
{
    return {std::fmin(a.x, b.x), std::fmin(a.y, b.y), std::fmin(a.z, b.z)};
}
inline vec3 max(const vec3& a, const vec3& b)
{
    return {std::fmax(a.x, b.x), std::fmax(a.y, b.y), std::fmax(a.z, b.z)};
}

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
    quat(const vec3& axis, float angle);            // the axis may have any length
    quat(float angleX, float angleY, float angleZ); // as `ypr`
    explicit quat(const ypr& angles) : quat(angles.x, angles.y, angles.z) {}

    void normalize();
    bool operator==(const quat&) const = default;
};

inline float dot(const quat& a, const quat& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}
quat operator*(const quat& a, const quat& b);
vec3 operator*(const quat& q, const vec3& v);

/// Between two rotations the shorter way round: at constant speed, or faster to compute.
quat Slerp(const quat& a, const quat& b, float t);
quat Nlerp(const quat& a, const quat& b, float t);

/// Column-major: the images of the X, Y and Z axes, then the translation in elements 12 to 14.
struct matrix4
{
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    matrix4() = default;
    explicit matrix4(const quat& rotation) : matrix4(rotation, {}, {1.0f, 1.0f, 1.0f}) {}
    matrix4(const quat& rotation, const vec3& translation, const vec3& scale); // scales first, moves last
    explicit matrix4(const float* array) { setArray(array); }

    void setArray(const float* array);
    void getArray(float* array) const;
    void setIdentity() { *this = matrix4(); }
    void setRotation(const vec3& axis, float angle); // the whole matrix becomes this rotation; the axis has length 1
    void setTranslation(float x, float y, float z);  // the whole matrix becomes this translation

    /// Undoes the constructor as long as the scale is the same on all axes; otherwise the scale is taken to come after
    /// the rotation. A scale component of 0 leaves the rotation as it was.
    void decompose(quat& rotation, vec3& translation, vec3& scale) const;
    void decompose(ypr& angles, vec3& translation, vec3& scale) const; // scale.x is negative for a mirrored matrix

    float determinant() const;
    matrix4 inverted() const; // the identity when there is no inverse
    matrix4 transposed() const;
};

matrix4 operator*(const matrix4& a, const matrix4& b);
vec4 operator*(const matrix4& m, const vec4& v);
vec3 operator*(const matrix4& m, const vec3& point); // divides by w

/// A `matrix4` without its last row, which is always 0, 0, 0, 1.
struct matrix4x3
{
    float m[12] = {1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0};

    matrix4x3() = default;
    matrix4x3(const quat& rotation, const vec3& translation, const vec3& scale);

    void setIdentity() { *this = matrix4x3(); }
    void setFromFloat16Array(const float* array);
    void getFloat16Array(float* array) const; // leaves the last row as it is
};

matrix4x3 operator*(const matrix4x3& a, const matrix4x3& b);

struct bbox
{
    vec3 center, halfExtent;

    void add(const vec3& otherCenter, const vec3& otherHalfExtent);
};

struct bbox2
{
    vec3 min, max;

    void add(const vec3& center, const vec3& halfExtent);
    void add(const vec3& point);
};

/// Distances. A ray starts at its origin and has a direction of length 1; a line ends at its two points.
float RayPointDist(const vec3& origin, const vec3& direction, const vec3& point);
float RayLineDist(const vec3& origin, const vec3& direction, const vec3& a, const vec3& b);
float PointLineDist(vec2 point, vec2 a, vec2 b, vec2* closest = nullptr);

/// Where the endless lines p1-p2 and p3-p4 come closest: at p1 + mua * (p2 - p1) and p3 + mub * (p4 - p3).
/// False for parallel lines and for lines without a length.
bool LineLineIntersect(const vec3& p1, const vec3& p2, const vec3& p3, const vec3& p4, float& mua, float& mub);

/// Whether the way from the origin to origin + direction may touch the box. Never misses a hit, but passes some rays
/// that go by a corner.
bool RayBoxTest(const vec3& origin, const vec3& direction, const vec3& boxMin, const vec3& boxMax);

struct rgb
{
    float r = 0.0f, g = 0.0f, b = 0.0f; // 0 to 1
};
struct hsv
{
    float h = 0.0f, s = 0.0f, v = 0.0f; // degrees; 0 to 1; 0 to 1
};

hsv rgb2hsv(const rgb& color);
rgb hsv2rgb(const hsv& color); // no saturation at all counts as 0.01

// What runs for every bone and node of a frame stands here, to be inlined.

namespace detail
{
[[gnu::cold]] void logNotNormalized();

using tLanes = float __attribute__((vector_size(16))); // four floats, calculated at once

/// Writes the rotation's three axes: 1 - 2(yy + zz), 2(xy + zw), 2(xz - yw) for X, and so on.
inline void setAxes(const quat& q, const vec3& scale, float* x, float* y, float* z)
{
    const tLanes lanes = {q.x, q.y, q.z, q.w};
    const tLanes twice = lanes + lanes;
    const tLanes squares = lanes * twice;                                           // xx yy zz ww, each doubled
    const tLanes mixed = lanes * __builtin_shufflevector(twice, twice, 1, 2, 0, 3); // xy yz zx
    const tLanes turned = q.w * __builtin_shufflevector(twice, twice, 2, 0, 1, 3);  // zw xw yw
    const tLanes otherSquares =
        __builtin_shufflevector(squares, squares, 1, 2, 0, 3) + __builtin_shufflevector(squares, squares, 2, 0, 1, 3);
    const tLanes diagonal = 1.0f - otherSquares, sum = mixed + turned, difference = mixed - turned;

    const float doubledLength2 = squares[0] + otherSquares[0] + squares[3];
    if (std::abs(doubledLength2 - 2.0f) >= 0.004f) // the length itself is off by a quarter of it
        logNotNormalized();

    x[0] = diagonal[0] * scale.x, x[1] = sum[0] * scale.x, x[2] = difference[2] * scale.x;
    y[0] = difference[0] * scale.y, y[1] = diagonal[1] * scale.y, y[2] = sum[1] * scale.y;
    z[0] = sum[2] * scale.z, z[1] = difference[1] * scale.z, z[2] = diagonal[2] * scale.z;
}
} // namespace detail

inline quat operator*(const quat& a, const quat& b)
{
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x,
            a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

inline vec3 operator*(const quat& q, const vec3& v)
{
    const vec3 u = {q.x, q.y, q.z};
    return 2.0f * dot(u, v) * u + (q.w * q.w - dot(u, u)) * v + 2.0f * q.w * cross(u, v);
}

inline matrix4::matrix4(const quat& rotation, const vec3& translation, const vec3& scale)
{
    detail::setAxes(rotation, scale, m, m + 4, m + 8);
    m[12] = translation.x, m[13] = translation.y, m[14] = translation.z;
}

inline matrix4x3::matrix4x3(const quat& rotation, const vec3& translation, const vec3& scale)
{
    detail::setAxes(rotation, scale, m, m + 3, m + 6);
    m[9] = translation.x, m[10] = translation.y, m[11] = translation.z;
}

inline matrix4 operator*(const matrix4& a, const matrix4& b)
{
    using tColumn __attribute__((vector_size(16), aligned(4), may_alias)) = float; // clang aligns only the name
    const tColumn* axes = reinterpret_cast<const tColumn*>(a.m);
    matrix4 product;
#pragma GCC unroll 4 // so that nothing of the identity is stored first
    for (int i = 0; i < 16; i += 4)
        reinterpret_cast<tColumn&>(product.m[i]) =
            axes[0] * b.m[i] + axes[1] * b.m[i + 1] + axes[2] * b.m[i + 2] + axes[3] * b.m[i + 3];
    return product;
}

} // namespace Zelk
