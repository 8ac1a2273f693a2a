#include "game/actors/people/cActorMenuNpc.h"

#include "engine/core/random.h"
#include "engine/core/scalar.h"
#include "game/worlds/cGameWorldHmap.h"

using namespace Zelk;

static constexpr float ARRIVED = 0.01f; // metres

void cActorMenuNpc::registerClass()
{
    addClass();
}

void cActorMenuNpc::setWanderParams(const vec3& start, const vec3& destination, float speed, float heightOffset)
{
    mWalkPosition = start;
    mWalkDestination = destination;
    mWalkSpeed = speed;
    mHeightOffset = heightOffset;
    setPosition(start);
}

void cActorMenuNpc::create(cGameWorld* world)
{
    cActorDestroyable::create(world);
    mFootOffset = getLocalBoundingBoxCenter().y - 0.5f * getLocalBoundingBoxSize().y; // before a clip lifts a leg
    mAnimation.clear().play("walk", cAnimationQueue::FOREVER).update(randomFloat());
    if (!mRenderNode)
        return;
    // Drawn before they come into view, too: so the first frame of the menu makes all of its shaders, and none later.
    mRenderNode->setNodeFlags(h3dBgfx::SceneNodeFlags::SkipCulling, true);
    if (mTextureVarianceOffset > 0.0f)
    {
        mRenderNode->setDynamicBatching(true);
        mRenderNode->setInstanceParam(0.0f, 0.0f, 0.0f, mTextureVarianceOffset);
    }
}

void cActorMenuNpc::update(float dt)
{
    const vec3 way = mWalkDestination - mWalkPosition;
    if (length(way) < ARRIVED)
        return removeFromWorld();
    mWalkPosition += normalized(way) * std::min(length(way), mWalkSpeed * dt);

    const cGameWorldHmap* land = getHmapWorld();
    const float ground = land ? land->getGroundHeight(mWalkPosition.x, mWalkPosition.z) : 0.0f;
    setPosition({mWalkPosition.x, ground - mFootOffset + mHeightOffset, mWalkPosition.z});
    cActorDestroyable::update(dt);
    mAnimation.update(dt); // once more: they are in a hurry
}
