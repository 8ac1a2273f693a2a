#pragma once

#include "engine/core/scalar.h"
#include "engine/physics/BulletRigidBody.h"
#include "engine/physics/btmath.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

enum class eSkill
{
    Good,
    Clumsy,
};

/// What the player knows of a run. He only ever holds its world as a constant.
using tWorld = const cGameWorldZoduzoruzi;

inline float groundDistance(const Zelk::vec3& a, const Zelk::vec3& b)
{
    return length(Zelk::flat(a - b));
}

/// Where the nose points. A vehicle's own orientation stays that of its start: only its chassis turns.
inline Zelk::vec3 forwardOf(const cActorVehicle& car)
{
    return toEngine(car.getBone()->getMatrix().getBasis().getColumn(2));
}

/// The turn from the car's nose to a place, in radians to the left.
inline float bearingOf(const cActorVehicle& car, const Zelk::vec3& place)
{
    return Zelk::wrapAngle(Zelk::headingOf(place - car.getPosition()) - Zelk::headingOf(forwardOf(car)));
}

/// Of the arc that leads to a place so far off the car's nose.
inline float arcRadiusFor(float bearing, float distance)
{
    return distance / std::max(2.0f * std::sin(std::min(std::abs(bearing), Zelk::HALF_PI)), 0.01f);
}

/// 0 for a mission that is done or has not begun.
inline int getLeftToDo(int mission)
{
    return mission != sMission::NONE && userData().isMissionActive(mission) ? userData().getMissionCounter(mission) : 0;
}

/// Awake or asleep, and alive if it can die.
template <class Actor>
std::vector<Actor*> findAll(tWorld& world)
{
    std::vector<Actor*> found;
    const auto consider = [&](Zelk::cActor* actor) {
        auto* fitting = dynamic_cast<Actor*>(actor);
        if constexpr (std::is_base_of_v<cActorDestroyable, Actor>)
            if (fitting && !fitting->isAlive())
                return;
        if (fitting)
            found.push_back(fitting);
    };
    for (const Zelk::shared_ptr<Zelk::cActor>& actor : world.mActors)
        if (actor->getState() == Zelk::eActorState::InWorld)
            consider(actor.get());
    for (const auto& sleeper : world.mSleepers.getVirtualActors())
        consider(sleeper.actor.get());
    return found;
}

/// The one of the lowest cost, or null. What costs `UNWANTED` is never chosen.
inline constexpr float UNWANTED = 1e9f;
template <class Actor, class Cost>
Actor* findCheapest(const std::vector<Actor*>& actors, Cost costOf)
{
    Actor* cheapest = nullptr;
    float lowest = UNWANTED;
    for (Actor* actor : actors)
        if (const float cost = costOf(*actor); cost < lowest)
            cheapest = actor, lowest = cost;
    return cheapest;
}
