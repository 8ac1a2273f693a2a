#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "engine/world/cActor.h"
#include "engine/world/cActorEvent.h"
#include "game/level/objects/cCarBox.h"

#include <optional>

/// A box that tells when the player's car enters and leaves it during a run. It lies along the world's axes, around the
/// actor, and its edges measure half of the scale times "ScaleMod".
class cActorTrigger : public Zelk::cActor
{
    CLASS_DECL2(cActorTrigger, "cActor")

public:
    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void reset() override;
    void update(float dt) override;
    /// Also on the physics' thread: it only takes note, for the next `update`.
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;

    // The script's actions. A car that is inside already enters anew.
    virtual void activate();
    virtual void deactivate();

    void setPosition(const Zelk::vec3& position) override;
    void setTriggerPos(); // the box follows the actor
    void setScale(float scale) override;
    virtual Zelk::vec3 getScaleMod() const { return mScaleMod; }
    virtual void setScaleMod(const Zelk::vec3& factors);

    bool getActive() const { return mActive; }
    void setActive(bool active) { mActive = active; }
    bool getOneHit() const { return mOneHit; }
    void setOneHit(bool oneHit) { mOneHit = oneHit; }

    bool hasRenderNode(const Zelk::cRenderNode* node) const override { return node && node == mEditorIcon.get(); }

    // An editor sees the icon, not the box.
    void createDebugRender() {}
    void updateDebugRender() {}

    Zelk::cActorEvent mEnterEvent;
    Zelk::cActorEvent mLeaveEvent;

protected:
    bool mInside = false;    // the car has touched it since the last update
    bool mWasInside = false; // as that update found it

private:
    void recreateTrigger();
    void raiseInGame(Zelk::cActorEvent& event);

    std::optional<cCarBox> mBox; // while it is in a world
    std::unique_ptr<Zelk::cRenderNodeModel> mEditorIcon;
    Zelk::vec3 mScaleMod = {2.0f, 2.0f, 2.0f};
    bool mActive = true;
    bool mOneHit = false; // the first entry switches it off
};
