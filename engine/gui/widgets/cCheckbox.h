#pragma once

#include "engine/core/cEvent.h"
#include "engine/gui/widgets/cImageWidget.h"

namespace Zelk
{

/// Shows one of two faces of an image and changes them when it is tapped or confirmed. Siblings with the same radio
/// group switch each other off.
class cCheckbox : public cImageWidget
{
    CLASS_DECL2(cCheckbox, "cWidget")

public:
    cCheckbox();
    cCheckbox(const char* imageFile, const sGuiRectangle& unchecked, const sGuiRectangle& checked); // in pixels
    cCheckbox(cImage* image, const sGuiRectangle& unchecked, const sGuiRectangle& checked);

    void setChecked(bool checked);

    bool mChecked = false;
    int mRadioGroup = 0;           // 0: none
    cEvent<cCheckbox*> mOnChanged; // by the player

    void draw(cGuiRenderer* renderer) override;
    bool handleEvent(sGuiEvent& event) override;

private:
    void setFaces(const sGuiRectangle& unchecked, const sGuiRectangle& checked);
    void toggle();
    bool isInside(const sGuiEvent& event) const;

    sGuiRectangle mCheckedFace;
    sGuiRectangle mUncheckedFace;
    bool mTouchArmed = false; // a touch began here and has not ended yet
};

} // namespace Zelk
