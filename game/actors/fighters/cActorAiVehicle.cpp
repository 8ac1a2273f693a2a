/*
 * Runs a turreted vehicle as a state machine, one step a frame. Most steps first call
 * checkForEnemy, which records who is in sight and in range, then updateAttack, which fires on
 * that finding. Movement goes through mDestination, mNavigating and mTurningToDestination: setOff
 * raises both flags and approachDestination drops them on arrival. mCurrentPoint only notes where
 * it would like to be and does not drive it. changeState merely swaps the state and remembers the
 * last one, while setAiState also starts what the new state needs, so the two are not
 * interchangeable.
 */
#include "game/actors/fighters/cActorAiVehicle.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/cLogger.h"
#include "engine/core/random.h"
#include "engine/physics/btmath.h"
#include "game/level/logic/cActorArea.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

namespace
{

// Metres.
constexpr float SIGHT_RANGE = 27.0f;
constexpr float ATTACK_RANGE = 22.0f;
// 0.75 * 22 = 16.5 metres. From 22 to 27 metres an enemy is only watched, from 16.5 to 22 it is
// shot at, and nearer than that a vehicle driving to a point also halts.
constexpr float HOLDING_RANGE = 0.75f * ATTACK_RANGE; // it stops for an enemy this near
constexpr float ARRIVED = 2.0f;
constexpr float AIM_ABOVE = 1.5f; // its balls drop on their way

// Seconds.
constexpr float CHASE_PATIENCE = 12.0f;
constexpr float CHASE_REPATH = 3.0f, PATROL_REPATH = 4.0f;
constexpr float SHORTEST_GLANCE = 1.0f, LONGEST_GLANCE = 3.0f; // of a turret that sees nobody

constexpr float TURRET_RATE = 2.5f;                            // radians a second
constexpr float TURRET_ALIGNED = 0.05f, BODY_ALIGNED = 0.005f; // radians
constexpr float CRAWLING = 0.1f, CORNERING = 0.5f;             // of its speed
constexpr int BLAST_DAMAGE = 5;                                // of a rocket
constexpr int SLIGHTEST_SHAKE = 0;                             // the size of its end, as an explosion

// These are given the enemy as the actor to follow; shoot passes the vehicle itself for the other
// types.
bool homesIn(eBulletTypes::Enum type)
{
    return type == eBulletTypes::Rocket || type == eBulletTypes::TeslaOrb || type == eBulletTypes::HeavyRocket;
}

} // namespace

void cActorAiVehicle::registerClass()
{
    using T = cActorAiVehicle;
    cClassInfo& info = addClass();
    info.property("TurnToTarget", &T::getTurnToTarget, &T::setTurnToTarget).setGroup("Movement");
    info.property("Damage", &T::getDamage, &T::setDamage).setGroup("Attack");
    info.property("BulletType", &T::getBulletType, &T::setBulletType).setGroup("Attack");
    info.property("AttackInterval", &T::getAttackInterval, &T::setAttackInterval).setGroup("Attack");
    info.property("BulletVelocity", &T::getBulletVelocity, &T::setBulletVelocity).setGroup("Attack");
    info.property("TurretFileName", &T::getTurretFileName, &T::setTurretFileName).setGroup("Turret");
    info.property("TurretTilePaletteName", &T::getTurretTilePaletteName, &T::setTurretTilePaletteName)
        .setGroup("Turret");
    info.property("TurretOffset", &T::getTurretOffset, &T::setTurretOffset).setGroup("Turret");
    info.property("TurretZOffset", &T::getTurretZOffset, &T::setTurretZOffset).setGroup("Turret");
    info.property("ShellSpawnOffset", &T::getShellSpawnOffset, &T::setShellSpawnOffset).setGroup("Turret");
    info.property("NavigationIdleTime", &T::getNavigationIdleTime, &T::setNavigationIdleTime);
    info.property("WreckageRenderfile", &T::getWreckageRenderfile, &T::setWreckageRenderfile).setGroup("Wreck");
    info.property("WreckagePhysicsfile", &T::getWreckagePhysicsfile, &T::setWreckagePhysicsfile).setGroup("Wreck");
    info.property("TurretWreckRenderfile", &T::getTurretWreckRenderfile, &T::setTurretWreckRenderfile)
        .setGroup("Wreck");
    info.property("TurretWreckPhysicsfile", &T::getTurretWreckPhysicsfile, &T::setTurretWreckPhysicsfile)
        .setGroup("Wreck");
    info.link("ProtectArea", &T::addProtectArea);
    info.link("Waypoint", &T::addWaypoint);
}

