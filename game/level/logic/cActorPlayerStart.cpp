/*
 * Marks the start of a run and holds a reference to the first waypoint of a route.
 */
#include "game/level/logic/cActorPlayerStart.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/cLogger.h"
#include "engine/world/cGameWorld.h"

using namespace Zelk;

void cActorPlayerStart::registerClass()
{
    addClass().link("FirstWaypoint", &cActorPlayerStart::addFirstWaypoint);
}

void cActorPlayerStart::create(cGameWorld* world)
{
    if (world->mEditMode)
        cActorMesh::create(world);
    else
        cActor::create(world);
}

void cActorPlayerStart::addFirstWaypoint(const cActorRef& first)
{
    // A second link is reported but still replaces the first: after 5 and then 9, 9 remains.
    if (mFirstWaypoint.getUID() >= 0)
        cLogger::logInternal(eLogSeverity::CodeError, "cActorPlayerStart: Only one first waypoint is allowed!");
    mFirstWaypoint = cActorRef(first.getUID());
}
