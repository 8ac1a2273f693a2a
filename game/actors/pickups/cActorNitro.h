#pragma once

#include "game/actors/pickups/sHovering.h"
#include "game/level/objects/cActorCubicMesh.h"

/// A hovering can that gives the car a boost when it drives through, and is back after a while. Its body must have no
/// mass: nothing holds up a trigger.
class cActorNitro : public cActorCubicMesh
{
    CLASS_DECL2(cActorNitro, "cActorCubicMesh")

public:
    void create(Zelk::cGameWorld* world) override;
    void update(float dt) override;
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;
    void setPosition(const Zelk::vec3& position) override;

    void picked(); // the world's answer to a touch; also on the physics' thread
    void animate(float dt);

    float getLifeTime() const { return mLifeTime; }
    void setLifeTime(float seconds) { mLifeTime = seconds; }
    float getReturnTime() const { return mReturnTime; }
    void setReturnTime(float seconds) { mReturnTime = seconds; }

private:
    static constexpr float SPIN_RATE = 200.0f; // degrees a second

    void moveBodyToHeight(float height);

    float mLifeTime = 1.5f;        // seconds of boost
    float mReturnTime = 4.0f;      // seconds
    float mReturnCountdown = 0.0f; // seconds
    bool mAway = false;

    sHovering mHovering = {.spinRate = SPIN_RATE};
    float mHeightOffset = 0.0f; // metres; a row of cans is not quite level
};
