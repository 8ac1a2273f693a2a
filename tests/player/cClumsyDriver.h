#pragma once

#include "tests/player/cDriver.h"

#include <deque>

/// Drives as an average person does on a phone. He holds the gas, looks 30 m ahead at most, reacts late, steers too
/// much and too long, and thinks of the brake only after the car has stood for two seconds.
class cClumsyDriver : public cDriver
{
public:
    cClumsyDriver(const cActorVehicle& car, const cRoadMap& map) : cDriver(car, map) { mPatience = 2.0f; }

private:
    void followWay(float dt) override;

    float seeBearing(float dt);
    int choosePedal(float bearing, float dt);
    int chooseSide(float bearing) const;

    float mStray = 0.0f;        // metres to the left of the line that he means to take
    std::deque<float> mSeen;    // bearings that he has yet to react to, in radians, the oldest first
    float mCirclingTime = 0.0f; // seconds that he has gone round and round a thing
};
