/*
 * Draws the ammunition and fuel gauges from fractions that the caller sets. The fuel gauge is two
 * bars in one place, and low fuel is shown by fading the upper one in and out over the lower. Both
 * bars get each new value, so they stay the same length.
 */
#include "game/app/hud/cFuelAmmoComponent.h"

#include "game/app/widgets/actions.h"
#include "game/app/widgets/layout.h"

using namespace Zelk;

static constexpr sGuiVec2 FUEL_SIZE = {242.0f, 34.0f}, FUEL_POSITION = {0.0f, 20.0f};
static constexpr sGuiVec2 AMMO_SIZE = {240.0f, 44.0f}, AMMO_POSITION = {0.0f, 56.0f};
static constexpr sGuiRectangle CLEAR_PIXEL = {0.0f, 0.0f, 1.0f, 1.0f}; // spent cartridges leave nothing behind
static constexpr float CARTRIDGES = 16.0f;

static constexpr float LOW_FUEL = 0.3f;          // of the tank
static constexpr float BLINK_HALF_PERIOD = 0.3f; // seconds

cFuelAmmoComponent::cFuelAmmoComponent(bool showFuel)
{
    mFuelBar = addBar(this, "images/fuel_bar.png", FUEL_SIZE, {.at = FUEL_POSITION, .z = 1});
    mLowFuelBar = addBar(this, "images/fuel_bar_empty.png", FUEL_SIZE, {.at = FUEL_POSITION, .z = 2, .opacity = 0.0f});
    mFuelBar->setVisible(showFuel);
    mLowFuelBar->setVisible(showFuel);

    mAmmoBar = addBar(this, "images/ammo_bar.png", CLEAR_PIXEL, {0.0f, 0.0f, AMMO_SIZE.x, AMMO_SIZE.y},
                      {.at = AMMO_POSITION, .z = 1});
    mAmmoBar->setContentSize(AMMO_SIZE);
}

// Rounds up to whole cartridges. With 16 of them, 0.51 becomes 8.16, then 9, and the bar shows
// 9/16; even 0.01 still shows one, and only 0 shows none.
void cFuelAmmoComponent::setAmmoValue(float fraction)
{
    mAmmoBar->setValue(std::ceil(fraction * CARTRIDGES) / CARTRIDGES);
}

void cFuelAmmoComponent::setFuelValue(float fraction)
{
    mFuelBar->setValue(fraction);
    mLowFuelBar->setValue(fraction);
    setBlinking(fraction <= LOW_FUEL);
}

void cFuelAmmoComponent::setBlinking(bool blinking)
{
    // Fuel may be set again and again while it is low. Without this test each call would start the
    // blinking anew, and the red bar would hardly get to appear.
    if (blinking == mBlinking)
        return;
    mBlinking = blinking;
    mLowFuelBar->stopAllActions();
    mLowFuelBar->setOpacity(0.0f);
    if (blinking)
        mLowFuelBar->runAction(new cGuiRepeatForever(
            new cGuiSequence({fadeTo(BLINK_HALF_PERIOD, 1.0f), fadeTo(BLINK_HALF_PERIOD, 0.0f)})));
}
