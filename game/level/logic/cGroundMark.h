#pragma once

#include "engine/render/cRenderNodeModel.h"

namespace Zelk
{
class cGameWorld;
}

/// A flat model that lies on the ground below an actor: a cross to park on, a dial. It must go before its world.
class cGroundMark
{
public:
    cGroundMark(const Zelk::cGameWorld& world, const std::string& modelFile);

    /// `lift` metres above the ground that lies below or above the position.
    void place(const Zelk::vec3& position, float lift);
    void show(bool shown) { mModel.show(shown); }
    /// Slides its texture by a share of its width. That is how crosses blink and dials fill.
    void setLocalTime(float shift);

private:
    const Zelk::cGameWorld& mWorld;
    Zelk::cRenderResMaterial mMaterial{""}; // this mark's own uniforms
    Zelk::cRenderNodeModel mModel;
};
