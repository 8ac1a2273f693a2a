#pragma once

#include "game/level/objects/cActorDestroyable.h"

class cActorNitro : public cActorDestroyable
{
public:
    float getLifeTime() const;
    void picked();
};
