/*
 * Runs the common zombie as a state machine around a weakly held target. An update first takes the
 * contacts noted since the last one and follows the run's phase, then lets the base class do its
 * part, and steps the current state if the zombie still lives. The states set heading,
 * acceleration and clips through small habits, many of them virtual for the special kinds to
 * replace. Changes of state go through `setAiState`, so that the end of a special attack is
 * noticed. What is settled at the first creation, such as home and skin, outlasts `destroy`; the
 * ring is made anew.
 */
#include "game/actors/zombies/cActorZombie.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"
#include "engine/physics/btmath.h"
#include "engine/physics/cPhysicsMeshManager.h"
#include "game/app/widgets/layout.h"
#include "game/audio/sounds.h"
#include "game/data/records/eZombieType.h"
#include "game/data/save/cUserData.h"
#include "game/level/logic/cActorMission.h"
#include "game/level/terrain/cLightmapper.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

#include <bit>

using namespace Zelk;

namespace
{

constexpr float STRIKING_DISTANCE = 0.1f; // metres from its middle: the arms reach over the bonnet
constexpr float LOOK_TIME = 2.0f;         // seconds in one direction
constexpr float HIKE_GOAL_RADIUS = 2.0f;  // metres
constexpr float TAUNT_CHANCE = 0.2f;
constexpr float SHOVE_SPEED = 4.0f; // metres a second, whatever the mass
constexpr unsigned MOST_SKINS = 16;

constexpr int NO_MISSION = -1;
constexpr uint32_t WHITE = 0xffffff;

// Packs the colour of the mission's slot with red in the lowest byte: 1, 0.5 and 0 become
// 0x007fff. The parts must lie between 0 and 1, or they would spill into the neighbouring byte. A
// mission without a slot gets white.
uint32_t getMissionColor(int missionId)
{
    const int slot = userData().findSlot(missionId);
    if (slot == cUserData::NO_SLOT)
        return WHITE;
    const sGuiColor3f& color = MISSION_COLORS[slot];
    return uint32_t(color.r * 255.0f) | uint32_t(color.g * 255.0f) << 8 | uint32_t(color.b * 255.0f) << 16;
}

} // namespace

void cActorZombie::registerClass()
{
    using T = cActorZombie;
    cClassInfo& info = addClass();
    info.property("HitDamage", &T::getHitDamage, &T::setHitDamage);
    info.property("HitResistanceForce", &T::getHitResistanceForce, &T::setHitResistanceForce);
    info.property("AttackDamage", &T::getAttackDamage, &T::setAttackDamage);
    // Bound through its setter, so that a value from outside passes the check there.
    info.property("TextureVariance", &T::getTextureVariance, &T::setTextureVariance);
    info.property("CoinsWorth", &T::getCoinsWorth, &T::setCoinsWorth);
    info.property("ZombieType", &T::mZombieType).addFlags(cAttributes::EditorFlag4);
    info.property("DropsCoin", &T::getDropsCoin, &T::setDropsCoin);
    info.property("PermaDeath", &T::getPermaDeath, &T::setPermaDeath);
    info.property("ImBoss", &T::getImBoss, &T::setImBoss);
    info.property("AttackInterval", &T::getAttackInterval, &T::setAttackInterval);
    info.property("RagdollPhysicsFilename", &T::getRagdollPhysicsFilename, &T::setRagdollPhysicsFilename);
    info.event("Death", &T::mDeathEvent);
}

// No two are alike, or a crowd would march like an army.
cActorZombie::cActorZombie() : mBodyRadius(randomFloat(0.8f, 1.1f))
{
    mKind = eActorKind::Zombie;
    mContactRadius = STRIKING_DISTANCE;
    mMaxVelocity = randomFloat(1.4f, 2.3f);
    mTurnSpeed = randomFloat(1.2f, 2.2f);
    // Both start equal, so it doesn't begin its life with a turn.
    mHeading = mTargetHeading = randomFloat(0.0f, TWO_PI);
}

cActorZombie::~cActorZombie() = default;

void cActorZombie::setTextureVariance(int skins)
{
    // Allowed are 0 and the powers of two up to 16. 6 has two bits set and is reported; so is a
    // negative count, which the cast makes huge.
    if (std::popcount(unsigned(skins)) > 1 || unsigned(skins) > MOST_SKINS)
        cLogger::logInternal(eLogSeverity::AssetError, "TextureVariance can only be 0,1,2,4,8,16");
    mTextureVariance = skins;
}

// --- life -----------------------------------------------------------------------------------------------------------

