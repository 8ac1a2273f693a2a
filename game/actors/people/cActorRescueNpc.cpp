/*
 * Uses the zombie's attack state for both ways: `updateAttack` turns him to the car while he has a
 * target and to his home otherwise, and `move` sets speed and acceleration to match.
 */
#include "game/actors/people/cActorRescueNpc.h"

using namespace Zelk;

static constexpr float WALKING_SPEED = 2.0f, RUNNING_SPEED = 6.0f; // metres a second
static constexpr float HOME_RADIUS = 2.5f;                         // metres

void cActorRescueNpc::registerClass()
{
    addClass();
}

cActorRescueNpc::cActorRescueNpc()
{
    mKind = eActorKind::Other;
    mMaxVelocity = WALKING_SPEED;
    mTurnSpeed = 4.5f;
}

void cActorRescueNpc::setTarget(cActorDestroyable* target)
{
    mTarget = target;
    setAiState(eAiState::Attack);
    loopClip("walk");
}

void cActorRescueNpc::turnToTarget()
{
    // Both headings are set, so there is no turn left to make.
    if (mTarget && !mRescued)
        mHeading = mTargetHeading = headingOf(mTarget->getPosition() - mPosition);
}

void cActorRescueNpc::updateAttack(float dt)
{
    turnTo(mTarget ? mTarget->getPosition() : mHome, dt);
    move(dt);
}

void cActorRescueNpc::move(float dt)
{
    // The delay is never refilled: he hesitates when first called out, not when he is called back.
    if (mStartDelay > 0.0f)
    {
        mStartDelay -= dt;
        return;
    }

    mMaxVelocity = mTarget ? WALKING_SPEED : RUNNING_SPEED;
    if (mTarget)
        mAccelerate = true;
    else if (length(flat(mHome - mPosition)) > HOME_RADIUS)
        mAccelerate = !mBlockedAhead;
    else
        mReturned = true;
}

void cActorRescueNpc::onContact(const sContact& contact)
{
    if (contact.other->getKind() == eActorKind::PlayerVehicle)
        mRescued = true;
}
