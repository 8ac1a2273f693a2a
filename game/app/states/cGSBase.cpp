/*
 * Runs the camp as a world with a dock of widgets in front. onEnter builds both, onLoadingFinished
 * shows the missions or the maps and whatever else is due, and onExit drops it all. Presses meet
 * in onButtonPressed; go and back then choose their step by mGarageWindow, which is null as long
 * as the garage is closed. Opening the garage dismisses the mission window and the map row, and
 * closing it brings back the one that fits the story.
 */
#include "game/app/states/cGSBase.h"

#include "engine/gui/widgets/cScrollArea.h"
#include "game/app/cApplication.h"
#include "game/app/services/cAdvertising.h"
#include "game/app/states/stateWidgets.h"
#include "game/app/widgets/actions.h"
#include "game/app/windows/cGarageWindow.h"
#include "game/app/windows/cMessageBox.h"
#include "game/app/windows/cMissionWindow.h"
#include "game/audio/cGameMusic.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cAchievementData.h"
#include "game/data/save/cUserData.h"
#include "game/data/save/settings.h"
#include "game/worlds/cGameWorldBase.h"
#include "game/worlds/modes/cGameWorldBaseDefense.h"
#include "game/worlds/modes/cGameWorldConvoy.h"

using namespace Zelk;

namespace
{

constexpr int TOP_CONVOY_LEVEL = 3;
constexpr int FREE_ROAM_OK = 112; // a message box's result
constexpr float ARROW_HEIGHT = 116.0f;
constexpr float GO_PULSE_SCALE = 0.9f, GO_PULSE_TIME = 0.2f; // each way
// Each pulse takes 0.2 s down and 0.2 s up, so 10000 of them last 4000 s, more than an hour.
constexpr unsigned GO_PULSES = 10000;

/// The chapter whose camp this is. The people stay in the last one.
const cMapData& getChapter()
{
    // With 8 maps, a finished story has 8 as its last unlocked map. There is no such map, so index
    // 7 is taken. This needs at least one map, which onEnter checks before it asks.
    const cMapData* map = gameData().getMap(userData().getLastUnlockedMap());
    return map ? *map : *gameData().getMap(gameData().getNumMaps() - 1);
}

cLocalizedString getTitle()
{
    const char* name = userData().isStoryComplete() ? "FREE ROAM" : getChapter().mName.c_str();
    // The day is still 0 before the first GO that starts one, and the title then goes without it.
    const int day = userData().getCurrentDay();
    return day >= 1 ? formatText("%s - DAY %d", name, day) : formatText("%s", name);
}

bool areThreeMissionsDone()
{
    // A slot is done when it holds a mission whose counter is 0. A single empty slot, or one with
    // another count, makes the answer false.
    for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
        if (const int id = userData().getActiveMissionID(slot);
            id == sMission::NONE || userData().getMissionCounter(id) != 0)
            return false;
    return true;
}

void mechanicSays(const char* title, const cLocalizedString& text)
{
    (new cMessageBox(title, text, eMessageBoxType::Conversation))->show();
}

/// A convoy that was lost comes back stronger.
void repairConvoy()
{
    // Levels 0 to 2 can rise: at 2 the message names level 3, and 3 is stored. At 3 a loss brings
    // neither a message nor an upgrade.
    const int level = userData().getConvoyUpgradeLevel();
    if (config().getInt(SETTING_CONVOY_LOST, 0) != 0 && level >= 0 && level < TOP_CONVOY_LEVEL)
    {
        mechanicSays("CONVOY UPGRADED",
                     formatText("NO WORRIES, WE ADDED ADDITIONAL ARMOR PLATES. THAT SHOULD DO IT!\nUPGRADE LEVEL %d",
                                level + 1));
        userData().setConvoyUpgradeLevel(level + 1);
    }
    // Cleared whether or not there was an upgrade, so one loss is answered once and not on every
    // visit.
    config().setInt(SETTING_CONVOY_LOST, 0);
}

void explainUpgradesOnce()
{
    // Tied to day 1 as well as to the flag: whoever first opens the garage on a later day doesn't
    // get the explanation.
    if (userData().getCurrentDay() != 1 || config().getInt("UpgradeTutorial", 0) != 0)
        return;
    mechanicSays("TIME FOR UPGRADE",
                 "YOU NEED TO #FFCC35UPGRADE#FFFFFF YOUR CAR IF YOU WANT TO #FFCC35SURVIVE#FFFFFF OUT THERE, "
                 "JUST BRING ME THE COIN AND I WILL DO THE UPGRADE IN #FFCC35NO TIME#FFFFFF.");
    config().setInt("UpgradeTutorial", 1);
}

} // namespace

cGSBase::cGSBase() = default;
cGSBase::~cGSBase() = default;

// --- coming and going -----------------------------------------------------------------------------------------------

