#include "game/actors/zombies/bosses/cActorZombieBossMother.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"
#include "game/actors/zombies/cSpawnPoints.h"
#include "game/actors/zombies/cSpawnRecipe.h"

using namespace Zelk;

static constexpr float SPAWN_RANGE = 25.0f;  // metres to the target
static constexpr float BROOD_RADIUS = 7.0f;  // metres around her
static constexpr float LAST_INTERVAL = 1.0f; // seconds

void cActorZombieBossMother::registerClass()
{
    using T = cActorZombieBossMother;
    cClassInfo& info = addClass();
    info.property("SpawnTemplate", &T::getSpawnTemplate, &T::setSpawnTemplate)
        .setGroup("SpawnParams")
        .editorTemplateSelector("Enemies");
    info.property("ChildLimit", &T::getChildLimit, &T::setChildLimit).setGroup("SpawnParams");
    info.property("NumberOfSpawns", &T::getNumberOfSpawns, &T::setNumberOfSpawns).setGroup("SpawnParams");
}

cActorZombieBossMother::cActorZombieBossMother()
{
    mSightRange = SPAWN_RANGE;
}

void cActorZombieBossMother::move(float dt)
{
    if (!mTarget)
        return;
    if (mNumberOfSpawns <= 0 || getDistanceSquared(*getTarget()) >= square(SPAWN_RANGE))
    {
        if (mAnimation.getCurrentClipName().empty())
            loopClip("walk");
        cActorZombie::move(dt);
        mAttackTimer = mAttackInterval;
        return;
    }

    stopWalking();
    mAttackTimer -= dt;
    if (mAttackTimer <= 0.0f)
        attack();
}

void cActorZombieBossMother::attack()
{
    if (mNumberOfSpawns <= 0)
        return;
    mAttackTimer = mAttackInterval;
    if (--mNumberOfSpawns == 0)
        mAttackInterval = LAST_INTERVAL;

    playSound(eSoundTypes::ZombieSpawn, mPosition);
    const cSpawnRecipe recipe(mSpawnTemplate);
    for (int i = 0; i < mChildLimit; i++)
    {
        const vec3 dice = {randomFloat(), randomFloat(), randomFloat()};
        spawnUnit(recipe, flat(mPosition) + spotInEllipse(BROOD_RADIUS, BROOD_RADIUS, dice));
    }
    playThenWalk("spawn");
}

void cActorZombieBossMother::spawnUnit(const cSpawnRecipe& recipe, const vec3& point)
{
    const shared_ptr<cActor> child = recipe.make(point, mOrientation);
    if (auto* zombie = dynamic_cast<cActorZombie*>(child.get()))
        zombie->riseFromGroundAtCreate();
    recipe.release(child.get(), mWorld);
}
