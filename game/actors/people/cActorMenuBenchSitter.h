#pragma once

#include "game/level/objects/cActorDestroyable.h"

/// Somebody who stays where he is put, and makes a gesture now and then.
class cActorMenuBenchSitter : public cActorDestroyable
{
    CLASS_DECL2(cActorMenuBenchSitter, "cActorDestroyable")

public:
    void create(Zelk::cGameWorld* world) override;
    void update(float dt) override;

private:
    float mGestureTimer = 0.0f; // seconds since the last
};
