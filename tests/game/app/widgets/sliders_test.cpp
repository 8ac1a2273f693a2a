/*
 * Operates a stepped slider, a progress bar and a draggable sprite and compares their texts, sizes
 * and positions with exact values. Taps and drags go through the touch path, whereas the bar is
 * updated by hand to control its time.
 */
#include "game/app/widgets/cDraggableSprite.h"
#include "game/app/widgets/cProgressBar.h"
#include "game/app/widgets/cSliderEx.h"
#include "tests/support/ScreenFixture.h"

using Sliders = ScreenFixture;

TEST_F(Sliders, ASteppedSliderShowsWholeNumbersAndStopsAtItsEnds)
{
    auto* slider = addWidget(
        guiRoot(), new cSliderEx("images/slider.png", {0, 0, 320, 32}, {0, 32, 320, 32}, eSliderType::FillWithSteps),
        {.at = DESIGN_CENTER});
    slider->mStepped = true;
    slider->setBaseBorder(32.0f);
    slider->setHeaderText("GEAR");
    slider->setValueDisplayRange(1, 3);
    slider->setDisplayFormat("%d OF 3");
    // A tap in the middle changes nothing, one near an end goes one step: 1, 2, 3, still 3 at the
    // upper end, then back to 2.
    for (const auto& [spot, text] : {std::pair{0.5f, "1"}, {0.95f, "2"}, {0.95f, "3"}, {0.95f, "3"}, {0.05f, "2"}})
    {
        tap(slider, {spot, 0.5f});
        wait(FRAME);
        EXPECT_EQ(readTexts(slider), std::string("GEAR|") + text + " OF 3|");
    }

    // A range without any width leaves just the header to read.
    slider->setValueDisplayRange(5, 5);
    EXPECT_EQ(readTexts(slider), "GEAR|");
    slider->setValueDisplayRange(-10, 10);
    for (int value = -10; value <= 10; value++)
    {
        slider->setDisplayValue(value);
        EXPECT_EQ(slider->getDisplayValue(), value);
    }
}

TEST_F(Sliders, AProgressBarShowsItselfOnlyAfterAChange)
{
    auto* bar = guiRoot()->addChild(new cProgressBar);
    bar->create(COLOR_BLACK, COLOR_GREEN, {40, 2});
    const cWidget* fill = bar->getChild(1);
    // Setting 25 again doesn't start the time anew: the bar is still shown after 0.1 + 1.9 s and
    // hidden at 2.2 s.
    for (const auto& [percent, dt, shown] :
         {std::tuple{0.0f, 0.1f, false}, {25.0f, 0.1f, true}, {25.0f, 1.9f, true}, {25.0f, 0.2f, false}})
    {
        bar->setPercent(percent);
        bar->update(dt);
        EXPECT_EQ(fill->getVisible(), shown);
    }
    // 25 percent of the 40 units of width.
    EXPECT_EQ(fill->getScaleXY(), (sGuiVec2{10, 2}));
}

TEST_F(Sliders, OneFingerDragsASpriteWithinItsBounds)
{
    auto* pedal =
        addWidget(guiRoot(), new cDraggableSprite("images/pedal.png", {128, 128}, {185, 185}, {0, 0, 1200, 190}),
                  {.at = {300, 95}});
    EXPECT_TRUE(touch(eGuiEvent::TouchBegan, {310, 100}, 0));
    EXPECT_FALSE(touch(eGuiEvent::TouchBegan, {300, 95}, 1));
    EXPECT_FALSE(touch(eGuiEvent::TouchMoved, {900, 95}, 1));
    // The finger took hold 10 right of and 5 above the middle and keeps that offset, so x is 510 -
    // 10. The height is stopped at 190 - 185 / 2 = 97.5.
    touch(eGuiEvent::TouchMoved, {510, 400});
    EXPECT_EQ(pedal->getPosition(), (sGuiVec2{500, 97.5f}));
    touch(eGuiEvent::TouchMoved, {0, 0});
    EXPECT_EQ(pedal->getPosition(), (sGuiVec2{92.5f, 92.5f}));
    touch(eGuiEvent::TouchEnded, {0, 0});
    EXPECT_FALSE(touch(eGuiEvent::TouchMoved, {100, 100}));
}
