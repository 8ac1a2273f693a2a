#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "engine/world/cActor.h"
#include "engine/world/cActorEvent.h"

#include <memory>

/// A point of a route, which goes on to at most one other.
class cActorWaypoint : public Zelk::cActor
{
    CLASS_DECL2(cActorWaypoint, "cActor")

public:
    void create(Zelk::cGameWorld* world) override;
    void destroy() override { mEditorIcon.reset(); }
    void setPosition(const Zelk::vec3& position) override;
    void setRenderNodeTransform();
    bool hasRenderNode(const Zelk::cRenderNode* node) const override { return node && node == mEditorIcon.get(); }

    void addNextWaypoint(const Zelk::cActorRef& next);
    /// Null where the route ends. A level may have linked an actor of any class.
    Zelk::cActor* getNextWaypoint() { return mNextWaypoint.get(mWorld); }

private:
    std::unique_ptr<Zelk::cRenderNodeModel> mEditorIcon;
    Zelk::cActorRef mNextWaypoint;
};
