// Precompiled for the tests of the game's own room: what nearly each of them includes through its fixture.
#pragma once

#include "game/actors/player/cActorVehicle.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"
#include "tests/support/EngineLog.h"
#include "tests/support/Phone.h"
#include "tests/support/cRunningGame.h"
#include "tests/support/precompiled.h"
