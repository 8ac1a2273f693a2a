/*
 * Builds column-major matrices from translations, rotations and scales, takes them apart again,
 * and multiplies, inverts and applies them. Rotations reach a matrix through the quaternion form
 * of compose; both decompose methods undo it once decomposeScale has split off the scale.
 * Determinant and inverse share one set of 2x2 minors. fastMult43 and BoundingBox::transformed
 * work on whole columns through small vector helpers. Nothing here keeps state between calls.
 */
#include "h3d-bgfx/hbMath.h"

#include <cstring>
#include <utility>

namespace h3dBgfx
{

/// A column of a matrix, as the vector unit takes it.
using Column = float __attribute__((vector_size(16)));

// Copies instead of casting the pointer, because a Matrix4f is only aligned like a float, while a
// direct load may demand 16 bytes.
static Column getColumn(const Matrix4f& matrix, int index)
{
    Column column;
    std::memcpy(&column, matrix.x + 4 * index, sizeof(column));
    return column;
}

/// In one piece: whoever reads a column that was just written in several has to wait until they are in the cache.
static void setColumn(Matrix4f& matrix, int index, Column xyz, float w)
{
    const Column column = __builtin_shufflevector(xyz, Column{w, w, w, w}, 0, 1, 2, 7);
    std::memcpy(matrix.x + 4 * index, &column, sizeof(column));
}

Quaternion Quaternion::fromEuler(const Vec3f& degrees)
{
    const Vec3f half = degrees * (0.5f * DEG_TO_RAD);
    const Quaternion x{std::sin(half.x), 0.0f, 0.0f, std::cos(half.x)};
    const Quaternion y{0.0f, std::sin(half.y), 0.0f, std::cos(half.y)};
    const Quaternion z{0.0f, 0.0f, std::sin(half.z), std::cos(half.z)};
    return y * x * z;
}

Quaternion Quaternion::normalized() const
{
    // A quaternion of all zeros divides by 0 here and comes out as NaN.
    const float s = 1.0f / std::sqrt(x * x + y * y + z * z + w * w);
    return {x * s, y * s, z * s, w * s};
}

Quaternion operator*(const Quaternion& a, const Quaternion& b)
{
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x,
            a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

Quaternion nlerp(const Quaternion& a, const Quaternion& b, float t)
{
    // A negative cosine means that b is the farther of its two equal forms, so its weight is
    // negated. For w = 1 in a, w = -1 in b and t = 0.5 the sum is 0.5 + 0.5 = 1; without the flip
    // it would be 0, and normalized() would give NaN.
    const float cosine = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    const float s = 1.0f - t, u = cosine < 0.0f ? -t : t; // q and -q are the same rotation
    return Quaternion{s * a.x + u * b.x, s * a.y + u * b.y, s * a.z + u * b.z, s * a.w + u * b.w}.normalized();
}

Matrix4f Matrix4f::translation(const Vec3f& t)
{
    Matrix4f result;
    result.x[12] = t.x;
    result.x[13] = t.y;
    result.x[14] = t.z;
    return result;
}

Matrix4f Matrix4f::scaling(const Vec3f& s)
{
    Matrix4f result;
    result.x[0] = s.x;
    result.x[5] = s.y;
    result.x[10] = s.z;
    return result;
}

Matrix4f Matrix4f::rotation(const Quaternion& q)
{
    return compose({}, q, {1.0f, 1.0f, 1.0f});
}

Matrix4f Matrix4f::compose(const Vec3f& t, const Quaternion& q, const Vec3f& s)
{
    // Expects a unit quaternion, as nothing here normalizes it. The scale multiplies whole columns
    // because it acts before the rotation. A quarter turn about Z has z = w = 0.7071, so zz = wz =
    // 1 and the first column becomes (0, s.x, 0).
    const float x2 = q.x + q.x, y2 = q.y + q.y, z2 = q.z + q.z;
    const float xx = q.x * x2, xy = q.x * y2, xz = q.x * z2;
    const float yy = q.y * y2, yz = q.y * z2, zz = q.z * z2;
    const float wx = q.w * x2, wy = q.w * y2, wz = q.w * z2;
    return {{(1.0f - (yy + zz)) * s.x, (xy + wz) * s.x, (xz - wy) * s.x, 0.0f, //
             (xy - wz) * s.y, (1.0f - (xx + zz)) * s.y, (yz + wx) * s.y, 0.0f, //
             (xz + wy) * s.z, (yz - wx) * s.z, (1.0f - (xx + yy)) * s.z, 0.0f, //
             t.x, t.y, t.z, 1.0f}};
}

Matrix4f Matrix4f::compose(const Vec3f& t, const Vec3f& rotationDegrees, const Vec3f& s)
{
    return compose(t, Quaternion::fromEuler(rotationDegrees), s);
}

Matrix4f Matrix4f::perspective(float left, float right, float bottom, float top, float near, float far)
{
    // FLT_MAX asks for a view without a far plane. The usual terms would overflow at 2 * far, so
    // their limits for a growing far, -1 and -2 * near, are used instead.
    const bool endless = far == FLT_MAX;
    // After the division by w, which is -z, depth runs from -1 at the near plane to 1 at the far
    // one. With near 1 and far 3 the depth terms are -2 and -3, so z = -3 gives (6 - 3) / 3 = 1.
    return {{2.0f * near / (right - left), 0.0f, 0.0f, 0.0f, //
             0.0f, 2.0f * near / (top - bottom), 0.0f, 0.0f, //
             (left + right) / (right - left), (bottom + top) / (top - bottom),
             endless ? -1.0f : -(far + near) / (far - near), -1.0f, //
             0.0f, 0.0f, endless ? -2.0f * near : -2.0f * far * near / (far - near), 0.0f}};
}

Matrix4f Matrix4f::orthographic(float left, float right, float bottom, float top, float near, float far)
{
    return {{2.0f / (right - left), 0.0f, 0.0f, 0.0f, //
             0.0f, 2.0f / (top - bottom), 0.0f, 0.0f, //
             0.0f, 0.0f, -2.0f / (far - near), 0.0f,  //
             -(left + right) / (right - left), -(bottom + top) / (top - bottom), -(far + near) / (far - near), 1.0f}};
}

void Matrix4f::fastMult43(Matrix4f& destination, const Matrix4f& a, const Matrix4f& b)
{
    const Column x = getColumn(a, 0), y = getColumn(a, 1), z = getColumn(a, 2), origin = getColumn(a, 3);
    const auto turned = [&](const float* column) { return x * column[0] + y * column[1] + z * column[2]; };
    const Column right = turned(b.x), up = turned(b.x + 4), back = turned(b.x + 8);
    const Column place = turned(b.x + 12) + origin * b.x[15];
    // The bottom row is written as constants, not computed. A projection matrix would lose its
    // perspective here and has to go through operator*.
    setColumn(destination, 0, right, 0.0f);
    setColumn(destination, 1, up, 0.0f);
    setColumn(destination, 2, back, 0.0f);
    setColumn(destination, 3, place, 1.0f);
}

Vec3f Matrix4f::transformPoint(const Vec3f& p) const
{
    return transformDirection(p) + getTranslation();
}

Vec3f Matrix4f::transformDirection(const Vec3f& d) const
{
    return {x[0] * d.x + x[4] * d.y + x[8] * d.z, x[1] * d.x + x[5] * d.y + x[9] * d.z,
            x[2] * d.x + x[6] * d.y + x[10] * d.z};
}

Vec4f Matrix4f::transform(const Vec4f& v) const
{
    return {x[0] * v.x + x[4] * v.y + x[8] * v.z + x[12] * v.w, x[1] * v.x + x[5] * v.y + x[9] * v.z + x[13] * v.w,
            x[2] * v.x + x[6] * v.y + x[10] * v.z + x[14] * v.w, x[3] * v.x + x[7] * v.y + x[11] * v.z + x[15] * v.w};
}

namespace
{

/// The 2x2 determinants of the left two and of the right two columns, from which determinant and inverse are built.
struct sMinors
{
    explicit sMinors(const float* m)
        : a{m[0] * m[5] - m[1] * m[4], m[0] * m[6] - m[2] * m[4], m[0] * m[7] - m[3] * m[4],
            m[1] * m[6] - m[2] * m[5], m[1] * m[7] - m[3] * m[5], m[2] * m[7] - m[3] * m[6]},
          b{m[8] * m[13] - m[9] * m[12],  m[8] * m[14] - m[10] * m[12], m[8] * m[15] - m[11] * m[12],
            m[9] * m[14] - m[10] * m[13], m[9] * m[15] - m[11] * m[13], m[10] * m[15] - m[11] * m[14]}
    {}
    float determinant() const
    {
        // Both arrays list the row pairs as 01, 02, 03, 12, 13, 23, so a[i] meets the minor of the
        // other two rows in b[5 - i]. The pairs 02 and 13 take a minus.
        return a[0] * b[5] - a[1] * b[4] + a[2] * b[3] + a[3] * b[2] - a[4] * b[1] + a[5] * b[0];
    }

    float a[6], b[6];
};

} // namespace

float Matrix4f::determinant() const
{
    return sMinors(x).determinant();
}

Matrix4f Matrix4f::inverted() const
{
    const sMinors minors(x);
    const float determinant = minors.determinant();
    // Only an exact 0 counts as not invertible. The determinant shrinks with the cube of the
    // scale: 0.001 on all axes already gives about 1e-9, which a tolerance could refuse.
    if (determinant == 0.0f)
        return {};
    const float d = 1.0f / determinant;
    const float* a = minors.a;
    const float* b = minors.b;
    return {{(x[5] * b[5] - x[6] * b[4] + x[7] * b[3]) * d, (-x[1] * b[5] + x[2] * b[4] - x[3] * b[3]) * d,
             (x[13] * a[5] - x[14] * a[4] + x[15] * a[3]) * d, (-x[9] * a[5] + x[10] * a[4] - x[11] * a[3]) * d,
             (-x[4] * b[5] + x[6] * b[2] - x[7] * b[1]) * d, (x[0] * b[5] - x[2] * b[2] + x[3] * b[1]) * d,
             (-x[12] * a[5] + x[14] * a[2] - x[15] * a[1]) * d, (x[8] * a[5] - x[10] * a[2] + x[11] * a[1]) * d,
             (x[4] * b[4] - x[5] * b[2] + x[7] * b[0]) * d, (-x[0] * b[4] + x[1] * b[2] - x[3] * b[0]) * d,
             (x[12] * a[4] - x[13] * a[2] + x[15] * a[0]) * d, (-x[8] * a[4] + x[9] * a[2] - x[11] * a[0]) * d,
             (-x[4] * b[3] + x[5] * b[1] - x[6] * b[0]) * d, (x[0] * b[3] - x[1] * b[1] + x[2] * b[0]) * d,
             (-x[12] * a[3] + x[13] * a[1] - x[14] * a[0]) * d, (x[8] * a[3] - x[9] * a[1] + x[10] * a[0]) * d}};
}

bool Matrix4f::decomposeScale(Vec3f& s) const
{
    s = {length(Vec3f{x[0], x[1], x[2]}), length(Vec3f{x[4], x[5], x[6]}), length(Vec3f{x[8], x[9], x[10]})};
    if (s.x == 0.0f || s.y == 0.0f || s.z == 0.0f)
        return false;
    // The sign tells that an odd number of axes is mirrored, but not which. A scale of (1, -1, 1)
    // comes back as (-1, 1, 1) with a half turn about Z, which composes to the same matrix.
    if (determinant() < 0.0f)
        s.x = -s.x;
    return true;
}

void Matrix4f::decompose(Vec3f& t, Vec3f& rotationRadians, Vec3f& s) const
{
    t = getTranslation();
    if (!decomposeScale(s))
        return;
    // In the order that fromEuler uses, element 9 of a pure rotation is -sin(X).
    const float sine = -x[9] / s.z;
    // Rounding can push the sine slightly past 1, where asin would return NaN.
    rotationRadians.x = std::asin(std::fmin(std::fmax(sine, -1.0f), 1.0f));
    if (std::fabs(sine) > 0.999f)
    {
        // Straight up or down, Y and Z turn about the same axis: Z takes the whole turn.
        rotationRadians.y = 0.0f;
        rotationRadians.z = std::atan2(-x[4] / s.y, x[0] / s.x);
        return;
    }
    // Both arguments carry the factor cos(X), which is positive here and drops out of atan2. Near
    // the poles it approaches 0, hence the branch above.
    rotationRadians.y = std::atan2(x[8] / s.z, x[10] / s.z);
    rotationRadians.z = std::atan2(x[1] / s.x, x[5] / s.y);
}

void Matrix4f::decompose(Vec3f& t, Quaternion& r, Vec3f& s) const
{
    t = getTranslation();
    if (!decomposeScale(s))
        return;
    const float xx = x[0] / s.x, xy = x[1] / s.x, xz = x[2] / s.x;
    const float yx = x[4] / s.y, yy = x[5] / s.y, yz = x[6] / s.y;
    const float zx = x[8] / s.z, zy = x[9] / s.z, zz = x[10] / s.z;

    // Divide by the largest component, which is never near 0.
    const float w = xx + yy + zz + 1.0f;
    // This w is four times the square of the quaternion's w, and d is four times the chosen
    // component. The identity gives w = 4 and d = 4; a half turn about X gives w = 0 and takes the
    // next branch, where d = 4 makes x = 1.
    if (w > 1.0f)
    {
        const float d = 2.0f * std::sqrt(w);
        r = {(yz - zy) / d, (zx - xz) / d, (xy - yx) / d, d * 0.25f};
    }
    else if (xx > yy && xx > zz)
    {
        const float d = 2.0f * std::sqrt(1.0f + xx - yy - zz);
        r = {d * 0.25f, (xy + yx) / d, (zx + xz) / d, (yz - zy) / d};
    }
    else if (yy > zz)
    {
        const float d = 2.0f * std::sqrt(1.0f + yy - xx - zz);
        r = {(xy + yx) / d, d * 0.25f, (yz + zy) / d, (zx - xz) / d};
    }
    else
    {
        const float d = 2.0f * std::sqrt(1.0f + zz - xx - yy);
        r = {(zx + xz) / d, (yz + zy) / d, d * 0.25f, (xy - yx) / d};
    }
}

Matrix4f operator*(const Matrix4f& a, const Matrix4f& b)
{
    Matrix4f result;
    for (int column = 0; column < 16; column += 4)
    {
        for (int row = 0; row < 4; row++)
        {
            result.x[column + row] = a.x[row] * b.x[column] + a.x[4 + row] * b.x[column + 1] +
                                     a.x[8 + row] * b.x[column + 2] + a.x[12 + row] * b.x[column + 3];
        }
    }
    return result;
}

BoundingBox BoundingBox::transformed(const Matrix4f& m) const
{
    // Each axis of the matrix adds its smaller image to the minimum and its larger one to the maximum.
    Column low = getColumn(m, 3), high = low;
    // Spares transforming all eight corners. For a quarter turn about Z and a box from (1, 0, 0)
    // to (2, 1, 1), the X axis adds 1 and 2 to the Y range, and the Y axis adds -1 and 0 to the X
    // range.
    const auto add = [&](int axis, float from, float to) {
        const Column a = getColumn(m, axis) * from, b = getColumn(m, axis) * to;
        low += a < b ? a : b;
        high += a > b ? a : b;
    };
    add(0, min.x, max.x);
    add(1, min.y, max.y);
    add(2, min.z, max.z);
    return {{low[0], low[1], low[2]}, {high[0], high[1], high[2]}};
}

bool BoundingBox::makeUnion(const BoundingBox& other)
{
    const auto isEmpty = [](const BoundingBox& box) {
        const Vec3f size = box.max - box.min;
        return std::fabs(size.x) < 1e-6f && std::fabs(size.y) < 1e-6f && std::fabs(size.z) < 1e-6f;
    };
    // A default box lies at the origin, so merging it by minimum and maximum would stretch a box
    // from 5 to 6 down to 0. Taking over the other box counts as a change even if that one is
    // empty, too.
    if (isEmpty(*this))
    {
        *this = other;
        return true;
    }
    if (isEmpty(other))
        return false;
    const BoundingBox before = *this;
    min = h3dBgfx::min(min, other.min);
    max = h3dBgfx::max(max, other.max);
    return !(min == before.min && max == before.max);
}

Plane Plane::fromPoints(const Vec3f& a, const Vec3f& b, const Vec3f& c)
{
    // Points on one line give a NaN normal and distance, so the test for "outside" is false for
    // every point.
    const Vec3f normal = normalized(cross(b - a, c - a));
    return {normal, -dot(normal, a)};
}

} // namespace h3dBgfx
