#pragma once

#include "engine/core/vecmath.h"

/// Where the car is to go next, and what for.
struct sErrand
{
    enum eManner
    {
        Ram,   // through it at speed
        Crash, // into it, although it is an obstacle
        Park,  // and stay
        Shoot, // at it, from beyond its reach
    };

    const char* purpose = "waiting";
    Zelk::vec3 place;
    eManner manner = Park;
};