cActorAiVehicle::cActorAiVehicle()
{
    mKind = eActorKind::AiVehicle;
    mTargetable = true;
}

// --- life -----------------------------------------------------------------------------------------------------------

void cActorAiVehicle::create(cGameWorld* world)
{
    // Read before the base class creates the vehicle, so that it tells whether goToTarget was
    // called earlier. Such an order has already set mDestination, which must not be overwritten
    // with the starting place.
    const bool withoutOrders = mFirstCreation && !mNavigating;
    cActorMovingVhc::create(world);
    if (withoutOrders)
        mDestination = mPosition; // after a chase it returns there
    if (!mTurretFileName.empty())
        mGun.load(*world, mTurretFileName);
    // A step of zero seconds puts the turret on the body at once, before the first update.
    updateTurret(0.0f);
}

void cActorAiVehicle::destroy()
{
    mGun.unload();
    cActorMovingVhc::destroy();
}

void cActorAiVehicle::update(float dt)
{
    cActorMovingVhc::update(dt);
    // The base update comes first, and a vehicle that is no longer alive after it neither thinks
    // nor moves its turret.
    if (!isAlive())
        return;

    // The state is read once, so a change made within a step takes effect in the next frame.
    switch (mAiState)
    {
    case eAiState::Idle: idle(dt); break;
    case eAiState::DriveToPoint: driveAi(dt); break;
    case eAiState::Patrol: patrol(dt); break;
    case eAiState::WaitAtPatrolPoint: waitPatrol(dt); break;
    case eAiState::HoldAndShoot: playerClose(dt); break;
    case eAiState::ProtectArea: protectArea(dt); break;
    case eAiState::Chase: chase(dt); break;
    }
    updateTurret(dt);
}

bool cActorAiVehicle::hasRenderNode(const cRenderNode* node) const
{
    return cActorMovingVhc::hasRenderNode(node) || (node && node == mGun.model.get());
}

int cActorAiVehicle::addDamage(int damage, const vec3& position, cActorDestroyable* attacker, int bonus)
{
    // Whoever hurts it becomes its quarry, unless it already has one. This is also what brings it
    // out of ProtectArea, whose own step does nothing.
    if (attacker)
        aggroTarget(attacker, /*force*/ false);
    return cActorMovingVhc::addDamage(damage, position, attacker, bonus);
}

void cActorAiVehicle::imDestroyed()
{
    if (mRun)
        mRun->mView.explosion(SLIGHTEST_SHAKE);
    cActorMovingVhc::imDestroyed();
}

// --- orders ---------------------------------------------------------------------------------------------------------

void cActorAiVehicle::setAiState(eAiState state)
{
    changeState(state);
    // Idle means driving back to mDestination and resting there, so it sets off here. After an
    // arrival the next check finds it within reach and ends the drive again.
    if (state == eAiState::Idle)
        setOff();
    if (state == eAiState::Patrol)
        startPatrol();
    // The |= only adds a turn; one that is already under way goes on when mTurnToTarget is false.
    if (state == eAiState::Patrol || state == eAiState::HoldAndShoot)
        mTurningToDestination |= mTurnToTarget;
}

void cActorAiVehicle::aggroTarget(cActorDestroyable* target, bool force)
{
    if (target == this || (mChaseTarget && !force))
        return;
    mChaseTarget = target;
    // Entering Chase twice would make Chase its own previous state, and endChase could not return
    // to the interrupted order. A forced change of quarry therefore leaves the state alone.
    if (mAiState != eAiState::Chase)
        changeState(eAiState::Chase);
}

void cActorAiVehicle::goToTarget(const vec3& point)
{
    mDestination = point;
    changeState(eAiState::DriveToPoint);
    setOff();
}

