#pragma once

#include "engine/render/cRenderResMaterial.h"

/// The time by which water and grass move. Each world has its own, which stands still when the world does.
class cShaderClock
{
public:
    void advance(float dt)
    {
        mTime += dt;
        mGlobalMaterial.setUniform("uview_time", mTime, 0.0f, 0.0f, 0.0f, /*create*/ true);
    }

private:
    Zelk::cRenderResMaterial mGlobalMaterial{"renderWorldGlobal.material"}; // all shaders see its values
    float mTime = 0.0f;                                                     // seconds
};
