#pragma once

namespace eZombieType
{
enum Enum : int
{
    Nothing = -2, // as the target of a mission: no zombie counts
    Any = -1,     // every zombie counts
    Basic,
    Armored,
    Charger,
    Exploding,
    Corrosive,
    Boss,
    Thrower,
    Grenadier,
};
}

/// As the player reads it; empty for what is no single type.
const char* toString(eZombieType::Enum type);

/// From its name in the mission file, where case matters. `Nothing` for an unknown one.
eZombieType::Enum zombieTypeFromName(const char* name);
