/*
 * Supplies props for the scenery tests: property lists that a test extends with its own through
 * operator+, an actor that counts how often an event is raised, and a made-up contact to hit an
 * actor with.
 */
#pragma once

#include "game/level/objects/cActorDestroyableBuilding.h"
#include "game/worlds/gameplay/cCollisionInfo.h"
#include "tests/support/YardFixture.h"

// Takes the left list by value, so the constants below stay as they are. The right one is
// appended: a key found in both lists is then there twice, not replaced.
inline tProperties operator+(tProperties some, const tProperties& more)
{
    some.insert(some.end(), more.begin(), more.end());
    return some;
}

inline const tProperties VOXEL_HOUSE = {{"RenderModelFilename", "models/buildings/house.qb"},
                                        {"PhysicsFilename", "models/buildings/house_body.xml"},
                                        {"ShadowCasterTemplate", "house"},
                                        {"Scale", "0.25"},
                                        {"Deformable", "true"}};
// Copies VOXEL_HOUSE while it is initialised, so it has to stay below it.
inline const tProperties HOUSE =
    VOXEL_HOUSE + tProperties{{"DestroyedRenderModelFilename", "models/buildings/house_ruin.h3d"},
                              {"DestroyedPhysicsFilename", "models/buildings/house_ruin.xml"},
                              {"PartDescriptor", "models/buildings/house_parts.json"}};
inline const tProperties BARREL = {{"RenderModelFilename", "models/gameobjects/barrel.h3d"},
                                   {"PhysicsFilename", "models/gameobjects/barrel.xml"}};
inline const tProperties GATE = {{"RenderModelFilename", "models/buildings/gate.h3d"},
                                 {"PhysicsFilename", "models/buildings/gate.xml"}};
inline const tProperties PINE = {{"RenderModelFilename", "models/scenery/pine.h3d"},
                                 {"PhysicsFilename", "models/scenery/pine.xml"}};
inline const tProperties BRIDGE = {{"RenderModelFilename", "models/scenery/bridge.h3d"},
                                   {"PhysicsFilename", "models/scenery/bridge.xml"},
                                   {"WalkMapFilename", "models/scenery/bridge_walk.xml"}};

/// Counts how often an event is raised.
class cEventCounter : public cActor
{
public:
    static const int& on(cActorEvent& event, cGameWorld& world)
    {
        // The event gets the address of this action, so it must outlive the call.
        static const cPropertyActorAction action("count", &cEventCounter::count);
        // Each counter has a UID of its own, from 1000001 upwards, so two events are counted
        // apart.
        static int lastUID = 1000000;
        auto* counter = addActor<cEventCounter>(world, {});
        counter->setUID(++lastUID);
        event.add({.target = cActorRef(lastUID), .action = &action});
        // Refers into the actor: it follows later events, but holds only while the counter exists.
        return counter->mCount;
    }

private:
    void count() { mCount++; }

    int mCount = 0;
};

/// One contact, as a run delivers it after a step of 0.01 s.
inline void strike(cActor& struck, cActor* other, float impulse, const vec3& where = {})
{
    btManifoldPoint point;
    point.m_appliedImpulse = impulse;
    point.m_positionWorldOnB = {where.x, where.y, where.z};
    // Impulse over time: 2 within 0.01 s makes a force of 200. The info points to the local
    // contact, so it is of no use after this call.
    cCollisionInfo info = {&point, impulse * 100.0f};
    struck.handleHit(info, other);
}