void cActorZombie::create(cGameWorld* world)
{
    // Taken before the base class's `create` runs, so that nothing done there to the flag matters
    // here.
    const bool first = mFirstCreation;
    cActorMovingVhc::create(world);
    mReferencesDone = false;

    // Once in its life: a second pass would move its home, draw another skin and multiply its
    // sight again.
    if (first)
    {
        mHomePosition = mPosition;
        // With 4 skins a draw of 3 gives 0.75, where the last quarter of the texture begins. With
        // 0 or 1 the offset stays 0.
        if (mTextureVariance > 1)
            mTextureVarianceOffset = float(randomInt(mTextureVariance)) / float(mTextureVariance);
        if (mRiseFromGround)
            restartVerticalAnim();
        recallWounds();
        widenSight();
        holdDollFiles();
    }
    if (mRenderNode)
    {
        mRenderNode->setDynamicBatching(true);
        // Not just the first time: a zombie that is made again shows the skin it drew then.
        mRenderNode->setInstanceParam(mHitFlash, 0.0f, 0.0f, mTextureVarianceOffset);
    }
    updateRenderNode();
    placeBody();
}

/// Or the frame of a blast would wait for them.
void cActorZombie::holdDollFiles()
{
    if (mRenderNode)
        mModel = cRenderResModel(mRenderModelFilename);
    if (!mRagdollPhysicsFilename.empty())
        cSingleton<cPhysicsMeshManager>::mSingleton->loadMesh(mRagdollPhysicsFilename.c_str(), 1.0f, false);
}

void cActorZombie::widenSight()
{
    if (!mRun || mZombieType == eZombieType::Exploding)
        return;
    mSightRange *= mRun->getZombieSightFactor();
    if (mZombieType == eZombieType::Basic || mZombieType == eZombieType::Armored || mZombieType == eZombieType::Boss)
        mSightRange *= mRun->getBasicZombieSightFactor();
}

void cActorZombie::destroy()
{
    cActorMovingVhc::destroy();
    // The ring belongs to the lightmapper and would stay on the ground without its zombie.
    destroyDecal();
    // What happened to the old body must not be answered after the next `create`.
    mContacts.clear();
    mPhysicsMesh = nullptr;
}

void cActorZombie::update(float dt)
{
    takeContacts();
    followPhase();
    cActorMovingVhc::update(dt);
    // Asked after the contacts are taken, since they may have killed it.
    if (isAlive())
        updateState(dt);
    updateDecal();
    if (mRenderNode && mHitFlash > 0.0f)
    {
        // A full flash of 1 is gone after a quarter of a second.
        mHitFlash = moveTowards(mHitFlash, 0.0f, FLASH_FADE * dt);
        mRenderNode->setInstanceParam(mHitFlash, 0.0f, 0.0f, mTextureVarianceOffset);
    }
    // Cleared after the state has read it, so a touch must be found again before the next step
    // counts it.
    mTouchingTarget = false;
    updateCharge(dt);
}

/// They only hunt while the run is played.
void cActorZombie::followPhase()
{
    // While the results are awaited it stays as it was. Otherwise the phase decides at each
    // update, and overrules a `setPassive` from elsewhere.
    if (!mRun || mRun->getPhase() == ePhase::WaitingForResults)
        return;
    if (const bool passive = !mRun->isPlaying(); passive != mPassive)
        setPassive(passive);
}

// --- what others tell it --------------------------------------------------------------------------------------------

void cActorZombie::setTargetBrain(cActorDestroyable* target)
{
    if (mPassive || target == getTarget())
        return;
    if (mAiState != eAiState::Attack)
        loopClip("walk");
    // Null passes through here too: the next `updateAttack` finds no target, and stands still or
    // takes up the hike again.
    setAiState(eAiState::Attack);
    mTarget = target;
}

void cActorZombie::setPassive(bool passive)
{
    mPassive = passive;
    if (!passive || !mTarget)
        return;
    // Before the target is dropped, so that `onAttackSpecialEnded` can still find it.
    standStill();
    mTarget.reset();
}

void cActorZombie::startHiking(const vec3& destination)
{
    mHikeTarget = destination;
    mHiking = mHikeStarted = true;
    setAiState(eAiState::Hiking);
}

void cActorZombie::restartVerticalAnim()
{
    mVerticalOffset = -mBoxSize.y;
}

// --- states ---------------------------------------------------------------------------------------------------------

void cActorZombie::setAiState(eAiState state)
{
    // The new state is stored before the hook runs, so the hook may choose yet another one without
    // being called twice.
    if (std::exchange(mAiState, state) == eAiState::AttackSpecial && state != eAiState::AttackSpecial)
        onAttackSpecialEnded();
}

