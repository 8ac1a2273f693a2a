/*
 * Alternates between two states: idle, he waits for the timer and picks a spot in his box;
 * wandering, he walks there, then goes idle with a new pause.
 */
#include "game/actors/people/cActorNpc.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"

using namespace Zelk;

static constexpr float NEAR_ENOUGH = 0.5f; // metres

void cActorNpc::registerClass()
{
    addClass().property("WanderAreaScale", &cActorNpc::mWanderAreaScale);
}

cActorNpc::cActorNpc()
{
    mTurnSpeed = 3.0f;
}

void cActorNpc::setPosition(const vec3& position)
{
    cActorZombie::setPosition(position);
    if (!mWorld) // later it is his neighbours who push him
        mWanderCentre = position;
}

void cActorNpc::showWanderArea()
{
    addDebugBox(mWanderAreaScale);
    mDebugBoxes.back()->place(mWanderCentre, {});
}

void cActorNpc::updateIdle(float dt)
{
    lookAround(dt);
    mStateTimer -= dt;
    if (mStateTimer > 0.0f)
        return;

    // Half the size, as the spread is taken about the centre: a box 10 wide reaches 5 to either
    // side.
    const vec3 reach = mWanderAreaScale * 0.5f;
    mWanderTarget = mWanderCentre + vec3{randomSpread(reach.x), 0.0f, randomSpread(reach.z)};
    setAiState(eAiState::Wander);
}

void cActorNpc::updateWander(float dt)
{
    turnTo(mWanderTarget, dt);
    mAccelerate = length(flat(mWanderTarget - mPosition)) > NEAR_ENOUGH;
    keepClip(mAccelerate ? "walk" : "idle");
    if (mAccelerate)
        return;
    setAiState(eAiState::Idle);
    // Set after the change of state, so that this pause has the last word. `updateIdle` counts it
    // down.
    mStateTimer = randomFloat(3.0f, 6.0f);
}
