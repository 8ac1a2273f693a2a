#include "game/actors/zombies/cActorZombieCorrosive.h"

#include "game/audio/sounds.h"
#include "game/data/records/eZombieType.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr float SPIT_GRAVITY = 2.0f; // metres a second squared, as the world lets it fall
static constexpr float FIRST_SHOT = 0.3f;   // of the interval, after it has come into range
static constexpr float SLACK = 1.5f;        // metres: who stands doesn't set off again at every step of its target

void cActorZombieCorrosive::registerClass()
{
    addClass();
}

cActorZombieCorrosive::cActorZombieCorrosive()
{
    mZombieType = eZombieType::Corrosive;
    mCoinsWorth = 3;
    mAttackInterval = 1.5f;
    mBodyRadius = 1.2f;
}

void cActorZombieCorrosive::move(float dt)
{
    if (!mTarget)
        return;
    const bool walks = mAnimation.getCurrentClipName() == "walk"; // also when a neighbour blocks its way
    const float range = walks ? mSpitRange : mSpitRange + SLACK;
    if (getDistanceSquared(*getTarget()) >= square(range))
    {
        keepClip("walk");
        cActorZombie::move(dt);
        mAttackTimer = FIRST_SHOT * mAttackInterval;
        return;
    }

    stopWalking();
    mAttackTimer -= dt;
    if (mAttackTimer > 0.0f)
        return;
    if (isRising())
        mAttackTimer = FIRST_SHOT * mAttackInterval;
    else
        attack();
}

void cActorZombieCorrosive::attack()
{
    if (isRising())
        return;
    mAttackTimer = mAttackInterval;
    if (!mTarget)
        return;

    playSound(eSoundTypes::CorrosiveAttack, mPosition);
    // From the edge of its range it must aim higher, or every shot would land before a low car.
    const float drop = 0.5f * SPIT_GRAVITY * getDistanceSquared(*getTarget()) / square(SPIT_SPEED);
    spit(mTarget->getPosition() + Y_AXIS * std::max(AIM_HEIGHT, drop), SPIT_SPEED);
    mAnimation.clear().play("attack", 1);
}

vec3 cActorZombieCorrosive::aimAt(const vec3& point) const
{
    return normalizedOr(getMuzzle() - point, -getForward());
}

void cActorZombieCorrosive::spit(const vec3& point, float speed)
{
    if (mRun)
        mRun->createBullet(eBulletTypes::SlowBall, this, getMuzzle(), aimAt(point), speed, mAttackDamage, 0,
                           SHOT_RANGE);
}
