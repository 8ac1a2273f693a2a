/*
 * Builds the rows of a results screen in three steps, each on top of the one before: the two
 * texts, the same with a strip behind them, and that with timed entrances. The timing is all in
 * actions started at once, with delays that grow with the row's turn, so no update is needed.
 */
#include "game/app/hud/resultRows.h"

#include "game/app/widgets/animations.h"

using namespace Zelk;

static constexpr float ROW_REACH = 220.0f; // to either side
// Seconds.
static constexpr float FIRST_CAPTION = 0.3f, NEXT_CAPTION = 0.1f, CAPTION_FADE = 0.2f;
static constexpr float FIRST_VALUE = 1.3f, NEXT_VALUE = 0.5f, POP_TIME = 0.05f;
static constexpr float POP_SCALE = 1.5f, POP_VOLUME = 0.2f;

cLabel* addResultTitle(cWidget* results, const cLocalizedString& title, const sGuiColor3f& color)
{
    return addLabel(results, title, FONT_BILLBOARD,
                    {.at = {0.0f, RESULTS_HEADER_Y}, .z = RESULTS_TEXT_Z, .color = color});
}

sResultRow addResultTexts(cWidget* results, float y, const char* font, const cLocalizedString& caption,
                          const cLocalizedString& value, const sGuiColor3f& valueColor)
{
    // The texts are anchored at their outer ends and grow towards the middle, so a long caption
    // and a long value can meet within the 440 units between them.
    return {addLabel(results, caption, font, {.at = {-ROW_REACH, y}, .anchor = ANCHOR_LEFT, .z = RESULTS_TEXT_Z}),
            addLabel(results, value, font,
                     {.at = {ROW_REACH, y}, .anchor = ANCHOR_RIGHT, .z = RESULTS_TEXT_Z, .color = valueColor})};
}

sResultRow addResultRow(cWidget* results, float y, const char* font, const cLocalizedString& caption,
                        const cLocalizedString& value, const sGuiColor3f& valueColor)
{
    addSprite(results, "images/results_stat_highlight.png", {.at = {0.0f, y}, .z = RESULTS_GROUND_Z});
    return addResultTexts(results, y, font, caption, value, valueColor);
}

// Captions start at 0.3 + 0.1 * turn seconds and values at 1.3 + 0.5 * turn. For turn 2 that is
// 0.5 and 2.3, so three captions are fully visible by 0.7, before the first value appears.
sResultRow tellResultRow(cWidget* results, int turn, float y, const cLocalizedString& caption,
                         const cLocalizedString& value, const sGuiColor3f& valueColor)
{
    const sResultRow row = addResultRow(results, y, FONT_TEXT, caption, value, valueColor);
    fadeIn(row.caption, FIRST_CAPTION + NEXT_CAPTION * float(turn), CAPTION_FADE);
    popUp(row.value, FIRST_VALUE + NEXT_VALUE * float(turn));
    return row;
}

// The value overshoots to 1.5 and settles at 1, with the chime at the peak. A scale that the
// widget had before is lost.
void popUp(cWidget* value, float delay)
{
    value->setScale(0.0f);
    value->runAction(new cGuiSequence({new cGuiDelay(delay), scaleTo(POP_TIME, POP_SCALE),
                                       new cGuiPlaySoundAction("sounds/missiondone.wav", POP_VOLUME, 1.0f),
                                       scaleTo(POP_TIME, 1.0f)}));
}
