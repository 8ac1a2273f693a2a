/*
 * Decides once a frame whether an actor may sleep and hands it to the gameplay world's sleepers;
 * `wake` takes the way back.
 */
#include "game/level/objects/cComponentVirtualization.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/scalar.h"
#include "engine/physics/BulletRigidBody.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr float VIEW_MARGIN = 2.0f;   // metres
static constexpr float RESTING_SPEED = 0.5f; // metres a second

void cComponentVirtualization::registerClass()
{
    addClass();
}

cComponentVirtualization* cComponentVirtualization::of(cActor& actor)
{
    return static_cast<cComponentVirtualization*>(actor.getComponent_(mClassInfo));
}

void cComponentVirtualization::checkVirtuality(cActor* actor, cGameWorld* world, const BulletRigidBody* body,
                                               const vec3& position) const
{
    // In other worlds and in the editor nothing falls asleep.
    auto* run = dynamic_cast<cGameWorldZoduzoruzi*>(world);
    if (!run || run->mEditMode)
        return;
    if (run->mView.isInCameraFrustum(position, mRadius, VIEW_MARGIN) ||
        run->mSleepers.isInNonVirtualArea(position, mRadius))
        return;
    // Both sides are squared, which spares a root: the limit is 0.25. Without a body the actor
    // counts as resting.
    if (body && body->getLinearVelocity().length2() > square(RESTING_SPEED))
        return;
    run->mSleepers.virtualizeActor(actor);
}

void cComponentVirtualization::wake(cActor* actor)
{
    // For an actor that is awake this does nothing, so callers need not ask first.
    if (mSleepsIn)
        mSleepsIn->mSleepers.wakeActor(actor);
}
