/*
 * Turns a camera's lens settings and place in the scene into the matrices and the frustum used for
 * culling and drawing. Parameters arrive by number; those that shape the view mark the node dirty,
 * and the next transform update derives everything from them in one go. Two projections result,
 * one for culling and screen positions and one for the graphics device. An output texture is
 * wrapped in a frame buffer that the camera owns, while the texture stays with its resource.
 */
#include "h3d-bgfx/hbCamera.h"

#include "h3d-bgfx/hbHandle.h"
#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbPipeline.h"
#include "h3d-bgfx/hbRenderer.h"
#include "h3d-bgfx/hbTexture.h"

namespace h3dBgfx
{

CameraNode::CameraNode(PipelineResource* pipeline) : SceneNode(SceneNodeTypes::Camera), _pipeline(pipeline) {}

CameraNode::~CameraNode()
{
    destroyHandle(_outputBuffer);
}

void CameraNode::setupViewParams(float fov, float aspect, float near, float far)
{
    // Half the height of the view at the near distance. With 90 degrees, an aspect of 2 and a near
    // distance of 0.5, top is 0.5 and right is 1.
    const float top = near * std::tan(fov * 0.5f * DEG_TO_RAD);
    _extents = {-top * aspect, top * aspect, -top, top, near, far};
    markDirty();
}

// Serves both the getter and the setter. Null means that the parameter is not one of these and
// goes on to the base class.
int* CameraNode::findViewportParam(int param)
{
    switch (param)
    {
    case H3DCamera::ViewportXI: return &_viewport.x;
    case H3DCamera::ViewportYI: return &_viewport.y;
    case H3DCamera::ViewportWidthI: return &_viewport.width;
    case H3DCamera::ViewportHeightI: return &_viewport.height;
    }
    return nullptr;
}

int CameraNode::getParamI(int param)
{
    switch (param)
    {
    case H3DCamera::PipeResI: return _pipeline.getHandle();
    case H3DCamera::OutTexResI: return _outputTexture.getHandle();
    case H3DCamera::OrthographicI: return _orthographic;
    case H3DCamera::FirstViewI: return _firstView;
    case H3DCamera::InfiniteFarI: return _infiniteFar;
    }
    const int* value = findViewportParam(param);
    return value ? *value : SceneNode::getParamI(param);
}

void CameraNode::setParamI(int param, int value)
{
    switch (param)
    {
    case H3DCamera::PipeResI:
        // A handle that does not lead to a pipeline leaves the present one in use.
        if (auto* pipeline = Modules::_resourceManager->resolveHandle<PipelineResource>(value, ResourceTypes::Pipeline))
        {
            _pipeline = pipeline;
            return;
        }
        Modules::setError("Invalid handle in h3dSetNodeParamI for H3DCamera::PipeResI");
        return;
    case H3DCamera::OutTexResI: setOutputTexture(value); return;
    case H3DCamera::OrthographicI:
        // Just the value 1 switches it on; any other number switches it off.
        _orthographic = value == 1;
        markDirty();
        return;
    case H3DCamera::FirstViewI: _firstView = uint8_t(value); return;
    case H3DCamera::InfiniteFarI:
        _infiniteFar = value == 1;
        markDirty();
        return;
    }
    // No update is needed here, as neither the matrices nor the frustum depend on the viewport.
    if (int* stored = findViewportParam(param))
    {
        *stored = value;
        return;
    }
    SceneNode::setParamI(param, value);
}

void CameraNode::setOutputTexture(int handle)
{
    // The old target goes first, whatever the new handle is. Every early return below therefore
    // leaves the camera without an output texture, and only a handle to something unsuitable is
    // reported as an error.
    destroyHandle(_outputBuffer);
    _outputTexture = nullptr;
    Resource* resource = Modules::_resourceManager->resolveHandle(handle);
    if (!resource)
        return;
    auto* texture = Modules::_resourceManager->resolveHandle<TextureResource>(handle, ResourceTypes::Texture);
    if (!texture || !texture->isLoaded() || !texture->isFlat() || !(texture->getFlags() & ResourceFlags::TexRenderable))
    {
        Modules::setError("Invalid 2D texture resource in h3dSetNodeParamI for H3DCamera::OutTexResI");
        return;
    }
    _outputTexture = texture;
    const bgfx::TextureHandle attachment = texture->getTexObject();
    // The last argument leaves the texture alive when the frame buffer is destroyed, since the
    // resource still owns it.
    _outputBuffer = bgfx::createFrameBuffer(1, &attachment, false);
}

void CameraNode::forgetGpuObjects()
{
    destroyHandle(_outputBuffer);
    _outputTexture = nullptr;
}

float* CameraNode::findParamF(int param)
{
    switch (param)
    {
    case H3DCamera::LeftPlaneF: return &_extents.left;
    case H3DCamera::RightPlaneF: return &_extents.right;
    case H3DCamera::BottomPlaneF: return &_extents.bottom;
    case H3DCamera::TopPlaneF: return &_extents.top;
    case H3DCamera::NearPlaneF: return &_extents.near;
    case H3DCamera::FarPlaneF: return &_extents.far;
    case H3DCamera::CullingScaleF: return &_cullingScale;
    }
    return nullptr;
}

float CameraNode::getParamF(int param, int component)
{
    const float* value = findParamF(param);
    return value ? *value : SceneNode::getParamF(param, component);
}

void CameraNode::setParamF(int param, int component, float value)
{
    // These have a single value each, so the component counts only for parameters of the base
    // class.
    if (float* stored = findParamF(param))
    {
        *stored = value;
        markDirty();
        return;
    }
    SceneNode::setParamF(param, component, value);
}

void CameraNode::setRendering(bool rendering)
{
    _rendering = rendering;
    // The culling projection depends on this flag, so the frustum changes with the next update and
    // not at once.
    markDirty();
}

void CameraNode::onUpdateTransform()
{
    _viewMat = _absTrans.inverted();

    const Extents& e = _extents;
    if (_orthographic)
    {
        _projMat = Matrix4f::orthographic(e.left, e.right, e.bottom, e.top, e.near, e.far);
        _renderProjMat = Renderer::toDeviceDepth(_projMat);
    }
    else
    {
        // Only the projection for the device loses its far end. Culling keeps the real distance,
        // because the frustum needs a far plane.
        const float far = _infiniteFar ? FLT_MAX : e.far;
        _projMat = Matrix4f::perspective(e.left, e.right, e.bottom, e.top, e.near, e.far);
        _renderProjMat = Renderer::toDeviceDepth(Matrix4f::perspective(e.left, e.right, e.bottom, e.top, e.near, far));
    }
    // Comes after the device's projection is made, so the picture itself does not change. A scale
    // of 2 halves x and y, and what lies up to twice as far from the centre still counts as
    // visible.
    if (_rendering)
        _projMat = Matrix4f::scaling({1.0f / _cullingScale, 1.0f / _cullingScale, 1.0f}) * _projMat;
    _frustum.buildViewFrustum(_viewMat, _projMat);
}

} // namespace h3dBgfx
