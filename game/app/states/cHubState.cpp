#include "game/app/states/cHubState.h"

#include "game/app/cApplication.h"
#include "game/app/states/stateWidgets.h"
#include "game/app/widgets/actions.h"
#include "game/app/widgets/formatting.h"
#include "game/app/windows/cMessageBox.h"
#include "game/audio/cGameMusic.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/cGameWorldBase.h"

using namespace Zelk;

static constexpr float SHADOW_DISTANCE = 70.0f, AO_DISTANCE = 45.0f; // metres
static constexpr float WIDE_ASPECT = 1.5f;                           // from which the arrows stand lower
static constexpr float ARROW_PULSE = 0.05f, ARROW_PULSE_TIME = 1.0f;
static constexpr int NOT_LISTED = -1;

/// Among those that the player can own.
static int findVehicleIndex(int id)
{
    for (int index = 0; index < gameData().getNumPlayerVehicles(); index++)
        if (gameData().getVehicleByIndex(index)->mID == id)
            return index;
    return NOT_LISTED;
}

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
    showVehicle(getStoredVehicle());
    addMaps(mDock.get(), onPress);

    application().showFullScreenAd(false);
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
    return userData().isKillemallMapUnlocked(0);
}

void cHubState::addVehiclePicker(const sPressHandler& onPress)
{
    const bool wide = getWindowAspect() >= WIDE_ASPECT;
    const float top = mDock->mSafeMax.y;
    const float y = (top - 320) * 0.5f + (wide ? 230 : 270);

    const auto addArrow = [&](eTag tag, float x, float facing) {
        cWidget* arrow =
            addButton(mDock.get(), "images/garage/arrow.png", NO_TEXT, {.at = {x, y}, .z = 1, .tag = tag}, onPress);
        arrow->setScaleX(facing);
        arrow->runAction(new cGuiRepeatForever(
            new cGuiSinAdd(ARROW_PULSE_TIME, cWidget::getPropertyScaleXY(), sGuiVec2{facing, 1.0f} * ARROW_PULSE)));
    };
    addArrow(PreviousVehicle, 80, -1.0f);
    addArrow(NextVehicle, 1120, 1.0f);
    addSprite(mDock.get(), "images/garage/locked.png", {.at = {DESIGN_CENTER.x, y}, .z = 1, .tag = LockSign});
    addLabel(mDock.get(), NO_TEXT, FONT_BIG, {.at = {DESIGN_CENTER.x, top - 60}, .z = 1, .tag = VehicleName});
}

void cHubState::onButtonPressed(cButton* button)
{
    switch (button->getTag())
    {
    case Back: return back();
    case NextVehicle: return browseVehicles(1);
    case PreviousVehicle: return browseVehicles(-1);
    default: return onMapPressed(int(button->getTag()) - FirstMap);
    }
}

void cHubState::onMapPressed(int mapID)
{
    if (const char* obstacle = getObstacle(mapID))
        return (new cMessageBox("INFO", obstacle, eMessageBoxType::Conversation))->show();
    if (!isVehicleUnlocked(mWorld->getCarId()))
        return showVehicle(userData().getCurrentVehicle());

    storeVehicle(mWorld->getCarId());
    play(mapID);
}

void cHubState::browseVehicles(int step)
{
    const int index = findVehicleIndex(mWorld->getCarId());
    if (index == NOT_LISTED)
        return;

    const int id =
        gameData().getVehicleByIndex(std::clamp(index + step, 0, gameData().getNumPlayerVehicles() - 1))->mID;
    showVehicle(id);
    if (isVehicleUnlocked(id))
        storeVehicle(id);
}

void cHubState::showVehicle(int id)
{
    mWorld->changeCar(id, true);

    const cVehicleData* record = gameData().getVehicleByID(id);
    static_cast<cLabel*>(mDock->getChildByTag(VehicleName))
        ->setText(formatText("%s", record ? ToUpper(record->getName()).c_str() : ""));

    const int index = findVehicleIndex(id);
    mDock->getChildByTag(PreviousVehicle)->setVisible(index != 0);
    mDock->getChildByTag(NextVehicle)->setVisible(index < gameData().getNumPlayerVehicles() - 1);
    mDock->getChildByTag(LockSign)->setVisible(!isVehicleUnlocked(id));
}
