/*
 * Replaces the spitter's attack with a thrown bomb and sets its own range and pace in the
 * constructor.
 */
#include "game/actors/zombies/cActorZombieGrenadier.h"

#include "game/data/records/eZombieType.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr float BOMB_SPEED = 10.0f; // metres a second
static constexpr float LOB = 0.5f;         // the part of it that goes up, however near the target is

void cActorZombieGrenadier::registerClass()
{
    addClass();
}

cActorZombieGrenadier::cActorZombieGrenadier()
{
    mZombieType = eZombieType::Grenadier;
    mCoinsWorth = 6;
    mAttackInterval = 2.0f;
    mAttackTimer = 0.5f;
    mSpitRange = 16.5f;
}

void cActorZombieGrenadier::attack()
{
    mAttackTimer = mAttackInterval;
    if (!mTarget || !mRun)
        return;

    // The direction points against the flight, so subtracting height sends the bomb up: (0.8, 0,
    // 0) becomes (0.8, -0.5, 0), and it flies towards (-0.8, 0.5, 0).
    const vec3 backwards = flat(aimAt(mTarget->getPosition() + Y_AXIS * AIM_HEIGHT)) - Y_AXIS * LOB;
    mRun->createBullet(eBulletTypes::Bomb, this, getMuzzle(), backwards, BOMB_SPEED, mAttackDamage, 0, SHOT_RANGE);
    mAnimation.clear().play("attack", 1);
}
