#pragma once

#include "engine/core/vecmath.h"
#include "game/level/terrain/eGroundType.h"

class cSkidmarkRenderer
{
public:
    cSkidmarkRenderer(int wheels, int segments, float width, float segmentLength);
    ~cSkidmarkRenderer();

    void updateWheelPos(int wheel, const Zelk::vec3& position, const Zelk::vec3& normal, eGroundType::Enum ground);
    void endUpdate();
};
