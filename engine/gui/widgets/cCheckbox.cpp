/*
 * Taps and the confirm key both end in toggle(), which changes the state through setChecked() and
 * then raises mOnChanged. Code that calls setChecked() directly changes the state without the
 * event. The state is a single flag, from which draw() picks the face.
 */
#include "engine/gui/widgets/cCheckbox.h"

#include "engine/gui/sGuiEvent.h"

namespace Zelk
{

void cCheckbox::registerClass()
{
    addClass();
}

cCheckbox::cCheckbox()
{
    setStateEnabled(eWidgetState::Focusable, true);
}

cCheckbox::cCheckbox(const char* imageFile, const sGuiRectangle& unchecked, const sGuiRectangle& checked) : cCheckbox()
{
    setImage(imageFile);
    setFaces(unchecked, checked);
}

cCheckbox::cCheckbox(cImage* image, const sGuiRectangle& unchecked, const sGuiRectangle& checked) : cCheckbox()
{
    setImage(image);
    setFaces(unchecked, checked);
}

void cCheckbox::setFaces(const sGuiRectangle& unchecked, const sGuiRectangle& checked)
{
    mUncheckedFace = unchecked;
    mCheckedFace = checked;
    // Each side takes the larger of the two faces, so the area that can be touched is the same in
    // both states: 20x30 and 24x28 give 24x30.
    setContentSize({std::max(unchecked.width, checked.width), std::max(unchecked.height, checked.height)});
}

void cCheckbox::setChecked(bool checked)
{
    mChecked = checked;
    // Siblings are switched off by writing their flag directly, so they raise no event and do not
    // search the group again.
    if (!checked || mRadioGroup == 0 || !getParent())
        return;
    for (size_t i = 0; i < getParent()->getChildCount(); i++)
    {
        auto* sibling = dynamic_cast<cCheckbox*>(getParent()->getChild(i));
        if (sibling && sibling != this && sibling->mRadioGroup == mRadioGroup)
            sibling->mChecked = false;
    }
}

void cCheckbox::draw(cGuiRenderer* renderer)
{
    if (!mImage)
        return;
    const sGuiRenderQuad quad = makeQuad(mChecked ? mCheckedFace : mUncheckedFace, {});
    renderer->draw(&quad, 1, mImage.get(), getColor(), getOpacity(), _getMaterialToUse());
}

bool cCheckbox::handleEvent(sGuiEvent& event)
{
    switch (event.kind)
    {
    case eGuiEvent::TouchBegan:
        if (!isInside(event))
            return false;
        mTouchArmed = true;
        return true;

    case eGuiEvent::TouchEnded:
        // The exchange comes first so that a release outside the box disarms it as well.
        if (!std::exchange(mTouchArmed, false) || !isInside(event))
            return false;
        toggle();
        return true;

    case eGuiEvent::KeyDown:
        if (event.code != eGuiKey::Confirm || !(mState & eWidgetState::Focused))
            return false;
        toggle();
        return true;

    default: return false;
    }
}

void cCheckbox::toggle()
{
    mTouchArmed = false;
    // A box in a radio group can be switched on but not off by a tap: in group 2 a checked box
    // stays checked, in group 0 it becomes unchecked. The event is raised in both cases.
    setChecked(mRadioGroup != 0 || !mChecked);
    mOnChanged.raiseNow(this);
}

bool cCheckbox::isInside(const sGuiEvent& event) const
{
    return isInBox(convertToNodeSpace({event.x, event.y}), {}, getContentSize());
}

} // namespace Zelk
