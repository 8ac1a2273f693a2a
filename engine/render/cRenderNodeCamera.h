#pragma once

#include "engine/render/cRenderNode.h"
#include "engine/render/cRenderResTexture.h"

namespace Zelk
{

/// A point of view, and what it takes to get from the screen into the world and back.
///
/// Screen points are fractions of the viewport, with (0, 0) at the bottom left. The camera looks along its negative Z
/// axis.
class cRenderNodeCamera : public cRenderNode
{
public:
    enum eFlags
    {
        RelativeViewport = 2, // the viewport is in fractions of the window, and follows its size
        AutoAspect = 4,       // the aspect ratio is the viewport's
        ResizeBuffers = 8,    // the buffers of the pipeline get the viewport's size
    };

    cRenderNodeCamera(cRenderWorld* world, const cRenderResPipeline& pipeline, int flags);
    ~cRenderNodeCamera() override;

    /// Field of view in degrees, from top to bottom; near and far in meters; the offsets move the picture's centre, by
    /// half a picture for 1.
    void setProjection(float fov, float aspect, float near, float far, float offsetX, float offsetY);
    void setAspect(float aspect);
    void setAov(float fov);
    void setViewport(float x, float y, float width, float height);
    void setViewTransform(const matrix4& transform) { setTransformMatrix(transform.m); }

    void setPipeline(const cRenderResPipeline& pipeline);
    void setOutputTexture(const cRenderResTexture* texture); // null: the screen
    void setStartViewID(int view); // the graphics device's views from this one on are the camera's
    void render() { h3dRender(getHandle()); }

    vec3 getEyePos() const;
    vec3 getEyeDir() const; // points backwards, away from what is seen

    vec3 transform(const vec3& point) const; // from the world to the camera
    vec4 project(const vec3& point) const;   // to clip space, not divided
    /// Where the point is on the screen. False when the camera can't see it for being too near or behind.
    bool project(const vec3& point, float& x, float& y) const;

    /// From the eye through a point of the screen. The direction is as long as the view is deep: rays end there.
    void pickRay(float x, float y, vec3& origin, vec3& direction) const;
    void unproject(float x, float y, vec3& origin, vec3& direction) const;  // all 0 when there is no node
    void unprojectP(float x, float y, vec3& origin, vec3& direction) const; // the same for a point in pixels

    /// The model under a point of the screen.
    int pickH3DNode(float x, float y, vec3* hit = nullptr) const;
    cRenderNode* pickNode(float x, float y, vec3* hit = nullptr) const;

    /// Collects what a rectangle of the screen shows, and tells how much it is. Results are the models.
    int frustumTest(float x0, float y0, float x1, float y1);
    int getFrustumTestResultH3D(int index) const;
    cRenderNode* getFrustumTestResult(int index) const { return getNode(getFrustumTestResultH3D(index)); }

private:
    friend cRenderNode;
    explicit cRenderNodeCamera(int node);

    void setupProjection();
    void onWindowSizeChanged();
    void resizeBuffers(); // of the pipeline, if they follow the viewport
    float getParam(int param) const { return h3dGetNodeParamF(getHandle(), param, 0); }
    void setParam(int param, float value) { h3dSetNodeParamF(getHandle(), param, 0, value); }
    matrix4 getAbsoluteMatrix() const;
    matrix4 getProjectionMatrix() const;

    int mFlags = 0;
    float mFov = 90.0f; // degrees
    float mAspect = 4.0f / 3.0f;
    float mNear = 1.0f;   // meters
    float mFar = 1000.0f; // meters
    vec2 mOffset;         // in halves of the picture

    struct
    {
        float x = 0.0f, y = 0.0f, width = 1.0f, height = 1.0f;
    } mViewport; // as it was given
};

/// The camera's place on an orbit: looks at the point from a distance, turned by -angleA about the vertical axis and by
/// -angleB about its own X axis. Degrees.
void matrix4SetObjectViewTransform(matrix4& matrix, float x, float y, float z, float distance, float angleA,
                                   float angleB);
void matrix4SetLookAtTransform(matrix4& matrix, const vec3& eye, const vec3& target, const vec3& up);

} // namespace Zelk
