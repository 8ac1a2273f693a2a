#pragma once

#include "game/app/states/cHubState.h"

/// The hub of survival: a row of arenas, all open at once, with their best waves and scores.
class cGSSurvivalBase : public cHubState
{
private:
    int getStoredVehicle() const override;
    void storeVehicle(int id) override;
    bool isVehicleUnlocked(int id) const override;

    void addMaps(Zelk::cDockLayout* dock, const sPressHandler& onPress) override;
    const char* getObstacle(int mapID) const override;
    void play(int mapID) override;
};
