#pragma once

#include "engine/core/scalar.h"
#include "engine/render/cRenderNode.h"

/// The bobbing and spinning by which a pickup catches the eye. Its body stays where it is.
struct sHovering
{
    static constexpr float BOB_HEIGHT = 0.3f; // metres
    static constexpr float BOB_RATE = 4.5f;   // radians a second

    void advance(float dt)
    {
        time += dt;
        angle += spinRate * dt;
    }
    /// Above the x and z of the position.
    void place(Zelk::cRenderNode& model, const Zelk::vec3& position, float lift = 0.0f) const
    {
        const float height = baseHeight + lift + BOB_HEIGHT * std::sin(BOB_RATE * time);
        model.place({position.x, height, position.z}, Zelk::quat(Zelk::Y_AXIS, angle * Zelk::RADIANS));
    }

    float spinRate;          // degrees a second
    float angle = 0.0f;      // degrees
    float time = 0.0f;       // seconds
    float baseHeight = 0.0f; // about which it bobs
};
