#pragma once

#include "tests/player/cScreens.h"

/// In the garage: takes the newest vehicle and weapon, and buys what gives the most for its price. When that is too
/// dear he saves up for it.
class cShopper
{
public:
    cShopper(cRunningGame& game, cScreens& screens) : mGame(game), mScreens(screens) {}

    std::string shop(); // answers what was bought

private:
    void takeNewestVehicle();
    void takeNewestWeapon();
    std::string buyOne(); // empty for nothing

    cRunningGame& mGame;
    cScreens& mScreens;
};
