#pragma once

namespace Zelk
{
class cActor;
}
class cActorVehicle;

/// What the boxes of ammunition and of health have in common.

namespace eCrateSize
{
enum Enum : int
{
    Small = 1, // and every number that is not the next
    Large = 2,
};
}

inline constexpr int CRATE_HEALTH = 5000; // stray shots shall not open it

/// The share of a full load that a crate of this size holds.
constexpr float getCrateContents(int size)
{
    return size == eCrateSize::Large ? 1.0f : 0.5f;
}

/// The actor as one of the player's vehicles, if it is one and fast enough to break a crate open.
const cActorVehicle* asRammingCar(const Zelk::cActor* actor);
