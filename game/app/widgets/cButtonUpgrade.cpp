/*
 * Draws one rectangle of an image and turns input on its ends into events. The constructor sets
 * the size to that rectangle. mInput translates an input event into a step, and handleEvent()
 * raises mOnIncrease or mOnDecrease with the widget itself.
 */
#include "game/app/widgets/cButtonUpgrade.h"

#include "game/app/widgets/layout.h"

using namespace Zelk;

static constexpr float VALUE_WIDTH = 300.0f;
static constexpr sGuiVec2 VALUE_OFFSET = {0.0f, -12.0f}; // from the middle

void cButtonUpgrade::registerClass()
{
    addClass();
}

cButtonUpgrade::cButtonUpgrade(const char* imageFile, const sGuiRectangle& source) : mSource(source)
{
    setImage(imageFile);
    setContentSize({source.width, source.height});
}

void cButtonUpgrade::setValueText(const cLocalizedString& text)
{
    if (mValueLabel)
        mValueLabel->setText(text);
    else
        mValueLabel =
            addText(this, text, FONT_TEXT, VALUE_WIDTH, {.at = centerOf(this) + VALUE_OFFSET, .anchor = ANCHOR_BOTTOM});
}

void cButtonUpgrade::draw(cGuiRenderer* renderer)
{
    if (!mImage)
        return;
    // Centred in height: a part 60 high in a widget of 100 starts at 20.
    const sGuiRenderQuad quad = makeQuad(mSource, {0.0f, (getContentSize().y - mSource.height) / 2.0f});
    renderer->draw(&quad, 1, mImage.get(), getColor(), getOpacity(), _getMaterialToUse());
}

bool cButtonUpgrade::handleEvent(sGuiEvent& event)
{
    const std::optional<int> step = mInput.read(*this, event, mEndZoneWidth);
    if (step == 1)
        mOnIncrease.raiseNow(this);
    else if (step == -1)
        mOnDecrease.raiseNow(this);
    // A step other than 1 and -1 takes the event, too, but raises nothing.
    return step.has_value();
}
