#pragma once

#include "game/app/states/cHubState.h"

/// The hub of the time trial: its arenas open one after the other, and show their stars and best times.
class cGSKillemallBase : public cHubState
{
private:
    int getStoredVehicle() const override;
    void storeVehicle(int id) override;
    bool isVehicleUnlocked(int id) const override;

    void addMaps(Zelk::cDockLayout* dock, const sPressHandler& onPress) override;
    const char* getObstacle(int mapID) const override;
    void play(int mapID) override;
};
