#pragma once

#include "tests/player/sight.h"

#include <map>

/// Notes how long the car stands although he holds the gas and what it stands at, and how often it comes to lie on its
/// side.
class cHindrances
{
public:
    void follow(tWorld& world, bool holdsGas, float dt); // every frame
    void add(const cHindrances& run);

    int getStandingShare() const; // percent of the time
    int getTumbles() const { return mTumbles; }
    std::string describe() const; // the seconds, and the worst things

private:
    static std::string findHindrance(tWorld& world);
    float getStandingTime() const; // seconds

    float mTime = 0.0f;                          // seconds
    std::map<std::string, float> mStandingTimes; // seconds, by what was in the way
    float mLyingTime = 0.0f;                     // seconds
    int mTumbles = 0;
};
