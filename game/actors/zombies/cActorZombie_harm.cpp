/*
 * Handles what touches, hurts and kills a zombie. handleCollision pushes it out of its neighbours
 * and obstacles without the physics engine; a body exists only near a car, and its hits are
 * gathered by handleHit and worked off later by takeContacts. Wounds pass through addDamage, which
 * also saves the health of those that are remembered between levels, for recallWounds to read
 * back. Electricity deals its damage in small blasts and jumps from zombie to zombie.
 */
#include "game/actors/zombies/cActorZombie.h"

#include "engine/physics/btmath.h"
#include "engine/physics/cPhysicsMeshManager.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/level/objects/reach.h"
#include "game/level/terrain/cLevelComponent_Heightmap.h"
#include "game/worlds/gameplay/cCollisionInfo.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"
#include "platform/memory/prefetch.h"

#include <BulletDynamics/Dynamics/btRigidBody.h>

using namespace Zelk;

namespace
{

constexpr float BODY_MARGIN = 0.1f;      // square metres, on the circle in which a car makes it solid
constexpr float DEADLY_IMPULSE = 200.0f; // newton seconds, of anything but a car
constexpr float HIT_FLASH = 0.7f;
constexpr int SQUISH_DAMAGE = 1000;

// A boss heals between two visits. In parts of its full health.
constexpr int HEALED_PART = 10;
constexpr int LEAST_PART = 5;

// What electricity kills is flung away from the car, as by a blast there.
constexpr float CHARGE_RADIUS = 30.0f, CHARGE_DISTANCE = 29.0f, CHARGE_FORCE = 150.0f;
constexpr float JUMP_DELAY = 0.05f; // seconds
constexpr float JUMP_RANGE = 10.0f; // metres
constexpr float ARC_TIME = 1.5f;    // seconds

int getChainLength(int weaponLevel)
{
    // Stands in when the game data has no electric weapon.
    static const cWeaponUpgradeData USUAL;
    const cWeaponData* weapon = gameData().getWeaponByID(eWeaponID::Electric);
    const cWeaponUpgradeData& upgrade = weapon ? weapon->mUpgrade : USUAL;
    return int(upgrade.mZapChain.at(upgrade.getLevelFraction(weaponLevel)));
}

} // namespace

// --- keeping clear --------------------------------------------------------------------------------------------------

void cActorZombie::handleCollision(float dt)
{
    mBlockedAhead = false;
    if (!mLand)
        return;

    // A working copy: each test below starts from where the one before left it, and the result is
    // written back once.
    vec3 position = toEngine(mTransform.getOrigin());
    const std::vector<cActorZombie*>& neighbours = mLand->getZombies(position.x, position.z);
    // A pass of its own that changes nothing but speed: the radii are on their way to the cache
    // before the loop below reads them.
    for (const cActorZombie* other : neighbours)
        prefetch(&other->mBodyRadius, sizeof(float));
    for (cActorZombie* other : neighbours)
        if (other != this && collideToCircle(position, mBodyRadius, other, other->mBodyRadius) && other == getTarget())
            mTouchingTarget = true;

    for (const sNonWalkableArea& obstacle : mLand->getNonWalkableAreas(position.x, position.z))
        keepClearOf(obstacle, position);
    // These are tested wherever it stands, unlike those looked up by position.
    for (const sNonWalkableArea& obstacle : mLand->mLargeNonWalkableAreas)
        keepClearOf(obstacle, position);
    mTransform.setOrigin(toBullet(position));
}

void cActorZombie::keepClearOf(const sNonWalkableArea& obstacle, vec3& position)
{
    const cActorDestroyable* other = obstacle.destroyable;
    if (other == this)
        return;

    // Something it may attack is met with the contact radius, anything else with the body radius.
    const bool prey = other->getTargetable() && other->getSide() != mSide;
    const float radius = prey ? mContactRadius : mBodyRadius;
    const bool carOrWall = other->getKind() == eActorKind::PlayerVehicle || other->getKind() == eActorKind::Collider;
    const bool touched = (carOrWall ? mPreferOrientedBox : obstacle.rotated)
                             ? collideToObb(position, radius, other)
                             : collideToAABB(position, radius, obstacle.footprint);
    if (touched && other == getTarget())
        mTouchingTarget = true;
}

// --- its body -------------------------------------------------------------------------------------------------------

