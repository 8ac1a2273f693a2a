#pragma once

#include "engine/core/cEvent.h"
#include "engine/gui/sGuiEvent.h"
#include "engine/gui/text/cTextLine.h"
#include "engine/gui/text/localization.h"
#include "engine/gui/widgets/cImageWidget.h"

namespace Zelk
{

/// Push button with an image and a line of text over its middle. Answers fingers, one key and one controller button;
/// while it has the focus, also the keys that confirm.
class cButton : public cImageWidget
{
    CLASS_DECL2(cButton, "cWidget")

public:
    cButton();
    explicit cButton(const char* imageFile);
    /// Without an image when its file is null, and in the font of all widgets when that is.
    cButton(const char* imageFile, const cLocalizedString& text, const char* fontFile);
    cButton(cImage* image, const cLocalizedString& text, cFont* font);

    void setImageRectangle(const sGuiRectangle& rectangle); // the part of the image that is shown; empty: all of it
    void setText(const cLocalizedString& text) { setLocalizedText(text.c_str()); }
    void setTextIfChanged(const cLocalizedString& text);
    void setLocalizedText(const char* text); // as it is, without a look-up
    const char* getLocalizedText() const { return mText.getText().c_str(); }
    void setFont(cFont* font);
    void setFont(const char* file);
    void setTextOffset(const sGuiVec2& offset) { mTextOffset = offset; } // from the middle
    sGuiVec2 getTextOffset() const { return mTextOffset; }

    // A press that ends outside, or is taken over by another finger, is not completed.
    cEvent<cButton*> mOnPressed;
    cEvent<cButton*> mOnPressBegan;
    cEvent<cButton*> mOnPressEnded;                  // completed or not
    static inline cEvent<cButton*> mOnPressedGlobal; // before every button's own `mOnPressed`

    void raiseOnPressed();
    void raiseOnPressBegan();
    void raiseOnPressEnded();

    int mKeyCode = eGuiKey::None;
    int mControllerButton = eGuiControllerButton::None;
    int mTrackedTouch = -1; // the finger that presses the button; -1: none

    /// By how much a finger may miss the button.
    struct sMargins
    {
        float left = 0.0f, right = 0.0f, top = 0.0f, bottom = 0.0f;
    };
    sMargins mMargins;

    void draw(cGuiRenderer* renderer) override;
    bool handleEvent(sGuiEvent& event) override;
    void onStateChanged(uint32_t bits, bool on) override;

    /// As large as the image or the text.
    virtual void _updateContentSize();
    virtual bool isInside(const sGuiVec2& point) const; // in the button's own space

protected:
    void onImageChanged() override { _updateContentSize(); }

    bool mTouchInside = false; // whether the finger is over the button right now
    bool mPressed = false;

private:
    bool hasImageRectangle(float smallest) const;
    bool isPressedBy(const sGuiEvent& event) const; // a key or controller button

    sGuiRectangle mImageRectangle; // pixels
    cTextLine mText;
    sGuiVec2 mTextOffset;
};

} // namespace Zelk
