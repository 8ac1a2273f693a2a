/*
 * Turns the parameters into a sun and three materials. `setup` makes the sun first, because its
 * world matrix supplies the direction for the global material. Sky intensity, colouring and
 * vignette each go to two materials, so a change to how one is worked out must reach both.
 */
#include "game/level/nodes/sEnvironmentParams.h"

#include "engine/render/cRenderNodeLight.h"
#include "engine/render/loadResource.h"

#include <algorithm>

using namespace Zelk;
using h3dBgfx::ResourceFlags;

static constexpr float SUN_REACH = 1e20f;       // metres: everywhere
static constexpr float SHADOW_DISTANCE = 30.0f; // metres from the camera
static constexpr float MIN_SKY_INTENSITY = 0.05f;

static void setValue(cRenderResMaterial& material, const char* name, const vec4& value)
{
    material.setUniform(name, value.x, value.y, value.z, value.w, true);
}

static vec4 widened(const vec3& v)
{
    return {v.x, v.y, v.z, 0.0f};
}

static cRenderNodeLight* makeSun(cRenderWorld* world, const ypr& angles, const vec3& color)
{
    auto* sun = new cRenderNodeLight(world, cRenderResMaterial(""));
    sun->setAttenuation(0.0f, SUN_REACH);
    sun->setFov(0.0f);
    sun->setShadowParams(1, &SHADOW_DISTANCE, 0.0f, false, 0.0f);
    sun->setTransform({}, angles, {1.0f, 1.0f, 1.0f});
    sun->setColor(color.x, color.y, color.z);
    return sun;
}

static vec3 getDirectionTo(const cRenderNodeLight& sun)
{
    // Elements 8 to 10 are the light's z axis in the world, of length 1 thanks to the unit scale
    // in `makeSun`. An unturned light has (0, 0, 1) there and gives (0, 0, -1), which matches a
    // sun towards -z at azimuth 0.
    const float* matrix = sun.getWorldMatrix();
    return {-matrix[8], -matrix[9], -matrix[10]};
}

cRenderNodeLight* sEnvironmentParams::setup(cRenderWorld* world)
{
    // Multiplied once, so that the light and `uview_sunColor` agree. An intensity of 2 takes white
    // to 2, beyond the usual range of colours.
    const vec3 sunLight = sunColor * sunIntensity;
    cRenderNodeLight* sun = makeSun(world, {sunAltitude * RADIANS, sunAzimuth * RADIANS, 0.0f}, sunLight);

    // An intensity of 0 becomes 0.05 in both materials that receive it.
    const float sky = std::max(skydomeIntensity, MIN_SKY_INTENSITY);
    // The shader value is the inverse of the distance: 100 metres give 0.01. A distance of 0 can't
    // be divided by and becomes density 0.
    const vec4 fog = fogDistance != 0.0f ? vec4{1.0f / fogDistance, fogCurvePower} : vec4{0.0f, 1.0f};
    const cRenderResTexture reflection(reflectionMap, ResourceFlags::TexSupportMinLOD);
    const cRenderResTexture vignette(vignetteMap, ResourceFlags::NoTexMipmaps);

    globalMaterial = loadResource<cRenderResMaterial>("renderWorldGlobal.material");
    setValue(globalMaterial, "uview_sunDirection", widened(getDirectionTo(*sun)));
    setValue(globalMaterial, "uview_sunColor", widened(sunLight));
    setValue(globalMaterial, "uview_lightAmbientBottom", widened(ambientBottomColor));
    setValue(globalMaterial, "uview_lightAmbientTop", widened(ambientTopColor));
    setValue(globalMaterial, "uview_lightAmbientSideVariance", {ambientSideVariance.x, ambientSideVariance.y});
    setValue(globalMaterial, "uview_fogDensity", fog);
    setValue(globalMaterial, "uview_fogColor", widened(fogColor));
    setValue(globalMaterial, "uview_bloomSkydomeIntensity", {sky});
    setValue(globalMaterial, "uview_coloringPfxParams", coloring);
    globalMaterial.setTexture("reflectionMap", reflection, 0, true);
    globalMaterial.setTexture("vignetteMap", vignette, 0, true);

    bloomMaterial = loadResource<cRenderResMaterial>("postBloom.material");
    setValue(bloomMaterial, "bloomParams", {bloomThreshold, bloomOffset, greyscale, sky});

    finalMaterial = loadResource<cRenderResMaterial>("postFinal.material");
    setValue(finalMaterial, "coloringPfxParams", coloring);
    finalMaterial.setTexture("vignetteMap", vignette, 0, true);
    return sun;
}
