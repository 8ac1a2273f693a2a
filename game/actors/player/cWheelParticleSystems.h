#pragma once

#include "engine/render/cRenderNodePyro.h"
#include "game/level/terrain/eGroundType.h"

#include <array>
#include <memory>

class cActorVehicle;

/// The dust, smoke or spray behind one wheel. Each kind of ground has an effect of its own, so that sand still settles
/// while the tyre already smokes on tar.
class cWheelParticleSystems
{
public:
    void create(const cActorVehicle* vehicle, int wheel);
    void cleanup() { mEffects = {}; }

    void update(float dt, eGroundType::Enum ground);

private:
    std::array<std::unique_ptr<Zelk::cRenderNodePyro>, eGroundType::Water + 1> mEffects; // null where nothing flies
    const cActorVehicle* mVehicle = nullptr;
    int mWheel = 0;
};