void cActorAiVehicle::startPatrol()
{
    mPatrolIndex = 0;
    resumePatrol();
}

void cActorAiVehicle::resumePatrol()
{
    // With no points, or an index past the end, mCurrentPoint keeps its value.
    if (mPatrolIndex < mPatrolPoints.size())
        mCurrentPoint = mPatrolPoints[mPatrolIndex].position;
}

void cActorAiVehicle::nextPatrolPoint()
{
    // With three points and index 2, last is true: a looping patrol goes on to index 0, any other
    // becomes idle. With no points last is false, so the test for an empty list must stand beside
    // it.
    const bool last = mPatrolIndex + 1 == mPatrolPoints.size();
    if (!mPatrolPoints.empty() && (!last || mLoopPatrol))
    {
        // The wait belongs to the point just finished, so it is read before the index moves on.
        mWaitTimer = mPatrolPoints[mPatrolIndex].wait;
        mPatrolIndex = last ? 0 : mPatrolIndex + 1;
        changeState(eAiState::WaitAtPatrolPoint);
    }
    else
        setAiState(eAiState::Idle);
    resumePatrol();
}

void cActorAiVehicle::addWaypoint(const cActorRef& waypoint)
{
    // A negative UID means that no waypoint is linked yet. The first link is kept, and further
    // ones are only logged.
    if (mFirstWaypointRef.getUID() >= 0)
        cLogger::logInternal(eLogSeverity::CodeError, "ActorAiVehicle: Only one first waypoint is allowed!");
    else
        mFirstWaypointRef = cActorRef(waypoint.getUID());
}

void cActorAiVehicle::checkActorRefs()
{
    mReferencesDone = true;
    // A link that is missing, or leads to something other than an area, leaves the state as it
    // was.
    if (const auto* area = dynamic_cast<cActorArea*>(mProtectAreaRef.get(mWorld)))
    {
        area->getArea(mProtectedArea.first, mProtectedArea.second);
        changeState(eAiState::ProtectArea);
    }
}

// --- the states -----------------------------------------------------------------------------------------------------

void cActorAiVehicle::idle(float dt)
{
    // While this timer runs, a sighting does not move mCurrentPoint. It stops at 0, which lets
    // checkForEnemy move it.
    if (mNavigationPath.empty())
        mNavigationTimer = std::max(mNavigationTimer - dt, 0.0f);
    checkForEnemy(dt);
    updateAttack(dt);
    navigate(dt);
}

void cActorAiVehicle::driveAi(float dt)
{
    // The inputs are released before the early return below, so a vehicle that holds its position
    // does not keep accelerating.
    releaseInputs();
    checkForEnemy(dt);
    updateAttack(dt);
    if (mHoldPosition)
        return;

    // Speed recovers by 1 a second: after a corner at 0.5 it takes half a second to reach full
    // speed.
    mSpeedMultiplier = std::min(mSpeedMultiplier + dt, 1.0f);
    if (mTurningToDestination)
    {
        turn(dt, mDestination);
        // Replaces the multiplier that turn has just set, so on this drive it corners at half
        // speed however large the angle is.
        mSpeedMultiplier = CORNERING;
    }
    if (approachDestination())
        setAiState(eAiState::Idle);
}

void cActorAiVehicle::patrol(float dt)
{
    checkForEnemy(dt);
    updateAttack(dt);
    // A sighting may have moved mCurrentPoint to an enemy; every 4 seconds it is set back to the
    // patrol point.
    if ((mRepathTimer -= dt) < 0.0f)
    {
        mRepathTimer = PATROL_REPATH;
        resumePatrol();
    }
    navigate(dt);
    // As the path stays empty, a patrol frame leads straight on to the next point's wait, and the
    // patrol is spent mostly in WaitAtPatrolPoint.
    if (mNavigationPath.empty())
        nextPatrolPoint();
}

void cActorAiVehicle::waitPatrol(float dt)
{
    if ((mWaitTimer -= dt) <= 0.0f)
    {
        // changeState, not setAiState, which would start the patrol again at its first point.
        changeState(eAiState::Patrol);
        mTurningToDestination |= mTurnToTarget;
    }
    checkForEnemy(dt);
    updateAttack(dt);
}

