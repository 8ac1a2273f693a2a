#pragma once

#include "game/level/objects/cActorCubicMesh.h"

class cActorPickable : public cActorCubicMesh
{
public:
    void setSpeed(float speed);
    void startMoving();
};
