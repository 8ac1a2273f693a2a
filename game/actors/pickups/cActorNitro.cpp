/*
 * Hovers until a touch is passed to the world, whose answer is `picked`. That sinks the body far
 * below the ground and starts a countdown, during which the can neither hovers nor reports
 * touches. When `update` has counted it down, the body goes back to the hovering height.
 */
#include "game/actors/pickups/cActorNitro.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"
#include "engine/world/cGameWorld.h"
#include "game/level/objects/cActorDestroyable.h"

using namespace Zelk;

static constexpr float MAX_HEIGHT_OFFSET = 0.15f; // metres
static constexpr float HIDING_HEIGHT = -5000.0f;  // metres

void cActorNitro::registerClass()
{
    cClassInfo& info = addClass();
    info.property("LifeTime", &cActorNitro::getLifeTime, &cActorNitro::setLifeTime);
    info.property("ReturnTime", &cActorNitro::getReturnTime, &cActorNitro::setReturnTime);
}

void cActorNitro::create(cGameWorld* world)
{
    cActorCubicMesh::create(world);
    if (mBody)
    {
        mBody->setTrigger();
        // As a trigger it gets in nobody's way, and the filter leaves only the vehicle group to
        // touch it.
        mBody->setCollisionFiltering(eCollisionGroup::Default, eCollisionGroup::Vehicle);
    }
    mHovering.baseHeight = mPosition.y;
    mHeightOffset = randomFloat(0.0f, MAX_HEIGHT_OFFSET);
}

void cActorNitro::update(float dt)
{
    cActorCubicMesh::update(dt);
    if (!mAway)
    {
        animate(dt);
        return;
    }

    mReturnCountdown -= dt;
    if (mReturnCountdown <= 0.0f)
    {
        mAway = false;
        moveBodyToHeight(mHovering.baseHeight);
    }
}

void cActorNitro::handleHit(cCollisionInfo& info, cActor* other)
{
    // `mAway` keeps a can that is already taken from being reported again.
    if (mWorld && !mAway && dynamic_cast<cActorDestroyable*>(other))
        mWorld->onTriggerHit(this, other);
}

void cActorNitro::setPosition(const vec3& position)
{
    cActorCubicMesh::setPosition(position);
    // Otherwise a can moved after `create` would go on hovering at its old height.
    mHovering.baseHeight = position.y;
}

void cActorNitro::picked()
{
    // Set before the body moves, so that touches are refused from here on.
    mAway = true;
    mReturnCountdown = mReturnTime;
    moveBodyToHeight(HIDING_HEIGHT); // the model follows it there
}

void cActorNitro::animate(float dt)
{
    mHovering.advance(dt);
    if (mRenderNode)
        mHovering.place(*mRenderNode, mPosition, mHeightOffset);
}

void cActorNitro::moveBodyToHeight(float height)
{
    if (!mBody)
        return;
    mBody->setMatrix(btTransform(btQuaternion::getIdentity(), {mPosition.x, height, mPosition.z}));
    mBody->sleep();
}
