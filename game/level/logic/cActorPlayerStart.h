#pragma once

#include "engine/world/cActorEvent.h"
#include "engine/world/cActorMesh.h"

/// Where a run begins, and with it a convoy's route. Only the editor shows its model.
class cActorPlayerStart : public Zelk::cActorMesh
{
    CLASS_DECL2(cActorPlayerStart, "cActorMesh")

public:
    cActorPlayerStart() { mRenderModelFilename = "editor/models/player_start.h3d"; }

    void create(Zelk::cGameWorld* world) override;

    void addFirstWaypoint(const Zelk::cActorRef& first);
    /// Null without a route. A level may have linked an actor of any class.
    Zelk::cActor* getFirstWaypoint() { return mFirstWaypoint.get(mWorld); }

private:
    Zelk::cActorRef mFirstWaypoint;
};
