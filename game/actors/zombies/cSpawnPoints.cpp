/*
 * Turns seeded dice into ground spots around the middle of a rectangle. A box spot takes two rolls
 * and an ellipse spot three, so the order of calls decides which spots follow.
 */
#include "game/actors/zombies/cSpawnPoints.h"

#include "engine/core/scalar.h"

using namespace Zelk;

vec3 spotInEllipse(float radiusX, float radiusZ, const vec3& dice)
{
    const float angle = TWO_PI * dice.x; // the roots below keep the spots from crowding in the middle
    return {radiusX * std::sqrt(dice.y) * std::cos(angle), 0.0f, -radiusZ * std::sqrt(dice.z) * std::sin(angle)};
}

// The corners may come in either order: 6 and 2 give the size 4, as max(-4, 4).
cSpawnPoints::cSpawnPoints(const vec3& min, const vec3& max, uint32_t seed)
    : mCenter(flat(min + max) * 0.5f), mSize(Zelk::max(max - min, min - max)), mDice(seed)
{}

vec3 cSpawnPoints::nextInBox()
{
    return mCenter + vec3{(mDice.roll() - 0.5f) * mSize.x, 0.0f, (mDice.roll() - 0.5f) * mSize.z};
}

vec3 cSpawnPoints::nextInEllipse()
{
    return mCenter + spotInEllipse(0.5f * mSize.x, 0.5f * mSize.z, {mDice.roll(), mDice.roll(), mDice.roll()});
}
