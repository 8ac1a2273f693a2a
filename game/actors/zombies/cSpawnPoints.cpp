#include "game/actors/zombies/cSpawnPoints.h"

#include "engine/core/scalar.h"

using namespace Zelk;

static constexpr uint32_t SEED_FOR_ZERO = 0xf1352465; // which would stay 0 for ever
static constexpr uint32_t MULTIPLIER = 16807;

vec3 spotInEllipse(float radiusX, float radiusZ, const vec3& dice)
{
    const float angle = TWO_PI * dice.x; // the roots below keep the spots from crowding in the middle
    return {radiusX * std::sqrt(dice.y) * std::cos(angle), 0.0f, -radiusZ * std::sqrt(dice.z) * std::sin(angle)};
}

cSpawnPoints::cSpawnPoints(const vec3& min, const vec3& max, uint32_t seed)
    : mCenter(flat(min + max) * 0.5f), mSize(Zelk::max(max - min, min - max)), mState(seed ? seed : SEED_FOR_ZERO)
{}

vec3 cSpawnPoints::nextInBox()
{
    return mCenter + vec3{(roll() - 0.5f) * mSize.x, 0.0f, (roll() - 0.5f) * mSize.z};
}

vec3 cSpawnPoints::nextInEllipse()
{
    return mCenter + spotInEllipse(0.5f * mSize.x, 0.5f * mSize.z, {roll(), roll(), roll()});
}

float cSpawnPoints::roll()
{
    mState *= MULTIPLIER;
    return float(mState >> 9) * 0x1p-23f; // its top 23 bits
}
