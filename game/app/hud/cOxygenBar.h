#pragma once

#include "engine/gui/cWidget.h"

namespace Zelk
{
class cSlider;
class cSprite;
} // namespace Zelk

/// The air of a car under water, at the top of the screen while it is needed. Above water it is full again at once.
class cOxygenBar : public Zelk::cWidget
{
public:
    void create(); // once it is a child of the HUD's dock layout

    void update(float dt, bool underWater);
    void refill() { mOxygen = FULL; }
    bool isEmpty() const { return mOxygen <= 0.0f; }

private:
    static constexpr float FULL = 7.0f; // seconds

    void breathe();

    float mOxygen = FULL; // seconds
    bool mShown = false;
    Zelk::cSlider* mBar = nullptr;
    Zelk::cSprite* mGlow = nullptr;
};
