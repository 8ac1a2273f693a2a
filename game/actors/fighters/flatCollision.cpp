/*
 * Overlap tests and push-outs in plain arithmetic. Most of them start from the point of the
 * obstacle nearest to the centre: the vector from there to the centre gives both the distance and
 * the direction to push. When the centre is inside, that vector vanishes, so both
 * `resolveCollision` functions then choose a direction by other means.
 */
#include "game/actors/fighters/flatCollision.h"

#include "engine/core/scalar.h"
#include "game/level/objects/cActorDestroyable.h"
#include "game/level/objects/meshes.h"
#include "game/worlds/cGameWorldHmap.h"

using namespace Zelk;

static constexpr float INSIDE = 0.01f;    // metres: nearer than this, a border gives no direction
static constexpr float CENTRAL = 0.0001f; // the same for the middle of a box

static vec2 nearestIn(const sRect& rect, vec2 point)
{
    return {std::clamp(point.x, rect.minX, rect.maxX), std::clamp(point.y, rect.minZ, rect.maxZ)};
}

/// `away` leads from the nearest point of an obstacle to the centre.
template <class Vector>
static bool keepDistance(Vector& center, float radius, const Vector& away)
{
    // Callers must rule out a zero `away`, by which this would divide. With a radius of 2 and an
    // `away` of (0.5, 0) the factor is 2 / 0.5 - 1 = 3, so the centre moves by 1.5 and ends up 2
    // from the obstacle.
    if (dot(away, away) >= square(radius))
        return false;
    center = center + away * (radius / length(away) - 1.0f);
    return true;
}

bool resolveCollision(vec2& center, float radius, const sRect& rect)
{
    const vec2 away = center - nearestIn(rect, center);
    if (dot(away, away) > square(INSIDE))
        return keepDistance(center, radius, away);

    // One exit for each side, a radius beyond it. In a rectangle from (0, 0) to (10, 4), a circle
    // of radius 1 at (1, 2) has 2, 10, 3 and 3 to go, and leaves to (-1, 2).
    const vec2 exits[] = {{rect.minX - radius, center.y},
                          {rect.maxX + radius, center.y},
                          {center.x, rect.minZ - radius},
                          {center.x, rect.maxZ + radius}};
    center = std::ranges::min(exits, {}, [&](vec2 exit) { return length(exit - center); });
    return true;
}

bool resolveCollision(vec3& center, float radius, const sBox& box)
{
    const vec3 away = center - min(max(center, box.min), box.max);
    if (lengthSquared(away) > square(INSIDE))
        return keepDistance(center, radius, away);

    // At the very middle there is no direction either: the centre stays, and the answer is still
    // true.
    const vec3 outwards = center - (box.min + box.max) * 0.5f;
    if (length(outwards) > CENTRAL)
        center += normalized(outwards) * radius;
    return true;
}

bool circleSquareCollision(vec2 center, float radius, const sRect& rect, float& distance)
{
    distance = length(center - nearestIn(rect, center));
    return square(distance) < square(radius);
}

bool circleObbTest(const vec3& center, float radius, const cActorDestroyable* actor)
{
    if (!actor->getRenderNode())
        return false;

    // The box is scaled already, so only the directions of the model's axes count.
    const matrix4 model = getWorldMatrix(actor->getRenderNode()->getHandle());
    const vec3 origin = model * vec3();
    // How far the centre lies from the box's middle along one axis of the model. The rectangle
    // below can therefore be symmetric about zero.
    const auto along = [&](const vec3& axis) {
        return dot(center - origin, normalizedOr(model * axis - origin, axis)) - dot(actor->getBoxCenter(), axis);
    };
    const vec3 half = actor->getBoxSize() * 0.5f;
    float distance;
    return circleSquareCollision({along(X_AXIS), along(Z_AXIS)}, radius, {-half.x, half.x, -half.z, half.z}, distance);
}

bool pointInTriangle(const vec3& point, const vec3& a, const vec3& b, const vec3& c)
{
    // The sign tells on which side of the edge the point lies. For a (0, 0), b (4, 0), c (0, 4)
    // and the point (1, 1) the values are 4, 8 and 4: inside. On an edge one of them is 0, which
    // fails both tests.
    const auto sideOf = [&](const vec3& from, const vec3& to) {
        return (to.x - from.x) * (point.z - from.z) - (to.z - from.z) * (point.x - from.x);
    };
    const auto [least, most] = std::minmax({sideOf(a, b), sideOf(b, c), sideOf(c, a)});
    return least > 0.0f || most < 0.0f; // on the same side of all three, whichever way round they run
}
