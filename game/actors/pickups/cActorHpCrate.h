#pragma once

#include "game/level/objects/cActorDestroyable.h"

class cActorHpCrate : public cActorDestroyable
{};
