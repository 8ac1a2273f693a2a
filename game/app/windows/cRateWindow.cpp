#include "game/app/windows/cRateWindow.h"

#include "game/app/services/addresses.h"
#include "game/app/services/cDeviceAndSystem.h"
#include "game/app/widgets/animations.h"
#include "game/app/widgets/layout.h"
#include "game/data/save/settings.h"
#include "platform/director/shellCalls.h"

using namespace Zelk;

static constexpr char RATED_VERSION[] = "RateVersion";
static constexpr int LATER_KEY = 256; // not the phone's back key

static constexpr sGuiVec2 PANEL_SIZE = {530.0f, 485.0f}; // layout units
static constexpr sGuiColor3f TITLE_COLOR = {1.1f, 0.9f, 0.0f};
static constexpr sGuiColor3f QUESTION_COLOR = {0.5f, 0.8f, 0.0f};
static constexpr sGuiColor3f TAGLINE_COLOR = {1.0f, 0.5f, 0.0f};

bool cRateWindow::isVersionRated()
{
    const char* rated = nullptr;
    return config().getString(RATED_VERSION, &rated) && getAppVersion() == rated;
}

cRateWindow::cRateWindow() : cDockLayout(eDockLayout::FitCenter, DESIGN_SIZE, true)
{
    makeModal(this);
    addDimmer(this);

    cWidget* panel = addPanel(this, PANEL_SIZE, {.at = {600, 485}, .z = 10});
    const float middle = centerOf(panel).x;
    const sGuiVec2 head = {middle, PANEL_SIZE.y - 50};
    addSprite(panel, "images/results_header.png", {.at = head});
    addLabel(panel, "WRECKHAVEN", FONT_BILLBOARD, {.at = head, .z = 100, .color = TITLE_COLOR});
    addSprite(panel, "images/stars_rating.png", {.at = {middle, 330}});
    addText(panel, "DO YOU LIKE WRECKHAVEN?\nPLEASE RATE IT!", FONT_BILLBOARD, PANEL_SIZE.x - 40,
            {.at = {middle, 230}, .z = 100, .color = QUESTION_COLOR}, eMultiLabelAlign::Center)
        ->setMaxWidthIsContentWidth(true);
    addLabel(panel, "YOUR SUPPORT IS OUR BEST MOTIVATION", FONT_SMALL,
             {.at = {middle, 140}, .z = 100, .color = TAGLINE_COLOR});

    const sPressHandler onPress(this, &cRateWindow::onButtonPressed);
    cButton* later =
        addButton(panel, "images/Button_162.png", "LATER", {.at = {150, 65}, .z = 1, .tag = Later}, onPress);
    later->mKeyCode = LATER_KEY;
    later->mControllerButton = eGuiControllerButton::Back;
    addButton(panel, "images/Button_162.png", "RATE", {.at = {PANEL_SIZE.x - 150, 65}, .z = 1, .tag = Rate}, onPress);
}

void cRateWindow::show()
{
    FadeInHier(this, 0.0f, 0.2f, true);
    guiRoot()->addChild(this, eLayer::Popup);
}

void cRateWindow::onButtonPressed(cButton* button)
{
    if (button->getTag() == Rate)
    {
        cSingleton<cDeviceAndSystem>::mSingleton->openURL(STORE_PAGE_URL);
        config().setString(RATED_VERSION, getAppVersion().c_str());
        config().save();
    }
    mClosedEvent.raiseNow(this);
    FadeOutHier(this, 0.0f, 0.2f, true, true);
}
