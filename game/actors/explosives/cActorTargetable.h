#pragma once

#include "game/level/objects/cActorDestroyable.h"

class cActorTargetable : public cActorDestroyable
{
public:
    bool isTargeted() const;
    void setTargeted(bool targeted);
    virtual void picked();
};
