#pragma once

#include "tests/player/sight.h"

#include <map>

class btCollisionObject;
class btCollisionShape;
class btTransform;

/// Where a car can go: a grid over the level that tells how unwelcome each place is. The ground is known from the
/// start. Obstacles are learnt as they come into view, and remembered when they have fallen asleep again.
///
/// Nothing is forbidden, only dear, so there is a way even out of a lake or to a zombie who leans against a wall.
class cRoadMap
{
public:
    explicit cRoadMap(tWorld& world);

    void lookAround();

    /// Points a cell apart, from beside `from` to `to` itself.
    std::vector<Zelk::vec3> findWay(const Zelk::vec3& from, const Zelk::vec3& to) const;
    /// The worst on a straight line, in metres of detour for each metre.
    float getWorstToll(const Zelk::vec3& from, const Zelk::vec3& to) const;
    float getToll(const Zelk::vec3& place) const { return getToll(cellAt(place)); }
    bool isHopeless(const Zelk::vec3& place) const; // in deep water, on a cliff or in a wall

    static constexpr float NARROW_TOLL = 2.0f; // close to an obstacle

private:
    static constexpr float CELL = 1.5f; // metres

    struct sObstacle
    {
        Zelk::weak_ptr<Zelk::cActor> actor;
        Zelk::vec3 position;
        float radius = 0.0f;        // tells a ruin from the house that it was
        std::map<int, float> tolls; // by cell
        bool seen = true;           // at the last look
    };

    int cellAt(const Zelk::vec3& place) const;
    Zelk::vec3 middleOf(int cell) const;
    float getToll(int cell) const { return mGroundTolls[cell] + mObstacleTolls[cell]; }
    template <class Visit>
    void forCellsAround(const Zelk::vec3& place, float reach, Visit visit) const;

    void surveyGround(int cell);
    void guessAt(Zelk::cActor& sleeper, float radius);
    void notice(Zelk::cActor& actor, const btCollisionObject& body);
    void trace(const btCollisionShape& shape, const btTransform& place, float toll, sObstacle& obstacle) const;
    void charge(const sObstacle& obstacle, float sign);

    tWorld& mWorld;
    int mSide; // cells
    std::vector<float> mGroundTolls, mObstacleTolls;
    std::map<const Zelk::cActor*, sObstacle> mObstacles;
};
