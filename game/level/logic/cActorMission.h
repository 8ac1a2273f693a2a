#pragma once

#include "engine/world/cActor.h"

class cActorMission : public Zelk::cActor
{
public:
    int getMissionId() const;
    int getEventCounter() const;
    bool isActive() const;
    bool getShowIndicator() const;
    float getShowIndicatorDistance() const;
    bool getFinishPositionIndicator() const;
};
