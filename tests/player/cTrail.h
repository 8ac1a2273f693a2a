#pragma once

#include "tests/player/cRoadMap.h"

/// Where the car has been during a run, for finding out why a run went wrong.
class cTrail
{
public:
    void follow(const cActorVehicle& car, int timesStuck); // every frame

    /// A chart as the level generator draws them, of the map's tolls in grey. The trail is the greener the faster the
    /// car went, with a red dot where it was hurt and a blue one where it stuck.
    void draw(const cRoadMap& map, const std::string& file) const;

private:
    struct sStep
    {
        Zelk::vec3 place;
        float speed;
        int health;
        int timesStuck;
    };
    std::vector<sStep> mSteps;
};
