#pragma once

#include "engine/render/cRenderNodeCamera.h"

#include <memory>

/// A camera that fills the window and draws with the pipeline of the chosen level of detail. Degrees and metres.
std::unique_ptr<Zelk::cRenderNodeCamera> createWorldCamera(Zelk::cRenderWorld* world, float fieldOfView, float far);
void setWorldProjection(Zelk::cRenderNodeCamera& camera, float fieldOfView, float far, const Zelk::vec2& offset = {});
