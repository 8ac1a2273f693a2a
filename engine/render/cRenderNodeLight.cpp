/*
 * Keeps a light's settings in its renderer node, while the falloff goes to the shaders as a
 * uniform of the light's material. The range is also held here, because the node takes only its
 * end, as the radius.
 */
#include "engine/render/cRenderNodeLight.h"

#include "engine/render/cRenderWorld.h"

namespace Zelk
{

cRenderNodeLight::cRenderNodeLight(cRenderWorld* world, const cRenderResMaterial& material)
    : cRenderNode(world), mMaterial(material)
{
    registerNode(h3dAddLightNode(cRenderWorld::SCENE_ROOT, "", material.getHandle(), "LIGHTING", "SHADOWMAP"));
    h3dSetNodeParamF(getHandle(), H3DLight::RadiusF, 0, mAttenuationEnd);
    h3dSetNodeParamF(getHandle(), H3DLight::FovF, 0, 360.0f); // all around
}

void cRenderNodeLight::setVector(int param, const vec3& value)
{
    const float components[] = {value.x, value.y, value.z};
    // The handle is part of the condition, so nothing is written without a node.
    for (int i = 0; getHandle() && i < 3; i++)
        h3dSetNodeParamF(getHandle(), param, i, components[i]);
}

vec3 cRenderNodeLight::getVector(int param) const
{
    const int node = getHandle();
    if (!node)
        return {};
    return {h3dGetNodeParamF(node, param, 0), h3dGetNodeParamF(node, param, 1), h3dGetNodeParamF(node, param, 2)};
}

void cRenderNodeLight::setAttenuation(float start, float end)
{
    mAttenuationStart = start;
    mAttenuationEnd = end;
    if (getHandle())
        h3dSetNodeParamF(getHandle(), H3DLight::RadiusF, 0, end);
    // With start 1 and end 10 the range is 9, x is -1/9 and y is 10/9: strength 1 at 1 meter, 0 at
    // 10. The two distances must differ.
    const float range = end - start; // the strength at a distance is x * distance + y
    mMaterial.setUniform("attenuation", -1.0f / range, end / range, 0.0f, 0.0f, false);
}

void cRenderNodeLight::getAttenuation(float& start, float& end) const
{
    start = mAttenuationStart;
    end = mAttenuationEnd;
}

void cRenderNodeLight::setShadowParams(int count, const float* splitDistances, float bias, bool stable,
                                       float depthExtension)
{
    const int node = getHandle();
    if (!node)
        return;
    h3dSetNodeParamI(node, H3DLight::ShadowMapCountI, count);
    h3dSetNodeParamF(node, H3DLight::ShadowMapBiasF, 0, bias);
    h3dSetNodeParamI(node, H3DLight::StabiliseI, stable);
    h3dSetNodeParamF(node, H3DLight::DepthExtensionF, 0, depthExtension);
    // The distances fill the components of one parameter of four, so count may be at most 4, and
    // the array must hold that many.
    for (int i = 0; i < count; i++)
        h3dSetNodeParamF(node, H3DLight::ShadowSplitDistF4, i, splitDistances[i]);
}

} // namespace Zelk
