/*
 * Holds a light's settings and derives its shape from them and the node's world transform. The
 * find helpers map a parameter to its field, or to null, and on null the getters and setters
 * mostly hand over to SceneNode. Setters that change the shape call markDirty, and
 * onUpdateTransform then rebuilds the view matrix, direction, volume and bounding box. While the
 * node is attached, the volume and flags also go to the visibility manager. calcScreenSpaceAABB
 * relies on the transform of the last update.
 */
#include "h3d-bgfx/hbLight.h"

#include "h3d-bgfx/hbMaterial.h"
#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbShader.h"

namespace h3dBgfx
{

LightNode::LightNode(MaterialResource* material, const std::string& lightingContext, const std::string& shadowContext)
    : SceneNode(SceneNodeTypes::Light), _material(material)
{
    if (!lightingContext.empty())
    {
        _params.lightingContext = ShaderContext::getID(lightingContext);
        _params.shadowContext = ShaderContext::getID(shadowContext);
    }
}

LightNode::~LightNode() = default;

void LightNode::setFlags(uint16_t flags, bool recursive)
{
    // The base call comes first, so that the visibility manager gets the flags as it leaves them.
    // An entry of 0 means that the node isn't attached.
    SceneNode::setFlags(flags, recursive);
    if (_visibilityEntry != 0)
        Modules::_visManager->updateLightNode(_visibilityEntry, _world, _flags);
}

int* LightNode::findParamI(int param)
{
    switch (param)
    {
    case H3DLight::TypeI: return &_params.type;
    case H3DLight::ShadowMapCountI: return &_params.shadowMapCount;
    case H3DLight::StabiliseI: return &_params.stabilise;
    case H3DLight::BoxVolumeI: return &_params.boxVolume;
    }
    return nullptr;
}

int LightNode::getParamI(int param)
{
    if (param == H3DLight::MatResI)
        return _material.getHandle();
    const int* value = findParamI(param);
    return value ? *value : SceneNode::getParamI(param);
}

void LightNode::setParamI(int param, int value)
{
    if (param == H3DLight::MatResI)
    {
        // Only a resource of another type is an error. A handle that resolves to nothing passes
        // this test, and the result of the typed lookup below replaces the material.
        const Resource* resource = Modules::_resourceManager->resolveHandle(value);
        if (resource && resource->getType() != ResourceTypes::Material)
        {
            Modules::setError("Invalid handle in h3dSetNodeParamI for H3DLight::MatResI");
            return;
        }
        _material = Modules::_resourceManager->resolveHandle<MaterialResource>(value, ResourceTypes::Material);
        return;
    }
    int* stored = findParamI(param);
    if (!stored)
    {
        SceneNode::setParamI(param, value);
        return;
    }
    // The cast turns negative counts into huge ones, so one comparison rejects both ends: -1
    // becomes 4294967295, which is above 4. The old count stays in that case.
    if (param == H3DLight::ShadowMapCountI && uint32_t(value) > 4)
    {
        Modules::setError("Invalid value in h3dSetNodeParamI for H3DLight::ShadowMapCountI");
        return;
    }
    *stored = value;
    // Both values select the shape that onUpdateTransform builds, so the volume has to be made
    // again. The other integers don't affect it.
    if (param == H3DLight::TypeI || param == H3DLight::BoxVolumeI)
        markDirty();
}

// RadiusF and RadiusF3 share storage: reading RadiusF gives the x radius, even when the three
// differ.
float* LightNode::findParamF(int param, int component)
{
    // Null for a component outside the vector. A negative one becomes huge through the cast and
    // fails the same test.
    const auto pick = [component](float* values, int count) {
        return uint32_t(component) < uint32_t(count) ? values + component : nullptr;
    };
    switch (param)
    {
    case H3DLight::RadiusF: return &_params.radius.x;
    case H3DLight::RadiusF3: return pick(&_params.radius.x, 3);
    case H3DLight::FovF: return &_params.fov;
    case H3DLight::ColorF3: return pick(&_params.color.x, 3);
    case H3DLight::ColorMultiplierF: return &_params.colorMultiplier;
    case H3DLight::ShadowMapBiasF: return &_params.shadowBias;
    case H3DLight::DepthExtensionF: return &_params.depthExtension;
    case H3DLight::ShadowSplitDistF4: return pick(_params.splitDistances, 4);
    case H3DLight::StabiliseFactorF: return &_params.stabiliseFactor;
    }
    return nullptr;
}

float LightNode::getParamF(int param, int component)
{
    const float* value = findParamF(param, component);
    return value ? *value : SceneNode::getParamF(param, component);
}

void LightNode::setParamF(int param, int component, float value)
{
    float* stored = findParamF(param, component);
    switch (param)
    {
    // One value sets all three radii, so this can't go through the single field that findParamF
    // returns.
    case H3DLight::RadiusF:
        _params.radius = {value, value, value};
        markDirty();
        return;
    case H3DLight::RadiusF3:
        if (stored)
        {
            *stored = value;
            markDirty();
        }
        return;
    case H3DLight::FovF:
        // Clamped before it is stored, so the cone cosine and the spot's frustum work with half
        // angles of 0 to 90 degrees.
        _params.fov = std::fmin(std::fmax(value, 0.0f), 180.0f);
        markDirty();
        return;
    }
    if (!stored)
    {
        SceneNode::setParamF(param, component, value);
        return;
    }
    *stored = value;
}

uint32_t* LightNode::findContext(int param)
{
    switch (param)
    {
    case H3DLight::LightingContextStr: return &_params.lightingContext;
    case H3DLight::ShadowContextStr: return &_params.shadowContext;
    }
    return nullptr;
}

const char* LightNode::getParamStr(int param)
{
    const uint32_t* context = findContext(param);
    return context ? ShaderContext::getName(*context) : SceneNode::getParamStr(param);
}

// Each context is set by itself here, so a shadow context can be given without a lighting context,
// unlike in the constructor.
void LightNode::setParamStr(int param, const char* value)
{
    uint32_t* context = findContext(param);
    if (!context)
    {
        SceneNode::setParamStr(param, value);
        return;
    }
    *context = ShaderContext::getID(value);
}

void LightNode::onUpdateTransform()
{
    _viewMat = _absTrans.inverted();
    _direction = normalized(_absTrans.transformDirection({0.0f, 0.0f, -1.0f}));
    // Half the angle, since it is measured from the axis: a fov of 90 gives cos(45°), about 0.707.
    _coneCosine = std::cos(0.5f * _params.fov * DEG_TO_RAD);

    // A box volume wins over the type. With radii 10, 20 and 30 it spans x from -10 to 10, y from
    // -20 to 0 and z from -30 to 30 in the light's space. Spots and the remaining lights use the x
    // radius alone, as reach or as half the edge of a cube.
    const Vec3f& r = _params.radius;
    if (_params.boxVolume)
        _volume.buildBoxFrustum(_absTrans, -r.x, r.x, -r.y, 0.0f, r.z, -r.z);
    else if (_params.type == H3DLight::Spot)
        _volume.buildViewFrustum(_absTrans, _params.fov, 1.0f, 0.1f, r.x);
    else
        _volume.buildBoxFrustum(_absTrans, -r.x, r.x, -r.x, r.x, r.x, -r.x);
    _box = _volume.calcAABB();
    if (_visibilityEntry != 0)
        Modules::_visManager->updateLightNode(_visibilityEntry, _volume);
}

void LightNode::onAttach()
{
    _visibilityEntry = Modules::_visManager->addLightNode(this, _world, _flags);
}

void LightNode::onDetach()
{
    Modules::_visManager->removeLightNode(_visibilityEntry);
    // Back to 0, so that later flag or transform changes don't use the removed entry.
    _visibilityEntry = 0;
}

LightNode::ScreenRect LightNode::calcScreenSpaceAABB(const Matrix4f& viewProjection) const
{
    std::array<Vec3f, 8> points;
    int count = 8;
    const Vec3f& r = _params.radius;
    if (_params.boxVolume)
    {
        points = _volume.corners;
    }
    else if (_params.type == H3DLight::Spot)
    {
        // Half the width of the pyramid's base, at distance r.x: with a radius of 100 and a fov of
        // 90 it is 100 * tan(45°) = 100. The apex and four base corners make five points.
        const float f = r.x * std::tan(0.5f * _params.fov * DEG_TO_RAD);
        count = 0;
        points[count++] = getPosition();
        for (const Vec3f& corner : {Vec3f{-f, -f, -r.x}, Vec3f{f, -f, -r.x}, Vec3f{f, f, -r.x}, Vec3f{-f, f, -r.x}})
            points[count++] = _absTrans.transformPoint(corner);
    }
    else
    {
        // Bits 0, 1 and 2 of i choose the sign for x, y and z, so i = 5 gives +x, -y, +z.
        for (int i = 0; i < 8; i++)
            points[i] = getPosition() + Vec3f{i & 1 ? r.x : -r.x, i & 2 ? r.x : -r.x, i & 4 ? r.x : -r.x};
    }

    // The start values are inverted but lie on the picture's edges, so the size can't get
    // negative. For a volume wholly to the left, from -0.5 to -0.2, right stays 0 and left is
    // clamped to 0: the width is 0.
    float left = 1.0f, right = 0.0f, bottom = 1.0f, top = 0.0f;
    for (int i = 0; i < count; i++)
    {
        // With w below 0 the division would mirror the point, so the whole picture is returned
        // instead. Otherwise clip space becomes 0 to 1: x = 2 with w = 4 gives 0.5 * 0.5 + 0.5 =
        // 0.75.
        Vec4f p = viewProjection.transform({points[i].x, points[i].y, points[i].z, 1.0f});
        if (p.w < 0.0f)
            return {}; // reaches behind the viewer
        if (p.w != 0.0f)
        {
            p.x = p.x / p.w * 0.5f + 0.5f;
            p.y = p.y / p.w * 0.5f + 0.5f;
        }
        left = std::fmin(left, p.x);
        right = std::fmax(right, p.x);
        bottom = std::fmin(bottom, p.y);
        top = std::fmax(top, p.y);
    }
    left = std::fmax(left, 0.0f);
    bottom = std::fmax(bottom, 0.0f);
    right = std::fmin(right, 1.0f);
    top = std::fmin(top, 1.0f);
    return {left, bottom, right - left, top - bottom};
}

} // namespace h3dBgfx
