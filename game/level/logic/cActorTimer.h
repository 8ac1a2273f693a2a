#pragma once

#include "engine/world/cActorEvent.h"
#include "game/level/logic/cActorVirtualObject.h"

/// Counts the time that is played, tells when it is up, and stops.
class cActorTimer : public cActorVirtualObject
{
    CLASS_DECL2(cActorTimer, "cActorVirtualObject")

public:
    cActorTimer() : cActorVirtualObject("editor/models/trigger.h3d") {}

    void update(float dt) override;

    // The script's actions.
    virtual void activate() { setActive(true); }
    virtual void deactivate() { setActive(false); }

    bool getActive() const { return mActive; }
    void setActive(bool active); // either way the count begins anew
    float getTimer() const { return mTimer; }
    void setTimer(float seconds) { mTimer = seconds; }

    Zelk::cActorEvent mTimerFinishedEvent;

private:
    float mElapsed = 0.0f; // seconds
    float mTimer = 1.0f;   // seconds
    bool mActive = true;
};
