/*
 * Fills an area with one pack of actors made from a template. Each update counts the delay until
 * it has passed, which sets mSpawnEnabled; activate sets the same flag by script. Once it is set,
 * spawnPack makes units up to mChildLimit in a single frame and clears it. mSpawnedCount is not
 * reset here, so enabling it again adds nobody.
 */
#include "game/actors/zombies/cActorZombieSpawnerArea.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/actors/zombies/cActorZombieTrigger.h"
#include "game/actors/zombies/cSpawnPoints.h"
#include "game/actors/zombies/cSpawnRecipe.h"
#include "game/audio/sounds.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

void cActorZombieSpawnerArea::registerClass()
{
    using T = cActorZombieSpawnerArea;
    constexpr const char* GROUP = "SpawnParams";
    cClassInfo& info = addClass();
    info.property("SpawnTemplate", &T::mSpawnTemplate).setGroup(GROUP).editorTemplateSelector("Enemies");
    info.property("ChildLimit", &T::mChildLimit).setGroup(GROUP);
    // It goes through the setter because a positive delay also switches on the sound and the
    // rising.
    info.property("FirstSpawnDelay", &T::getFirstSpawnDelay, &T::setFirstSpawnDelay).setGroup(GROUP);
    info.property("SpawnChance", &T::mSpawnChance).setGroup(GROUP);
    info.property("CircleSpawn", &T::mCircleSpawn).setGroup(GROUP);
    info.property("SpawnEnabled", &T::mSpawnEnabled).setGroup(GROUP);
    info.property("SpawnSeed", &T::mSpawnSeed).setGroup(GROUP);
    info.event("ZombieDeath", &T::mZombieDeathEvent);
    info.action("activate", &T::activate);
    info.link("HikingArea", &T::addHikingArea);
}

void cActorZombieSpawnerArea::update(float dt)
{
    // With a delay of 0 the first frame passes it and the pack comes at once. A negative delay is
    // never counted, so the flag must be set in another way.
    if (mElapsed <= mFirstSpawnDelay)
        countDelay(dt);
    if (mSpawnEnabled && mSpawnedCount < mChildLimit)
        spawnPack();
}

void cActorZombieSpawnerArea::activate()
{
    mSpawnEnabled = true;
    playSound(eSoundTypes::ZombieSpawn, mPosition);
}

void cActorZombieSpawnerArea::setFirstSpawnDelay(float seconds)
{
    mFirstSpawnDelay = seconds;
    if (seconds > 0.0f)
        mAnnounce = true;
}

void cActorZombieSpawnerArea::countDelay(float dt)
{
    const auto* run = dynamic_cast<const cGameWorldZoduzoruzi*>(mWorld);
    if (mElapsed > 0.0f && !(run && run->isPlaying())) // the first frame always counts: no delay, no waiting
        return;

    mElapsed += dt;
    if (mElapsed <= mFirstSpawnDelay)
        return;
    mSpawnEnabled = true;
    if (mAnnounce)
        playSound(eSoundTypes::ZombieSpawn, mPosition);
}

void cActorZombieSpawnerArea::spawnPack()
{
    const auto* land = dynamic_cast<const cGameWorldHmap*>(mWorld);
    const cSpawnRecipe recipe(mSpawnTemplate);
    vec3 min, max;
    getArea(min, max);
    cSpawnPoints points(min, max, mSpawnSeed ? mSpawnSeed : randomInt(RAND_MAX));

    for (; mSpawnedCount < mChildLimit; mSpawnedCount++)
    {
        vec3 point = mCircleSpawn ? points.nextInEllipse() : points.nextInBox();
        // The points only choose x and z; the height comes from the terrain, or is 0 in a world
        // without one.
        point.y = land ? land->getGroundHeight(point.x, point.z) : 0.0f;
        spawnUnit(recipe, point);
    }
    mSpawnEnabled = false;
}

void cActorZombieSpawnerArea::spawnUnit(const cSpawnRecipe& recipe, const vec3& point)
{
    // Lifted by half its radius: with 0.8 it starts 0.4 above the ground.
    const shared_ptr<cActor> actor = recipe.make(point + Y_AXIS * (0.5f * recipe.getRadius()), mOrientation);
    // A template that makes something other than a zombie is still released, without the settings
    // below.
    if (auto* zombie = dynamic_cast<cActorZombie*>(actor.get()))
    {
        if (mAnnounce)
            zombie->riseFromGroundAtCreate();
        zombie->setNodeTemplate(recipe.getTemplate());
        zombie->mDeathEvent.addLinks(mZombieDeathEvent);
        // Each zombie draws its own point, so the pack spreads out over the trigger.
        if (const auto* goal = dynamic_cast<const cActorZombieTrigger*>(mHikingArea.get(mWorld)))
            zombie->startHiking(goal->getRandomPoint());
    }
    recipe.release(actor.get(), mWorld);
}
