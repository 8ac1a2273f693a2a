/*
 * Adds two motions to a destroyable model, both advanced after the base class's update. The clip
 * is set up in `create` and stands still in edit mode, while the turning mesh goes on there. The
 * clip comes first, so that `turn` finds the mesh where the animation put it.
 */
#include "game/level/objects/cActorAnimatedMesh.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"
#include "engine/core/scalar.h"
#include "engine/world/cGameWorld.h"

using namespace Zelk;

static constexpr float WIDEST_START_ANGLE = 2.5f; // radians
static constexpr std::array AXES = {X_AXIS, Y_AXIS, Z_AXIS};

void cActorAnimatedMesh::registerClass()
{
    using T = cActorAnimatedMesh;
    cClassInfo& info = addClass();
    info.property("SubMesh", &T::getSubMesh, &T::setSubMesh).setGroup("RotateParams");
    info.property("RotateSpeed", &T::getRotateSpeed, &T::setRotateSpeed).setGroup("RotateParams");
    info.property("AxisId", &T::getAxisId, &T::setAxisId).setGroup("RotateParams");
    // Setting the start also moves the current time there, so the clip begins inside its range.
    info.property("AnimationStart", &T::getAnimationStart, &T::setAnimationStart).setGroup("Animation");
    info.property("AnimationEnd", &T::getAnimationEnd, &T::setAnimationEnd).setGroup("Animation");
    info.property("AnimationSpeed", &T::getAnimationSpeed, &T::setAnimationSpeed).setGroup("Animation");
    info.property("AnimationFilename", &T::getAnimationFilename, &T::setAnimationFilename).setGroup("Animation");
}

cActorAnimatedMesh::cActorAnimatedMesh() : mAngle(randomFloat(0.0f, WIDEST_START_ANGLE)) {}

void cActorAnimatedMesh::create(cGameWorld* world)
{
    cActorDestroyable::create(world);
    if (!mRenderNode)
        return;
    if (const int mesh = findSubMesh()) // or a mill that makes way for the car would flicker with its sails
        cRenderNodeModel::setMeshFlags(mesh, h3dBgfx::SceneNodeFlags::SkipRayQuery, /*recursive*/ false);
    if (!mAnimationFilename.empty())
        mRenderNode->setupAnimStage(0, cRenderResAnimation(mAnimationFilename), 0, "", /*additive*/ false);
}

void cActorAnimatedMesh::update(float dt)
{
    cActorDestroyable::update(dt);
    if (mRenderNode && !mAnimationFilename.empty() && !mWorld->mEditMode)
        playClip(dt);
    // The cast makes a negative id huge, so one comparison rejects both -1 and 3.
    if (mRenderNode && size_t(mAxisId) < AXES.size())
        if (const int mesh = findSubMesh()) // each time: a dent replaces the model
            turn(mesh, dt);
}

int cActorAnimatedMesh::findSubMesh() const
{
    // A part of the name is enough: "sail" finds "mill_sail_01". The order of the ids decides
    // between several matches.
    for (const int mesh : cRenderNodeModel::getSubMeshIDs(mRenderNode->getHandle(), true))
        if (std::strstr(cRenderNodeModel::getMeshName(mesh), mSubMeshName.c_str()))
            return mesh;
    return 0;
}

void cActorAnimatedMesh::playClip(float dt)
{
    const float duration = mAnimationEnd - mAnimationStart;
    mAnimationTime += mAnimationSpeed * dt;
    // An empty or reversed range holds its start frame and never reaches the division. Otherwise
    // the excess goes off in whole ranges, however long the step was: with frames 0 to 24, a time
    // of 50 is 26 over, which rounds up to 2 ranges, and 50 - 48 leaves 2.
    if (duration <= 0.0f)
        mAnimationTime = mAnimationStart;
    else if (mAnimationTime > mAnimationEnd)
        mAnimationTime -= std::ceil((mAnimationTime - mAnimationEnd) / duration) * duration;

    mRenderNode->setAnimParams(0, mAnimationTime, 1.0f);
    mRenderNode->update(h3dBgfx::ModelUpdateFlags::Animation | h3dBgfx::ModelUpdateFlags::Interpolation);
}

void cActorAnimatedMesh::turn(int mesh, float dt)
{
    mAngle += mRotateSpeed * dt;
    if (mAngle > TWO_PI)
        mAngle = 0.0f;

    const float* relative = nullptr;
    cRenderNodeModel::getMeshTransformMatrices(mesh, &relative, nullptr);
    // Built anew from the angle each time, so rounding errors don't pile up in the matrix. Only
    // the position, elements 12 to 14, is carried over; the mesh's own rotation and scale are
    // replaced.
    const matrix4 turned(quat(AXES[mAxisId], -mAngle), {relative[12], relative[13], relative[14]}, {1.0f, 1.0f, 1.0f});
    cRenderNodeModel::setMeshTransformMatrix(mesh, turned.m);
}
