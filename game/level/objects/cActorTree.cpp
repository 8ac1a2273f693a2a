/*
 * Tilts a tree about the spot where it was planted, as a damped spring or, once felled, as a
 * toppling weight. Hits and blasts only add to the tilt rate and set the state; `physicsUpdate`
 * turns the rate into tilt, and `update` shows it and announces a fall. From `Falling` on there is
 * no way back to swaying.
 */
#include "game/level/objects/cActorTree.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/scalar.h"
#include "engine/physics/btmath.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/audio/sounds.h"
#include "game/worlds/gameplay/cCollisionInfo.h"

using namespace Zelk;

namespace
{

// Newton seconds.
constexpr float SWAYING_IMPULSE = 1000.0f;
constexpr float FELLING_IMPULSE = 4000.0f;

// Radians a second.
constexpr float FULL_PUSH = 1.5f;
constexpr float FASTEST_SWAY = 2.0f;
constexpr float SLOWEST_BOUNCE = 0.2f;

// Angular accelerations for each radian of tilt, or each radian a second.
constexpr float STIFFNESS = 20.0f;
// With the stiffness of 20 one sway takes about 1.4 s, and this halves its width about every
// second.
constexpr float DAMPING = 1.4f;
constexpr float TOP_HEAVINESS = 4.0f;

constexpr float LYING_HEIGHT = 0.1f; // of the crown, against that of the standing tree
constexpr float BOUNCINESS = 0.4f;

} // namespace

void cActorTree::registerClass()
{
    addClass().event("Falling", &cActorTree::mFallingEvent);
}

cActorTree::cActorTree()
{
    mKind = eActorKind::Tree;
}

void cActorTree::create(cGameWorld* world)
{
    if (mFirstCreation) // later it may have fallen asleep in mid-sway
    {
        mRestPosition = mPosition;
        mRestOrientation = mOrientation;
    }
    cActorDestroyable::create(world);
    if (!isFelled())
        return;
    // A tree felled earlier comes back without a body, so `showTilt` then places the render node
    // itself.
    removePhysics();
    showTilt();
}

void cActorTree::update(float dt)
{
    cActorDestroyable::update(dt);
    // The flag is set only once the tree is felled and outlives a new creation, so sound and event
    // come once.
    if (isFelled() && !std::exchange(mFallAnnounced, true))
    {
        playSound(eSoundTypes::TreeHit, mPosition);
        mFallingEvent.raise(mWorld);
    }
    if (mState == eState::Swaying || mState == eState::Falling)
        showTilt();
}

void cActorTree::physicsUpdate(float dt)
{
    if (mState != eState::Swaying && mState != eState::Falling)
        return;
    mTilt = mTilt + mTiltRate * dt;
    if (mState == eState::Falling)
        topple(dt);
    else
        mTiltRate = mTiltRate - (mTiltRate * DAMPING + mTilt * STIFFNESS) * dt;
}

void cActorTree::handleHit(cCollisionInfo& info, cActor* other)
{
    cActorDestroyable::handleHit(info, other);
    const float impulse = info.getImpulse();
    if (impulse <= SWAYING_IMPULSE || isFelled() || !dynamic_cast<cActorVehicle*>(other))
        return;

    // An impulse of 2500 gives 0.5 and so a push of 0.75 rad/s; from 4000 on it is the full 1.5.
    const float hardness = saturate((impulse - SWAYING_IMPULSE) / (FELLING_IMPULSE - SWAYING_IMPULSE));
    pushAwayFrom(other->getPosition(), hardness * FULL_PUSH);
    if (impulse > FELLING_IMPULSE)
    {
        // Must follow the push, which sets the state to `Swaying`.
        mState = eState::Falling;
        mNonWalkableArea = false;
    }
    else if (const float rate = length(mTiltRate); rate > FASTEST_SWAY)
        mTiltRate = mTiltRate * (FASTEST_SWAY / rate);
}

void cActorTree::inExplosionArea(const vec3& center, float radius, float distance, float force, int damage, bool spin)
{
    if (!isFelled())
        pushAwayFrom(center, FULL_PUSH);
}

void cActorTree::pushAwayFrom(const vec3& point, float rate)
{
    // A point right at the foot gives no direction and so no push. Height counts in the length but
    // is dropped afterwards, so a blast from above pushes less.
    const vec3 away = normalizedOr(mRestPosition - point, {});
    mTiltRate = mTiltRate + vec2{away.x, away.z} * rate;
    mState = eState::Swaying;
}

void cActorTree::topple(float dt)
{
    removePhysics();
    mTiltRate = mTiltRate + mTilt * (TOP_HEAVINESS * dt);

    // The product is 1 for a standing trunk and falls below 0.1 at about 84 degrees.
    const bool onGround = std::cos(mTilt.x) * std::cos(mTilt.y) < LYING_HEIGHT;
    // While it rebounds its tilt shrinks, and the rate must not be reversed again.
    if (!onGround || length(mTilt + mTiltRate) <= length(mTilt))
        return;
    if (length(mTiltRate) < SLOWEST_BOUNCE)
        mState = eState::Lying;
    // Landing at 2 rad/s throws it back up at 0.8.
    mTiltRate = mTiltRate * -BOUNCINESS;
}

void cActorTree::showTilt()
{
    // The tilt is applied after the rest orientation, so it follows the world's axes however the
    // tree was turned.
    const quat tilted = quat(Z_AXIS, -mTilt.x) * quat(X_AXIS, mTilt.y) * mRestOrientation;
    if (mBody)
        mBody->setMatrix(btTransform(toBullet(tilted), toBullet(mPosition)));
    else if (mRenderNode)
        mRenderNode->place(mPosition, tilted, getModelScale());
}
