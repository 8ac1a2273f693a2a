/*
 * Fills the hub with what is special to the time trial: its own stored vehicle and map, tiles with
 * stars and best times, and the reasons why a map stays shut. The base class calls these hooks;
 * when getObstacle answers null for a pressed tile and the vehicle is unlocked, it goes on to
 * play.
 */
#include "game/app/states/cGSKillemallBase.h"

#include "game/app/services/cRatePrompt.h"
#include "game/app/states/stateWidgets.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

static constexpr float TILE_STEP = 280.0f;
static constexpr int STARS = 3;
static constexpr float STAR_SIZE = 32.0f, FIRST_STAR_X = 26.0f;

static void addResults(cWidget* tile, int mapID)
{
    enum eStarTile
    {
        Earned,
        Empty,
    };
    // With two stars earned, tiles 0 and 1 show Earned and tile 2 shows Empty, at x 26, 58 and 90.
    for (int star = 0; star < STARS; star++)
        addTile(tile, "images/garage/star_rampage.png", {STAR_SIZE, STAR_SIZE},
                star < userData().getKillemallStars(mapID) ? Earned : Empty,
                {.at = {FIRST_STAR_X + float(star) * STAR_SIZE, MAP_TILE_FOOT}});

    // A time of zero counts as no record, and the tile then stays without one.
    if (const float time = userData().getKillemallBestTime(mapID); time > 0.0f)
        addRecord(tile, formatText("TIME:%.2f", time), ANCHOR_RIGHT);
}

int cGSKillemallBase::getStoredVehicle() const
{
    return userData().getKillemallVehicle();
}

void cGSKillemallBase::storeVehicle(int id)
{
    userData().setKillemallVehicle(id);
}

bool cGSKillemallBase::isVehicleUnlocked(int id) const
{
    return userData().isKillemallVehicleUnlocked(id);
}

void cGSKillemallBase::addMaps(cDockLayout* dock, const sPressHandler& onPress)
{
    bool anyUnlocked = false;
    // One step left of the centre, so that three maps stand at -280, 0 and +280 around it.
    float x = DESIGN_CENTER.x - TILE_STEP;
    for (const auto& map : gameData().getKillemallMaps())
    {
        const bool unlocked = userData().isKillemallMapUnlocked(map->id);
        cWidget* tile =
            addMapTile(dock, unlocked ? map->icon : map->iconInactive, map->name, x, FirstMap + map->id, onPress);
        if (!unlocked)
            addSprite(tile, "images/garage/locked.png", {.at = centerOf(tile)});
        addResults(tile, map->id);
        anyUnlocked |= unlocked;
        x += TILE_STEP;
    }
    if (anyUnlocked)
        ratePrompt().showRateInRampageMode();
}

const char* cGSKillemallBase::getObstacle(int mapID) const
{
    // Comes first because it asks for map 0: until that one is open, all maps give this reason.
    if (!isChapterOneFinished())
        return "FINISH CHAPTER ONE TO UNLOCK TIME TRIAL MAPS!";
    return userData().isKillemallMapUnlocked(mapID) ? nullptr : "FINISH PREVIOUS MAPS TO UNLOCK!";
}

void cGSKillemallBase::play(int mapID)
{
    // The parameter below names only the mode, so the chosen map travels in the save.
    userData().setKillemallMap(mapID);
    changeBehindLoadingWindow("game", "killemall", eLoadingWindowMode::Default);
}
