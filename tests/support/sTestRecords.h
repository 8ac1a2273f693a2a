#pragma once

#include "game/data/records/cGameData.h"

/// `gameData()` for a test without an application; it needs the file manager. These are the small vehicles, weapons,
/// maps and missions of tests/game/data/records/small, so that tuning the game breaks no test. An application gets them
/// from "test_records.obb", as in `GameFixture`.
struct sTestRecords
{
    sTestRecords()
    {
        data.loadVehicles("test_records/vehicles/vehicles.json");
        data.loadMaps("test_records/levels/missions.json");
        data.loadWeapons("test_records/vehicles/weapons.json");
        data.loadKillemallMaps("test_records/levels/killmaps.json");
        data.loadSurvivalMaps("test_records/levels/survivalmaps.json");
    }

    cGameData data;
};
