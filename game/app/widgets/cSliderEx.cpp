#include "game/app/widgets/cSliderEx.h"

#include "engine/core/scalar.h"
#include "game/app/widgets/layout.h"

using namespace Zelk;

void cSliderEx::registerClass()
{
    addClass();
}

cSliderEx::cSliderEx()
{
    guiManager().mActionQueue.schedule({this, &cSliderEx::updateLabel}, this, 0.0f, false);
}

cSliderEx::cSliderEx(const char* imageFile, const sGuiRectangle& base, const sGuiRectangle& part,
                     eSliderType::Enum type)
    : cSliderEx(guiManager().loadImage(imageFile).get(), base, part, type)
{}

cSliderEx::cSliderEx(cImage* image, const sGuiRectangle& base, const sGuiRectangle& part, eSliderType::Enum type)
    : cSliderEx()
{
    setImage(image);
    setup(base, part, type);
}

void cSliderEx::setValueDisplayRange(int minimum, int maximum)
{
    mDisplayMinimum = minimum;
    mDisplayMaximum = maximum;
    if (minimum >= maximum)
        removeChild(std::exchange(mValueLabel, nullptr));
    refreshLabel();
}

void cSliderEx::setDisplayFormat(const char* format)
{
    mDisplayFormat = format;
    refreshLabel();
}

int cSliderEx::getDisplayValue() const
{
    return int(std::floor(mix(float(mDisplayMinimum), float(mDisplayMaximum), getValue()) + 0.5f));
}

void cSliderEx::setDisplayValue(int value)
{
    // Each number has an equal share of the bar; this is the middle of it.
    setValue((float(value - mDisplayMinimum) + 0.5f) / float(mDisplayMaximum - mDisplayMinimum + 1));
}

bool cSliderEx::handleEvent(sGuiEvent& event)
{
    if (!mStepped || mType != eSliderType::FillWithSteps)
        return cSlider::handleEvent(event);

    const std::optional<int> step = mInput.read(*this, event, mBaseBorder);
    if (step.value_or(0) != 0)
    {
        setDisplayValue(getDisplayValue() + *step);
        mOnValueChanging.raiseNow(this);
        mOnValueChanged.raiseNow(this);
    }
    return step.has_value();
}

void cSliderEx::updateLabel(float dt)
{
    if (mDisplayMinimum >= mDisplayMaximum || getValue() == mShownValue)
        return;
    mShownValue = getValue();
    if (!mValueLabel)
        mValueLabel = addLabel(this, NO_TEXT, FONT_TEXT, {.at = centerOf(this)});
    mValueLabel->setText(formatText(mDisplayFormat.c_str(), getDisplayValue()));
}

void cSliderEx::refreshLabel()
{
    mShownValue = NOTHING_SHOWN;
    updateLabel(0.0f);
}