void cActorAiVehicle::playerClose(float dt)
{
    mAccelerate = mBrake = false;
    checkForEnemy(dt);
    updateAttack(dt);
}

void cActorAiVehicle::chase(float dt)
{
    checkForEnemy(dt);
    // checkForEnemy may just have given up the chase; going on would write the lost quarry's data
    // over the state that was resumed.
    if (mAiState != eAiState::Chase)
        return;
    navigate(dt);

    if (const cActorDestroyable* hunted = mChaseTarget.get())
    {
        // The quarry's place overrides the one that checkForEnemy stored, so turret and body
        // follow the quarry every frame, while mCurrentPoint catches up only every 3 seconds.
        mTargetPosition = hunted->getPosition();
        if ((mNavigationTimer -= dt) <= 0.0f)
        {
            mCurrentPoint = mTargetPosition;
            mNavigationTimer = CHASE_REPATH;
        }
    }
    else
        endChase();
    updateAttack(dt);
}

void cActorAiVehicle::endChase()
{
    mNavigationTimer = 0.0f;
    // From Idle this sends it home, since setAiState sets off for mDestination. Patrol is handled
    // below, because setAiState would put its index back to 0.
    if (mPreviousState != eAiState::Patrol)
        return setAiState(mPreviousState);

    changeState(eAiState::Patrol); // where it broke off
    resumePatrol();
    mTurningToDestination |= mTurnToTarget;
}

// --- fighting -------------------------------------------------------------------------------------------------------

/// It takes the first that is in range, not the nearest.
void cActorAiVehicle::checkForEnemy(float dt)
{
    // Cleared every frame, so a target lasts only as long as it is found again, and nothing is
    // shot at without a level.
    mEnemyInSight = mHasTarget = mHoldPosition = false;
    if (!mLand)
        return;

    // With enemies at 25, 20 and 15 metres in this order, the first is watched, the second is
    // engaged and the third is not looked at.
    for (cActorDestroyable* enemy : mSide == eSide::Player ? mLand->mHostileDestroyables : mLand->mFriendlyDestroyables)
    {
        const float distance = length(enemy->getPosition() - mPosition);
        if (!enemy->getTargetable() || distance >= SIGHT_RANGE)
            continue;
        mEnemyInSight = true;
        mLostSightTimer = 0.0f;
        if (distance < ATTACK_RANGE)
            return engage(*enemy, distance, dt);
        mTargetPosition = enemy->getPosition(); // it is watched as it comes
        if (mAiState != eAiState::Chase && mNavigationTimer <= 0.0f)
            mCurrentPoint = enemy->getPosition();
    }

    // Any enemy in sight resets the timer, not just the quarry. Only after more than 12 seconds
    // with nobody within 27 metres does it give up.
    if (mAiState == eAiState::Chase && !mEnemyInSight && (mLostSightTimer += dt) > CHASE_PATIENCE)
    {
        mLostSightTimer = 0.0f;
        mChaseTarget = {};
        rethinkNavigationData();
        endChase();
    }
}

void cActorAiVehicle::engage(cActorDestroyable& enemy, float distance, float dt)
{
    // Only driveAi heeds mHoldPosition: on its way to a point it shoots while driving until the
    // enemy is nearer than 16.5 metres.
    const bool near = distance < HOLDING_RANGE;
    mHoldPosition = near || mAiState == eAiState::Patrol;
    if (near && (mAiState == eAiState::Idle || mAiState == eAiState::Chase))
        rethinkNavigationData();

    mHasTarget = true;
    mTarget = &enemy;
    mTargetPosition = enemy.getPosition();
    // Needs mEnemyInSight and mTargetPosition set beforehand, or it would not aim at this enemy.
    // Together with the call in update this gives 5 radians a second.
    updateTurret(dt); // in a fight it turns twice as fast
}

