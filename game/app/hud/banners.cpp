/*
 * Puts words over the scene at places measured from the HUD's safe area. The clock and the zombie
 * counter hand back a label for the caller to update. Banners that go through showFor carry their
 * whole life in a chain of actions: they wait, show, fade and remove themselves, so no pointer to
 * them may be kept. The day and the order share one height and rely on their timing to stay apart.
 */
#include "game/app/hud/banners.h"

#include "game/app/widgets/animations.h"
#include "game/app/widgets/formatting.h"

using namespace Zelk;

static constexpr float BANNER_DROP = 150.0f, UNDERLINE_DROP = 173.0f, VICTORY_DROP = 200.0f;      // from the upper edge
// ORDER_DELAY has to outlast the day's banner. That one is gone after 2.0 + 1.0 = 3.0 seconds, so
// an order announced at the same moment finds the place empty at 3.5.
static constexpr float DAY_TIME = 2.0f, BANNER_TIME = 2.2f, FADE_TIME = 1.0f, ORDER_DELAY = 3.5f; // seconds
static constexpr float NEWS_DELAY = 0.1f, NEWS_TIME = 2.0f;
static constexpr int STRIKE_TAG = 1;

// The widget is in the HUD from the start, so one with a delay has to wait at opacity 0. It lives
// for delay + seconds + FADE_TIME; an order's banner thus ends at 3.5 + 2.2 + 1.0 = 6.7 seconds.
static void showFor(cWidget* widget, float delay, float seconds)
{
    widget->setOpacity(delay > 0.0f ? 0.0f : 1.0f);
    widget->runAction(new cGuiSequence({new cGuiDelay(delay), new cGuiSet(cWidget::getPropertyOpacity(), 1.0f),
                                        new cGuiDelay(seconds), fadeTo(FADE_TIME, 0.0f), new cGuiRemove}));
}

static void showWithFanfare(cWidget* banner, float delay)
{
    banner->runAction(after(delay, new cGuiPlaySoundAction("sounds/announce.wav", 1.0f, 1.0f)));
    showFor(banner, delay, BANNER_TIME);
}

static cLabel* addBanner(cDockLayout* hud, const cLocalizedString& text, float drop)
{
    return addLabel(hud, text, FONT_BIG, {.at = belowTop(*hud, drop), .z = HUD_Z});
}

// Only the width is scaled, so the line keeps its thickness: a label 300 wide over an image 200
// wide gives 1.5. The width is measured once, so a later change of the text does not reach the
// line.
static cSprite* stretchOver(const cLabel& label, cSprite* line)
{
    line->setScaleX(label.getContentSize().x / line->getContentSize().x);
    return line;
}

static cSprite* underline(cDockLayout* hud, const cLabel& banner)
{
    return stretchOver(banner,
                       addSprite(hud, "images/underline.png", {.at = belowTop(*hud, UNDERLINE_DROP), .z = HUD_Z}));
}

sGuiVec2 belowTop(const cDockLayout& hud, float distance)
{
    return {DESIGN_CENTER.x, hud.mSafeMax.y - distance};
}

cLabel* addClock(cDockLayout* hud, const char* font)
{
    return addLabel(hud, NO_TEXT, font, {.at = belowTop(*hud, 50.0f), .z = HUD_Z});
}

cLocalizedString clockText(float time)
{
    return formatText("%s", FormatTime(time).c_str());
}

cLabel* addZombieCounter(cDockLayout* hud, const cLocalizedString& caption, const sGuiVec2& anchor)
{
    constexpr sGuiColor3f COLOR = {1.0f, 0.424f, 0.278f};

    const sGuiVec2 corner = {hud->mSafeMin.x + 10.0f, hud->mSafeMax.y};
    const cLabel* above =
        addLabel(hud, caption, FONT_TEXT, {.at = corner - sGuiVec2{0, 50}, .anchor = ANCHOR_LEFT, .z = HUD_Z});
    // The caption starts at the corner's x, so anchor.x times its width is the point of the
    // caption that the number shares. With a caption 120 wide, an anchor x of 0 puts the number at
    // its left edge, 1 at its right edge.
    const sGuiVec2 place = corner + sGuiVec2{anchor.x * above->getContentSize().x, -80.0f};
    return addLabel(hud, formatText("%d", 0), FONT_TEXT, {.at = place, .anchor = anchor, .z = HUD_Z, .color = COLOR});
}

void announceDay(cDockLayout* hud, int day)
{
    cLabel* banner = addBanner(hud, formatText("DAY %d", day), BANNER_DROP);
    showFor(banner, 0.0f, DAY_TIME);
    showFor(underline(hud, *banner), 0.0f, DAY_TIME);
}

void announceOrder(cDockLayout* hud, const cLocalizedString& order)
{
    cLabel* banner = addBanner(hud, order, BANNER_DROP);
    showWithFanfare(banner, ORDER_DELAY);
    showFor(underline(hud, *banner), ORDER_DELAY, BANNER_TIME);
}

void announceVictory(cDockLayout* hud)
{
    showWithFanfare(addBanner(hud, "MISSION COMPLETE", VICTORY_DROP), 0.0f);
}

void announce(cDockLayout* hud, const cLocalizedString& text, float delay)
{
    showWithFanfare(addText(hud, text, FONT_BIG, DESIGN_SIZE.x, {.at = belowTop(*hud, BANNER_DROP), .z = HUD_Z}),
                    delay);
}

void flashNews(cDockLayout* hud, const cLocalizedString& text, float height)
{
    const sPlace place = {.at = {DESIGN_CENTER.x, hud->mSafeMin.y + height}, .z = HUD_Z, .opacity = 0.0f};
    animateSpriteSpinEffect(addLabel(hud, text, FONT_TEXT, place), NEWS_DELAY, NEWS_TIME, true);
}

cSprite* strikeThrough(cLabel* label)
{
    // The tag finds the line of an earlier call, so that repeated calls replace it at the new
    // width and do not stack.
    label->removeChildByTag(STRIKE_TAG);
    return stretchOver(*label, addSprite(label, "images/mission_done.png", {.at = centerOf(label), .tag = STRIKE_TAG}));
}
