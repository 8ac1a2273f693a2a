/*
 * Shows the health of whatever the derived mode guards, which it asks for with each update, and
 * gives such modes a common way to win and a title for failure.
 */
#include "game/worlds/modes/cGameWorldGuardDuty.h"

#include "game/app/hud/banners.h"
#include "game/app/hud/resultRows.h"

using namespace Zelk;

static constexpr sGuiVec2 PANEL_SIZE = {248.0f, 80.0f}, BAR_SIZE = {128.0f, 16.0f};
static constexpr float PANEL_HEIGHT = 112.0f; // above the car's gauge

void cGameWorldGuardDuty::update(float dt)
{
    cGameWorldZoduzoruzi::update(dt);
    mHpSlider->setValue(getGuardedHealth());
    makeWayForMessages(*mHpPanel, PANEL_HEIGHT, dt);
}

// Has to run after the controls are made, as the panel hangs on mControlsRoot, and before the
// first update(), which uses the panel and the bar without a check.
void cGameWorldGuardDuty::createHealthPanel(const cLocalizedString& caption)
{
    mHpPanel = addPanel(mControlsRoot.get(), PANEL_SIZE, {.at = {0.5f * getSafeSize().x, PANEL_HEIGHT}, .z = HUD_Z});
    addLabel(mHpPanel, caption, FONT_BILLBOARD, {.at = centerOf(mHpPanel) + sGuiVec2{0, 18}});
    mHpSlider = addBar(mHpPanel, "images/health_bar.png", BAR_SIZE,
                       {.at = centerOf(mHpPanel) - sGuiVec2{0, 12}, .scale = 1.5f});
}

void cGameWorldGuardDuty::win()
{
    announceVictory(mHudRoot.get());
    endRun(ePhase::Success, "");
}

void cGameWorldGuardDuty::createResultsTitle()
{
    if (isLost())
        addResultTitle(mResultsRoot.get(), "MISSION FAILED", COLOR_RED);
    else
        cGameWorldZoduzoruzi::createResultsTitle();
}
