/*
 * Slides an actor back and forth between two fixed points. `startMoving` flips the direction and
 * sets it going; `update` then has `slide` place it by the elapsed time, unless a hit since the
 * last update has blocked it. The elapsed time is kept between runs, so a call midway turns it
 * round where it is.
 */
#include "game/level/objects/cActorMovingMesh.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/scalar.h"
#include "engine/render/cRenderPrimitives.h"
#include "engine/world/cGameWorld.h"
#include "game/actors/player/cActorVehicle.h"

using namespace Zelk;

static constexpr float PATH_ICON_WIDTH = 0.12f; // metres

void cActorMovingMesh::registerClass()
{
    using T = cActorMovingMesh;
    cClassInfo& info = addClass();
    info.property("MoveBy", &T::getMoveBy, &T::setMoveBy).setGroup("MovingMesh");
    info.property("MoveTime", &T::getMoveTime, &T::setMoveTime).setGroup("MovingMesh");
    info.action("startMoving", &T::startMoving);
}

void cActorMovingMesh::create(cGameWorld* world)
{
    // Only the first time: a later creation may find it midway, and a path begun there would lead
    // elsewhere.
    if (mFirstCreation)
        beginPathHere();
    cActorDestroyable::create(world);
    if (world->mShowLogic)
        createDebugRender();
    updateDebugRender();
}

void cActorMovingMesh::destroy()
{
    cActorDestroyable::destroy();
    mPathIcon.reset();
}

void cActorMovingMesh::update(float dt)
{
    cActorDestroyable::update(dt);
    if (mMoving && !mBlocked)
        slide(dt);
    // A block lasts for one update, so the contact must be reported again to hold it longer.
    mBlocked = false;
    updateDebugRender();
}

void cActorMovingMesh::handleHit(cCollisionInfo& info, cActor* other)
{
    if (other && other->getClass() == cActorVehicle::mClassInfo)
        mBlocked = true;
}

void cActorMovingMesh::setPosition(const vec3& position)
{
    cActorDestroyable::setPosition(position);
    // `slide` comes through here too: outside the editor the path must stay put, or it would run
    // ahead of the mesh.
    if (mWorld && mWorld->mEditMode)
        beginPathHere();
}

void cActorMovingMesh::startMoving()
{
    mMoving = true;
    mForward = !mForward;
}

void cActorMovingMesh::beginPathHere()
{
    mStartPoint = mPosition;
    mEndPoint = mPosition + mMoveBy;
}

void cActorMovingMesh::slide(float dt)
{
    // With a time of 2 s, 0.5 s elapsed is a quarter of the way. The test avoids a division by
    // zero.
    setPosition(mix(mStartPoint, mEndPoint, mMoveTime > 0.0f ? mElapsed / mMoveTime : 1.0f));
    mElapsed += mForward ? dt : -dt;
    // Asked before the clamp, after which a time beyond the end would look like one still on its
    // way.
    mMoving = mElapsed > 0.0f && mElapsed <= mMoveTime;
    mElapsed = std::max(std::min(mElapsed, mMoveTime), 0.0f);
}

void cActorMovingMesh::createDebugRender()
{
    cRenderResMaterial green("");
    green.setUniform("diffuseColor", 0.0f, 1.0f, 0.0f, 0.0f, /*create*/ true);

    mPathIcon = std::make_unique<cRenderNodeModel>(mWorld->mRenderWorld.get(), cRenderPrimitives::prism());
    mPathIcon->setMaterial(green);
    if (mBody)
        addDebugBoxes(*mBody);
    for (const auto& box : mDebugBoxes)
        box->setMaterial(green);
}

void cActorMovingMesh::updateDebugRender()
{
    if (!mPathIcon)
        return;
    mPathIcon->setTransformMatrix(cRenderPrimitives::transformPrism(mStartPoint, mEndPoint, PATH_ICON_WIDTH).m);
    if (mBody)
        updateDebugBoxes(*mBody);
}
