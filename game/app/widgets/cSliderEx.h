#pragma once

#include "engine/gui/widgets/cSlider.h"
#include "game/app/widgets/stepping.h"

#include <string>

/// A slider with a name above it, which shows its value as a whole number of a range.
class cSliderEx : public Zelk::cSlider
{
    CLASS_DECL2(cSliderEx, "cSlider")

public:
    cSliderEx();
    cSliderEx(const char* imageFile, const Zelk::sGuiRectangle& base, const Zelk::sGuiRectangle& part,
              Zelk::eSliderType::Enum type);
    cSliderEx(Zelk::cImage* image, const Zelk::sGuiRectangle& base, const Zelk::sGuiRectangle& part,
              Zelk::eSliderType::Enum type);

    void setHeaderText(const Zelk::cLocalizedString& text) { mHeader.setText(this, text); }
    void setValueDisplayRange(int minimum, int maximum); // an empty range shows no number
    void setDisplayFormat(const char* format);           // for one integer
    int getDisplayValue() const;
    void setDisplayValue(int value); // raises no event

    bool handleEvent(Zelk::sGuiEvent& event) override;

    bool mStepped = false; // a slider with steps then moves by whole numbers, and only by steps

private:
    static constexpr float NOTHING_SHOWN = -1.0f;

    void updateLabel(float dt);
    void refreshLabel();

    cHeaderStrip mHeader;
    Zelk::cLabel* mValueLabel = nullptr; // only with a range
    float mShownValue = NOTHING_SHOWN;   // the slider's value that the label was made from
    std::string mDisplayFormat = "%d";
    int mDisplayMinimum = 0;
    int mDisplayMaximum = 0;
    cStepInput mInput;
};
