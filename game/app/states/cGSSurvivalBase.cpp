/*
 * Supplies the hub with the survival arenas, their records and a vehicle choice of their own. The
 * base class calls these hooks, and a pressed tile ends in play once getObstacle and the vehicle
 * check let it through.
 */
#include "game/app/states/cGSSurvivalBase.h"

#include "engine/gui/widgets/cScrollArea.h"
#include "game/app/states/stateWidgets.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

int cGSSurvivalBase::getStoredVehicle() const
{
    return userData().getSurvivalVehicle();
}

void cGSSurvivalBase::storeVehicle(int id)
{
    userData().setSurvivalVehicle(id);
}

bool cGSSurvivalBase::isVehicleUnlocked(int id) const
{
    return userData().isSurvivalVehicleUnlocked(id);
}

void cGSSurvivalBase::addMaps(cDockLayout* dock, const sPressHandler& onPress)
{
    const auto& maps = gameData().getSurvivalMaps();
    cScrollArea* row = addMapRow(dock, int(maps.size()), userData().getSurvivalMap());
    for (int index = 0; const auto& map : maps)
    {
        // The place in the row follows the index and the tag follows the map's id, so the two need
        // not agree.
        cWidget* tile = addMapTile(row, map->icon, map->name, getMapRowX(index++), FirstMap + map->id, onPress);
        // Zero means no record yet. Wave and score are tested apart and sit at opposite edges of
        // the tile.
        if (const int wave = userData().getSurvivalBestWave(map->id); wave > 0)
            addRecord(tile, formatText("WAVE:%d", wave), ANCHOR_LEFT);
        if (const int score = userData().getSurvivalBestScore(map->id); score > 0)
            addRecord(tile, formatText("SCORE:%d", score), ANCHOR_RIGHT);
    }
}

// The map does not matter: chapter one opens all arenas together.
const char* cGSSurvivalBase::getObstacle(int mapID) const
{
    return isChapterOneFinished() ? nullptr : "FINISH CHAPTER ONE TO UNLOCK SURVIVAL MAPS!";
}

void cGSSurvivalBase::play(int mapID)
{
    userData().setSurvivalMap(mapID);
    changeBehindLoadingWindow("game", "survival", eLoadingWindowMode::Survival);
}
