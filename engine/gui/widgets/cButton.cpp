/*
 * Shows an image with a centred text over it and turns touches, keys and controller buttons into
 * press events. A touch that begins inside is followed by its code until it ends, and it counts as
 * a press only if it is released inside. Keys and controller buttons press at once. Image
 * rectangle, text and font each lead to a new content size, which together with the margins also
 * decides where a touch hits.
 */
#include "engine/gui/widgets/cButton.h"

#include "engine/gui/text/cFont.h"

namespace Zelk
{

void cButton::registerClass()
{
    cClassInfo& info = addClass();
    info.property("LocalizedText", &cButton::getLocalizedText, &cButton::setLocalizedText);
    info.property("ImageFilename", &cButton::getImageFilename, &cButton::setImageFilename).addFlags(IMAGE_FILE_FLAG);
    info.property("TextOffset", &cButton::getTextOffset, &cButton::setTextOffset);
}

cButton::cButton()
{
    setStateEnabled(eWidgetState::Focusable, true);
}

cButton::cButton(const char* imageFile) : cButton()
{
    setImage(imageFile);
}

cButton::cButton(const char* imageFile, const cLocalizedString& text, const char* fontFile) : cButton()
{
    setImage(imageFile);
    // Set before the text, so that the last size is measured with the right font.
    setFont(fontFile);
    setText(text);
}

cButton::cButton(cImage* image, const cLocalizedString& text, cFont* font) : cButton()
{
    setImage(image);
    setFont(font);
    setText(text);
}

void cButton::setImageRectangle(const sGuiRectangle& rectangle)
{
    mImageRectangle = rectangle;
    _updateContentSize();
}

void cButton::setTextIfChanged(const cLocalizedString& text)
{
    if (text.c_str() != mText.getText())
        setText(text);
}

void cButton::setLocalizedText(const char* text)
{
    mText.setText(text);
    _updateContentSize();
}

void cButton::setFont(cFont* font)
{
    mText.setFont(font);
    _updateContentSize();
}

void cButton::setFont(const char* file)
{
    mText.setFont(file);
    _updateContentSize();
}

void cButton::raiseOnPressed()
{
    // The state bit is set before any handler runs, and the handlers common to all buttons come
    // before this button's own.
    mState |= eWidgetState::Pressed;
    mOnPressedGlobal.raiseNow(this);
    mOnPressed.raiseNow(this);
}

void cButton::raiseOnPressBegan()
{
    mState |= eWidgetState::PressBegan;
    mOnPressBegan.raiseNow(this);
    // Changed only after the handlers, which therefore still see the old value.
    mPressed = true;
}

void cButton::raiseOnPressEnded()
{
    mState |= eWidgetState::PressEnded;
    mOnPressEnded.raiseNow(this);
    mPressed = false;
}

bool cButton::hasImageRectangle(float smallest) const
{
    return mImageRectangle.width > smallest && mImageRectangle.height > smallest;
}

void cButton::draw(cGuiRenderer* renderer)
{
    if (mImage)
    {
        const sGuiVec2 size = getImageSize();
        const sGuiRenderQuad quad =
            makeQuad(hasImageRectangle(0.1f) ? mImageRectangle : sGuiRectangle{0.0f, 0.0f, size.x, size.y}, {});
        renderer->draw(&quad, 1, mImage.get(), getColor(), getOpacity(), _getMaterialToUse());
    }
    // The text is centred by half of the space left over, then moved to whole units: a text 61
    // wide in a button of 100 starts at 19.
    const sGuiVec2 offset = mTextOffset + (getContentSize() - mText.getSize()) * 0.5f;
    renderer->pushTransform(eGuiTransform::Model);
    renderer->mulTransform(eGuiTransform::Model,
                           sGuiTransform::translation(std::floor(offset.x), std::floor(offset.y)));
    mText.draw(renderer, *this);
    renderer->popTransform(eGuiTransform::Model);
}

bool cButton::handleEvent(sGuiEvent& event)
{
    switch (event.kind)
    {
    case eGuiEvent::TouchBegan:
        if (!isInside(convertToNodeSpace({event.x, event.y})))
            return false;
        // From here on, events with other codes are left to other widgets, except for a new touch
        // that begins inside.
        mTrackedTouch = event.code;
        mTouchInside = true;
        raiseOnPressBegan();
        return true;

    case eGuiEvent::TouchMoved:
        if (event.code != mTrackedTouch)
            return false;
        // The event is taken even outside the button, so a finger may slide off and come back.
        mTouchInside = isInside(convertToNodeSpace({event.x, event.y}));
        return true;

    case eGuiEvent::TouchEnded:
    case eGuiEvent::TouchCancelled:
        if (event.code != mTrackedTouch)
            return false;
        mTouchInside = false;
        // Pressed is raised before PressEnded, so its handlers run while mPressed is still set.
        if (isInside(convertToNodeSpace({event.x, event.y})))
            raiseOnPressed();
        mTrackedTouch = -1;
        raiseOnPressEnded();
        return true;

    case eGuiEvent::KeyDown:
    case eGuiEvent::ControllerButtonDown:
        if (!isPressedBy(event))
            return false;
        // A touch under way is forgotten, so its end does not press the button a second time.
        mTouchInside = false;
        mTrackedTouch = -1;
        raiseOnPressed();
        // Only the controller has a release event here that can end the press again; a key
        // therefore raises nothing but Pressed.
        if (event.kind == eGuiEvent::ControllerButtonDown)
            raiseOnPressBegan();
        return true;

    case eGuiEvent::ControllerButtonUp:
        if (!isPressedBy(event))
            return false;
        mTouchInside = false;
        mTrackedTouch = -1;
        raiseOnPressEnded();
        return true;

    default: return false;
    }
}

bool cButton::isPressedBy(const sGuiEvent& event) const
{
    // The button's own key works without the focus, while Confirm needs it. Keys arrive in `code`,
    // controller buttons in `value`.
    const bool focused = mState & eWidgetState::Focused;
    if (event.kind == eGuiEvent::KeyDown)
        return event.code == mKeyCode || (focused && event.code == eGuiKey::Confirm);
    return event.value == mControllerButton || (focused && event.value == eGuiControllerButton::Confirm);
}

void cButton::onStateChanged(uint32_t bits, bool on)
{
    // A button switched off during a touch must not be pressed when that touch ends.
    if (bits & eWidgetState::Active && !on)
        mTrackedTouch = -1;
}

void cButton::_updateContentSize()
{
    const sGuiVec2 image =
        hasImageRectangle(0.0f) ? sGuiVec2{mImageRectangle.width, mImageRectangle.height} : getImageSize();
    const sGuiVec2 text = mText.getSize();
    // Each direction takes the larger of the two: an image of 64 by 32 with a text of 80 by 20
    // gives 80 by 32.
    setContentSize(roundDownToEven({std::max(image.x, text.x), std::max(image.y, text.y)}));
}

bool cButton::isInside(const sGuiVec2& point) const
{
    // The margins widen the touch area but not the picture: 100 by 40 with margins of 10 reaches
    // from (-10, -10) to (110, 50).
    return isInBox(point, {-mMargins.left, -mMargins.bottom},
                   getContentSize() + sGuiVec2{mMargins.right, mMargins.top});
}

} // namespace Zelk
