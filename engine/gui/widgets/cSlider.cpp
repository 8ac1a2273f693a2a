#include "engine/gui/widgets/cSlider.h"

#include "engine/gui/cGuiManager.h"
#include "engine/gui/sGuiEvent.h"

namespace Zelk
{

namespace
{

constexpr float REPEAT_DELAY = 0.5f; // seconds until a held step goes on
constexpr float REPEAT_SPEED = 0.3f; // of the whole range a second

} // namespace

void cSlider::registerClass()
{
    addClass().property("Value", &cSlider::getValue, &cSlider::setValue);
}

cSlider::cSlider()
{
    setStateEnabled(eWidgetState::Focusable, true);
    cSingleton<cGuiManager>::mSingleton->mStateQueue.schedule({this, &cSlider::update}, this, 0.0f, false);
}

cSlider::cSlider(const char* imageFile, const sGuiRectangle& base, const sGuiRectangle& part, eSliderType::Enum type)
    : cSlider()
{
    setImage(imageFile);
    setup(base, part, type);
}

cSlider::cSlider(cImage* image, const sGuiRectangle& base, const sGuiRectangle& part, eSliderType::Enum type)
    : cSlider()
{
    setImage(image);
    setup(base, part, type);
}

void cSlider::setup(const sGuiRectangle& base, const sGuiRectangle& part, eSliderType::Enum type)
{
    mBase = base;
    mParts[0] = part;
    mParts[1] = {};
    mType = type;
    setContentSize({base.width, base.height});
}

void cSlider::setExtraRect(int index, const sGuiRectangle& rectangle)
{
    mParts[index] = rectangle;
    const sGuiVec2 size = getContentSize();
    setContentSize({std::max(size.x, rectangle.width), std::max(size.y, rectangle.height)});
}

void cSlider::setValue(float value)
{
    mValue = std::clamp(value, 0.0f, 1.0f);
}

void cSlider::startUpdate(int direction)
{
    setValue(mValue + mStep * float(direction));
    mRepeatDirection = direction;
    mRepeatTimer = 0.0f;
}

void cSlider::update(float dt)
{
    mRepeatTimer += dt;
    if (mRepeatTimer <= REPEAT_DELAY || mRepeatDirection == 0)
        return;
    setValue(mValue + dt * REPEAT_SPEED * float(mRepeatDirection));
    raiseChanging();
}

void cSlider::raiseChanging()
{
    mState |= eWidgetState::PressBegan;
    mOnValueChanging.raiseNow(this);
}

void cSlider::raiseChanged()
{
    mState |= eWidgetState::Pressed;
    mOnValueChanged.raiseNow(this);
}

void cSlider::draw(cGuiRenderer* renderer)
{
    if (!mImage)
        return;
    const bool hasFill = mType >= eSliderType::Fill && mType <= eSliderType::FillWithSteps;
    const bool hasKnob = mType == eSliderType::Knob || mType == eSliderType::FillAndKnob;
    const float filled = (mBaseBorder + mValue * (mBase.width - 2.0f * mBaseBorder)) / mBase.width;
    const float baseBottom = (getContentSize().y - mBase.height) / 2.0f;

    sGuiRenderQuad quads[3];
    uint32_t count = 0;
    quads[count++] = makeQuad(mBase, {0.0f, baseBottom});
    if (hasFill)
    {
        sGuiRectangle fill = mParts[0];
        fill.width *= filled;
        quads[count++] = makeQuad(fill, {0.0f, mType == eSliderType::FillAndKnob ? baseBottom : 0.0f});
    }
    if (hasKnob)
    {
        const sGuiRectangle& knob = mParts[mType == eSliderType::Knob ? 0 : 1];
        quads[count++] =
            makeQuad(knob, {mBase.width * filled - knob.width / 2.0f, (mBase.height - knob.height) / 2.0f});
    }
    renderer->draw(quads, count, mImage.get(), getColor(), getOpacity(), _getMaterialToUse());
}

bool cSlider::handleEvent(sGuiEvent& event)
{
    if (event.isTouch())
        return handleTouch(event);
    if (!(mState & eWidgetState::Focused))
        return false;

    const bool isKey = event.kind == eGuiEvent::KeyDown || event.kind == eGuiEvent::KeyUp;
    const bool isButton = event.kind == eGuiEvent::ControllerButtonDown || event.kind == eGuiEvent::ControllerButtonUp;
    const bool down = event.kind == eGuiEvent::KeyDown || event.kind == eGuiEvent::ControllerButtonDown;
    if ((isKey && event.code == eGuiKey::Right) || (isButton && event.value == eGuiControllerButton::Right))
        return handleStep(1, down);
    if ((isKey && event.code == eGuiKey::Left) || (isButton && event.value == eGuiControllerButton::Left))
        return handleStep(-1, down);
    return false;
}

bool cSlider::handleStep(int direction, bool down)
{
    if (down)
        startUpdate(direction);
    raiseChanging();
    raiseChanged();
    if (!down)
        mRepeatDirection = 0;
    return true;
}

bool cSlider::handleTouch(const sGuiEvent& event)
{
    const sGuiVec2 point = convertToNodeSpace({event.x, event.y});
    if (event.kind == eGuiEvent::TouchBegan)
    {
        const sGuiVec2 margin = getTouchMargins();
        if (!isInBox(point, margin * -1.0f, getContentSize() + margin))
            return false;
        beginTouch(getTouchedFraction(point));
        return true;
    }
    if (!mDragging)
        return false;

    if (mRepeatDirection == 0)
    {
        setValue(getTouchedFraction(point));
        raiseChanging();
    }
    if (event.kind != eGuiEvent::TouchMoved)
    {
        mDragging = false;
        mRepeatDirection = 0;
        raiseChanged();
    }
    return true;
}

void cSlider::beginTouch(float fraction)
{
    const bool steps = mType == eSliderType::FillWithSteps && (fraction < 0.0f || fraction > 1.0f);
    if (steps)
        startUpdate(fraction < 0.0f ? -1 : 1);
    else
        setValue(fraction);
    raiseChanging();
    mDragging = true;
}

/// The knob may reach beyond the bar, and a finger may take it there.
sGuiVec2 cSlider::getTouchMargins() const
{
    if (mType == eSliderType::Knob)
        return {mParts[0].width / 2.0f, std::max(0.0f, (mParts[0].height - getContentSize().y) / 2.0f)};
    if (mType == eSliderType::FillAndKnob)
        return {mParts[1].width / 2.0f, 0.0f};
    return {};
}

float cSlider::getTouchedFraction(const sGuiVec2& point) const
{
    return (point.x - mBaseBorder) / (getContentSize().x - 2.0f * mBaseBorder);
}

void cSlider::onStateChanged(uint32_t bits, bool on)
{
    if (!(bits & eWidgetState::Focused) || on)
        return;
    mRepeatDirection = 0;
    mRepeatTimer = 0.0f;
    raiseChanged();
}

} // namespace Zelk
