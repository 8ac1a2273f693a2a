#include "h3d-bgfx/hbCamera.h"
#include "h3d-bgfx/hbHandle.h"
#include "h3d-bgfx/hbLight.h"
#include "h3d-bgfx/hbRenderer.h"

namespace h3dBgfx
{

namespace
{

bool isRenderable(bgfx::TextureFormat::Enum format)
{
    return (bgfx::getCaps()->formats[format] & BGFX_CAPS_FORMAT_TEXTURE_FRAMEBUFFER) != 0;
}

/// From clip space to texture coordinates; the depth stays as it is.
const Matrix4f TEXTURE_BIAS = Matrix4f::translation({0.5f, 0.5f, 0.0f}) * Matrix4f::scaling({0.5f, 0.5f, 1.0f});

BoundingBox calcLightSpaceBox(const Frustum& frustum, const Matrix4f& lightView)
{
    Frustum seenByLight;
    std::transform(frustum.corners.begin(), frustum.corners.end(), seenByLight.corners.begin(),
                   [&lightView](const Vec3f& corner) { return lightView.transformPoint(corner); });
    return seenByLight.calcAABB();
}

/// What a cascade covers along one axis of the light's view.
struct Span
{
    float center = 0.0f;
    float halfSize = 1.0f;
};

Span fit(float min, float max)
{
    return {0.5f * (min + max), 0.5f * (max - min)};
}

/// Directional light comes from its negative Z axis, so depth grows along the positive one. The extension makes room
/// for what stands between the light and the cascade.
Matrix4f buildCascadeProjection(const Span& x, const Span& y, const BoundingBox& box, float depthExtension)
{
    const Span z = fit(box.min.z - depthExtension, box.max.z + depthExtension);
    const Vec3f scale{1.0f / x.halfSize, 1.0f / y.halfSize, 1.0f / z.halfSize};
    const Vec3f offset{-x.center * scale.x, -y.center * scale.y, -z.center * scale.z};
    return Renderer::toDeviceDepth(Matrix4f::translation(offset) * Matrix4f::scaling(scale));
}

} // namespace

bool Renderer::hasDepthTextures()
{
    return (bgfx::getCaps()->supported & BGFX_CAPS_TEXTURE_COMPARE_LEQUAL) &&
           (isRenderable(bgfx::TextureFormat::D16) || isRenderable(bgfx::TextureFormat::D24));
}

bool Renderer::createShadowFB(int width, int height)
{
    releaseShadowFB();
    _shadowMapWidth = width;
    _shadowMapHeight = height;
    if (!(bgfx::getCaps()->supported & BGFX_CAPS_TEXTURE_COMPARE_LEQUAL))
        return false;
    for (auto format : {bgfx::TextureFormat::D16, bgfx::TextureFormat::D24, bgfx::TextureFormat::D32})
    {
        if (isRenderable(format))
        {
            const bgfx::TextureHandle texture = bgfx::createTexture2D(
                uint16_t(width), uint16_t(height), false, 1, format, BGFX_TEXTURE_RT | BGFX_SAMPLER_COMPARE_LEQUAL);
            _shadowFB = bgfx::createFrameBuffer(1, &texture, true);
            break;
        }
    }
    return bgfx::isValid(_shadowFB);
}

void Renderer::releaseShadowFB()
{
    destroyHandle(_shadowFB);
}

bool Renderer::hasShadowMap(const LightNode& light) const
{
    return light.getParams().shadowMapCount != 0 && bgfx::isValid(_shadowFB);
}

MaterialBinding::Texture Renderer::setupShadowSampler(const LightNode& light) const
{
    constexpr uint32_t CLAMP = BGFX_SAMPLER_U_CLAMP | BGFX_SAMPLER_V_CLAMP;
    const bool isPlain = Modules::_engineConfig->plainShadowSampling;
    const uint32_t flags = CLAMP | (isPlain ? BGFX_SAMPLER_POINT : BGFX_SAMPLER_COMPARE_LEQUAL);
    const bgfx::TextureHandle texture = hasShadowMap(light) ? bgfx::getTexture(_shadowFB) : _defaultShadowMap;
    return {SHADOW_MAP_UNIT, _uniforms[ShadowMap], texture, flags};
}

void Renderer::setSplitPlanes(const LightNode& light)
{
    _splitPlanes[0] = _camera->getExtents().near;
    std::copy_n(light.getParams().splitDistances, light.getParams().shadowMapCount, &_splitPlanes[1]);
}

Frustum Renderer::calcSplitFrustum(float near, float far) const
{
    const CameraNode::Extents& e = _camera->getExtents();
    Frustum frustum;
    if (_camera->isOrthographic())
    {
        frustum.buildBoxFrustum(_camera->getAbsTrans(), e.left, e.right, e.bottom, e.top, -near, -far);
        return frustum;
    }
    const float scale = near / e.near;
    frustum.buildViewFrustum(_camera->getAbsTrans(), e.left * scale, e.right * scale, e.bottom * scale, e.top * scale,
                             near, far);
    return frustum;
}

std::array<Plane, 6> Renderer::calcCasterPlanes(const Frustum& shadowed, const LightNode& light) const
{
    // What casts a shadow into the picture stands in the light that falls there. So the planes are those of the
    // picture, opened towards the light.

    // Shadows end on the lowest thing in view. Without that, most of the volume would lie below the ground.
    const BoundingBox box = shadowed.calcAABB();
    const float floor =
        std::max(box.min.y, Modules::_visManager->findLowestLitMesh(_camera->getFrustum(), _camera->getWorld()));
    // Shaders look for shadows up to this far off, to soften them and to keep faces from shading themselves.
    constexpr float TEXELS_AROUND = 4.0f;
    const float texel = length(box.max - box.min) * float(light.getParams().shadowMapCount) / float(_shadowMapWidth);

    const Vec3f ray = -light.getDirection(); // which points to where the light comes from
    std::array<Plane, 6> planes = shadowed.planes;
    for (Plane& plane : planes)
    {
        // Where light leaves the volume, no shadow comes back. A side through which it enters turns about the line
        // where it meets the floor until it lies along the light: what is beyond has its shadow there, too.
        const float slope = dot(plane.normal, ray);
        if (slope < 0.0f && ray.y < 0.0f)
        {
            const float tilt = slope / -ray.y;
            plane.normal.y += tilt;
            plane.distance -= tilt * floor;
        }
        else if (slope < 0.0f)
        {
            plane = {{}, -FLT_MAX}; // light from below meets no floor
        }
        plane.distance -= TEXELS_AROUND * texel * length(plane.normal);
    }
    return planes;
}

std::array<Plane, 6> Renderer::generateShadowFrustums(const LightNode& light)
{
    const LightNode::Params& params = light.getParams();
    setSplitPlanes(light);
    if (params.fov != 0.0f)
    {
        const float near = _splitPlanes[0], side = near * std::tan(0.5f * params.fov * DEG_TO_RAD);
        const Matrix4f projection = Matrix4f::perspective(-side, side, -side, side, near, params.radius.y);
        setShadowProjection(light, toDeviceDepth(projection));
        Frustum cone;
        cone.buildViewFrustum(light.getViewMat(), projection);
        return cone.planes;
    }

    const Frustum shadowed = calcSplitFrustum(_splitPlanes[0], _splitPlanes[1]);
    const BoundingBox box = calcLightSpaceBox(shadowed, light.getViewMat());
    Span x = fit(box.min.x, box.max.x), y = fit(box.min.y, box.max.y);
    if (params.stabilise)
    {
        const float halfSize = params.stabiliseFactor * _splitPlanes[1], step = halfSize / 256.0f;
        x = {step * std::floor(x.center / step), halfSize};
        y = {step * std::floor(y.center / step), halfSize};
    }
    setShadowProjection(light, buildCascadeProjection(x, y, box, params.depthExtension));
    return calcCasterPlanes(shadowed, light);
}

void Renderer::setShadowProjection(const LightNode& light, const Matrix4f& projection)
{
    _shadowProjMat = projection;
    _shadowMat = TEXTURE_BIAS * projection * light.getViewMat();
}

void Renderer::setupShadowView(const LightNode& light, const Matrix4f& projection, const Rect& rect,
                               const Rect& scissor)
{
    bgfx::setViewName(_view, "ShadowMap");
    bgfx::setViewFrameBuffer(_view, _shadowFB);
    bgfx::setViewRect(_view, uint16_t(rect.x), uint16_t(rect.y), uint16_t(rect.width), uint16_t(rect.height));
    bgfx::setViewScissor(_view, uint16_t(scissor.x), uint16_t(scissor.y), uint16_t(scissor.width),
                         uint16_t(scissor.height));
    bgfx::setViewClear(_view, BGFX_CLEAR_DEPTH, 0x000000FF, 1.0f, 0);
    bgfx::setViewTransform(_view, light.getViewMat().x, projection.x);
    bgfx::touch(_view);
}

namespace
{

/// The one visible light whose shadows are drawn, or null.
VisibleLight* findShadowLight()
{
    VisibleLight* found = nullptr;
    for (VisibleLight& visible : Modules::_visManager->getVisibleLights())
    {
        if (visible.light->getParams().shadowMapCount == 0)
            continue;
        if (found)
        {
            Modules::_engineLog->writeError("Only one shadow mapped dynamic light is supported now");
            break;
        }
        found = &visible;
    }
    return found;
}

} // namespace

void Renderer::drawShadowMap()
{
    const VisibleLight* visible = findShadowLight();
    if (!visible || !bgfx::isValid(_shadowFB))
        return;
    const LightNode& light = *visible->light;
    if (light.getParams().shadowMapCount > 1)
    {
        Modules::_engineLog->writeError("Only one cascade is supported. Use ViewGenShadowMap instead.");
        return;
    }
    // One texel around the map stays empty, so that nothing beyond its edge lies in shadow.
    setupShadowView(light, _shadowProjMat, {0, 0, _shadowMapWidth, _shadowMapHeight},
                    {1, 1, _shadowMapWidth - 2, _shadowMapHeight - 2});
    addRenderableCommand(light.getParams().shadowContext, visible->shadowFrustum, &light);
}

namespace
{

/// Covers the whole volume at a size that doesn't change while the camera turns, in steps of whole texels.
Span fitStable(float min, float max, float radius, int texels)
{
    const float quantum = std::ceil(radius) * 0.05f;
    const float halfSize = 0.5f * quantum + std::ceil(0.5f * (max - min) / quantum) * quantum;
    const float texel = 2.0f * halfSize / float(texels);
    return {texel * std::round(0.5f * (min + max) / texel), halfSize};
}

} // namespace

void Renderer::generateShadowMap(int mapWidth, int mapHeight)
{
    if (mapWidth != 0 && mapHeight != 0 && (mapWidth != _shadowMapWidth || mapHeight != _shadowMapHeight))
        createShadowFB(mapWidth, mapHeight);
    const VisibleLight* visible = findShadowLight();
    if (!visible || !bgfx::isValid(_shadowFB))
        return;
    const LightNode& light = *visible->light;
    const LightNode::Params& params = light.getParams();
    setSplitPlanes(light);
    if (params.type != H3DLight::Directional)
        return;

    const int count = params.shadowMapCount, tileWidth = _shadowMapWidth / count;
    const Frustum shadowed = calcSplitFrustum(_splitPlanes[0], _splitPlanes[count]);
    _frustums.add(calcCasterPlanes(shadowed, light), SceneNodeFlags::SkipShadow);

    for (int k = 0; k < count; k++)
    {
        const Frustum frustum = calcSplitFrustum(_splitPlanes[k], _splitPlanes[k + 1]);
        const BoundingBox box = calcLightSpaceBox(frustum, light.getViewMat());
        Span x = fit(box.min.x, box.max.x), y = fit(box.min.y, box.max.y);
        if (params.stabilise)
        {
            Vec3f center;
            float radius = 0.0f;
            frustum.calcBoundingSphere(center, radius);
            x = fitStable(box.min.x, box.max.x, radius, tileWidth);
            y = fitStable(box.min.y, box.max.y, radius, _shadowMapHeight);
        }
        const Matrix4f projection = buildCascadeProjection(x, y, box, params.depthExtension);
        if (k == 0)
            setShadowProjection(light, projection);
        else
            setCascadeTransform(k, count, projection);

        Frustum volume;
        volume.buildViewFrustum(light.getViewMat(), projection);
        const int inCascade = _frustums.add(volume.planes, SceneNodeFlags::SkipShadow, /*refines*/ true);

        const Rect tile{k * tileWidth, 0, tileWidth, _shadowMapHeight};
        setupShadowView(light, projection, tile, tile);
        bindViewUniform(_view, _uniforms[ShadowBiasScale], {params.splitDistances[k] / float(_shadowMapHeight)});
        addRenderableCommand(params.shadowContext, inCascade, &light);
        advanceView();
    }
}

void Renderer::setCascadeTransform(int cascade, int count, const Matrix4f& projection)
{
    // From coordinates in the first cascade to those in this one, which lies further right in the same texture.
    const Matrix4f first = TEXTURE_BIAS * _shadowProjMat, own = TEXTURE_BIAS * projection;
    const Vec3f scale{own.x[0] / first.x[0], own.x[5] / first.x[5], own.x[10] / first.x[10]};
    const Vec3f offset{own.x[12] - first.x[12] * scale.x, own.x[13] - first.x[13] * scale.y,
                       own.x[14] - first.x[14] * scale.z};
    const float part = 1.0f / float(count);
    _cascadeTransforms[2 * cascade - 2] = {scale.x * part, scale.y, scale.z, 0.0f};
    _cascadeTransforms[2 * cascade - 1] = {(float(cascade) + offset.x) * part, offset.y, offset.z, 0.0f};
}

} // namespace h3dBgfx
