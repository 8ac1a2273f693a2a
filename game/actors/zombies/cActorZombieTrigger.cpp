/*
 * Watches the area's box from above and raises mEnterEvent in the first update that finds a zombie
 * in it, then stays disarmed. getRandomPoint draws goals from the same box.
 */
#include "game/actors/zombies/cActorZombieTrigger.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"
#include "game/level/objects/cActorDestroyable.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

void cActorZombieTrigger::registerClass()
{
    addClass().event("Enter", &cActorZombieTrigger::mEnterEvent);
}

cActorZombieTrigger::cActorZombieTrigger()
{
    mAreaModelFile = "editor/models/zombietrigger.h3d";
}

void cActorZombieTrigger::update(float dt)
{
    const auto* run = mArmed ? dynamic_cast<const cGameWorldZoduzoruzi*>(mWorld) : nullptr;
    if (!run)
        return;

    vec3 min, max;
    getArea(min, max);
    const auto isZombieInside = [&](const cActorDestroyable* actor) {
        const vec3 at = actor->getPosition();
        // Height is ignored, and a zombie exactly on the edge is still outside.
        return actor->getKind() == eActorKind::Zombie && at.x > min.x && at.x < max.x && at.z > min.z && at.z < max.z;
    };
    if (std::ranges::none_of(run->mDestroyables, isZombieInside))
        return;
    // Disarmed before the event is raised, so nothing the event sets off finds it armed.
    mArmed = false;
    mEnterEvent.raise(mWorld);
}

vec3 cActorZombieTrigger::getRandomPoint() const
{
    vec3 min, max;
    getArea(min, max);
    return {randomFloat(min.x, max.x), 0.0f, randomFloat(min.z, max.z)};
}