void cGSBase::onEnter(const char* previousState, const char* parameter)
{
    if (gameData().getNumMaps() == 0) // the save game must not suffer from broken content
    {
        cLogger::logInternal(eLogSeverity::AssetError, "There is no map to play");
        // mDock and mWorld are still null here, which is why onLoadingFinished and update test
        // them first.
        return changeAtOnce("menu");
    }
    cSingleton<cGameMusic>::mSingleton->playMenuMusic();

    const cMapData& chapter = getChapter();
    // The order matters from here on: showOwnCar puts its car into this world, and addTopBar fills
    // the dock.
    mWorld = new cGameWorldBase(chapter.mBaseLevel.c_str(), chapter.mBaseShadowMapDistance, chapter.mBaseAoDistance);
    showOwnCar();
    mDock = addDock(eLayer::Garage);
    addTopBar();

    // cGSCartoon moves the current map one past the end after the last chapter, to 8 if there are
    // 8 maps. It must be a real index again before showMapSelector places the arrow and the focus
    // by it.
    if (userData().getCurrentMap() >= gameData().getNumMaps()) // the story has just ended
    {
        userData().setCurrentMap(0);
        announceFreeRoam();
    }
}

void cGSBase::onLoadingFinished()
{
    if (!mDock)
        return;
    if (areThreeMissionsDone())
    {
        achievements().achievementEventNonIncrement(eAchievementTypes::ThreeMissionsAtOnce, 1);
        achievements().uploadAchievements(true);
    }
    showAgenda();
    repairConvoy();
    advertising().showFullScreenAd(false);
}

void cGSBase::update(float dt)
{
    if (!mWorld)
        return;
    mWorld->update(dt);
    refreshLabels();
}

void cGSBase::onExit(const char* nextState)
{
    // The garage window holds a bare pointer to the world, so it has to go before the world does.
    dismiss(mMapSelector);
    dismiss(mMissionWindow);
    dismiss(mGarageWindow);
    dismiss(mDock);
    mWorld.reset();
}

void cGSBase::addTopBar()
{
    const sPressHandler onPress(this, &cGSBase::onButtonPressed);
    cDockLayout* dock = mDock.get();
    const float right = dock->mSafeMax.x, y = dock->mSafeMax.y - 45;

    addBackButton(dock, {70, y}, Back, onPress);
    addLabel(dock, getTitle(), FONT_BIG, {.at = {DESIGN_CENTER.x, y}, .z = 1, .tag = Title});

    addSprite(dock, "images/money_header.png", {.at = {right - 220, y - 2}});
    addLabel(dock, NO_TEXT, FONT_BILLBOARD, {.at = {right - 190, y - 1}, .anchor = ANCHOR_RIGHT, .z = 1, .tag = Coins});
    // Stands for nothing shown yet, so that even 0 coins count as a change and refreshLabels fills
    // the new label.
    mShownCoins = -1;
    refreshLabels();

    cWidget* go = addButton(dock, "images/Button_112.png", "GO", {.at = {right - 70, y}, .z = 1, .tag = Go}, onPress);
    if (userData().getCurrentDay() == 0) // shows a new player the way
        go->runAction(new cGuiRepeat(
            GO_PULSES, new cGuiSequence({scaleTo(GO_PULSE_TIME, GO_PULSE_SCALE), scaleTo(GO_PULSE_TIME, 1.0f)})));
}

void cGSBase::refreshLabels()
{
    // update comes by in each frame; the label gets a new text only when the amount differs from
    // the one shown.
    if (mShownCoins == userData().getCurrency())
        return;
    mShownCoins = userData().getCurrency();
    static_cast<cLabel*>(mDock->getChildByTag(Coins))->setText(coinText(mShownCoins));
}

void cGSBase::announceFreeRoam()
{
    auto* box = new cMessageBox("UNLOCKED", "FREE ROAM MODE IS UNLOCKED. PLAY ANY MAP IN FREE ROAM MODE!",
                                eMessageBoxType::Plain);
    box->addButton(FREE_ROAM_OK, "OK");
    box->mFinishedEvent.addHandler({this, &cGSBase::onMessageBoxFinished}, this);
    box->show();
}

void cGSBase::onMessageBoxFinished(cMessageBox* box)
{
    // The box opens in onEnter, before there is a map row, so the row may be missing when the box
    // closes. The first tile is the right one to focus, since onEnter has just reset the current
    // map to 0.
    if (box->getResult() == FREE_ROAM_OK && mMapSelector)
        mMapSelector->getChildByTag(FirstMap)->focus();
}

// --- what there is to do --------------------------------------------------------------------------------------------

void cGSBase::showAgenda()
{
    if (userData().isStoryComplete())
        showMapSelector();
    else
        showMissionWindow();
}

void cGSBase::showMissionWindow()
{
    dismiss(mMissionWindow);
    mMissionWindow = new cMissionWindow;
    mMissionWindow->mFinishedEvent.addHandler({this, &cGSBase::onMissionWindowFinished}, this);
    focusGo();
    mMissionWindow->show();
}

