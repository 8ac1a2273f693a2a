/*
 * Puts the fuel and ammo gauges on a screen and checks how values become cartridges, a blinking
 * warning and touches that pass through.
 */
#include "game/app/hud/cFuelAmmoComponent.h"

#include "tests/support/ScreenFixture.h"

class Gauges : public ScreenFixture
{
protected:
    cFuelAmmoComponent* mGauges = addWidget(guiRoot(), new cFuelAmmoComponent(true), {.at = {600, 0}});
    // Children are found by index, so these two lines depend on the order in which the component
    // adds them.
    const cSlider* mAmmo = static_cast<cSlider*>(mGauges->getChild(1));
    const cWidget* mWarning = mGauges->getChild(2);
};

TEST_F(Gauges, TheLastCartridgeGoesWithTheLastShot)
{
    // Sixteenths are rounded up: 0.01 * 16 = 0.16 shows 1, 0.9375 * 16 is exactly 15, and 0.94 *
    // 16 = 15.04 shows 16.
    for (const auto& [fraction, cartridges] : {std::pair{0.0f, 0}, {0.01f, 1}, {0.9375f, 15}, {0.94f, 16}})
    {
        mGauges->setAmmoValue(fraction);
        EXPECT_EQ(mAmmo->getValue() * 16.0f, cartridges);
    }
}

TEST_F(Gauges, LowFuelBlinksUntilTheTankIsFilled)
{
    for (int i = 0; i < 19; i++)
    {
        mGauges->setFuelValue(0.3f);
        wait(FRAME);
    }
    EXPECT_GT(mWarning->getOpacity(), 0.9f);
    mGauges->setFuelValue(0.31f);
    wait(0.1f);
    EXPECT_EQ(mWarning->getOpacity(), 0.0f);
}

TEST_F(Gauges, AThumbOnThemDoesNotHideThatAnotherFingerLifts)
{
    EXPECT_FALSE(touch(eGuiEvent::TouchBegan, pointOn(mAmmo), 1));
    EXPECT_FALSE(touch(eGuiEvent::TouchBegan, pointOn(mWarning), 2));
    EXPECT_FALSE(touch(eGuiEvent::TouchEnded, {1100, 100}, 0));
}