void cActorZombie::updatePhysicsLOD(float dt)
{
    if (!mRun)
        return;
    // The body comes and goes with the distance to the nearest car, so a crowd far from any car
    // costs the physics nothing.
    if (!isNearCar())
        removePhysics();
    else if (!mBody)
        recreatePhysics();
}

bool cActorZombie::isNearCar() const
{
    return std::ranges::any_of(mRun->getPlayerVehicles(), [this](const cActorVehicle* car) {
        return lengthSquared(flat(car->getPosition() - mPosition)) <
               reachSquared(car->getBoundingRadius(), mContactRadius) + BODY_MARGIN;
    });
}

void cActorZombie::recreatePhysics()
{
    // The mesh is loaded once and kept, so coming near again only makes a new body. Without a file
    // name there is no body at all.
    if (!mPhysicsMesh && mWorld && !mPhysicsFilename.empty())
        mPhysicsMesh = cSingleton<cPhysicsMeshManager>::mSingleton->loadMesh(mPhysicsFilename.c_str(), mScale, false);
    if (!mBody && mPhysicsMesh)
        createBody(*mPhysicsMesh);
    if (!mBody)
        return;

    setCollisionFiltering();
    mBody->setKinematic(); // it keeps its mass, or the car would meet a wall
    // It follows the ground by itself.
    if (const cLevelComponent_Heightmap* terrain = mLand ? mLand->getTerrain() : nullptr; terrain && terrain->getBody())
        mBody->getBody()->setIgnoreCollisionCheck(terrain->getBody()->getBody(), true);
    placeBody();
}

void cActorZombie::handleHit(cCollisionInfo& info, cActor* other)
{
    // One entry for each thing, with its hardest hit: impulses of 120, 250 and 90 leave 250.
    // Whether it was thrown is noted at the first hit.
    const auto known = std::ranges::find(mContacts, other, [](const sContact& each) { return each.other.get(); });
    if (known != mContacts.end())
        known->impulse = std::max(known->impulse, info.getImpulse());
    else if (auto* destroyable = dynamic_cast<cActorDestroyable*>(other))
        mContacts.push_back({destroyable, info.getImpulse(), destroyable->isThrown()});
}

void cActorZombie::takeContacts()
{
    for (const sContact& contact : mContacts)
        if (contact.other && isAlive())
            onContact(contact);
    mContacts.clear();
}

void cActorZombie::onContact(const sContact& contact)
{
    if (contact.other->getKind() != eActorKind::PlayerVehicle)
    {
        if (contact.impulse > DEADLY_IMPULSE && !contact.thrown)
            addDamage(mCollisionKillDamage, mPosition, nullptr, 0);
        return;
    }

    const auto* car = static_cast<const cActorVehicle*>(contact.other.get());
    if (car == getTarget())
        mTouchingTarget = true;
    // During a special attack no car squishes it. Its target sets off the special hit, and any
    // other car does nothing here.
    if (mAiState == eAiState::AttackSpecial)
    {
        if (car == getTarget())
            onHitWhileAttackSpecial();
    }
    else if (contact.impulse > car->getSquishThreshold())
    {
        // Set before the damage, because imDestroyed passes it on to the world.
        mSquishedByVehicle = true;
        addDamage(mCollisionKillDamage, mPosition, nullptr, 0);
    }
}

// --- wounds and death -----------------------------------------------------------------------------------------------

int cActorZombie::addDamage(int damage, const vec3& position, cActorDestroyable* attacker, int bonus)
{
    if (!isAlive())
        return 0;
    mHitFlash = HIT_FLASH;
    const int dealt = cActorMovingVhc::addDamage(damage, position, attacker, bonus);
    // Called after the damage, so that the health saved is the new one.
    healthChanged();
    return dealt;
}

void cActorZombie::inExplosionArea(const vec3& center, float radius, float distance, float force, int damage, bool spin)
{
    // Noted before the damage is dealt, so the blast is already known when it dies of it.
    if (mHealth <= damage)
        mDeathBlast = {center, force, spin};
    addDamage(damage, center, nullptr, 0);
}

void cActorZombie::squished()
{
    if (!isAlive())
        return;
    mSquished = true;
    addDamage(SQUISH_DAMAGE, mPosition, nullptr, 0);
}

void cActorZombie::imDestroyed()
{
    if (mRun)
    {
        mRun->destroyableDestroyed(this);
        mRun->zombieDied(this, mSquishedByVehicle, mSquished);
    }
    mDeathEvent.raise(mWorld);
}

