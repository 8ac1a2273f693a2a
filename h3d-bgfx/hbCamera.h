#pragma once

#include "h3d-bgfx/hbResource.h"
#include "h3d-bgfx/hbScene.h"

#include <bgfx/bgfx.h>

namespace h3dBgfx
{

class PipelineResource;
class TextureResource;

/// A point of view. It looks along its negative Z axis, and its pipeline says how the picture comes about.
class CameraNode final : public SceneNode
{
public:
    /// The sides of the view volume, at the near distance.
    struct Extents
    {
        float left = -0.05522846f; // 45 degrees high at 4:3
        float right = 0.05522846f;
        float bottom = -0.04142135f;
        float top = 0.04142135f;
        float near = 0.1f;
        float far = 1000.0f;
    };
    struct Viewport
    {
        int x = 0, y = 0, width = 320, height = 240;
    };

    explicit CameraNode(PipelineResource* pipeline);
    ~CameraNode() override;

    void setupViewParams(float fov, float aspect, float near, float far); // fov: degrees, vertical

    int getParamI(int param) override;
    void setParamI(int param, int value) override;
    float getParamF(int param, int component) override;
    void setParamF(int param, int component, float value) override;
    void onUpdateTransform() override;
    void forgetGpuObjects() override; // draws to the screen until the output texture is set again

    /// While the camera renders, what it culls against is widened by the culling scale.
    void setRendering(bool rendering);

    PipelineResource* getPipeline() const { return _pipeline.get(); }
    bgfx::FrameBufferHandle getOutputBuffer() const { return _outputBuffer; } // invalid: the screen
    const Viewport& getViewport() const { return _viewport; }
    const Extents& getExtents() const { return _extents; }
    bool isOrthographic() const { return _orthographic; }
    bgfx::ViewId getFirstView() const { return _firstView; }

    // As of the last update
    Vec3f getPosition() const { return _absTrans.getTranslation(); }
    const Frustum& getFrustum() const { return _frustum; }
    const Matrix4f& getViewMat() const { return _viewMat; }
    const Matrix4f& getProjMat() const { return _projMat; }             // for culling and screen positions
    const Matrix4f& getRenderProjMat() const { return _renderProjMat; } // for the graphics device

private:
    int* findViewportParam(int param);
    float* findParamF(int param);
    void setOutputTexture(int handle);

    SmartResPtr<PipelineResource> _pipeline;
    SmartResPtr<TextureResource> _outputTexture;
    bgfx::FrameBufferHandle _outputBuffer = BGFX_INVALID_HANDLE;

    Extents _extents;
    Viewport _viewport;
    float _cullingScale = 1.0f;
    bool _orthographic = false;
    bool _infiniteFar = false; // the picture has no far end; culling still does
    bool _rendering = false;
    uint8_t _firstView = 0; // bgfx view of the pipeline's first stage

    Frustum _frustum;
    Matrix4f _viewMat;
    Matrix4f _projMat;
    Matrix4f _renderProjMat;
};

} // namespace h3dBgfx
