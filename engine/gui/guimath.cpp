/*
 * Vector, rectangle and transform arithmetic for the GUI. The rectangle functions treat x and y
 * separately and expect sizes that are not negative.
 */
#include "engine/gui/guimath.h"

#include <algorithm>

namespace Zelk
{

namespace
{

// Stopping at 0 keeps the sign from flipping: 3 dampened by 5 gives 0, not -2. `amount` must not
// be negative.
float dampened(float value, float amount)
{
    return value > 0.0f ? std::max(value - amount, 0.0f) : std::min(value + amount, 0.0f);
}

sGuiVec2 nearestPoint(const sGuiRectangle& area, const sGuiVec2& point)
{
    return {std::max(area.x, std::min(point.x, area.x + area.width)),
            std::max(area.y, std::min(point.y, area.y + area.height))};
}

} // namespace

float sGuiVec2::distanceSquared(const sGuiVec2& other) const
{
    const sGuiVec2 d = *this - other;
    return d.x * d.x + d.y * d.y;
}

float sGuiVec2::normalize()
{
    const float squared = x * x + y * y;
    // Compared with the squared length, so the limit is a length of 0.001.
    if (squared <= 1e-6f)
        return 0.0f;
    const float before = std::sqrt(squared);
    x /= before;
    y /= before;
    return before;
}

void sGuiVec2::dampen(float amount)
{
    x = dampened(x, amount);
    y = dampened(y, amount);
}

bool Overlaps(const sGuiRectangle& a, const sGuiRectangle& b)
{
    return a.x <= b.x + b.width && b.x <= a.x + a.width && a.y <= b.y + b.height && b.y <= a.y + a.height;
}

void GetNearestPoints(const sGuiRectangle& a, const sGuiRectangle& b, sGuiVec2& pointOnA, sGuiVec2& pointOnB)
{
    // B goes first, since A's point is derived from it. For A = (0, 0, 10, 10) and B = (20, 8, 10,
    // 10) the centre (5, 5) leads to (20, 8) on B, then to (10, 8) on A. If the centre lies in B,
    // both points are the centre.
    pointOnB = nearestPoint(b, {a.x + a.width * 0.5f, a.y + a.height * 0.5f});
    pointOnA = nearestPoint(a, pointOnB);
}

sGuiRectangle RectangleFromTwoPoints(float x1, float y1, float x2, float y2)
{
    return {std::min(x1, x2), std::min(y1, y2), std::abs(x1 - x2), std::abs(y1 - y2)};
}

sGuiTransform sGuiTransform::rotation(float angle)
{
    const float c = std::cos(angle);
    const float s = std::sin(angle);
    return {c, -s, 0.0f, s, c, 0.0f};
}

void sGuiTransform::inverse(const sGuiTransform& other)
{
    const sGuiTransform t = other; // may be this one
    // The factor by which areas grow. Near 0 the division would blow up: a scale of 0.005 both
    // ways gives 0.000025 and ends as the identity.
    const float determinant = t.m0 * t.m4 - t.m1 * t.m3;
    if (std::abs(determinant) < 1e-4f)
    {
        *this = identity();
        return;
    }
    *this = {t.m4 / determinant,  -t.m1 / determinant, (t.m1 * t.m5 - t.m4 * t.m2) / determinant,
             -t.m3 / determinant, t.m0 / determinant,  -(t.m0 * t.m5 - t.m3 * t.m2) / determinant};
}

sGuiTransform& sGuiTransform::operator*=(const sGuiTransform& t)
{
    return *this = {m0 * t.m0 + m1 * t.m3, m0 * t.m1 + m1 * t.m4, m0 * t.m2 + m1 * t.m5 + m2,
                    m3 * t.m0 + m4 * t.m3, m3 * t.m1 + m4 * t.m4, m3 * t.m2 + m4 * t.m5 + m5};
}

} // namespace Zelk
