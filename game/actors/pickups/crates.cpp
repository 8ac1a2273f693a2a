#include "game/actors/pickups/crates.h"

#include "game/actors/player/cActorVehicle.h"

static constexpr float RAMMING_SPEED = 1.0f; // metres a second

const cActorVehicle* asRammingCar(const Zelk::cActor* actor)
{
    const auto* car = dynamic_cast<const cActorVehicle*>(actor);
    return car && car->getSpeed() > RAMMING_SPEED ? car : nullptr;
}
