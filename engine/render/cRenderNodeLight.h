#pragma once

#include "engine/render/cRenderNode.h"
#include "engine/render/cRenderResMaterial.h"

namespace Zelk
{

/// A light. Its material gives values to the shaders of what it shines on.
class cRenderNodeLight : public cRenderNode
{
public:
    cRenderNodeLight(cRenderWorld* world, const cRenderResMaterial& material);

    void setColor(float r, float g, float b) { setVector(H3DLight::ColorF3, {r, g, b}); }
    vec3 getColor() const { return getVector(H3DLight::ColorF3); }

    /// Full strength up to `start` meters, none from `end` on.
    void setAttenuation(float start, float end);
    void getAttenuation(float& start, float& end) const;

    void setFov(float degrees) { h3dSetNodeParamF(getHandle(), H3DLight::FovF, 0, degrees); } // of a spot, up to 180
    float getFov() const { return h3dGetNodeParamF(getHandle(), H3DLight::FovF, 0); }

    /// A decal shines on a box that hangs below it; the radius is half its size.
    void setDecalMode(bool on) { h3dSetNodeParamI(getHandle(), H3DLight::BoxVolumeI, on); }
    bool getDecalMode() const { return getHandle() && h3dGetNodeParamI(getHandle(), H3DLight::BoxVolumeI); }
    void setDecalRadius(const vec3& radius) { setVector(H3DLight::RadiusF3, radius); }
    vec3 getDecalRadius() const { return getVector(H3DLight::RadiusF3); }

    /// Up to 4 cascades, and the distance at which each ends. Stable ones don't flicker while the camera moves, but are
    /// coarser; things up to `depthExtension` meters beyond a cascade still cast shadows into it.
    void setShadowParams(int count, const float* splitDistances, float bias, bool stable, float depthExtension);

private:
    friend cRenderNode;
    explicit cRenderNodeLight(int node) : cRenderNode(node) {}

    void setVector(int param, const vec3& value);
    vec3 getVector(int param) const;

    cRenderResMaterial mMaterial;
    float mAttenuationStart = 1.0f; // meters
    float mAttenuationEnd = 10.0f;  // meters
};

} // namespace Zelk
