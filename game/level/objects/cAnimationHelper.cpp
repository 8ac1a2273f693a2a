/*
 * Poses a hidden model at the requested time and hands out the world matrix of one of its direct
 * children.
 */
#include "game/level/objects/cAnimationHelper.h"

using namespace Zelk;

static constexpr float PERIOD = 100.0f; // frames

cAnimationHelper::cAnimationHelper(const std::string& modelFile, const std::string& animationFile)
    : mModel(nullptr, modelFile, 0)
{
    mModel.show(false);
    mModel.setupAnimStage(0, cRenderResAnimation(animationFile), 0, "", /*additive*/ false);
}

bool cAnimationHelper::getMatrix(std::string_view joint, float time, const float** matrix)
{
    for (int i = 0; const cRenderNode* child = mModel.getChild(i); i++)
    {
        if (child->getName() != joint)
            continue;
        // The pose must be set before the matrix is read from the node. Frame 250 is posed as
        // frame 50.
        mModel.setAnimParams(0, std::fmod(time, PERIOD), 1.0f);
        mModel.update(h3dBgfx::ModelUpdateFlags::Animation | h3dBgfx::ModelUpdateFlags::Interpolation);
        *matrix = child->getWorldMatrix();
        return true;
    }
    return false;
}
