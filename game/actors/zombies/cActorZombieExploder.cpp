/*
 * Turns a zombie into a timed bomb, with the AI state deciding what its one timer, mFuseTimer,
 * means. In updateAttack it counts down to the run; in updateAttackSpecial it counts what is left
 * of the run, and at zero blowUp deals fatal damage. The explosion itself sits in imDestroyed, so
 * death by any cause during the run sets it off.
 */
#include "game/actors/zombies/cActorZombieExploder.h"

#include "game/actors/explosives/charges.h"
#include "game/audio/sounds.h"
#include "game/data/records/eZombieType.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr float RUN_SPEED = 10.0f; // metres a second
static constexpr float RUN_TIME = 4.0f;   // seconds
static constexpr float BLAST_RADIUS = 8.0f, BLAST_FORCE = 370.0f;

void cActorZombieExploder::registerClass()
{
    addClass();
}

cActorZombieExploder::cActorZombieExploder()
{
    mZombieType = eZombieType::Exploding;
    mCoinsWorth = 5;
}

void cActorZombieExploder::destroy()
{
    mWarningNode.reset();
    if (getAiState() == eAiState::AttackSpecial) // it doesn't go off the moment it wakes
        mFuseTimer = RUN_TIME;
    cActorZombie::destroy();
}

void cActorZombieExploder::update(float dt)
{
    // The base moves it first, so the sign is placed over where it stands now.
    cActorZombie::update(dt);
    updateWarning();
}

void cActorZombieExploder::imDestroyed()
{
    if (mRun && getAiState() == eAiState::AttackSpecial)
    {
        // Set before the base call below, which reports this flag to the world.
        mSquished = true; // nothing is left of it
        detonate(*mRun, {.center = mPosition,
                         .radius = BLAST_RADIUS,
                         .force = BLAST_FORCE,
                         .damage = mAttackDamage,
                         .look = eExplosionParticleType::Small,
                         .scorches = true,
                         .shakes = true});
    }
    cActorZombie::imDestroyed();
}

void cActorZombieExploder::taunt()
{
    playSound(eSoundTypes::ExploderTaunt, mPosition);
    mWarningNode = loadModel("models/Enemies/Zombies/warning.h3d");
}

void cActorZombieExploder::updateWarning()
{
    if (!mWarningNode)
        return;
    if (mTarget && getAiState() == eAiState::Attack)
        mWarningNode->place(mPosition + Y_AXIS * mBoxSize.y);
    else
        mWarningNode.reset();
}

void cActorZombieExploder::updateAttack(float dt)
{
    cActorZombie::updateAttack(dt);
    if (!mTarget)
        return;

    mFuseTimer -= dt;
    if (mFuseTimer > 0.0f)
        return;
    setAiState(eAiState::AttackSpecial);
    // The old speed is kept for onAttackSpecialEnded to put back.
    mNormalSpeed = std::exchange(mMaxVelocity, RUN_SPEED);
    mFuseTimer = RUN_TIME;
    loopClip("attack_special");
    playSound(eSoundTypes::ExploderAttack, mPosition);
}

void cActorZombieExploder::updateAttackSpecial(float dt)
{
    // This is the base's attack and not its own, which would count the same timer down twice a
    // frame and start the run again.
    cActorZombie::updateAttack(dt);
    if (!mTarget)
        return;

    mFuseTimer -= dt;
    if (mFuseTimer <= 0.0f)
        blowUp();
}

void cActorZombieExploder::onAttackSpecialEnded()
{
    mFuseTimer = FUSE_TIME;
    mMaxVelocity = mNormalSpeed;
}

void cActorZombieExploder::blowUp()
{
    // Health and armour together: with 30 and 10 it takes 40. On one already dead, addDamage does
    // nothing.
    addDamage(mHealth + mArmour, mPosition, nullptr, 0); // it dies running, and that is the blast
}