void cActorZombie::updateState(float dt)
{
    switch (mAiState)
    {
    case eAiState::Idle: updateIdle(dt); break;
    case eAiState::Wander: updateWander(dt); break;
    case eAiState::Attack: updateAttack(dt); break;
    case eAiState::AttackSpecial: updateAttackSpecial(dt); break;
    case eAiState::Hiking: updateHiking(dt); break;
    }
}

// Leaves the state timer alone; who wants a rest of a certain length sets it afterwards, as
// `updateWander` does.
void cActorZombie::standStill()
{
    setAiState(eAiState::Idle);
    mAccelerate = false;
    mAnimation.clear();
}

void cActorZombie::updateIdle(float dt)
{
    checkForEnemy(dt);
    lookAround(dt);

    mStateTimer -= dt;
    // `checkForEnemy` may just have begun an attack, which wandering would overwrite.
    if (mStateTimer > 0.0f || mTarget)
        return;
    mStateTimer = randomFloat(1.0f, 4.0f);
    setAiState(eAiState::Wander);
    idleWalk();
}

void cActorZombie::updateWander(float dt)
{
    turn(dt);
    mAccelerate = true;

    mStateTimer -= dt;
    if (mStateTimer <= 0.0f)
    {
        standStill();
        mStateTimer = randomFloat(3.0f, 8.0f);
    }
    // Comes last, or `standStill` could undo the attack that it begins.
    checkForEnemy(dt);
}

void cActorZombie::updateAttack(float dt)
{
    if (mTarget)
    {
        turnTo(mTarget->getPosition(), dt);
        move(dt);
        return;
    }

    // Also ends a special attack whose target is gone, when a special kind calls this from its own
    // state. A hike that the fight broke off is then resumed.
    standStill();
    if (mHiking)
    {
        setAiState(eAiState::Hiking);
        loopClip("walk");
    }
}

void cActorZombie::updateHiking(float dt)
{
    if (std::exchange(mHikeStarted, false))
        walkOutOfStep();
    checkForEnemy(dt);
    if (mAiState != eAiState::Hiking) // arriving now would leave it idle beside its prey for good
        return;

    turnTo(mHikeTarget, dt);
    mAccelerate = !mPassive;
    // Measured on the ground, so a goal above or below it can still be reached: 1.9 metres away
    // gives 3.61, which is less than 4.
    if (lengthSquared(flat(mHikeTarget - mPosition)) < square(HIKE_GOAL_RADIUS))
    {
        mHiking = false;
        standStill();
    }
}

// --- habits ---------------------------------------------------------------------------------------------------------

void cActorZombie::checkForEnemy(float dt)
{
    if (mPassive || mTarget || !mLand)
        return;

    for (cActorDestroyable* prey : mLand->mFriendlyDestroyables) // the last in sight stays the target
    {
        if (prey == this || !prey->getTargetable() || getDistanceSquared(*prey) >= square(mSightRange))
            continue;
        // Before the change of state, since it starts the clip only when there is no attack yet.
        // For a second prey in the same pass the clip therefore runs on.
        walkToPlayer();
        setAiState(eAiState::Attack);
        mTarget = prey;
        taunt();
    }
}

void cActorZombie::taunt()
{
    if (randomFloat() < TAUNT_CHANCE)
        playSound(eSoundTypes::ZombieTaunt, mPosition);
}

void cActorZombie::walkToPlayer()
{
    if (mAiState != eAiState::Attack)
        walkOutOfStep();
}

void cActorZombie::idleWalk()
{
    loopClip("walk");
}

void cActorZombie::move(float dt)
{
    if (!mTarget)
        return;
    if (!mTouchingTarget)
    {
        mAccelerate = !mBlockedAhead;
        return;
    }

    // A special attack keeps its drive even while it touches the target.
    if (mAiState != eAiState::AttackSpecial)
        mAccelerate = false;
    // Runs only during a touch. A target that pulls away and comes back is struck after what was
    // left, not after a whole interval.
    mAttackTimer -= dt;
    if (mAttackTimer <= 0.0f)
        attack();
}

void cActorZombie::attack()
{
    mAttackTimer = mAttackInterval;
    // The damage goes through the run; without one just the clip is played.
    if (mTarget && mRun)
        mRun->addDamage(getTarget(), this, mAttackDamage, mPosition);
    playThenWalk("attack");
}

void cActorZombie::turn(float dt)
{
    // The difference is wrapped so that it can turn across the full circle. From 6.0 to 0.2 it is
    // -5.8, wrapped 0.48; at 2 radians a second, a frame of 0.1 seconds turns it by 0.2, to 6.2
    // before the last wrap.
    const float step = moveTowards(0.0f, wrapAngle(mTargetHeading - mHeading), mTurnSpeed * dt);
    mHeading = wrapAngle(mHeading + step);
}

