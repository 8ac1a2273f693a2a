/*
 * Derives the renderer's camera planes and pixel viewport from a field of view, an aspect ratio
 * and a rectangle, and converts between the screen and the world. A new viewport is stored as
 * given, turned into pixels, then may change the aspect ratio and with it the planes, and last the
 * pipeline's buffers; a new window size sends a relative viewport down the same path. Picking
 * turns a screen point into a world ray and hands that to the world.
 */
#include "engine/render/cRenderNodeCamera.h"

#include "engine/core/cSingleton.h"
#include "engine/render/cRenderRoot.h"
#include "engine/render/cRenderWorld.h"

namespace Zelk
{

static cRenderRoot& renderRoot()
{
    return *cSingleton<cRenderRoot>::mSingleton;
}

cRenderNodeCamera::cRenderNodeCamera(cRenderWorld* world, const cRenderResPipeline& pipeline, int flags)
    : cRenderNode(world), mFlags(flags)
{
    // Comes first, as the calls below write to this node.
    registerNode(h3dAddCameraNode(cRenderWorld::SCENE_ROOT, "", pipeline.getHandle()));
    setupProjection();
    setStartViewID(1);
    renderRoot().mWindowSizeEvent.addHandler({this, &cRenderNodeCamera::onWindowSizeChanged}, &gDummyEventTarget);
    // The flag decides the unit: the whole window is 1 by 1 in fractions, otherwise its size in
    // pixels.
    if (mFlags & RelativeViewport)
        setViewport(0.0f, 0.0f, 1.0f, 1.0f);
    else
        setViewport(0.0f, 0.0f, float(renderRoot().getWindowWidth()), float(renderRoot().getWindowHeight()));
}

// Wrapping an existing camera overwrites its viewport and, unless the window has no height, its
// planes, which then follow from the member defaults: 90 degrees, 1 to 1000 meters.
cRenderNodeCamera::cRenderNodeCamera(int node) : cRenderNode(node), mFlags(RelativeViewport | AutoAspect)
{
    renderRoot().mWindowSizeEvent.addHandler({this, &cRenderNodeCamera::onWindowSizeChanged}, &gDummyEventTarget);
    setViewport(0.0f, 0.0f, 1.0f, 1.0f);
}

cRenderNodeCamera::~cRenderNodeCamera()
{
    // The event holds this object's address, so the handler must not outlast it.
    renderRoot().mWindowSizeEvent.removeHandler({this, &cRenderNodeCamera::onWindowSizeChanged});
}

// --- picture --------------------------------------------------------------------------------------------------------

void cRenderNodeCamera::setProjection(float fov, float aspect, float near, float far, float offsetX, float offsetY)
{
    mFov = fov;
    // With AutoAspect the caller's value is ignored, as the ratio comes from setViewport().
    if (!(mFlags & AutoAspect))
        mAspect = aspect;
    mNear = near;
    mFar = far;
    mOffset = {offsetX, offsetY};
    setupProjection();
}

void cRenderNodeCamera::setAspect(float aspect)
{
    mAspect = aspect;
    setupProjection();
}

void cRenderNodeCamera::setAov(float fov)
{
    mFov = fov;
    setupProjection();
}

void cRenderNodeCamera::setupProjection()
{
    // Half the height of the near plane. With near 1 and 90 degrees y is 1, and an aspect of 4/3
    // makes x 1.333. An X offset of 0.5 then moves left and right by 0.667, from -1.333 and 1.333
    // to -0.667 and 2.
    const float y = mNear * std::tan(mFov * 0.5f * RADIANS);
    const float x = y * mAspect;
    setParam(H3DCamera::LeftPlaneF, mOffset.x * x - x);
    setParam(H3DCamera::RightPlaneF, mOffset.x * x + x);
    setParam(H3DCamera::BottomPlaneF, mOffset.y * y - y);
    setParam(H3DCamera::TopPlaneF, mOffset.y * y + y);
    setParam(H3DCamera::NearPlaneF, mNear);
    setParam(H3DCamera::FarPlaneF, mFar);
}

void cRenderNodeCamera::setViewport(float x, float y, float width, float height)
{
    // Kept before rounding, so that each change of the window's size starts from the exact
    // fractions and errors don't add up.
    mViewport = {x, y, width, height};
    if (mFlags & RelativeViewport)
    {
        const float windowWidth = float(renderRoot().getWindowWidth());
        const float windowHeight = float(renderRoot().getWindowHeight());
        // Rounds to the nearest pixel: half of a 1281 pixel wide window is 640.5 and becomes 641.
        x = std::floor(windowWidth * x + 0.5f);
        y = std::floor(windowHeight * y + 0.5f);
        width = std::floor(windowWidth * width + 0.5f);
        height = std::floor(windowHeight * height + 0.5f);
    }
    const int node = getHandle(), pixelWidth = int(width), pixelHeight = int(height);
    h3dSetNodeParamI(node, H3DCamera::ViewportXI, int(x));
    h3dSetNodeParamI(node, H3DCamera::ViewportYI, int(y));
    h3dSetNodeParamI(node, H3DCamera::ViewportWidthI, pixelWidth);
    h3dSetNodeParamI(node, H3DCamera::ViewportHeightI, pixelHeight);
    // A viewport without height, as in a window shrunk to nothing, keeps the former ratio instead
    // of dividing by 0.
    if (mFlags & AutoAspect && pixelHeight > 0)
        setAspect(float(pixelWidth) / float(pixelHeight));
    // Must follow the writes above, because it reads the size back from the node.
    resizeBuffers();
}

void cRenderNodeCamera::onWindowSizeChanged()
{
    if (mFlags & RelativeViewport)
        setViewport(mViewport.x, mViewport.y, mViewport.width, mViewport.height);
}

void cRenderNodeCamera::resizeBuffers()
{
    const int node = getHandle();
    if (mFlags & ResizeBuffers)
        h3dResizePipelineBuffers(h3dGetNodeParamI(node, H3DCamera::PipeResI),
                                 h3dGetNodeParamI(node, H3DCamera::ViewportWidthI),
                                 h3dGetNodeParamI(node, H3DCamera::ViewportHeightI));
}

void cRenderNodeCamera::setPipeline(const cRenderResPipeline& pipeline)
{
    h3dSetNodeParamI(getHandle(), H3DCamera::PipeResI, pipeline.getHandle());
    // The new pipeline's buffers haven't been fitted to this viewport yet.
    resizeBuffers();
}

void cRenderNodeCamera::setOutputTexture(const cRenderResTexture* texture)
{
    h3dSetNodeParamI(getHandle(), H3DCamera::OutTexResI, texture ? texture->getHandle() : 0);
}

void cRenderNodeCamera::setStartViewID(int view)
{
    h3dSetNodeParamI(getHandle(), H3DCamera::FirstViewI, view);
}

// --- between world and screen ---------------------------------------------------------------------------------------

matrix4 cRenderNodeCamera::getAbsoluteMatrix() const
{
    const float* absolute = getWorldMatrix();
    return absolute ? matrix4(absolute) : matrix4();
}

matrix4 cRenderNodeCamera::getProjectionMatrix() const
{
    matrix4 projection;
    h3dGetCameraProjMat(getHandle(), projection.m);
    return projection;
}

vec3 cRenderNodeCamera::getEyePos() const
{
    const matrix4 eye = getAbsoluteMatrix();
    return {eye.m[12], eye.m[13], eye.m[14]};
}

vec3 cRenderNodeCamera::getEyeDir() const
{
    const matrix4 eye = getAbsoluteMatrix();
    return {eye.m[8], eye.m[9], eye.m[10]};
}

vec3 cRenderNodeCamera::transform(const vec3& point) const
{
    const matrix4 eye = getAbsoluteMatrix();
    // Undoes the camera's placement without inverting the matrix: takes away its position, then
    // measures the rest along its three axes. This holds only while the axes are perpendicular and
    // of length 1, so the camera must not be scaled.
    const vec3 offset = point - vec3{eye.m[12], eye.m[13], eye.m[14]};
    return {dot({eye.m[0], eye.m[1], eye.m[2]}, offset), dot({eye.m[4], eye.m[5], eye.m[6]}, offset),
            dot({eye.m[8], eye.m[9], eye.m[10]}, offset)};
}

vec4 cRenderNodeCamera::project(const vec3& point) const
{
    const vec3 seen = transform(point);
    return getProjectionMatrix() * vec4{seen.x, seen.y, seen.z, 1.0f};
}

bool cRenderNodeCamera::project(const vec3& point, float& x, float& y) const
{
    x = y = 0.0f;
    // The camera looks along negative Z, so 0 or more is beside or behind the eye. Both outputs
    // stay 0 then.
    if (transform(point).z >= 0.0f)
        return false;
    const vec4 clip = project(point);
    // From -1..1 to 0..1: a quotient of -0.5 becomes 0.25.
    x = clip.x / clip.w * 0.5f + 0.5f;
    y = clip.y / clip.w * 0.5f + 0.5f;
    // The near plane lies at -1. A point closer than that gives false with x and y already filled
    // in. Points beyond the far plane or outside the viewport still give true, so callers who need
    // them on screen must check the range.
    return clip.z / clip.w > -1.0f;
}

void cRenderNodeCamera::pickRay(float x, float y, vec3& origin, vec3& direction) const
{
    const float clipX = 2.0f * x - 1.0f, clipY = 2.0f * y - 1.0f;
    const matrix4 eye = getAbsoluteMatrix();
    // Leads from clip space back to the world. The same screen point is taken at the near depth,
    // -1, and at the far depth, 1, and the difference is the ray's direction, not normalized.
    const matrix4 toWorld = (getProjectionMatrix() * eye.inverted()).inverted();
    direction = toWorld * vec3{clipX, clipY, 1.0f} - toWorld * vec3{clipX, clipY, -1.0f};

    origin = {eye.m[12], eye.m[13], eye.m[14]};
    if (h3dGetNodeParamI(getHandle(), H3DCamera::OrthographicI) == 1) // the rays start side by side
    {
        const vec3 right = {eye.m[0], eye.m[1], eye.m[2]}, up = {eye.m[4], eye.m[5], eye.m[6]};
        // Half the picture's width times clipX: with planes at -4 and 4, the right edge (clipX 1)
        // starts 4 to the right of the eye.
        origin += right * (clipX * (getParam(H3DCamera::RightPlaneF) - getParam(H3DCamera::LeftPlaneF)) * 0.5f);
        origin += up * (clipY * (getParam(H3DCamera::TopPlaneF) - getParam(H3DCamera::BottomPlaneF)) * 0.5f);
    }
}

void cRenderNodeCamera::unproject(float x, float y, vec3& origin, vec3& direction) const
{
    origin = direction = {};
    if (getHandle())
        pickRay(x, y, origin, direction);
}

void cRenderNodeCamera::unprojectP(float x, float y, vec3& origin, vec3& direction) const
{
    const auto viewport = [this](int param) { return float(h3dGetNodeParamI(getHandle(), param)); };
    // Pixels count from the viewport's corner: with X at 100 and a width of 800, pixel 500 becomes
    // 0.5. The viewport must have a size.
    unproject((x - viewport(H3DCamera::ViewportXI)) / viewport(H3DCamera::ViewportWidthI),
              (y - viewport(H3DCamera::ViewportYI)) / viewport(H3DCamera::ViewportHeightI), origin, direction);
}

int cRenderNodeCamera::pickH3DNode(float x, float y, vec3* hit) const
{
    // Cameras made from an existing handle start without a world and find nothing.
    if (!getWorld())
        return 0;
    vec3 origin, direction;
    unproject(x, y, origin, direction);
    return getWorld()->pickH3DNode(origin, direction, nullptr, hit);
}

cRenderNode* cRenderNodeCamera::pickNode(float x, float y, vec3* hit) const
{
    return getNode(pickH3DNode(x, y, hit));
}

// Narrows the camera's planes to the rectangle for the length of one test. The corners may come in
// either order.
int cRenderNodeCamera::frustumTest(float x0, float y0, float x1, float y1)
{
    const float left = getParam(H3DCamera::LeftPlaneF), right = getParam(H3DCamera::RightPlaneF);
    const float bottom = getParam(H3DCamera::BottomPlaneF), top = getParam(H3DCamera::TopPlaneF);
    const auto setSides = [this](float l, float r, float b, float t) {
        setParam(H3DCamera::LeftPlaneF, l);
        setParam(H3DCamera::RightPlaneF, r);
        setParam(H3DCamera::BottomPlaneF, b);
        setParam(H3DCamera::TopPlaneF, t);
    };

    const float width = right - left, height = top - bottom;
    // The rectangle is cut to the viewport: with left -2 and width 4, x from 0.25 to 0.5 gives
    // planes at -1 and 0.
    setSides(left + std::max(std::min(x0, x1), 0.0f) * width, left + std::min(std::max(x0, x1), 1.0f) * width,
             bottom + std::max(std::min(y0, y1), 0.0f) * height, bottom + std::min(std::max(y0, y1), 1.0f) * height);
    const int count = h3dFrustumTest(getHandle(), false, false);
    // Without this the next picture would show only the rectangle.
    setSides(left, right, bottom, top);
    return count;
}

int cRenderNodeCamera::getFrustumTestResultH3D(int index) const
{
    return cRenderWorld::findModel(h3dGetFrustumTestResult(index));
}

// --- placing --------------------------------------------------------------------------------------------------------

void matrix4SetObjectViewTransform(matrix4& matrix, float x, float y, float z, float distance, float angleA,
                                   float angleB)
{
    matrix4 centre, turn, tilt, back;
    centre.setTranslation(x, y, z);
    turn.setRotation({0.0f, 1.0f, 0.0f}, -angleA * RADIANS);
    tilt.setRotation({1.0f, 0.0f, 0.0f}, -angleB * RADIANS);
    back.setTranslation(0.0f, 0.0f, distance);
    // Works from right to left on the camera: back along Z, tilt, turn, then out to the point.
    // With both angles 0 and a distance of 5 it ends up at z + 5, looking down negative Z at the
    // point.
    matrix = centre * turn * tilt * back;
}

void matrix4SetLookAtTransform(matrix4& matrix, const vec3& eye, const vec3& target, const vec3& up)
{
    // Points away from the target because the camera looks along negative Z. Eye and target must
    // differ, and up must not be parallel to the line between them, or there is no direction to
    // normalize.
    const vec3 back = normalized(eye - target);
    const vec3 right = normalized(cross(up, back));
    // Computed anew, so the given up vector needn't be perpendicular to the view.
    const vec3 above = cross(back, right);
    const float columns[16] = {right.x, right.y, right.z, 0.0f, above.x, above.y, above.z, 0.0f,
                               back.x,  back.y,  back.z,  0.0f, eye.x,   eye.y,   eye.z,   1.0f};
    matrix.setArray(columns);
}

} // namespace Zelk
