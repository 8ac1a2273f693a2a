#pragma once

#include "tests/player/cRoadMap.h"
#include "tests/player/sErrand.h"

/// Takes the car where an errand leads, by the four arrow keys.
///
/// The map's way knows nothing of speed, so he only takes an aim from it: the furthest of its points that lies in a
/// clear line. Then he thinks through the turns that the car can make at its speed, takes the one nearest to the aim
/// that meets nothing, and goes no faster than lets him stop. Where no turn is open he backs out.
class cDriver
{
public:
    cDriver(const cActorVehicle& car, const cRoadMap& map) : mCar(car), mMap(map) {}
    virtual ~cDriver() { hold(0, 0); }

    void setErrand(const sErrand& errand);
    void drive(float dt); // before every frame

    bool holdsGas() const { return mPedal > 0; }
    int getTimesStuck() const { return mTimesStuck; }

protected:
    virtual void followWay(float dt);

    size_t findPlaceOnWay() const;
    size_t findAim() const; // the furthest point of the way in a clear line
    float getForwardSpeed() const;
    /// 1 is gas and left, -1 brake and right.
    void hold(int pedal, int side);

    const cActorVehicle& mCar;
    sErrand mErrand;
    std::vector<Zelk::vec3> mWay;
    int mPedal = 0, mSide = 0;
    float mPatience = 1.2f; // seconds that he pushes in vain before he backs out

private:
    /// A turn as tight as the speed allows, and then straight on.
    struct sCourse
    {
        float bearing = 0.0f; // radians to the left
        float room = 0.0f;    // metres to the first obstacle, or `UNWANTED`
    };

    void planWay();

    // These two answer false while he has not arrived.
    bool park();
    bool holdTarget();

    sCourse chooseCourse(float bearing, float reach) const;
    float measureRoom(float bearing, float reach) const;
    float getSpeedLimit(const sCourse& course, size_t aim) const;

    void watchProgress(float dt);
    void startBackingOut(int pedal, float bearing, float way);
    void backOut(float dt);

    int steerTowards(float bearing, float distance) const;

    const cRoadMap& mMap;
    float mWayAge = 0.0f; // seconds

    Zelk::vec3 mLastProgress; // where the car last was under way
    float mStuckTime = 0.0f;  // seconds that he has pushed since
    float mBackOutWay = 0.0f; // metres left
    int mBackOutPedal = -1, mBackOutSide = 0;
    int mTimesStuck = 0;
};