void cActorAiVehicle::updateAttack(float dt)
{
    if (!mHasTarget)
        return;
    // It counts only while there is a target and may fall below 0 as the turret swings round, so
    // the shot comes as soon as the barrel is aligned. The full interval is then set anew, and
    // lost time is not made up by a burst.
    mShotCountdown -= dt;
    if (mShotCountdown <= 0.0f && mGun.isAligned(TURRET_ALIGNED))
    {
        shoot();
        mShotCountdown = mAttackInterval;
    }
    if (mTurnToTarget)
        turn(dt, mTargetPosition);
}

void cActorAiVehicle::shoot()
{
    if (!mRun)
        return;
    // The turret's pivot, raised to the height of the muzzle. The z offset then runs along the
    // barrel with its sign turned: -3.5 puts the muzzle 3.5 metres before the pivot.
    vec3 muzzle = toEngine(mTransform * btVector3(0.0f, mShellSpawnOffset.y, mTurretZOffset));
    if (mGun.model)
        muzzle -= mGun.forward * mShellSpawnOffset.z;

    // Points from the aim point to the muzzle, away from the enemy. If both coincide, the
    // vehicle's own backward direction serves.
    const vec3 backwards = normalizedOr(muzzle - (mTargetPosition + Y_AXIS * AIM_ABOVE), -getForward());
    const auto type = eBulletTypes::Enum(mBulletType);
    mRun->createBullet(type, homesIn(type) ? mTarget.get() : this, muzzle, backwards, mBulletVelocity, mDamage,
                       BLAST_DAMAGE, ATTACK_RANGE);
}

void cActorAiVehicle::updateTurret(float dt)
{
    if (!mGun.model)
        return;
    mTurretIdleTimer -= dt;
    if (mEnemyInSight && mTrackAimPoint)
        mGun.aim(mTransform, mTargetPosition);
    // The timer runs on during a fight, so after a long one the turret looks elsewhere as soon as
    // the enemy is out of sight.
    if (!mEnemyInSight && mTurretIdleTimer <= 0.0f)
    {
        mGun.targetYaw = randomFloat(0.0f, TWO_PI);
        mTurretIdleTimer = randomFloat(SHORTEST_GLANCE, LONGEST_GLANCE);
    }
    // Turned before it is placed, so the model shows this frame's angle.
    mGun.turn(TURRET_RATE * dt);
    mGun.place(toModelMatrix(mTransform), {0.0f, mTurretOffset, mTurretZOffset}, getModelScale());
}

// --- driving --------------------------------------------------------------------------------------------------------

void cActorAiVehicle::navigate(float dt)
{
    // Inputs last one frame; approachDestination presses the accelerator again if there is still
    // way to go.
    releaseInputs();
    if (mAiState == eAiState::HoldAndShoot)
        return;
    if (mTurningToDestination)
        turn(dt, mDestination);
    if (!approachDestination() || mNavigationPath.empty())
        return;

    mDestination = mNavigationPath.front();
    mNavigationPath.erase(mNavigationPath.begin());
    setOff();
}

bool cActorAiVehicle::approachDestination()
{
    // False also when there is no drive, so an arrival is reported once. With mTurnBeforeDriving
    // it waits here until turn has lined up the body.
    if (!mNavigating || (mTurnBeforeDriving && mTurningToDestination))
        return false;
    mAccelerate = length(mDestination - mPosition) > ARRIVED;
    if (mAccelerate)
        return false;
    mNavigating = mTurningToDestination = false;
    return true;
}

void cActorAiVehicle::turn(float dt, const vec3& point)
{
    // Wrapping picks the short way round: from heading 3.0 to -3.0 the difference of -6.0 becomes
    // about 0.28.
    const float error = wrapAngle(headingOf(point - mPosition) - mHeading);
    if (std::abs(error) < BODY_ALIGNED)
        mTurningToDestination = false;
    // An error of 0.28 leaves 0.72 of the speed, and from 0.9 radians on it crawls at 0.1.
    mSpeedMultiplier = std::max(1.0f - std::abs(error), CRAWLING);
    // The step is limited to mTurnSpeed * dt and stops at the error, so it does not swing past the
    // point.
    mHeading = wrapAngle(mHeading + moveTowards(0.0f, error, mTurnSpeed * dt));
}
