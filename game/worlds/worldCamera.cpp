/*
 * Builds the camera for a world and sets its projection. Both functions share one near plane, and
 * setWorldProjection can change the angle, range or offset later without a new camera.
 */
#include "game/worlds/worldCamera.h"

#include "engine/render/loadResource.h"
#include "game/app/cApplication.h"

using namespace Zelk;

static constexpr float NEAR = 1.0f;       // metres
static constexpr float ANY_ASPECT = 1.0f; // it follows the window

std::unique_ptr<cRenderNodeCamera> createWorldCamera(cRenderWorld* world, float fieldOfView, float far)
{
    const auto pipeline = loadResource<cRenderResPipeline>(application().getPipelineName());

    using Camera = cRenderNodeCamera;
    auto camera = std::make_unique<Camera>(world, pipeline,
                                           Camera::RelativeViewport | Camera::AutoAspect | Camera::ResizeBuffers);
    setWorldProjection(*camera, fieldOfView, far);
    // The viewport is relative, so these are fractions of the window: from corner 0, 0 over its
    // full width and height.
    camera->setViewport(0.0f, 0.0f, 1.0f, 1.0f);
    return camera;
}

void setWorldProjection(cRenderNodeCamera& camera, float fieldOfView, float far, const vec2& offset)
{
    camera.setProjection(fieldOfView, ANY_ASPECT, NEAR, far, offset.x, offset.y);
}
