#pragma once

#include "tests/player/sight.h"

#include <map>

class btCollisionShape;
class btTransform;

/// Where a car can go: a grid over the level that tells how unwelcome each place is. He knows the level as it
/// was built, and learns what has moved or fallen as it comes into view.
///
/// Nothing is forbidden, only dear, so there is a way even out of a lake or to a zombie who leans against a wall.
///
/// A clumsy player keeps to the road, and overlooks half of what is no wider than a car until he is right before it,
/// but for his own guns.
class cRoadMap
{
public:
    cRoadMap(tWorld& world, eSkill skill);

    void lookAround();

    /// Points a cell apart, from beside `from` to `to` itself.
    std::vector<Zelk::vec3> findWay(const Zelk::vec3& from, const Zelk::vec3& to) const;
    /// The worst on a straight line, in metres of detour for each metre.
    float getWorstToll(const Zelk::vec3& from, const Zelk::vec3& to) const;
    float getToll(const Zelk::vec3& place) const { return getToll(cellAt(place)); }
    bool isHopeless(const Zelk::vec3& place) const; // in deep water, on a cliff or beyond a wall

    static constexpr float NARROW_TOLL = 1.0f; // close to an obstacle
    static constexpr float SOLID_TOLL = 40.0f; // the car touches one; it rises towards the obstacle's middle

private:
    static constexpr float CELL = 1.0f; // metres

    struct sObstacle
    {
        Zelk::weak_ptr<Zelk::cActor> actor;
        Zelk::vec3 position;
        float radius = 0.0f;        // tells a ruin from the house that it was
        std::map<int, float> tolls; // by cell
        bool seen = true;           // at the last look
        bool overlooked = false;    // it doesn't count yet
    };

    int cellAt(const Zelk::vec3& place) const;
    Zelk::vec3 middleOf(int cell) const;
    float getToll(int cell) const { return mGroundTolls[cell] + mObstacleTolls[cell]; }
    template <class Visit>
    void forCellsAround(const Zelk::vec3& place, float reach, Visit visit) const;

    void surveyGround(int cell);
    bool overlooks(const Zelk::cActor& actor, const btCollisionShape& shape) const;
    void closeOffBeyondWalls();
    void recall(Zelk::cActor& sleeper);
    void notice(Zelk::cActor& actor, const btCollisionShape& shape, const btTransform& place);
    void trace(const btCollisionShape& shape, const btTransform& place, sObstacle& obstacle) const;
    void pave(const btCollisionShape& bridge, const btTransform& place);
    void charge(const sObstacle& obstacle, float sign);

    tWorld& mWorld;
    const eSkill mSkill;
    const eGroundType::Enum mRoad; // what the car starts on
    int mSide;                     // cells
    std::vector<float> mGroundTolls, mObstacleTolls;
    std::map<const Zelk::cActor*, sObstacle> mObstacles;
};
