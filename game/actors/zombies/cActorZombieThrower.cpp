/*
 * Makes a zombie that switches between two kinds of target: a loose thing to fetch, and the
 * player's vehicle to throw it at. findObject sets the thing as mTarget, touching it leads through
 * onContact to pickUp, and update then clears the target so that the search for an enemy can start
 * again. While mCarried is set, holdObject places the thing each frame until updateAttack throws
 * it. Every way of letting go ends in dropObject, which undoes what pickUp changed.
 */
#include "game/actors/zombies/cActorZombieThrower.h"

#include "engine/physics/btmath.h"
#include "game/data/records/eZombieType.h"
#include "game/level/objects/meshes.h"
#include "game/worlds/cGameWorldHmap.h"

using namespace Zelk;

namespace
{

constexpr float FREE_TURN_SPEED = 4.0f, LADEN_TURN_SPEED = 1.2f; // radians a second

constexpr float FETCH_RANGE = 20.0f;          // metres
constexpr float RESTING_SPEED_SQUARED = 1.5f; // it doesn't run after what rolls
constexpr float PROGRESS_INTERVAL = 1.0f;     // seconds
constexpr float LEAST_PROGRESS = 0.25f;       // of the squared distance

constexpr float LIFT_TIME = 0.1f;      // seconds
constexpr float HOLD_TIME = 1.5f;      // seconds
constexpr float THROW_COOLDOWN = 2.0f; // seconds
constexpr float THROW_RANGE = 15.0f;   // metres
constexpr float THROW_SPEED = 20.0f;   // metres a second

} // namespace

void cActorZombieThrower::registerClass()
{
    addClass();
}

cActorZombieThrower::cActorZombieThrower()
{
    mZombieType = eZombieType::Thrower;
    mCoinsWorth = 4;
    mMaxVelocity = 3.5f;
    mTurnSpeed = FREE_TURN_SPEED;
    mSightRange = 30.0f;
}

// --- life -----------------------------------------------------------------------------------------------------------

void cActorZombieThrower::create(cGameWorld* world)
{
    cActorZombie::create(world);
    // Zero means there is no arm to follow, and holdObject then adds no swaying.
    mArmMesh = mRenderNode ? mRenderNode->findMesh("l_arm") : 0;
}

void cActorZombieThrower::destroy()
{
    dropObject(); // held by nobody, it would fall through the ground
    cActorZombie::destroy();
}

void cActorZombieThrower::update(float dt)
{
    cActorZombie::update(dt);
    // With full hands, or before it has seen an enemy, a thing must not stay its target, since
    // checkForEnemy looks for nobody while there is one.
    if (mCarried || !mSeenEnemy)
    {
        if (isFetching())
            mTarget.reset();
    }
    else if (isFetching())
        checkProgress(dt);
    else
        findObject();

    if (mCarried)
        holdObject(dt);
    else if (mLaden) // it was shot out of its hands
    {
        dropObject();
        idleWalk();
    }
    mThrowTimer = moveTowards(mThrowTimer, 0.0f, dt);
    mThrowCooldown = moveTowards(mThrowCooldown, 0.0f, dt);
}

void cActorZombieThrower::imDestroyed()
{
    dropObject();
    cActorZombie::imDestroyed();
}

// --- habits ---------------------------------------------------------------------------------------------------------

void cActorZombieThrower::checkForEnemy(float dt)
{
    if (mTarget)
        return;
    cActorZombie::checkForEnemy(dt);
    if (mTarget)
        mSeenEnemy = true;
}

void cActorZombieThrower::walkToPlayer()
{
    if (mCarried && getAiState() != eAiState::Attack)
        loopClip("carry");
    else
        cActorZombie::walkToPlayer();
}

void cActorZombieThrower::idleWalk()
{
    loopClip(mCarried ? "carry" : "walk");
}

void cActorZombieThrower::updateAttack(float dt)
{
    cActorZombie::updateAttack(dt);
    if (!mCarried || !mTarget || mThrowTimer > 0.0f)
        return;
    // The range is compared squared: 15 metres is 225, and a target with a radius of 2 makes it
    // 227.
    const float rangeSquared = square(THROW_RANGE) + mTarget->getBoundingRadius(); // a little more for a big target
    if (getDistanceSquared(*getTarget()) < rangeSquared)
        throwObject();
}

void cActorZombieThrower::move(float dt)
{
    if (!isFetching())
        return cActorZombie::move(dt);
    // It walks right up to the thing instead of stopping at a distance, because only contact lets
    // it pick the thing up.
    mAccelerate = !mBlockedAhead;
    if (!isWithinReach(*getTarget()))
        mTarget.reset();
}

void cActorZombieThrower::onContact(const sContact& contact)
{
    cActorZombie::onContact(contact);
    pickUp(contact, HOLD_TIME);
}

// --- fetching -------------------------------------------------------------------------------------------------------

bool cActorZombieThrower::isFetching() const
{
    return mTarget && mTarget->getKind() != eActorKind::PlayerVehicle;
}

