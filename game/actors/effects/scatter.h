#pragma once

#include "engine/core/random.h"
#include "engine/core/scalar.h"

/// How small things fly that are thrown about without the physics.

/// The velocity of something that bursts upwards: a random direction, more often steep than flat, stretched along each
/// axis by `scale`.
inline Zelk::vec3 randomFountain(const Zelk::vec3& scale)
{
    const float angle = Zelk::randomFloat(0.0f, Zelk::TWO_PI);
    const float flatness = Zelk::randomFloat(); // the square of the part along the ground
    const float outwards = std::sqrt(flatness);
    return {scale.x * outwards * std::cos(angle), scale.y * std::sqrt(1.0f - flatness),
            scale.z * outwards * std::sin(angle)};
}

/// One step in the flight of a piece of loot. It falls fast through thick air, so that it lands near where it rose.
inline void stepLootFlight(Zelk::vec3& position, Zelk::vec3& velocity, float dt)
{
    constexpr float GRAVITY = 15.0f;   // metres a second squared
    constexpr float SPEED_KEPT = 0.2f; // after a second

    velocity.y -= GRAVITY * dt;
    velocity *= std::pow(SPEED_KEPT, dt);
    position += velocity * dt;
}

/// It may still slide there.
inline void landOnFloor(Zelk::vec3& position, Zelk::vec3& velocity, float floor)
{
    if (position.y >= floor)
        return;
    position.y = floor;
    velocity.y = 0.0f;
}
