#pragma once

#include "engine/render/cRenderNodeModel.h"

/// Tells where the joints of a model are at any time of one animation. It poses a model of its own, which nobody sees.
/// No actor needs it yet.
class cAnimationHelper
{
public:
    cAnimationHelper(const std::string& modelFile, const std::string& animationFile);

    /// Of one of the model's own children; false when none has that name. The time is in frames, and begins anew after
    /// 100. The matrix is the renderer's and holds until the next call.
    bool getMatrix(std::string_view joint, float time, const float** matrix);

private:
    Zelk::cRenderNodeModel mModel;
};
