#include "game/app/windows/cStatisticsWindow.h"

#include "game/app/widgets/animations.h"
#include "game/app/widgets/layout.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

static constexpr float PANEL_OPACITY = 0.7f;
static constexpr float FADE_DELAY = 0.1f, FADE_TIME = 0.2f; // seconds

cStatisticsWindow::cStatisticsWindow(IPanelDock* dock) : cDockLayout(eDockLayout::FitCenter, DESIGN_SIZE, true)
{
    makeModal(this);
    mPanel = addPanel(this, {480, 470}, {.at = DESIGN_CENTER, .opacity = 0.0f}); // so the window's fade passes it over
    mPanel->runAction(fadeTo(FADE_TIME, PANEL_OPACITY));
    addHeader(mPanel, "STATISTICS");

    const sPressHandler onPress(this, &cStatisticsWindow::onButtonPressed);
    cButton* story = addButton(mPanel, "images/Button_162.png", "STORY", {.at = {120, 400}, .tag = Story}, onPress);
    addButton(mPanel, "images/Button_162.png", "OVERALL", {.at = {360, 400}, .tag = Overall}, onPress);
    addSprite(mPanel, "images/Button_162_outline.png", {.at = story->getPosition(), .z = 100, .tag = Outline});
    showStats(false);

    FadeInHier(this, FADE_DELAY, FADE_TIME, true);
    guiRoot()->addChild(this, eLayer::MenuPanel);
}

void cStatisticsWindow::onRemove()
{
    FadeOutHier(this, 0.0f, FADE_TIME, true, true);
}

void cStatisticsWindow::onButtonPressed(cButton* button)
{
    mPanel->getChildByTag(Outline)->setPosition(button->getPosition());
    showStats(button->getTag() == Overall);
}

void cStatisticsWindow::showStats(bool overall)
{
    for (int i = 0; i < eStatistic::Count; i++)
    {
        if (cWidget* old = mPanel->getChildByTag(FirstRow + i))
            old->removeFromParent();
        cWidget* row = addWidget(mPanel, new cWidget, {.at = {0, 251 - 44 * float(i)}, .tag = FirstRow + i});
        addLabel(row, cUserData::getStatisticName(i), FONT_TEXT, {.at = {60, 70}, .anchor = ANCHOR_LEFT});
        addLabel(row, formatText("%s", userData().getStatisticValue(i, overall).c_str()), FONT_TEXT,
                 {.at = {420, 70}, .anchor = ANCHOR_RIGHT});
    }
}
