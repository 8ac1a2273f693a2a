#pragma once

#include "game/worlds/cGameWorldHmap.h"

class cGameWorldBase : public cGameWorldHmap
{
public:
    void spawnEffect();
};
