#pragma once

#include "engine/world/cGameWorld.h"

#include <vector>

/// The world of the test scene: a small town under the afternoon sun, with a road around it. All of it comes from the
/// file "scene/town.json".
class cTown : public Zelk::cGameWorld
{
public:
    cTown();
    ~cTown() override { destroyActors(); }

    // The road is a closed loop of points, one a metre.
    int findRoad(const Zelk::vec3& place) const; // the point nearest to a place
    Zelk::vec3 getRoad(int point) const { return mRoad[point % mRoad.size()]; }
    bool isOnRoad(const Zelk::vec3& place) const;

    // What has been knocked over so far.
    int mTargetsDown = 0;
    int mZombiesDown = 0;

    Zelk::vec3 mPrey; // where the zombies want to go

private:
    void createSun();
    void createGround();
    void loadActors();

    std::vector<Zelk::vec3> mRoad;
};
