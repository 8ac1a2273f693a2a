#pragma once

#include "game/level/objects/cActorDestroyable.h"

/// A thing that flies into the player's car in an arc, shrinking, and is destroyed when it arrives: a parcel that the
/// script hands over, or the likeness of a crate that was taken.
class cActorPickable : public cActorDestroyable
{
    CLASS_DECL2(cActorPickable, "cActorDestroyable")

public:
    cActorPickable();

    void update(float dt) override;

    void startMoving(); // the script's action
    void setSpeed(float flightsPerSecond) { mSpeed = flightsPerSecond; }

protected:
    void checkVirtuality() override;

private:
    void moveToCar(float dt);

    bool mMoving = false;
    float mProgress = 0.0f; // of the flight, 0 to 1
    float mSpeed = 1.0f;    // progress a second
    Zelk::vec3 mStartPosition;
};
