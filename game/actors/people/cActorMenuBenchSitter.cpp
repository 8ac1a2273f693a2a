/*
 * Loops an idle clip and, whenever the timer has passed the interval, replaces the queue with a
 * randomly chosen gesture followed by the idle loop again.
 */
#include "game/actors/people/cActorMenuBenchSitter.h"

#include "engine/core/random.h"

using namespace Zelk;

static constexpr float GESTURE_INTERVAL = 10.0f; // seconds
static constexpr const char* GESTURES[][2] = {{"sit"}, {"waving"}, {"shrug"}, {"lookright", "shrug"}, {"lookright"}};

void cActorMenuBenchSitter::registerClass()
{
    addClass();
}

void cActorMenuBenchSitter::create(cGameWorld* world)
{
    cActorDestroyable::create(world);
    mAnimation.play("idle", cAnimationQueue::FOREVER);
}

void cActorMenuBenchSitter::update(float dt)
{
    cActorDestroyable::update(dt);
    mGestureTimer += dt;
    if (mGestureTimer <= GESTURE_INTERVAL)
        return;

    mGestureTimer = 0.0f;
    mAnimation.clear();
    // A row with a single clip has a null pointer in its second place. The endless idle has to be
    // queued last, behind the gesture.
    for (const char* clip : GESTURES[randomInt(std::size(GESTURES))])
        if (clip)
            mAnimation.play(clip, 1);
    mAnimation.play("idle", cAnimationQueue::FOREVER);
}
