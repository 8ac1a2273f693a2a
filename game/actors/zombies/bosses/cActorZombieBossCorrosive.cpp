#include "game/actors/zombies/bosses/cActorZombieBossCorrosive.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"

using namespace Zelk;

static constexpr float FAN_WIDTH = 5.0f, FAN_HEIGHT = 2.0f; // metres to either side of the target
static constexpr float FASTEST_SPIT = 22.0f;                // metres a second

void cActorZombieBossCorrosive::registerClass()
{
    using T = cActorZombieBossCorrosive;
    addClass().property("NumProjectiles", &T::getNumProjectiles, &T::setNumProjectiles);
}

cActorZombieBossCorrosive::cActorZombieBossCorrosive()
{
    mAttackDamage = 50;
    mMuzzleHeight = 2.5f;
}

void cActorZombieBossCorrosive::attack()
{
    mAttackTimer = mAttackInterval;
    if (!mTarget)
        return;

    if (mNumProjectiles > 0)
        playSound(eSoundTypes::CorrosiveAttack, mPosition);
    mAnimation.clear().play("attack", 1);
    for (int i = 0; i < mNumProjectiles; i++)
    {
        vec3 point = mTarget->getPosition();
        if (i > 0)
            point += getSideways() * randomSpread(FAN_WIDTH) + Y_AXIS * randomSpread(FAN_HEIGHT);
        spit(point, randomFloat(SPIT_SPEED, FASTEST_SPIT));
    }
}
