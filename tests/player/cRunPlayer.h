#pragma once

#include "tests/player/cConvoyGunner.h"
#include "tests/player/cDriver.h"
#include "tests/player/cGunner.h"
#include "tests/player/cHindrances.h"
#include "tests/player/cTactician.h"
#include "tests/player/cTrail.h"

/// How a run went.
struct sRunReport
{
    float seconds = 0.0f;
    int kills = 0;
    int coins = 0;
    float aimless = 0.0f; // seconds at its end for which no mission was left
    std::string ending;
    std::string guarded;    // what is left of a gate or a convoy
    std::string lastErrand; // with the car's place
    cHindrances hindrances;
};

/// Plays one run, of whatever mode, from the first touch of the gas to its end.
class cRunPlayer
{
public:
    static constexpr float FRAME_TIME = 1.0f / 30.0f; // seconds

    cRunPlayer(cRunningGame& game, tWorld& world, eSkill skill);

    /// Stops after `longest` seconds at the latest. A few frames are kept as pictures that begin with `name`.
    sRunReport play(const std::string& name, float longest);

private:
    bool isOver() const;
    void think();
    void trace(float time) const;
    const char* describeEnding() const;
    std::string describeGuarded() const;

    cRunningGame& mGame;
    tWorld& mWorld;
    const cActorVehicle& mCar;
    const bool mConvoy;
    cRoadMap mMap;
    cTactician mTactician;
    std::unique_ptr<cDriver> mDriver;
    cGunner mGunner;
    cConvoyGunner mConvoyGunner;
    sErrand mErrand;
    cHindrances mHindrances;
    float mAimless = 0.0f;
    cTrail mTrail;
};
