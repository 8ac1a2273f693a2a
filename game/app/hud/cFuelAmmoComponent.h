#pragma once

#include "engine/gui/cWidget.h"

namespace Zelk
{
class cSlider;
}

/// The car's gauges: a row of cartridges above the fuel bar, which blinks when the tank runs low. Takes no input.
class cFuelAmmoComponent : public Zelk::cWidget
{
public:
    explicit cFuelAmmoComponent(bool showFuel);

    // From 0 to 1.
    void setAmmoValue(float fraction); // the last cartridge goes with the last shot
    void setFuelValue(float fraction);

private:
    void setBlinking(bool blinking);

    Zelk::cSlider* mFuelBar = nullptr;
    Zelk::cSlider* mLowFuelBar = nullptr; // in red, over the other
    Zelk::cSlider* mAmmoBar = nullptr;
    bool mBlinking = false;
};
