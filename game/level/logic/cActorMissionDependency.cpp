/*
 * Turns the saved state of one mission into script events, once, and then takes the actor out of
 * the world. The work is done in the first update outside the editor.
 */
#include "game/level/logic/cActorMissionDependency.h"

#include "engine/core/cClassInfo.h"
#include "engine/world/cGameWorld.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

void cActorMissionDependency::registerClass()
{
    using T = cActorMissionDependency;
    cClassInfo& info = addClass();
    info.property("MissionId", &T::getMissionId, &T::setMissionId);
    info.event("LvlStartMissionActivate", &T::mActiveEvent);
    info.event("LvlStartMissionInactivate", &T::mInactiveEvent);
    info.event("LvlStartMissionNotFinished", &T::mNotFinishedEvent);
    info.event("LvlStartMissionFinished", &T::mFinishedEvent);
    // This event and the next are registered so that levels can link to them; `update` doesn't
    // raise them.
    info.event("LvlStartMissionBefore", &T::mBeforeEvent);
    info.event("LvlStartM_ActiveOrFinished", &T::mActiveOrFinishedEvent);
}

void cActorMissionDependency::update(float dt)
{
    cActorVirtualObject::update(dt);
    if (mWorld->mEditMode)
        return;

    // For a mission that is active but unfinished, the Activate event goes out first and
    // NotFinished second. A negative id raises neither, yet the actor still leaves.
    if (mMissionId >= 0)
    {
        (userData().isMissionActive(mMissionId) ? mActiveEvent : mInactiveEvent).raise(mWorld);
        (userData().hasFinishedMission(mMissionId) ? mFinishedEvent : mNotFinishedEvent).raise(mWorld);
    }
    removeFromWorld();
}
