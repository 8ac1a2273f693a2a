/*
 * Finds a record's place in the lists of vehicles and weapons, and works out where the vehicle and
 * the arrows beside it stand. The heights are computed from the layout's safe area on each call,
 * so callers can ask again after it changes.
 */
#include "game/app/windows/browsing.h"

#include "game/app/widgets/actions.h"
#include "game/app/widgets/formatting.h"
#include "game/data/records/cGameData.h"

using namespace Zelk;

static constexpr float TILES_TOP = 270.0f, TITLE_ROOM = 50.0f; // the vehicle is seen between the two
static constexpr float WIDE_ASPECT = 1.5f;                     // from which the arrows stand lower
static constexpr float WIDE_ARROW_DROP = 40.0f;
static constexpr float PULSE = 0.05f;     // of an arrow's size
static constexpr float PULSE_TIME = 1.0f; // seconds

template <class Record>
static sListPlace findInList(int id, int count, const Record* (cGameData::*getByIndex)(int) const)
{
    // Counting down makes -1 the natural result for an unknown ID and for an empty list;
    // sListPlace::has() then refuses a step either way.
    int index = count - 1;
    while (index >= 0 && (gameData().*getByIndex)(index)->mID != id)
        index--;
    return {index, count};
}

sListPlace findVehicle(int id)
{
    return findInList(id, gameData().getNumPlayerVehicles(), &cGameData::getVehicleByIndex);
}

sListPlace findWeapon(int id)
{
    return findInList(id, gameData().getNumWeapons(), &cGameData::getWeaponByIndex);
}

cLocalizedString getVehicleTitle(int id)
{
    const cVehicleData* vehicle = gameData().getVehicleByID(id);
    return formatText("%s", vehicle ? ToUpper(vehicle->getName()).c_str() : "");
}

float getVehicleHeight(const cDockLayout* layout)
{
    // Halfway between the tiles and the title: with a safe top of 720 that is 270 + (720 - 50 -
    // 270) / 2 = 470, and an arrow on a wide screen stands at 430.
    return TILES_TOP + (layout->mSafeMax.y - TITLE_ROOM - TILES_TOP) / 2.0f;
}

float getArrowHeight(const cDockLayout* layout)
{
    return getVehicleHeight(layout) - (getWindowAspect() >= WIDE_ASPECT ? WIDE_ARROW_DROP : 0.0f);
}

cButton* addArrow(cDockLayout* layout, int direction, int z, int tag, const sPressHandler& handler)
{
    const sGuiVec2 at = {direction < 0 ? ARROW_INSET : DESIGN_SIZE.x - ARROW_INSET, getArrowHeight(layout)};
    cButton* arrow = addButton(layout, "images/garage/arrow.png", NO_TEXT, {.at = at, .z = z, .tag = tag}, handler);

    const sGuiVec2 facing = {float(direction), 1.0f};
    arrow->setScaleXY(facing);
    // The pulse has the sign of the scale, so a mirrored arrow swings around -1 by 0.05 and grows
    // in width and height together.
    arrow->runAction(new cGuiRepeatForever(new cGuiSinAdd(PULSE_TIME, cWidget::getPropertyScaleXY(), facing * PULSE)));
    return arrow;
}
