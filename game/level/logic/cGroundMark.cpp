/*
 * Shows a flat model with a material of its own, so that shifting one mark's texture leaves the
 * others alone. It doesn't follow anything by itself: the owner calls `place` for each move.
 */
#include "game/level/logic/cGroundMark.h"

#include "game/worlds/cGameWorldHmap.h"

using namespace Zelk;

cGroundMark::cGroundMark(const cGameWorld& world, const std::string& modelFile)
    : mWorld(world), mModel(world.mRenderWorld.get(), modelFile, 0)
{
    setLocalTime(0.0f);
    mModel.setMaterial(mMaterial);
}

void cGroundMark::place(const vec3& position, float lift)
{
    const auto* land = dynamic_cast<const cGameWorldHmap*>(&mWorld);
    // In edit mode, and in a world without a height map, the ground counts as height 0.
    const float ground = land && !mWorld.mEditMode ? land->getGroundHeight(position.x, position.z) : 0.0f;
    mModel.place({position.x, ground + lift, position.z});
}

void cGroundMark::setLocalTime(float shift)
{
    mMaterial.setUniform("localTime", shift, 1.0f, 0.0f, 0.0f, /*create*/ true);
}
