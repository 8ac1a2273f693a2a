/*
 * Rolls the credits over the screen in an endless loop and shows the version in the lower right
 * corner. The constructor builds the roll, attaches the panel to the GUI root and schedules
 * update(), which moves the scroll area's virtual position from 0 down to getRollEnd() and starts
 * again. A touch that begins near the version reports the achievements anew, once for each panel
 * made.
 */
#include "game/app/windows/cCreditsWindow.h"

#include "engine/gui/widgets/cScrollArea.h"
#include "game/app/widgets/animations.h"
#include "game/app/widgets/layout.h"
#include "game/data/save/cAchievementData.h"
#include "platform/director/shellCalls.h"

#include <bgfx/bgfx.h>

using namespace Zelk;

namespace
{

struct sParagraph
{
    float y; // of its upper edge; the roll begins just below the screen
    const char* text;
};
// The paragraphs are placed by hand and don't push each other down. Whoever adds lines to one must
// move those below it, and ROLL_LENGTH must still cover the last line.
constexpr sParagraph PARAGRAPHS[] = {
    {-50, "#FFFF80DEVELOPED BY QUILLON GAMES#FFFFFF\n\n\n\n\n\n\n" // the team's picture stands in the gap
          "MARA QUILLON\nTOBIAS WRENFIELD\nINES CALDERWOOD\nOSKAR HALLOWAY\nJUNE ABERNETT\nFELIX OKONDO"},
    {-500, "#FFFF80CUTSCENES BY#FFFFFF\nPIA LANTERMAN"},
    {-610, "#FFFF80POWERED BY#FFFFFF\nBULLET PHYSICS\nH3D\nBGFX\nSDL"},
    {-810,
     "#FFFF80SPECIAL THANKS TO#FFFFFF\n"
     "ADA THORNBURY\nBRUNO KESTREL\nCLEO MARCHETT\nDEV RAMANOOR\nELSA BIRCHALL\nGUS PENNYWHISTLE\nHANA VELLACOTT\n"
     "IVO STRANDBERRY\nKIT OAKHOLLOW\nLENA FARROWAY\nMILO TARRAGON\nNOOR ELDERFIELD\nTHE THURSDAY TESTERS\n"
     "THE DUST END DRIVING SCHOOL\nTHE BAKERY DOWNSTAIRS\nEVERYBODY WHO PLAYED\nAND\nOUR FAMILIES"},
};

constexpr sGuiVec2 CANVAS_SIZE = {800.0f, 1800.0f};
constexpr float ROLL_LENGTH = 1400.0f;
constexpr float ROLL_MIDDLE = 440.0f; // x
constexpr float TEXT_WIDTH = 900.0f;
constexpr float ROLL_SPEED = 70.0f; // units a second

constexpr float FADE_TIME = 0.2f, BLINK_TIME = 0.3f; // seconds
constexpr int BLINKS = 4;

} // namespace

cCreditsWindow::cCreditsWindow(IPanelDock* dock) : cDockLayout(eDockLayout::FitCenter, DESIGN_SIZE, true)
{
    // The roll must exist before update() runs, which reads its position and size.
    addRoll();
    // The letter after the version tells the renderer: M for Metal, G for every other one.
    const char renderer = bgfx::getRendererType() == bgfx::RendererType::Metal ? 'M' : 'G';
    addLabel(this, formatText("V%s%c", getAppVersion().c_str(), renderer), FONT_SMALL,
             {.at = {mSafeMax.x - 10, mSafeMin.y + 10}, .anchor = ANCHOR_BOTTOM_RIGHT, .tag = Version});

    guiRoot()->addChild(this, eLayer::MenuPanel);
    setEventHandler({this, &cCreditsWindow::eventHandler}, this);
    guiManager().mActionQueue.schedule({this, &cCreditsWindow::update}, this, 0.0f, false);
}

void cCreditsWindow::onRemove()
{
    FadeOutHier(this, 0.0f, FADE_TIME, true, true);
}

void cCreditsWindow::addRoll()
{
    // The area is shifted left by ROLL_MIDDLE, so that x = 440 within the roll falls on the middle
    // of the design.
    mRoll = addWidget(this, new cScrollArea({CANVAS_SIZE.x, getContentSize().y}),
                      {.at = {DESIGN_CENTER.x - ROLL_MIDDLE, mSafeMin.y}, .anchor = ANCHOR_BOTTOM_LEFT, .tag = Roll});
    mRoll->setVirtualContentSize(CANVAS_SIZE, false);
    mRoll->setVirtualPositionMinMax({0.0f, getRollEnd()}, {});

    for (const sParagraph& paragraph : PARAGRAPHS)
        addText(mRoll, paragraph.text, FONT_TEXT, TEXT_WIDTH, {.at = {ROLL_MIDDLE, paragraph.y}, .anchor = ANCHOR_TOP},
                eMultiLabelAlign::Center)
            ->setMaxWidthIsContentWidth(true);
    // Its upper edge lies 70 below that of the first paragraph, in the gap made by the empty
    // lines. Changing their number or the font moves the names against the picture.
    addSprite(mRoll, "images/quillon_games_da_team.png", {.at = {ROLL_MIDDLE, -120}, .anchor = ANCHOR_TOP});
}

float cCreditsWindow::getRollEnd() const
{
    // The text has to travel its own length and the height of the screen: with a height of 720 the
    // end is at -2120, about 30 seconds away at 70 units a second.
    return -ROLL_LENGTH - mRoll->getContentSize().y;
}

void cCreditsWindow::update(float dt)
{
    sGuiVec2 position = mRoll->getVirtualPosition();
    if (const bool held = mRoll->mTrackedTouch != -1; !held)
        position.y -= ROLL_SPEED * dt;
    // Tested while a finger holds the roll as well, so dragging it to the end also starts it over.
    if (position.y <= getRollEnd())
        position.y = 0.0f;
    mRoll->setVirtualPosition(position);
}

bool cCreditsWindow::eventHandler(cWidget* widget, sGuiEvent& event)
{
    if (event.kind != eGuiEvent::TouchBegan)
        return false;
    const sGuiVec2 point = convertToNodeSpace({event.x, event.y});
    // Only the right half of the lowest quarter counts: in a layout of 1280 by 720, x from 640 and
    // y up to 180.
    if (point.x < getContentSize().x / 2 || point.y > getContentSize().y / 4)
        return false;

    // Later taps are still claimed as handled, but neither blink nor upload again.
    if (!std::exchange(mUploadForced, true))
    {
        // Each blink ends at full opacity, so the label stays readable after 4 * 0.6 = 2.4
        // seconds.
        getChildByTag(Version)->runAction(
            new cGuiRepeat(BLINKS, new cGuiSequence({fadeTo(BLINK_TIME, 0.0f), fadeTo(BLINK_TIME, 1.0f)})));
        achievements().forceUploadAchievements();
    }
    return true;
}
