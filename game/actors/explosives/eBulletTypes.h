#pragma once

/// What flies slowly enough to be an actor. The bullets of guns are only trails.
namespace eBulletTypes
{
enum Enum : int
{
    Rocket = 0,
    SlowBall = 1, // spit, and the shots of toll machines
    TeslaOrb = 2,
    Bomb = 3,
    HeavyRocket = 4, // the tank's: a larger blast, at the shooter's speed
};
}
