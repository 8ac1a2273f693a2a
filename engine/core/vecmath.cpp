/*
 * Implements the larger operations on quaternions, matrices, bounding boxes, rays and colours.
 * Matrices are stored column by column, with the translation in m[12] to m[14], and are applied to
 * column vectors. Rotations are built as half-angle quaternions, and decompose leads back from a
 * matrix to a quaternion or to angles. The distance functions rest on two small helpers, one that
 * projects a point onto a segment and one that projects it onto a ray. Nothing here keeps state,
 * and a direction of the wrong length is logged but still used.
 */
#include "engine/core/vecmath.h"

#include "engine/core/cLogger.h"

#include <algorithm>

namespace Zelk
{

void detail::logNotNormalized()
{
    cLogger::logInternal(eLogSeverity::CodeError, "quaternion is assumed to be normalized");
}

quat::quat(const vec3& axis, float angle)
{
    // A quaternion holds the sine and cosine of half the angle: a half turn about Y gives (0, 1,
    // 0, 0).
    const vec3 u = std::sin(angle * 0.5f) * normalized(axis);
    *this = {u.x, u.y, u.z, std::cos(angle * 0.5f)};
}

quat::quat(float angleX, float angleY, float angleZ)
{
    const float sx = std::sin(angleX * 0.5f), cx = std::cos(angleX * 0.5f);
    const float sy = std::sin(angleY * 0.5f), cy = std::cos(angleY * 0.5f);
    const float sz = std::sin(angleZ * 0.5f), cz = std::cos(angleZ * 0.5f);
    *this = quat(0, sy, 0, cy) * quat(sx, 0, 0, cx) * quat(0, 0, sz, cz);
}

void quat::normalize()
{
    // Needs a quaternion that is not all zeros, as its length is the divisor.
    const float factor = 1.0f / std::sqrt(dot(*this, *this));
    *this = {x * factor, y * factor, z * factor, w * factor};
}

// A plain weighted sum; keeping the result at length 1 is up to the caller.
static quat blend(const quat& a, float weightA, const quat& b, float weightB)
{
    return {a.x * weightA + b.x * weightB, a.y * weightA + b.y * weightB, a.z * weightA + b.z * weightB,
            a.w * weightA + b.w * weightB};
}

quat Slerp(const quat& a, const quat& b, float t)
{
    const float cosine = dot(a, b);
    // q and -q are the same rotation, so the absolute value picks the shorter way round. The limit
    // of 1 catches rounding, for which acos would return NaN.
    const float angle = std::acos(std::min(std::abs(cosine), 1.0f));
    const float sine = std::sin(angle);
    if (sine < 1e-4f)
        return Nlerp(a, b, t); // the same this close, and nothing to divide by
    const float sign = cosine < 0.0f ? -1.0f : 1.0f;
    // For a cosine of -0.5 the angle is 60 degrees. Halfway, both weights are sin 30 / sin 60 =
    // 0.577, and b's is negated to match the shorter way.
    return blend(a, std::sin((1.0f - t) * angle) / sine, b, sign * std::sin(t * angle) / sine);
}

quat Nlerp(const quat& a, const quat& b, float t)
{
    // A negative weight for b takes the shorter way, as in Slerp. The sum is shorter than 1
    // between two different rotations, hence the normalizing.
    quat result = blend(a, 1.0f - t, b, dot(a, b) < 0.0f ? -t : t);
    result.normalize();
    return result;
}

void matrix4::setArray(const float* array)
{
    std::copy_n(array, 16, m);
}

void matrix4::getArray(float* array) const
{
    std::copy_n(m, 16, array);
}

void matrix4::setRotation(const vec3& axis, float angle)
{
    // The axis is used as it comes, unlike in the quat constructor, so it must already have length
    // 1.
    const vec3 u = std::sin(angle * 0.5f) * axis;
    *this = matrix4(quat(u.x, u.y, u.z, std::cos(angle * 0.5f)));
}

void matrix4::setTranslation(float x, float y, float z)
{
    // Discards whatever rotation or scale the matrix held before.
    setIdentity();
    m[12] = x, m[13] = y, m[14] = z;
}

static vec3 getRowLengths(const float* m)
{
    // Elements of a row lie 4 apart. The translation, at m[12] and beyond, is left out.
    return {length(vec3{m[0], m[4], m[8]}), length(vec3{m[1], m[5], m[9]}), length(vec3{m[2], m[6], m[10]})};
}

void matrix4::decompose(quat& rotation, vec3& translation, vec3& scale) const
{
    translation = {m[12], m[13], m[14]};
    scale = getRowLengths(m);
    // A row without length has no direction. The rotation keeps the value the caller gave it,
    // while translation and scale are already set.
    if (scale.x == 0.0f || scale.y == 0.0f || scale.z == 0.0f)
        return;

    const vec3 x = vec3{m[0], m[4], m[8]} / scale.x; // the rows of the pure rotation
    const vec3 y = vec3{m[1], m[5], m[9]} / scale.y;
    const vec3 z = vec3{m[2], m[6], m[10]} / scale.z;

    // Divides by the largest of the four components, since a small one drowns in rounding errors.
    if (x.x + y.y + z.z > 0.0f)
    {
        // Here s is four times w: the identity has a diagonal sum of 3, so s = 2 * sqrt(4) = 4 and
        // w = 1.
        const float s = 2.0f * std::sqrt(1.0f + x.x + y.y + z.z);
        rotation = {(z.y - y.z) / s, (x.z - z.x) / s, (y.x - x.y) / s, s / 4.0f};
    }
    else if (x.x > y.y && x.x > z.z)
    {
        // Here s is four times x. A half turn about X has the diagonal 1, -1, -1, which gives s =
        // 4 and x = 1, while w is 0 and could not be divided by.
        const float s = 2.0f * std::sqrt(1.0f + x.x - y.y - z.z);
        rotation = {s / 4.0f, (x.y + y.x) / s, (x.z + z.x) / s, (z.y - y.z) / s};
    }
    else if (y.y > z.z)
    {
        const float s = 2.0f * std::sqrt(1.0f + y.y - x.x - z.z);
        rotation = {(y.x + x.y) / s, s / 4.0f, (z.y + y.z) / s, (x.z - z.x) / s};
    }
    else
    {
        const float s = 2.0f * std::sqrt(1.0f + z.z - x.x - y.y);
        rotation = {(x.z + z.x) / s, (z.y + y.z) / s, s / 4.0f, (y.x - x.y) / s};
    }
}

void matrix4::decompose(ypr& angles, vec3& translation, vec3& scale) const
{
    translation = {m[12], m[13], m[14]};
    scale = getRowLengths(m);
    if (scale.x == 0.0f || scale.y == 0.0f || scale.z == 0.0f)
        return;
    // Lengths are never negative, so a mirrored matrix shows only in the sign of its determinant.
    // The x scale is chosen to carry it.
    if (determinant() < 0.0f)
        scale.x = -scale.x;

    const float sine = std::clamp(-m[9] / scale.z, -1.0f, 1.0f); // rounding may carry it beyond 1
    angles.x = std::asin(sine);
    // From about 87.4 degrees on, the two elements that give angles.y are close to 0 and their
    // ratio is unreliable.
    if (std::abs(sine) > 0.999f)
    {
        // Straight up or down both other angles turn about the same axis: the last one takes it all.
        angles.y = 0.0f;
        angles.z = std::atan2(-m[4] / scale.y, m[0] / scale.x);
    }
    else
    {
        angles.y = std::atan2(m[8] / scale.z, m[10] / scale.z);
        angles.z = std::atan2(m[1] / scale.x, m[5] / scale.y);
    }
}

/// The determinants of the 2x2 blocks in the first and in the last two columns, by which a 4x4 matrix is expanded.
struct sSubDeterminants
{
    explicit sSubDeterminants(const float* m)
    {
        // The pairs are ordered so that i and 5 - i together cover all four rows: {0, 1} at 0 goes
        // with {2, 3} at 5. determinant() relies on this order.
        static constexpr int ROWS[6][2] = {{0, 1}, {0, 2}, {0, 3}, {1, 2}, {1, 3}, {2, 3}};
        for (int i = 0; i < 6; i++)
        {
            const auto [r, q] = ROWS[i];
            left[i] = m[r] * m[4 + q] - m[q] * m[4 + r];
            right[i] = m[8 + r] * m[12 + q] - m[8 + q] * m[12 + r];
        }
    }

