#pragma once

#include "tests/player/sight.h"

class cActorTargetable;
class cRunningGame;

/// The player's other hand: it taps barrels when they will do some good.
class cGunner
{
public:
    cGunner(cRunningGame& game, tWorld& world) : mGame(game), mWorld(world) {}

    /// `condemned` is a building that is worth a barrel, or null.
    void tapBarrels(const cActorDestroyable* condemned);

private:
    bool isWorthIt(const cActorTargetable& barrel, const cActorDestroyable* condemned) const;

    cRunningGame& mGame;
    tWorld& mWorld;
};
