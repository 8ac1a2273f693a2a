#pragma once

#include "game/level/objects/cActorDestroyable.h"

class cActorCollider : public cActorDestroyable
{
public:
    Zelk::vec3 getScaleMod() const;
};