    float determinant() const
    {
        return left[0] * right[5] - left[1] * right[4] + left[2] * right[3] + left[3] * right[2] - left[4] * right[1] +
               left[5] * right[0];
    }

    float left[6], right[6];
};

float matrix4::determinant() const
{
    return sSubDeterminants(m).determinant();
}

matrix4 matrix4::inverted() const
{
    const sSubDeterminants sub(m);
    const float determinant = sub.determinant();
    // Only an exact 0 is caught. The caller gets a default matrix and no other sign of failure.
    if (determinant == 0.0f)
        return {};

    const float *l = sub.left, *r = sub.right;
    // Each entry is a signed 3x3 determinant put together from the 2x2 ones. They are already in
    // the transposed places that an inverse needs, so dividing is all that remains.
    const float cofactors[16] = {
        m[5] * r[5] - m[6] * r[4] + m[7] * r[3],     -m[1] * r[5] + m[2] * r[4] - m[3] * r[3],
        m[13] * l[5] - m[14] * l[4] + m[15] * l[3],  -m[9] * l[5] + m[10] * l[4] - m[11] * l[3],
        -m[4] * r[5] + m[6] * r[2] - m[7] * r[1],    m[0] * r[5] - m[2] * r[2] + m[3] * r[1],
        -m[12] * l[5] + m[14] * l[2] - m[15] * l[1], m[8] * l[5] - m[10] * l[2] + m[11] * l[1],
        m[4] * r[4] - m[5] * r[2] + m[7] * r[0],     -m[0] * r[4] + m[1] * r[2] - m[3] * r[0],
        m[12] * l[4] - m[13] * l[2] + m[15] * l[0],  -m[8] * l[4] + m[9] * l[2] - m[11] * l[0],
        -m[4] * r[3] + m[5] * r[1] - m[6] * r[0],    m[0] * r[3] - m[1] * r[1] + m[2] * r[0],
        -m[12] * l[3] + m[13] * l[1] - m[14] * l[0], m[8] * l[3] - m[9] * l[1] + m[10] * l[0],
    };
    matrix4 inverse;
    std::transform(cofactors, cofactors + 16, inverse.m, [=](float cofactor) { return cofactor / determinant; });
    return inverse;
}

matrix4 matrix4::transposed() const
{
    matrix4 result;
    // Swaps row and column of the index: element 1 comes from 1 % 4 * 4 + 1 / 4 = 4.
    for (int i = 0; i < 16; i++)
        result.m[i] = m[i % 4 * 4 + i / 4];
    return result;
}

vec4 operator*(const matrix4& matrix, const vec4& v)
{
    const float* m = matrix.m;
    return {m[0] * v.x + m[4] * v.y + m[8] * v.z + m[12] * v.w, m[1] * v.x + m[5] * v.y + m[9] * v.z + m[13] * v.w,
            m[2] * v.x + m[6] * v.y + m[10] * v.z + m[14] * v.w, m[3] * v.x + m[7] * v.y + m[11] * v.z + m[15] * v.w};
}

vec3 operator*(const matrix4& matrix, const vec3& point)
{
    const vec4 v = matrix * vec4{point.x, point.y, point.z, 1.0f};
    // The division matters for projections. With a bottom row of 0, 0, 0, 1 the w stays 1 and
    // changes nothing.
    return vec3{v.x, v.y, v.z} / v.w;
}

void matrix4x3::setFromFloat16Array(const float* array)
{
    // Drops the fourth element of each column, so a projection does not survive the conversion.
    for (int column = 0; column < 4; column++)
        std::copy_n(array + 4 * column, 3, m + 3 * column);
}

void matrix4x3::getFloat16Array(float* array) const
{
    // Elements 3, 7, 11 and 15 of the array are not written; the caller has to fill in the bottom
    // row.
    for (int column = 0; column < 4; column++)
        std::copy_n(m + 3 * column, 3, array + 4 * column);
}

matrix4x3 operator*(const matrix4x3& a, const matrix4x3& b)
{
    matrix4x3 product;
    for (int column = 0; column < 12; column += 3)
        for (int row = 0; row < 3; row++)
            product.m[column + row] =
                a.m[row] * b.m[column] + a.m[3 + row] * b.m[column + 1] + a.m[6 + row] * b.m[column + 2];
    // The missing bottom row counts as 0, 0, 0, 1, so only the last column picks up a's
    // translation. The product applies b first, then a.
    for (int row = 0; row < 3; row++)
        product.m[9 + row] += a.m[9 + row];
    return product;
}

void bbox::add(const vec3& otherCenter, const vec3& otherHalfExtent)
{
    // Goes by way of the corners: centre 0 with half extent 1 joined with centre 3 and half extent
    // 1 spans -1 to 4, which gives centre 1.5 and half extent 2.5. A box of size 0 still counts as
    // a point.
    const vec3 low = min(center - halfExtent, otherCenter - otherHalfExtent);
    const vec3 high = max(center + halfExtent, otherCenter + otherHalfExtent);
    center = (low + high) * 0.5f;
    halfExtent = (high - low) * 0.5f;
}

void bbox2::add(const vec3& center, const vec3& halfExtent)
{
    add(center - halfExtent);
    add(center + halfExtent);
}

void bbox2::add(const vec3& point)
{
    // The namespace has to be written out, because the members min and max hide the functions of
    // the same name.
    min = Zelk::min(min, point);
    max = Zelk::max(max, point);
}

static void checkDirection(const vec3& direction)
{
    if (std::abs(length(direction) - 1.0f) >= 0.01f)
        cLogger::logInternal(eLogSeverity::CodeError, "d must be normalized");
}

/// How far along a-b, from 0 to 1, the line is closest to the point.
template <class Vector>
static float getClosestFraction(const Vector& point, const Vector& a, const Vector& b)
{
    const Vector line = b - a;
    // For a from (0, 0) to (4, 0) and the point (1, 1) this is 4 / 16 = 0.25. A segment with
    // almost no length counts as its end a, which avoids dividing by 0.
    return length(line) < 1e-7f ? 0.0f : std::clamp(dot(point - a, line) / dot(line, line), 0.0f, 1.0f);
}

static float getDistanceToRay(const vec3& origin, const vec3& direction, const vec3& point)
{
    // A point behind the origin is measured from the origin itself. The direction must have length
    // 1 for this to be a distance.
    const float along = std::max(0.0f, dot(point - origin, direction));
    return length(origin + along * direction - point);
}

float RayPointDist(const vec3& origin, const vec3& direction, const vec3& point)
{
    checkDirection(direction);
    return getDistanceToRay(origin, direction, point);
}

float RayLineDist(const vec3& origin, const vec3& direction, const vec3& a, const vec3& b)
{
    checkDirection(direction);

    // The closest pair has an end of the ray or of the line in it, unless both are closest somewhere in between.
    const vec3 line = b - a;
    const vec3 closestToOrigin = a + getClosestFraction(origin, a, b) * line;
    float distance = std::min({length(closestToOrigin - origin), getDistanceToRay(origin, direction, a),
                               getDistanceToRay(origin, direction, b)});
    float alongRay, alongLine;
    // The two results belong to endless lines, so they count only if they lie on the ray and
    // within the segment. For parallel lines the three distances above are enough.
    if (LineLineIntersect(origin, origin + direction, a, b, alongRay, alongLine) && alongRay > 0.0f &&
        alongLine > 0.0f && alongLine < 1.0f)
        distance = std::min(distance, length(origin + alongRay * direction - a - alongLine * line));
    return distance;
}

float PointLineDist(vec2 point, vec2 a, vec2 b, vec2* closest)
{
    const vec2 nearest = a + (b - a) * getClosestFraction(point, a, b);
    if (closest)
        *closest = nearest;
    return length(point - nearest);
}

// Finds where two endless lines come closest, so it also returns true for lines that pass each
// other. mua and mub are fractions of p1-p2 and p3-p4 and may lie outside 0 to 1; on false they
// are not written.
bool LineLineIntersect(const vec3& p1, const vec3& p2, const vec3& p3, const vec3& p4, float& mua, float& mub)
{
    constexpr float EPSILON = 1e-7f;
    const auto isZero = [](const vec3& v) {
        return std::abs(v.x) < EPSILON && std::abs(v.y) < EPSILON && std::abs(v.z) < EPSILON;
    };
    const vec3 p13 = p1 - p3, p43 = p4 - p3, p21 = p2 - p1;
    if (isZero(p43) || isZero(p21))
        return false;

    const float d1343 = dot(p13, p43), d4321 = dot(p43, p21), d1321 = dot(p13, p21);
    const float d4343 = dot(p43, p43), d2121 = dot(p21, p21);
    // Becomes 0 when the lines are parallel, where no single closest pair exists.
    const float denominator = d2121 * d4343 - d4321 * d4321;
    if (std::abs(denominator) < EPSILON)
        return false;
    // For (0, 0, 0)-(1, 0, 0) and (2, -1, 3)-(2, 1, 3) the denominator is 4, mua is 8 / 4 = 2 and
    // mub is 2 / 4 = 0.5: the points (2, 0, 0) and (2, 0, 3).
    mua = (d1343 * d4321 - d1321 * d4343) / denominator;
    mub = (d1343 + d4321 * mua) / d4343;
    return true;
}

bool RayBoxTest(const vec3& origin, const vec3& direction, const vec3& boxMin, const vec3& boxMax)
{
    // The direction's length is also how far the test reaches, so it is not to be normalized by
    // the caller.
    const float reach = length(direction);
    const vec3 unit = direction / reach;
    vec3 point = origin;
    float travelled = 0.0f;

    // Carries the point into the box's slab on each axis in turn.
    for (float vec3::*const axis : {&vec3::x, &vec3::y, &vec3::z})
    {
        const float speed = unit.*axis;
        float border;
        if (point.*axis < boxMin.*axis)
        {
            // Below the slab, only a movement upwards can reach it. The small limit also keeps the
            // division by speed away from 0.
            if (speed <= 1e-6f)
                return false;
            border = boxMin.*axis;
        }
        else if (point.*axis > boxMax.*axis)
        {
            if (speed >= -1e-6f)
                return false;
            border = boxMax.*axis;
        }
        else
        {
            continue;
        }
        const float step = (border - point.*axis) / speed;
        point += step * unit;
        travelled += step;
    }
    // An origin inside the box skips all three axes and counts as a hit with nothing travelled.
    return travelled <= reach;
}

hsv rgb2hsv(const rgb& color)
{
    const auto [r, g, b] = color;
    const float high = std::max({r, g, b});
    const float delta = high - std::min({r, g, b});
    if (high <= 0.0f)
        return {0.0f, 0.0f, high};
    const float saturation = delta / high;
    if (saturation <= 1e-6f)
        return {0.0f, saturation, high};

    // The largest component picks the third of the colour circle, the other two the place in it.
    // (1, 0, 0.5) gives -0.5, so -30 degrees, which becomes 330 below.
    const float sixth = r == high ? (g - b) / delta : g == high ? 2.0f + (b - r) / delta : 4.0f + (r - g) / delta;
    const float hue = 60.0f * sixth;
    return {hue < 0.0f ? hue + 360.0f : hue, saturation, high};
}

rgb hsv2rgb(const hsv& color)
{
    const float sixth = color.h >= 360.0f ? 0.0f : color.h / 60.0f;
    const float saturation = color.s <= 0.0f ? 0.01f : color.s;
    const float v = color.v;
    // Hue 90 is 1.5 sixths: sector 1, fraction 0.5. At full saturation and value, q is 0.5 and p
    // is 0, which gives (0.5, 1, 0).
    const int sector = int(sixth);
    const float fraction = sixth - float(sector);
    const float p = v * (1.0f - saturation);
    const float q = v * (1.0f - saturation * fraction);
    const float t = v * (1.0f - saturation * (1.0f - fraction));
    switch (sector)
    {
    case 0: return {v, t, p};
    case 1: return {q, v, p};
    case 2: return {p, v, t};
    case 3: return {p, q, v};
    case 4: return {t, p, v};
    default: return {v, p, q};
    }
}

} // namespace Zelk