void cActorZombie::turnTo(const vec3& point, float dt)
{
    mTargetHeading = headingOf(point - mPosition);
    turn(dt);
}

void cActorZombie::lookAround(float dt)
{
    mHeadingTimer -= dt;
    if (mHeadingTimer <= 0.0f)
    {
        // The last turn may be unfinished: at 1.2 radians a second it gets through 2.4 in this
        // time, less than half a circle.
        mTargetHeading = randomFloat(0.0f, TWO_PI);
        mHeadingTimer = LOOK_TIME;
    }
    turn(dt);
}

void cActorZombie::loopClip(std::string_view clip)
{
    mAnimation.clear().play(clip, cAnimationQueue::FOREVER);
}

void cActorZombie::keepClip(std::string_view clip)
{
    if (mAnimation.getCurrentClipName() != clip)
        loopClip(clip);
}

void cActorZombie::stopWalking()
{
    mAccelerate = false;
    if (mAnimation.getCurrentClipName() == "walk")
        mAnimation.clear();
}

void cActorZombie::playThenWalk(std::string_view clip)
{
    // The walk is queued behind the single clip, so nobody has to watch for its end.
    mAnimation.clear().play(clip, 1).play("walk", cAnimationQueue::FOREVER);
}

void cActorZombie::walkOutOfStep()
{
    loopClip("walk");
    // Skips a random time into the clip that was just started, or zombies that set off together
    // would step together.
    mAnimation.update(randomFloat());
}

bool cActorZombie::shoveTarget(bool level)
{
    BulletRigidBody* body = mTarget ? mTarget->getBone() : nullptr;
    if (!body)
        return false;

    const btTransform place = body->getMatrix();
    const vec3 lever = mPosition - toEngine(place.getOrigin());
    // Speed times mass makes the impulse: 4000 newton seconds for a body of 1000 kilograms, which
    // gains 4 metres a second. The lever runs from the body's origin to the zombie.
    body->applyImpulseAtPos(toBullet(getForward() * (SHOVE_SPEED * body->getMass())),
                            btTransmul(place, toBullet(level ? flat(lever) : lever)));
    // A sleeping body isn't simulated, so the push would not show.
    body->wake();
    return true;
}

// In metres squared and with the height: compare it with a squared range.
float cActorZombie::getDistanceSquared(const cActor& other) const
{
    return lengthSquared(other.getPosition() - mPosition);
}

// --- the ring on the ground -----------------------------------------------------------------------------------------

/// Not in `create`: the mission that its death is linked to may come later in the level.
void cActorZombie::checkActorRefs()
{
    mReferencesDone = true;
    createDecal();
}

/// That for which it is to be killed.
int cActorZombie::findMissionId()
{
    if (mRun && !mRun->remembersActors()) // missions belong to the story
        return NO_MISSION;
    // A mission linked to its own death goes before the run's mission for its type, and is found
    // even without a run.
    for (sActorLink& link : mDeathEvent.mLinks)
        if (const auto* mission = dynamic_cast<const cActorMission*>(link.target.get(mWorld)))
            return mission->getMissionId();
    return mRun ? mRun->getKillMissionId(getZombieType()) : NO_MISSION;
}

void cActorZombie::createDecal()
{
    const int missionId = findMissionId();
    cLightmapper* lightmapper = cSingleton<cLightmapper>::mSingleton;
    // `updateDecal` uses the land without asking for it, so there must be no ring where there is
    // none. A boss gets its own ring, in the mission's colour if it has one.
    if (lightmapper && mLand && (mImBoss || missionId >= 0))
        mDecal = lightmapper->createDecal(mImBoss ? "decal_champion" : "decal_basiczombie",
                                          missionId >= 0 ? getMissionColor(missionId) : WHITE);
}

void cActorZombie::updateDecal()
{
    if (mDecal == cLightmapper::NONE)
        return;
    const vec3 ground = {mPosition.x, mLand->getGroundHeight(mPosition.x, mPosition.z), mPosition.z};
    cSingleton<cLightmapper>::mSingleton->updateDecal(mDecal, ground, X_AXIS, 1.0f);

    // This asks just for the mission of its type. A boss, or one whose death is linked to
    // something, keeps its ring regardless.
    const bool missionOver = mRun && mRun->getKillMissionId(getZombieType()) < 0;
    if (missionOver && !mImBoss && mDeathEvent.mLinks.empty())
        destroyDecal();
}

void cActorZombie::destroyDecal()
{
    if (cLightmapper* lightmapper = cSingleton<cLightmapper>::mSingleton)
        lightmapper->destroyProjectedRect(lightmapper->mDecals, mDecal);
    // Tells `updateDecal` that there is nothing left to move.
    mDecal = cLightmapper::NONE;
}
