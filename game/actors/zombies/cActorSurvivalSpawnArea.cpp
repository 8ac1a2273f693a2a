/*
 * Turns the order for a wave into a queue of settled places and brings it out one actor per
 * update. Template, spot and ground height are fixed when the order is queued, so an update has
 * only to make one actor from its recipe and release it into the world.
 */
#include "game/actors/zombies/cActorSurvivalSpawnArea.h"

#include "engine/core/random.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/actors/zombies/cSpawnPoints.h"
#include "game/actors/zombies/cSpawnRecipe.h"
#include "game/worlds/cGameWorldHmap.h"

using namespace Zelk;

void cActorSurvivalSpawnArea::registerClass()
{
    addClass();
}

void cActorSurvivalSpawnArea::spawn(const std::string& templateName, int count, const vec3& point, float minDistance,
                                    float coinsMultiplier, float damageMultiplier)
{
    const cNodeTemplate_Actor* kind = cSpawnRecipe(templateName).getTemplate();
    if (!kind)
        return;

    const auto* land = dynamic_cast<const cGameWorldHmap*>(mWorld);
    vec3 min, max;
    getArea(min, max);
    cSpawnPoints points(min, max, randomInt(RAND_MAX));
    for (int i = 0; i < count; i++)
    {
        vec3 spot = points.nextInBox();
        // With a `minDistance` of 10, a spot 4 metres from `point` along x is moved out to 10 on
        // the same side, even if that leaves the area.
        if (const vec3 away = flat(spot - point); length(away) < minDistance)
            spot = point + normalizedOr(away, X_AXIS) * minDistance;
        // After the shift, since that changes x and z.
        spot.y = land ? land->getGroundHeight(spot.x, spot.z) : 0.0f;
        mQueue.push_back({kind, spot, coinsMultiplier, damageMultiplier});
    }
}

void cActorSurvivalSpawnArea::update(float dt)
{
    if (mQueue.empty())
        return;
    spawnUnit(mQueue.back());
    // Must follow `spawnUnit`, which works on a reference into the queue.
    mQueue.pop_back();
}

void cActorSurvivalSpawnArea::spawnUnit(const sSpawnInfo& order)
{
    const cSpawnRecipe recipe(order.kind);
    const shared_ptr<cActor> actor = recipe.make(order.position + Y_AXIS * (0.5f * recipe.getRadius()), mOrientation);
    if (auto* zombie = dynamic_cast<cActorZombie*>(actor.get()))
    {
        // Has to be set before the first `create`, which reads it.
        zombie->riseFromGroundAtCreate();
        zombie->scaleDifficulty(/*health*/ 1.0f, order.damageMultiplier, order.coinsMultiplier);
    }
    recipe.release(actor.get(), mWorld);
}
