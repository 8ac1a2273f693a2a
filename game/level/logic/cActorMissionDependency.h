#pragma once

#include "engine/world/cActorEvent.h"
#include "game/level/logic/cActorVirtualObject.h"

/// Tells the script in the level's first frame how a mission stands, and leaves.
///
/// A link of its events that names no action is a condition instead: the node at its other end is only created while
/// the event holds. See `isHeldBackByMissions`.
class cActorMissionDependency : public cActorVirtualObject
{
    CLASS_DECL2(cActorMissionDependency, "cActorVirtualObject")

public:
    cActorMissionDependency() : cActorVirtualObject("editor/models/missionDep.h3d") {}

    void update(float dt) override;

    int getMissionId() const { return mMissionId; }
    void setMissionId(int id) { mMissionId = id; }

    // One of each pair is raised.
    Zelk::cActorEvent mActiveEvent, mInactiveEvent;
    Zelk::cActorEvent mNotFinishedEvent, mFinishedEvent;
    // These serve as conditions only.
    Zelk::cActorEvent mBeforeEvent, mActiveOrFinishedEvent;

private:
    int mMissionId = -1; // none
};