// The counterpart for a death without the show: the world gets only its type, through onKilled,
// and not how it died.
void cActorZombie::imDestroyedVirtual()
{
    if (mRun)
    {
        mRun->destroyableDestroyed(this);
        mRun->onKilled(getZombieType());
    }
    mDeathEvent.raise(mWorld);
}

void cActorZombie::scaleDifficulty(float health, float damage, float coins)
{
    // Fractions are dropped: 1.25 times 50 gives 62. Damage and coins start from their present
    // values, so a second call would multiply them again.
    setHealth(int(health * float(mMaxHealth)));
    mAttackDamage = int(damage * float(mAttackDamage));
    mCoinsWorth = int(coins * float(mCoinsWorth));
}

// --- from day to day ------------------------------------------------------------------------------------------------

bool cActorZombie::isRemembered() const
{
    return (mImBoss || mPermaDeath) && mRun && mRun->remembersActors() && !mRun->mTestLevel;
}

void cActorZombie::healthChanged()
{
    if (!isRemembered())
        return;
    // A boss saves its health at each change, the others only the fact that they are dead.
    if (mImBoss)
        userData().setActorValue(getUID(), mHealth);
    else if (!isAlive())
        userData().addActorToSet(getUID());
}

void cActorZombie::recallWounds()
{
    if (!isRemembered())
        return;

    if (int stored = 0; mImBoss && userData().getActorValue(getUID(), &stored))
    {
        // With a full health of 1000, a stored 300 becomes 400, 50 is raised to 200, and 950 stops
        // at 1000. A dead boss stays dead. The result is saved at once, so the next visit heals
        // from there.
        mHealth = stored <= 0 ? 0 : std::clamp(stored + mMaxHealth / HEALED_PART, mMaxHealth / LEAST_PART, mMaxHealth);
        healthChanged();
    }
    else if (!mImBoss && userData().isActorInSet(getUID()))
    {
        mHealth = 0;
        // The animation lets go of the node before the node is freed.
        mAnimation.setRenderNode(nullptr);
        mRenderNode.reset();
    }
    mDestroyedAsVirtual = !isAlive();
}

// --- electricity ----------------------------------------------------------------------------------------------------

void cActorZombie::startCharge(int damage, float seconds, int weaponLevel, int link)
{
    // Everything starts afresh except the fraction of damage not yet dealt, which carries over.
    mCharge = {seconds, seconds, damage, mCharge.damageCarry, link, weaponLevel};
}

void cActorZombie::updateCharge(float dt)
{
    if (!isCharged() || !mRun)
        return;

    // Health is a whole number, so fractions are saved up. 30 over 1.5 seconds is 0.4 in a frame
    // of 0.02: the third frame reaches 1.2, deals 1 and keeps 0.2.
    mCharge.damageCarry += float(mCharge.damage) / mCharge.duration * dt;
    if (const int damage = int(mCharge.damageCarry); damage >= 1)
    {
        mCharge.damageCarry -= float(damage);
        inExplosionArea(mRun->getPlayerPos(), CHARGE_RADIUS, CHARGE_DISTANCE, CHARGE_FORCE, damage, /*spin*/ true);
    }
    // The charge waits a moment before it jumps, but one that has just died passes it on at once.
    if (mCharge.duration - mCharge.timeLeft > JUMP_DELAY || !isAlive())
        passChargeOn();
    mCharge.timeLeft -= dt;
}

void cActorZombie::passChargeOn()
{
    const int chainLength = getChainLength(mCharge.level);
    // With a length of 3, links 0, 1 and 2 pass it on and link 3 ends the chain.
    if (mCharge.link >= chainLength)
        return;

    for (cActorDestroyable* other : mRun->mHostileDestroyables)
    {
        auto* next = other->getKind() == eActorKind::Zombie ? static_cast<cActorZombie*>(other) : nullptr;
        // The first uncharged zombie within range gets it, not the nearest. If there is none, the
        // link stays as it is and the next update tries again.
        if (!next || next->isCharged() || getDistanceSquared(*next) >= square(JUMP_RANGE))
            continue;
        next->startCharge(mCharge.damage, mCharge.duration, mCharge.level, mCharge.link + 1);
        mRun->mEffects.createElectricCharge(this, next, ARC_TIME);
        mCharge.link = chainLength; // a chain, not a tree: each passes it on once
        return;
    }
}
