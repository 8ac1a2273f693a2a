/*
 * Holds what the hubs share: a base world with a car on show, arrows to browse vehicles, and map
 * tiles. Derived classes supply the maps, the stored vehicle and the locks through virtual hooks.
 * Button tags carry a press to its action, and the car in mWorld is the current choice, which
 * browsing, pressing a map and showVehicle all work on.
 */
#include "game/app/states/cHubState.h"

#include "game/app/services/cAdvertising.h"
#include "game/app/states/stateWidgets.h"
#include "game/app/windows/browsing.h"
#include "game/app/windows/cMessageBox.h"
#include "game/audio/cGameMusic.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/cGameWorldBase.h"

using namespace Zelk;

static constexpr float SHADOW_DISTANCE = 70.0f, AO_DISTANCE = 45.0f; // metres

cHubState::cHubState() = default;
cHubState::~cHubState() = default;

void cHubState::onEnter(const char* previousState, const char* parameter)
{
    cSingleton<cGameMusic>::mSingleton->playMenuMusic();
    mWorld = new cGameWorldBase("levels/Killemall/base.lvl", SHADOW_DISTANCE, AO_DISTANCE);
    mDock = addDock(eLayer::Garage);

    const sPressHandler onPress(this, &cHubState::onButtonPressed);
    addBackButton(mDock.get(), {105, mDock->mSafeMax.y - 40}, Back, onPress);
    addVehiclePicker(onPress);
    // Needs the world for the car and the picker's widgets, which it finds by tag, so both are
    // made above.
    showVehicle(getStoredVehicle());
    addMaps(mDock.get(), onPress);

    advertising().showFullScreenAd(false);
}

void cHubState::update(float dt)
{
    if (mWorld)
        mWorld->update(dt);
}

void cHubState::onExit(const char* nextState)
{
    dismiss(mDock);
    mWorld.reset();
}

void cHubState::back()
{
    changeAtOnce("menu");
}

bool cHubState::isChapterOneFinished()
{
    // The first time trial map serves as the sign that the chapter is done.
    return userData().isKillemallMapUnlocked(0);
}

void cHubState::addVehiclePicker(const sPressHandler& onPress)
{
    cDockLayout* dock = mDock.get();
    addArrow(dock, -1, 1, PreviousVehicle, onPress);
    addArrow(dock, +1, 1, NextVehicle, onPress);
    addSprite(dock, "images/garage/locked.png",
              {.at = {DESIGN_CENTER.x, getArrowHeight(dock)}, .z = 1, .tag = LockSign});
    addLabel(dock, NO_TEXT, FONT_BIG, {.at = {DESIGN_CENTER.x, dock->mSafeMax.y - 60}, .z = 1, .tag = VehicleName});
}

void cHubState::onButtonPressed(cButton* button)
{
    switch (button->getTag())
    {
    case Back: return back();
    case NextVehicle: return browseVehicles(1);
    case PreviousVehicle: return browseVehicles(-1);
    // Tiles are tagged FirstMap plus the map's id, so FirstMap + 2 comes back as map 2. A new
    // button needs a case of its own, or it is taken for a map.
    default: return onMapPressed(int(button->getTag()) - FirstMap);
    }
}

void cHubState::onMapPressed(int mapID)
{
    if (const char* obstacle = getObstacle(mapID))
        return (new cMessageBox("INFO", obstacle, eMessageBoxType::Conversation))->show();
    // With a locked car on show, the press only puts the current vehicle in its place; the run
    // needs another press.
    if (!isVehicleUnlocked(mWorld->getCarId()))
        return showVehicle(userData().getCurrentVehicle());

    storeVehicle(mWorld->getCarId());
    play(mapID);
}

void cHubState::browseVehicles(int step)
{
    const sListPlace place = findVehicle(mWorld->getCarId());
    // The list does not wrap around: a step beyond either end does nothing.
    if (!place.has(step))
        return;

    const int id = gameData().getVehicleByIndex(place.index + step)->mID;
    showVehicle(id);
    // A locked vehicle can be looked at but is not stored, so the choice kept for the next visit
    // stays one that can be driven.
    if (isVehicleUnlocked(id))
        storeVehicle(id);
}

void cHubState::showVehicle(int id)
{
    mWorld->changeCar(id, true);
    static_cast<cLabel*>(mDock->getChildByTag(VehicleName))->setText(getVehicleTitle(id));

    const sListPlace place = findVehicle(id);
    // Of five vehicles, index 0 hides the left arrow and index 4 the right one, since 4 < 4 fails.
    mDock->getChildByTag(PreviousVehicle)->setVisible(place.index != 0);
    mDock->getChildByTag(NextVehicle)->setVisible(place.index < place.count - 1);
    mDock->getChildByTag(LockSign)->setVisible(!isVehicleUnlocked(id));
}
