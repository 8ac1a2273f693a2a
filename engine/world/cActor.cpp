/*
 * Registers the properties by which an actor is set up, and passes its wish to leave on to its
 * world.
 */
#include "engine/world/cActor.h"

#include "engine/core/cClassInfo.h"
#include "engine/world/cGameWorld.h"

namespace Zelk
{

void cActor::registerClass()
{
    cClassInfo& info = addClass();
    info.property("UID", &cActor::getUID, &cActor::setUID).addFlags(cAttributes::ReadOnly); // for editors, not levels
    // Called through these member pointers, an overridden `getPosition` or `setPosition` of a
    // derived class is used.
    info.property("Position", &cActor::getPosition, &cActor::setPosition).addFlags(cAttributes::EditorFlag4);
    info.property("Orientation", &cActor::getOrientation, &cActor::setOrientation).addFlags(cAttributes::EditorFlag4);
    info.property("Scale", &cActor::getScale, &cActor::setScale).addFlags(cAttributes::EditorFlag4);
}

void cActor::removeFromWorld()
{
    if (mWorld)
        mWorld->releaseActor(this);
}

} // namespace Zelk
