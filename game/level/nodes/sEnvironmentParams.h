#pragma once

#include "engine/core/vecmath.h"
#include "engine/render/cRenderResMaterial.h"

#include <string>

namespace Zelk
{
class cRenderNodeLight;
class cRenderWorld;
} // namespace Zelk

/// The weather and the hour of a level: sun, fog, sky, and how the finished picture is graded. Colours run from 0 to 1.
struct sEnvironmentParams
{
    /// Hands the values to the materials that all drawing shares. The new sun is the caller's.
    Zelk::cRenderNodeLight* setup(Zelk::cRenderWorld* world);

    std::string name;

    float sunAltitude = 90.0f; // degrees above the horizon
    float sunAzimuth = 0.0f;   // degrees about the vertical; at 0 the sun stands towards -z
    Zelk::vec3 sunColor = {1.0f, 1.0f, 1.0f};
    float sunIntensity = 1.0f;

    float fogDistance = 100.0f; // metres to where it hides everything; 0: no fog
    float fogCurvePower = 1.0f;
    Zelk::vec3 fogColor = {1.0f, 1.0f, 1.0f};

    Zelk::vec3 ambientBottomColor;
    Zelk::vec3 ambientTopColor;
    Zelk::vec2 ambientSideVariance; // by how much faces towards +x and +z are brighter

    std::string reflectionMap;
    std::string skydomeModel; // empty: none

    float bloomThreshold = 1.0f;
    float bloomOffset = 0.0f;
    float greyscale = 0.0f;
    float skydomeIntensity = 1.0f;

    Zelk::vec4 coloring = {0.0f, 0.0f, 0.0f, 1.0f}; // shift of red, green and blue; brightness
    std::string vignetteMap;

    std::string vegetationTexture; // for the terrain

    // Held, so that they keep their values while no camera uses them.
    Zelk::cRenderResMaterial globalMaterial;
    Zelk::cRenderResMaterial bloomMaterial;
    Zelk::cRenderResMaterial finalMaterial;
};
