#pragma once

#include <cmath>

/// The GUI's plane: the origin lies at the bottom-left corner of the window, y grows upward.

namespace Zelk
{

struct sGuiVec2
{
    float x = 0.0f, y = 0.0f;

    float length() const { return std::sqrt(x * x + y * y); }
    float distanceSquared(const sGuiVec2& other) const;
    float distance(const sGuiVec2& other) const { return std::sqrt(distanceSquared(other)); }

    /// Gives the vector length 1 and returns the length it had. One that is almost 0 stays and answers 0.
    float normalize();

    /// Moves each component towards 0 by `amount` and stops there.
    void dampen(float amount);

    bool operator==(const sGuiVec2&) const = default;
};

inline sGuiVec2 operator+(sGuiVec2 a, sGuiVec2 b)
{
    return {a.x + b.x, a.y + b.y};
}
inline sGuiVec2 operator-(sGuiVec2 a, sGuiVec2 b)
{
    return {a.x - b.x, a.y - b.y};
}
inline sGuiVec2 operator*(sGuiVec2 a, sGuiVec2 b)
{
    return {a.x * b.x, a.y * b.y};
}
inline sGuiVec2 operator*(sGuiVec2 v, float s)
{
    return {v.x * s, v.y * s};
}
inline sGuiVec2& operator+=(sGuiVec2& a, sGuiVec2 b)
{
    return a = a + b;
}
inline sGuiVec2& operator-=(sGuiVec2& a, sGuiVec2 b)
{
    return a = a - b;
}

inline bool isInBox(sGuiVec2 point, sGuiVec2 min, sGuiVec2 max)
{
    return point.x >= min.x && point.x <= max.x && point.y >= min.y && point.y <= max.y;
}

/// For sizes: half of it lies on whole pixels, too.
inline sGuiVec2 roundDownToEven(sGuiVec2 v)
{
    return {std::floor(v.x / 2.0f) * 2.0f, std::floor(v.y / 2.0f) * 2.0f};
}

struct sGuiVec4
{
    float x = 0.0f, y = 0.0f, z = 0.0f, w = 0.0f;

    bool operator==(const sGuiVec4&) const = default;
};

/// A tint: 1 leaves a texture as it is, up to 2 brightens it.
struct sGuiColor3f
{
    float r = 1.0f, g = 1.0f, b = 1.0f;

    bool operator==(const sGuiColor3f&) const = default;
};

inline sGuiColor3f operator+(sGuiColor3f a, sGuiColor3f b)
{
    return {a.r + b.r, a.g + b.g, a.b + b.b};
}
inline sGuiColor3f operator-(sGuiColor3f a, sGuiColor3f b)
{
    return {a.r - b.r, a.g - b.g, a.b - b.b};
}
inline sGuiColor3f operator*(sGuiColor3f c, float s)
{
    return {c.r * s, c.g * s, c.b * s};
}

/// Position of the bottom-left corner, and size.
struct sGuiRectangle
{
    float x = 0.0f, y = 0.0f, width = 0.0f, height = 0.0f;

    bool operator==(const sGuiRectangle&) const = default;
};

/// The same in whole units. In an image it counts from the top-left corner.
struct sGuiRectanglei
{
    int x = 0, y = 0, width = 0, height = 0;

    bool operator==(const sGuiRectanglei&) const = default;
};

/// Rectangles that only touch overlap, too.
bool Overlaps(const sGuiRectangle& a, const sGuiRectangle& b);

/// The point of `b` that lies nearest to the centre of `a`, and the point of `a` nearest to that.
void GetNearestPoints(const sGuiRectangle& a, const sGuiRectangle& b, sGuiVec2& pointOnA, sGuiVec2& pointOnB);

sGuiRectangle RectangleFromTwoPoints(float x1, float y1, float x2, float y2);

/// Maps (x, y) to (m0 x + m1 y + m2, m3 x + m4 y + m5). `A * B` applies B first.
struct sGuiTransform
{
    float m0 = 1.0f, m1 = 0.0f, m2 = 0.0f;
    float m3 = 0.0f, m4 = 1.0f, m5 = 0.0f;

    static sGuiTransform identity() { return {}; }
    static sGuiTransform translation(float x, float y) { return {1.0f, 0.0f, x, 0.0f, 1.0f, y}; }
    static sGuiTransform rotation(float angle); // radians, counter-clockwise
    static sGuiTransform scale(float x, float y) { return {x, 0.0f, 0.0f, 0.0f, y, 0.0f}; }
    /// Turns and scales around the anchor, which comes to lie at the position.
    static sGuiTransform placement(const sGuiVec2& position, float angle, const sGuiVec2& scale,
                                   const sGuiVec2& anchor);

    /// Becomes the inverse of `other`, or the identity when that is all but flat.
    void inverse(const sGuiTransform& other);

    sGuiTransform& operator*=(const sGuiTransform& t) // `t` is applied first
    {
        return *this = {m0 * t.m0 + m1 * t.m3, m0 * t.m1 + m1 * t.m4, m0 * t.m2 + m1 * t.m5 + m2,
                        m3 * t.m0 + m4 * t.m3, m3 * t.m1 + m4 * t.m4, m3 * t.m2 + m4 * t.m5 + m5};
    }
    void preMul(const sGuiTransform& other) { *this = other * *this; } // `other` is applied last

    // A new step that is applied before those there are.
    void translateThis(float x, float y) { *this *= translation(x, y); }
    void rotateThis(float angle) { *this *= rotation(angle); }
    void scaleThis(float x, float y) { *this *= scale(x, y); }

    sGuiVec2 transform(const sGuiVec2& point) const
    {
        return {m0 * point.x + m1 * point.y + m2, m3 * point.x + m4 * point.y + m5};
    }

    friend sGuiTransform operator*(sGuiTransform a, const sGuiTransform& b) { return a *= b; }
    bool operator==(const sGuiTransform&) const = default;
};

} // namespace Zelk
