#include "tests/player/cGarrison.h"

#include "game/actors/fighters/cActorTurretReloadTrigger.h"
#include "game/level/objects/cActorBaseGate.h"

using namespace Zelk;

cGarrison::cGarrison(tWorld& world) : mWorld(world)
{
    if (const auto gates = findAll<cActorBaseGate>(world); !gates.empty())
        mGate = gates.front();
}

std::optional<sErrand> cGarrison::reloadSentry(const std::vector<vec3>& zombies) const
{
    constexpr float AT_THE_GATE = 10.0f, AT_THE_CROSS = 5.0f, NEARLY_THERE = 6.0f; // metres
    constexpr int BEARABLE = 2;

    const auto isOverrun = [&](const vec3& place, float reach) {
        return std::ranges::count_if(zombies, [&](const vec3& each) { return groundDistance(each, place) < reach; }) >
               BEARABLE;
    };
    const vec3 car = mWorld.getPlayerVehicle(0)->getPosition();
    const float reach = isOverrun(getGatePosition(), AT_THE_GATE) ? NEARLY_THERE : UNWANTED;

    const auto* cross = findCheapest(findAll<cActorTurretReloadTrigger>(mWorld), [&](const cActorTrigger& each) {
        const float distance = groundDistance(each.getPosition(), car);
        return each.getActive() && distance < reach && !isOverrun(each.getPosition(), AT_THE_CROSS) ? distance
                                                                                                    : UNWANTED;
    });
    if (!cross)
        return {};
    return sErrand{"a sentry", cross->getPosition(), sErrand::Park};
}
