#pragma once

#include "engine/core/cEvent.h"
#include "engine/gui/widgets/cImageWidget.h"
#include "game/app/widgets/stepping.h"

namespace Zelk
{
class cMultiLabel;
}

/// A part of an image with a name above it and a value on it. Its ends ask for a step down and up.
class cButtonUpgrade : public Zelk::cImageWidget
{
    CLASS_DECL2(cButtonUpgrade, "cWidget")

public:
    cButtonUpgrade() = default;
    cButtonUpgrade(const char* imageFile, const Zelk::sGuiRectangle& source); // pixels of the image

    void setHeaderText(const Zelk::cLocalizedString& text) { mHeader.setText(this, text); }
    void setValueText(const Zelk::cLocalizedString& text);

    void draw(Zelk::cGuiRenderer* renderer) override;
    bool handleEvent(Zelk::sGuiEvent& event) override;

    Zelk::cEvent<cButtonUpgrade*> mOnIncrease;
    Zelk::cEvent<cButtonUpgrade*> mOnDecrease;
    float mEndZoneWidth = 48.0f;

private:
    Zelk::sGuiRectangle mSource;
    cHeaderStrip mHeader;
    Zelk::cMultiLabel* mValueLabel = nullptr; // made with the first text
    cStepInput mInput;
};
