/*
 * Turns touches at a widget's two ends, and the arrow keys, into steps of -1 or 1, and puts a
 * named strip on such a widget. A touch step takes two events: the beginning notes in a flag
 * whether it hit an end, and the lift gives the step. Both must therefore go through the same
 * object.
 */
#include "game/app/widgets/stepping.h"

#include "game/app/widgets/layout.h"

using namespace Zelk;

static constexpr sGuiRectangle STRIP_PIXELS = {0.0f, 128.0f, 320.0f, 32.0f};
static constexpr float STRIP_OVERLAP = 15.0f, LABEL_OVERLAP = 12.0f; // with the widget's upper edge

std::optional<int> cStepInput::read(const cWidget& widget, const sGuiEvent& event, float endZoneWidth)
{
    if (event.isTouch())
        return readTouch(widget, event, endZoneWidth);
    if (event.kind != eGuiEvent::KeyDown || !(widget.getState() & eWidgetState::Focused))
        return std::nullopt;
    if (event.code == eGuiKey::Left)
        return -1;
    if (event.code == eGuiKey::Right)
        return 1;
    return std::nullopt;
}

std::optional<int> cStepInput::readTouch(const cWidget& widget, const sGuiEvent& event, float endZoneWidth)
{
    const sGuiVec2 point = widget.convertToNodeSpace({event.x, event.y});
    const bool inside = isInBox(point, {}, widget.getContentSize());
    // Right end minus left end: with a width of 300 and ends of 60, x = 250 gives 1, x = 30 gives
    // -1 and x = 150 gives 0.
    const int step = (point.x > widget.getContentSize().x - endZoneWidth) - (point.x < endZoneWidth);

    if (event.kind == eGuiEvent::TouchBegan && inside)
    {
        mBeganInEndZone = step != 0;
        return 0;
    }
    const bool lifted = event.kind == eGuiEvent::TouchEnded || event.kind == eGuiEvent::TouchCancelled;
    // The flag is cleared before `inside` is tested, so a lift outside the widget uses up the
    // touch as well.
    if (lifted && std::exchange(mBeganInEndZone, false) && inside)
        return step;
    return std::nullopt;
}

void cHeaderStrip::setText(cWidget* widget, const cLocalizedString& text)
{
    if (mLabel)
    {
        mLabel->setText(text);
        return;
    }
    const sGuiVec2 top = widget->getContentSize() * ANCHOR_TOP;
    // On a widget 100 high, the strip reaches from 85 to 117.
    addTile(widget, "images/slider.png", {STRIP_PIXELS.width, STRIP_PIXELS.height}, 0,
            {.at = {top.x, top.y - STRIP_OVERLAP}, .anchor = ANCHOR_BOTTOM})
        ->setUVOffset({STRIP_PIXELS.x, STRIP_PIXELS.y});
    mLabel = addLabel(widget, text, FONT_TEXT, {.at = {top.x, top.y - LABEL_OVERLAP}, .anchor = ANCHOR_BOTTOM});
}
