#pragma once

#include "engine/core/vecmath.h"
#include "game/actors/zombies/cSeededDice.h"

/// From the middle of an ellipse on the ground, for three dice between 0 and 1.
Zelk::vec3 spotInEllipse(float radiusX, float radiusZ, const Zelk::vec3& dice);

/// Spots in a rectangle on the ground, at height 0. The same seed gives the same spots.
class cSpawnPoints
{
public:
    cSpawnPoints(const Zelk::vec3& min, const Zelk::vec3& max, uint32_t seed);

    Zelk::vec3 nextInBox();
    Zelk::vec3 nextInEllipse();

private:
    Zelk::vec3 mCenter, mSize;
    cSeededDice mDice;
};
