/*
 * Derives from the common zombie and changes none of its habits.
 */
#pragma once

#include "game/actors/zombies/cActorZombie.h"

class cActorZombieBossCorrosive : public cActorZombie
{};
