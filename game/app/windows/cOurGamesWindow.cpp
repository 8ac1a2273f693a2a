#include "game/app/windows/cOurGamesWindow.h"

#include "game/app/services/addresses.h"
#include "game/app/services/cDeviceAndSystem.h"
#include "game/app/services/clock.h"
#include "game/app/widgets/animations.h"
#include "game/app/widgets/layout.h"

using namespace Zelk;

static constexpr sGuiVec2 BASE_SIZE = {1250.0f, 950.0f}; // layout units
static constexpr sGuiColor3f DIMMER_COLOR = {0.15f, 0.15f, 0.15f};
static constexpr float CLOSE_BUTTON_DELAY = 3.0f; // seconds

cOurGamesWindow::cOurGamesWindow() : cDockLayout(eDockLayout::FitCenter, BASE_SIZE, true), mOpenTime(getUnixTime())
{
    addDimmer(this, 0.75f, -1)->setColor(DIMMER_COLOR);
    cSprite* picture = addSprite(this, "images/ourgames.jpg", {.at = BASE_SIZE * 0.5f});
    picture->setActive(true);
    mCloseButton = addCloseButton(picture, 0, {this, &cOurGamesWindow::onButtonPressed});
    mCloseButton->mMargins = {20, 20, 20, 20};
    mCloseButton->setVisible(false);

    setEventHandler({this, &cOurGamesWindow::eventHandler}, this);
    FadeInHier(this, 0.1f, 0.2f, true);
    guiRoot()->addChild(this, eLayer::Popup);
    guiManager().mActionQueue.schedule({this, &cOurGamesWindow::showCloseBtnSchedule}, this, CLOSE_BUTTON_DELAY, true);
}

bool cOurGamesWindow::eventHandler(cWidget* widget, sGuiEvent& event)
{
    // A touch in the very second of the opening was meant for what lay there before.
    if (event.kind != eGuiEvent::TouchBegan || getUnixTime() <= mOpenTime)
        return false;
    cDeviceAndSystem& device = *cSingleton<cDeviceAndSystem>::mSingleton;
    if (device.isConnectedToNetwork())
        device.openURL(MAKER_PAGE_URL);
    close();
    return true;
}

void cOurGamesWindow::showCloseBtnSchedule(float elapsed)
{
    mCloseButton->setVisible(true);
    FadeInHier(mCloseButton, 0.1f, 0.2f, true);
}

void cOurGamesWindow::close()
{
    FadeOutHier(this, 0.0f, 0.2f, true, true);
}