void cGSBase::onMissionWindowFinished(cMissionWindow* window)
{
    // A new vehicle replaces the car in the world, while a new weapon only alters the one that
    // stands there. If both were rewarded, the vehicle's branch alone runs.
    if (window->mVehicleRewarded)
    {
        showOwnCar();
        mWorld->spawnEffect();
    }
    else if (window->mWeaponRewarded)
    {
        mWorld->applyCarTuning(true);
    }
    focusGo();
}

/// From the list, a controller's focus would never get there.
void cGSBase::focusGo()
{
    mDock->getChildByTag(Go)->focus();
}

void cGSBase::showMapSelector()
{
    const int current = userData().getCurrentMap();
    dismiss(mMapSelector);
    mMapSelector = addMapRow(mDock.get(), gameData().getNumMaps(), current);
    addSprite(mMapSelector.get(), "images/garage/arrow.png",
              {.at = {getMapRowX(current), ARROW_HEIGHT}, .z = 1, .tag = Arrow});

    for (int index = 0; index < gameData().getNumMaps(); index++)
    {
        const cMapData& map = *gameData().getMap(index);
        // The tag carries the index: map 3 gets 103, and chooseMap subtracts 100 again. The arrow
        // is a child of the same row with tag 111, so indices above 10 would run into it.
        cWidget* tile = addMapTile(mMapSelector.get(), map.mIcon, map.mName, getMapRowX(index), FirstMap + index,
                                   {this, &cGSBase::onButtonPressed});
        addRecord(tile,
                  cGameWorldBaseDefense::isPlayedOn(index)
                      ? "DEFEND THE BASE!"
                      : formatText("KILL COUNT:%d", userData().getFreeroamKillCount(index)),
                  ANCHOR_CENTER);
        if (index == current)
            tile->focus();
    }
}

// --- buttons --------------------------------------------------------------------------------------------------------

void cGSBase::onButtonPressed(cButton* button)
{
    switch (button->getTag())
    {
    case Go: return go();
    case Back: return back();
    // Whatever isn't Go or Back is taken for a map tile, so a new button in the dock needs a case
    // of its own.
    default: return chooseMap(int(button->getTag()) - FirstMap);
    }
}

/// A second tap on a map is as good as GO.
void cGSBase::chooseMap(int index)
{
    if (index == userData().getCurrentMap())
        return go();
    userData().setCurrentMap(index);
    if (mMapSelector)
        mMapSelector->getChildByTag(Arrow)->setPosition({getMapRowX(index), ARROW_HEIGHT});
}

void cGSBase::go()
{
    // Before the first day there is nothing to spend, and a convoy isn't driven in the player's car.
    if (!mGarageWindow && userData().getCurrentDay() >= 1 && !cGameWorldConvoy::isDueToday())
        return openGarage();
    if (userData().isVehicleUnlocked(mWorld->getCarId()))
        return startDay();

    // The car on show in the garage may be one that the player hasn't unlocked. GO then only puts
    // his own back and tells the window; the day begins with the next press.
    showOwnCar();
    if (mGarageWindow)
        mGarageWindow->handleVehicleChanged(mWorld->getCarId());
}

void cGSBase::back()
{
    if (mGarageWindow)
        closeGarage();
    else
        changeAtOnce("menu");
}

void cGSBase::openGarage()
{
    dismiss(mMissionWindow);
    dismiss(mMapSelector);
    mDock->getChildByTag(Title)->setVisible(false);

    // From here on go starts the day and back closes the garage, as both look at this pointer.
    mGarageWindow = new cGarageWindow(mWorld.get());
    mGarageWindow->show();
    mWorld->setCameraParams(cGameWorldBase::CLOSE_UP);
    // Without this, a hasty double tap on GO would open the garage and leave it for the day at
    // once.
    static_cast<cButtonNormal*>(mDock->getChildByTag(Go))->ignoreDoubleTap(); // it now begins the day
    explainUpgradesOnce();
}

void cGSBase::closeGarage()
{
    dismiss(mGarageWindow);
    mWorld->setCameraParams(cGameWorldBase::OVERVIEW);
    // A locked car that was only being looked at doesn't stay in the camp; an unlocked one does.
    if (!userData().isVehicleUnlocked(mWorld->getCarId()))
        showOwnCar();

    mDock->getChildByTag(Title)->setVisible(true);
    static_cast<cButtonNormal*>(mDock->getChildByTag(Back))->ignoreDoubleTap(); // it now leaves the camp
    showAgenda();
}

void cGSBase::startDay()
{
    // The day counts from its start: it is already in the save when the change to the game is
    // requested.
    userData().nextDay();
    application().saveConfig();
    changeBehindLoadingWindow("game", "", eLoadingWindowMode::Career);
}

void cGSBase::showOwnCar()
{
    mWorld->changeCar(userData().getCurrentVehicle(), false);
}
