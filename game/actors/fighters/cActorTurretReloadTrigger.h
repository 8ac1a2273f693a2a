#pragma once

#include "game/level/logic/cActorActivityTrigger.h"

/// The cross on which the car reloads the sentries that "StayTimerFinished" is linked to, again and again. It works
/// only while all of them are low on ammunition.
class cActorTurretReloadTrigger : public cActorActivityTrigger
{
    CLASS_DECL2(cActorTurretReloadTrigger, "cActorActivityTrigger")

public:
    cActorTurretReloadTrigger() { mRemoveAfterFinish = false; }

    void update(float dt) override;

private:
    bool isNeeded();
};
