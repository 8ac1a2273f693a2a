#pragma once

#include "engine/core/cEvent.h"
#include "engine/gui/widgets/cImageWidget.h"

namespace Zelk
{

namespace eSliderType
{
enum Enum
{
    Knob = 0,
    Fill = 1,
    FillAndKnob = 2,
    FillWithSteps = 3, // a touch beyond the ends of the bar steps in place of jumping
};
}

/// Bar for a value from 0 to 1, which the player drags or steps. All its parts lie in one image. Game code also shows
/// health and fuel with it.
class cSlider : public cImageWidget
{
    CLASS_DECL2(cSlider, "cWidget")

public:
    cSlider();
    /// Rectangles in pixels of the image: the bar, and the knob or what fills it.
    cSlider(const char* imageFile, const sGuiRectangle& base, const sGuiRectangle& part, eSliderType::Enum type);
    cSlider(cImage* image, const sGuiRectangle& base, const sGuiRectangle& part, eSliderType::Enum type);
    void setup(const sGuiRectangle& base, const sGuiRectangle& part, eSliderType::Enum type);
    void setExtraRect(int index, const sGuiRectangle& rectangle); // 0: the part above; 1: the knob over a fill
    void setBaseBorder(float border) { mBaseBorder = border; }

    void setValue(float value);
    float getValue() const { return mValue; }
    void startUpdate(int direction); // steps down (-1) or up (1), and goes on after a while

    cEvent<cSlider*> mOnValueChanging; // during a gesture, and once more at its end
    cEvent<cSlider*> mOnValueChanged;  // a gesture has ended

    void draw(cGuiRenderer* renderer) override;
    bool handleEvent(sGuiEvent& event) override;
    void onStateChanged(uint32_t bits, bool on) override;

protected:
    void update(float dt);

    eSliderType::Enum mType = eSliderType::Knob;
    float mBaseBorder = 0.0f; // what the knob's centre keeps from both ends of the bar
    float mValue = 0.0f;
    float mStep = 0.01f;
    bool mDragging = false;

private:
    bool handleTouch(const sGuiEvent& event);
    bool handleStep(int direction, bool down);
    void beginTouch(float fraction);
    void raiseChanging();
    void raiseChanged();
    sGuiVec2 getTouchMargins() const;
    float getTouchedFraction(const sGuiVec2& point) const; // beyond 0 and 1 outside the bar

    sGuiRectangle mBase;
    sGuiRectangle mParts[2];
    int mRepeatDirection = 0;  // of the step that is held
    float mRepeatTimer = 0.0f; // seconds since it began
};

} // namespace Zelk
