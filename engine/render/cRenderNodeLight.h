#pragma once

#include "engine/render/cRenderNode.h"
#include "engine/render/cRenderResMaterial.h"

namespace Zelk
{

/// A light. What it does to a surface is up to its material, and to the light contexts of the surface's shader.
class cRenderNodeLight : public cRenderNode
{
public:
    cRenderNodeLight(cRenderWorld* world, const cRenderResMaterial& material);

    void setColor(float r, float g, float b);
    void getColor(float& r, float& g, float& b) const;

    /// Full strength up to `start` meters, none from `end` on.
    void setAttenuation(float start, float end);
    void getAttenuation(float& start, float& end) const;

    void setFov(float degrees); // the angle of a spot, up to 180
    float getFov() const;

    /// A decal lights a box that hangs below it, of that radius per axis.
    void setDecalMode(bool on);
    bool getDecalMode() const;
    void setDecalRadius(const vec3& radius);
    vec3 getDecalRadius() const;

    /// Up to 4 cascades, and the distance at which each ends. Stable ones don't flicker while the camera moves, but are
    /// coarser; things up to `depthExtension` meters beyond a cascade still cast shadows into it.
    void setShadowParams(int count, const float* splitDistances, float bias, bool stable, float depthExtension);

private:
    friend cRenderNode;
    explicit cRenderNodeLight(int node) : cRenderNode(node) {}

    cRenderResMaterial mMaterial;
    float mAttenuationStart = 1.0f; // meters, as the next
    float mAttenuationEnd = 10.0f;
};

} // namespace Zelk
