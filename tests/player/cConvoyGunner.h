#pragma once

#include "tests/player/sight.h"

class cRunningGame;

/// Works the stick of a convoy's gun no better than a thumb can: he sees only what the screen shows, takes a moment to
/// notice it, swings round at a thumb's pace and never holds quite still. What he gets through, a person can.
class cConvoyGunner
{
public:
    cConvoyGunner(cRunningGame& game, tWorld& world) : mGame(game), mWorld(world) {}
    ~cConvoyGunner();

    void aim(float dt); // before every frame

private:
    void glance();
    const cActorDestroyable* findWorstThreat() const;
    void pushStick(float angle);

    cRunningGame& mGame;
    tWorld& mWorld;
    float mTime = 0.0f, mNextGlance = 0.0f; // seconds
    float mNoticed = Zelk::HALF_PI;         // the stick's angle for what he saw last, in radians
    float mWanted = Zelk::HALF_PI;          // radians; for what he saw the glance before, which is what the thumb knows
    float mAngle = Zelk::HALF_PI;           // radians
    bool mHoldsStick = false;
};
