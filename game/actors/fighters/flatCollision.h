#pragma once

#include "engine/core/vecmath.h"

class cActorDestroyable;
struct sRect;

/// Circles, boxes and triangles, for those that get by without the physics. Points on the ground are `vec2`s of the
/// world's x and z.

/// Along the axes.
struct sBox
{
    Zelk::vec3 min, max;
};

/// Pushes a circle out of a rectangle by the shortest way, and answers whether they overlapped.
bool resolveCollision(Zelk::vec2& center, float radius, const sRect& rect);
/// The same for a sphere, but one whose centre is inside only moves by its radius, away from the middle.
bool resolveCollision(Zelk::vec3& center, float radius, const sBox& box);

/// The distance is that of the centre from the rectangle, hit or not.
bool circleSquareCollision(Zelk::vec2 center, float radius, const sRect& rect, float& distance);
/// Whether a circle on the ground touches the actor's box, turned as its model is shown. False without a model.
bool circleObbTest(const Zelk::vec3& center, float radius, const cActorDestroyable* actor);
/// Seen from above. The edges are outside.
bool pointInTriangle(const Zelk::vec3& point, const Zelk::vec3& a, const Zelk::vec3& b, const Zelk::vec3& c);
