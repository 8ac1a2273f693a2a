/*
 * Puts a bouncing finger beside an actor while it is targeted and takes it away once it is not.
 * update creates or removes the sprite from mTargeted and moves the bounce, and updateHpSlider
 * turns the actor's place in the world into a place on the screen. The two share mFinger, which is
 * null while no finger shows.
 */
#include "game/actors/explosives/cActorTargetable.h"

#include "engine/render/cRenderNodeCamera.h"
#include "game/app/widgets/layout.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr float FINGER_SCALE = 0.4f;
static constexpr sGuiVec2 FINGER_OFFSET = {20.0f, -20.0f};          // pixels
static constexpr float BOUNCE_START = 10.0f, BOUNCE_HEIGHT = 13.0f; // pixels
static constexpr float BOUNCE_SPEED = 20.0f;                        // pixels a second

void cActorTargetable::registerClass()
{
    addClass();
}

cActorTargetable::cActorTargetable() = default;
cActorTargetable::~cActorTargetable() = default;

void cActorTargetable::destroy()
{
    cActorDestroyable::destroy();
    removeTargetSprite();
}

void cActorTargetable::update(float dt)
{
    cActorDestroyable::update(dt);
    if (!mTargeted)
    {
        removeTargetSprite();
        return;
    }
    if (!mFinger)
        createTargetSprite();
    bounce(dt);
}

void cActorTargetable::updateHpSlider()
{
    // Without a finger the world is not even asked for, so one test covers both cases.
    const cGameWorldZoduzoruzi* world = mFinger ? getGameplayWorld() : nullptr;
    if (!world)
        return;
    sGuiVec2 point;
    mFinger->setVisible(world->mView.getCamera().project(mPosition, point.x, point.y));
    mFinger->setPosition(point * guiManager().getWindowSize() + FINGER_OFFSET + sGuiVec2{0.0f, mBounceOffset});
}

void cActorTargetable::stopBeingTarget()
{
    mTargetable = mTargeted = false;
    removeTargetSprite();
}

void cActorTargetable::createTargetSprite()
{
    cGameWorldZoduzoruzi* world = getGameplayWorld();
    // In the editor, or without a world, mFinger stays null and update tries again next frame.
    if (!world || world->mEditMode)
        return;
    mFinger = addSprite(world->mView.getViewPort(), "images/finger.png", {.scale = FINGER_SCALE});
    world->addToHpComponentUpdateList(this);
    mBounceOffset = BOUNCE_START;
    mBounceRising = false;
}

void cActorTargetable::removeTargetSprite()
{
    if (mFinger)
        mFinger->removeFromParent();
    mFinger.reset();
}

void cActorTargetable::bounce(float dt)
{
    // The direction is set at the limits, not flipped, so an overshoot cannot trap it: from 13.4
    // it keeps falling until below 0.
    mBounceOffset += (mBounceRising ? BOUNCE_SPEED : -BOUNCE_SPEED) * dt;
    if (mBounceOffset > BOUNCE_HEIGHT)
        mBounceRising = false;
    else if (mBounceOffset < 0.0f)
        mBounceRising = true;
}
