#pragma once

#include "tests/player/cRoadMap.h"
#include "tests/player/sErrand.h"

/// Takes the car where an errand leads, by the four arrow keys. He aims at the furthest point of the way that he can
/// reach in a straight line, slows down for bends, and backs out when he is stuck.
class cDriver
{
public:
    cDriver(const cActorVehicle& car, const cRoadMap& map) : mCar(car), mMap(map) {}
    ~cDriver() { hold(0, 0); }

    void setErrand(const sErrand& errand);
    void drive(float dt); // before every frame

    int getTimesStuck() const { return mTimesStuck; }

private:
    Zelk::vec3 findAim() const;
    float getSpeedLimit(float bearing, float distance) const;
    bool isInsideTurningCircle(float bearing, float distance) const;
    void watchProgress(float dt);
    void backOut(float dt);

    float getForwardSpeed() const;
    int steerTowards(float bearing, float distance) const;
    /// 1 is gas and left, -1 brake and right.
    void hold(int pedal, int side);

    const cActorVehicle& mCar;
    const cRoadMap& mMap;
    sErrand mErrand;
    std::vector<Zelk::vec3> mWay;
    int mPedal = 0, mSide = 0;

    Zelk::vec3 mLastProgress;  // where the car last was under way
    float mStuckTime = 0.0f;   // seconds that he has pushed since
    float mBackOutTime = 0.0f; // seconds left
    int mBackOutPedal = -1, mBackOutSide = 0;
    int mTimesStuck = 0;
};
