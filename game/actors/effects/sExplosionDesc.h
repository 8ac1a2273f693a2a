#pragma once

#include "engine/core/vecmath.h"
#include "game/actors/effects/eExplosionParticleType.h"

#include <array>

/// What one type of explosion looks like. Times are seconds, lengths metres.
struct sExplosionDesc
{
    struct sCubes
    {
        int count = 0;
        float life = 0.0f;
        float minUpSpeed = 0.0f, maxUpSpeed = 0.0f;
        float sideSpeed = 0.0f; // at most, along x and z
        float minScale = 0.0f, maxScale = 0.0f;
        float gravity = 0.0f;
        float rotationSpeed = 1.0f; // degrees a second, at most
    };

    Zelk::vec3 getBaseColor() const { return baseColor * baseIntensity; } // to which smoke and trails cool
    Zelk::vec3 getGlowColor() const { return glowColor * glowIntensity; } // of fresh cubes

    Zelk::vec3 baseColor = {1.0f, 1.0f, 1.0f};
    float baseIntensity = 1.0f;
    Zelk::vec3 glowColor = {1.0f, 0.75f, 0.0f};
    float glowIntensity = 1.5f;

    // In the order of their fields: count, life, up from and to, side, scale from and to, gravity.
    sCubes smoke = {20, 3.0f, 0.1f, 1.4f, 1.1f, 0.7f, 1.2f};
    sCubes debris = {30, 1.0f, 0.1f, 1.4f, 8.0f, 0.2f, 0.4f, 6.0f};
    sCubes sparks = {5, 3.0f, 8.0f, 9.0f, 2.5f, 0.2f, 0.3f, 8.0f};
    sCubes trails = {.life = 1.5f, .minScale = 0.3f, .maxScale = 0.5f};

    bool continuousSmoke = false; // in place of one puff
    float smokeRate = 10.0f;      // cubes a second, then
    float trailTime = 3.0f;       // for which a spark leaves a trail
    float puffsPerSpark = 30.0f;  // if it did all its life

    int shockwaveCount = 0; // there is never more than one
    float shockwaveLife = 1.0f;
    float shockwaveGrowth = 1.0f; // of its scale, a second
};

using tExplosionDescs = std::array<sExplosionDesc, eExplosionParticleType::Count>;

/// What the file leaves out keeps the values above:
///
///     { "0": { "SmokeParticleCount": 12, "GlowColorLDR": [1, 0.5, 0] }, "2": { "SmokeContinuousEmit": true } }
tExplosionDescs readExplosionDescs(const char* path);