bool cActorZombieThrower::isWithinReach(const cActorDestroyable& thing) const
{
    if (getDistanceSquared(thing) >= square(FETCH_RANGE))
        return false;
    // The limit is squared, so about 1.2 metres a second still counts as resting. A thing without
    // a body counts as resting too.
    return !thing.getBone() || thing.getBone()->getLinearVelocity().length2() <= RESTING_SPEED_SQUARED;
}

void cActorZombieThrower::findObject()
{
    if (!mLand)
        return;
    for (cActorDestroyable* thing : mLand->mCarriableDestroyables)
    {
        // The first thing that passes is taken, not the nearest. A rejected thing that no longer
        // exists reads as null and matches nothing in the list.
        if (thing->isThrown() || thing->isCarried() || !isWithinReach(*thing) ||
            std::ranges::count(mRejectedObjects, thing, &weak_ptr<cActorDestroyable>::get) > 0)
            continue;

        mTarget = thing;
        mLastObjectDistance = getDistanceSquared(*thing);
        mSearchTimer = PROGRESS_INTERVAL;
        // Asked before the state changes, so one that is already attacking keeps its clip.
        if (getAiState() != eAiState::Attack)
            loopClip("walk");
        setAiState(eAiState::Attack);
        return;
    }
}

void cActorZombieThrower::checkProgress(float dt)
{
    if (mTarget->isCarried()) // another was quicker
        return mTarget.reset();

    mSearchTimer -= dt;
    if (mSearchTimer > 0.0f)
        return;
    mSearchTimer = PROGRESS_INTERVAL;
    const float distance = getDistanceSquared(*getTarget());
    // From 10 metres to 9.9 the square falls from 100 to 98.01, which is enough; to 9.99 it falls
    // by only 0.2, and the thing is given up. The exchange also empties mTarget, so the next
    // update looks for another.
    if (std::exchange(mLastObjectDistance, distance) - distance < LEAST_PROGRESS)
        mRejectedObjects.push_back(std::exchange(mTarget, {}));
}

// --- carrying -------------------------------------------------------------------------------------------------------

void cActorZombieThrower::pickUp(const sContact& contact, float holdTime)
{
    cActorDestroyable& thing = *contact.other.get();
    // Whether it was thrown is taken from the moment of the hit, so a missile that has just struck
    // it isn't caught. A body is required because holdObject moves the thing by it.
    if (mCarried || !thing.getCanBeCarried() || contact.thrown || thing.isCarried() || !thing.getBone())
        return;

    mCarried = &thing;
    mLaden = true;
    thing.setCarried(true);
    thing.getBone()->setTrigger();
    mPickupPosition = thing.getPosition();
    mLiftProgress = 0.0f;
    mThrowTimer = holdTime;
    mTurnSpeed = LADEN_TURN_SPEED;
    loopClip("carry");
}

void cActorZombieThrower::holdObject(float dt)
{
    BulletRigidBody* body = mCarried->getBone();
    if (!body)
        return;

    const float head = mBoxCenter.y + 0.5f * mBoxSize.y;
    const float underside = mCarried->getBoxCenter().y - 0.5f * mCarried->getBoxSize().y;
    mLiftProgress = moveTowards(mLiftProgress, 1.0f, dt / LIFT_TIME);
    // The thing's underside rests on the top of the box. If the head is 1.0 above its position and
    // the underside 0.3 below the thing's own, the thing ends 1.3 up. At 0.02 seconds a frame the
    // lift takes five frames.
    vec3 point = mix(mPickupPosition, mPosition + Y_AXIS * (head - underside), mLiftProgress);
    if (mArmMesh)
        point += getMeshTranslation(mArmMesh);

    const btTransform place(mTransform.getBasis(), toBullet(point));
    body->reset();
    body->setMatrix(place);
    body->setMatrixNow(place);
}

void cActorZombieThrower::throwObject()
{
    BulletRigidBody* body = mCarried->getBone();
    if (!body)
        return;

    // If both are in the same spot there is no direction, and it throws straight ahead.
    const vec3 direction = normalizedOr(mTarget->getPosition() - mCarried->getPosition(), getForward());
    body->setLinearVelocity(toBullet(direction * THROW_SPEED));
    mCarried->setThrown(mAttackDamage);
    // This comes last because it empties mCarried, which the lines above still use.
    dropObject();
    mThrowCooldown = THROW_COOLDOWN;
    playThenWalk("attack_special");
}

void cActorZombieThrower::dropObject()
{
    // mLaden makes repeated calls harmless, such as death followed by destroy. It is tested
    // instead of mCarried so that the turning speed also comes back when the thing itself has
    // gone.
    if (!std::exchange(mLaden, false))
        return;
    mTurnSpeed = FREE_TURN_SPEED;
    cActorDestroyable* thing = std::exchange(mCarried, {}).get();
    if (!thing)
        return;
    thing->setCarried(false);
    if (BulletRigidBody* body = thing->getBone())
    {
        body->clearTrigger();
        body->wake();
    }
}
