/*
 * Lets a level chain actors into a route: the link property stores the successor's unique id, and
 * the actor behind it is looked up in the world when somebody asks. The icon is placed on creation
 * and again at each change of position.
 */
#include "game/level/logic/cActorWaypoint.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/cLogger.h"
#include "game/level/logic/surroundings.h"

using namespace Zelk;

void cActorWaypoint::registerClass()
{
    addClass().link("NextWaypoint", &cActorWaypoint::addNextWaypoint);
}

void cActorWaypoint::create(cGameWorld* world)
{
    cActor::create(world);
    mEditorIcon = createEditorIcon(*this, "editor/models/waypoint.h3d");
    setRenderNodeTransform();
}

void cActorWaypoint::setPosition(const vec3& position)
{
    cActor::setPosition(position);
    setRenderNodeTransform();
}

void cActorWaypoint::setRenderNodeTransform()
{
    if (mEditorIcon)
        mEditorIcon->place(mPosition, mOrientation, mScale);
}

void cActorWaypoint::addNextWaypoint(const cActorRef& next)
{
    // A negative id means that no successor has been set yet.
    if (mNextWaypoint.getUID() >= 0)
        cLogger::logInternal(eLogSeverity::CodeError, "cActorWaypoint: Only one next waypoint is allowed!");
    // A second link is logged but still replaces the first.
    mNextWaypoint = cActorRef(next.getUID());
}
