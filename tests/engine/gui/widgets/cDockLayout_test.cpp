/*
 * Sets a window with cut-outs, puts a layout with a canvas of 1280 x 720 through its modes and
 * compares scale, position and safe area with values worked out by hand. The layout is not handed
 * the manager, yet it follows the window set there.
 */
#include "engine/gui/widgets/cDockLayout.h"

#include "engine/gui/cGuiManager.h"

#include <gtest/gtest.h>

using namespace Zelk;

TEST(cDockLayout, FitsItsCanvasIntoTheSafeArea)
{
    cGuiManager gui;
    const shared_ptr<cDockLayout> layout = new cDockLayout(eDockLayout::Unscaled, {1280, 720}, true);
    gui.setWindow({2400, 1080}, {80, 0, 0, 40}, 0); // cut-outs on the left and at the bottom

    // The cut-outs leave 2400 - 80 = 2320 by 1080 - 40 = 1040, so the scales are 1.8125 and about
    // 1.444.
    const float fitWidth = 2320.0f / 1280;
    const float fitHeight = 1040.0f / 720;
    // Mode 5 centres the canvas: it is about 1849 wide, and half of the 471 left over is 235.
    // Except in mode 2, the safe corners are those of the window less the position, divided by the
    // scale.
    const struct
    {
        int mode;
        float scale;
        sGuiVec2 position;
        sGuiVec2 safeMin; // on the canvas
        sGuiVec2 safeMax;
    } cases[] = {
        {0, 1, {0, 0}, {80, 40}, {2400, 1080}},
        {2, 1, {0, 0}, {0, 0}, {1280, 720}},
        {3, fitHeight, {80, 40}, {0, 0}, {2320 / fitHeight, 720}},
        {4, fitWidth, {80, 40}, {0, 0}, {1280, 1040 / fitWidth}},
        {5, fitHeight, {80 + 235, 40}, {-235 / fitHeight, 0}, {2085 / fitHeight, 720}},
        {6, fitHeight, {80, 40}, {0, 0}, {2320 / fitHeight, 720}},
        {7, fitHeight, {80 + 235, 40}, {-235 / fitHeight, 0}, {2085 / fitHeight, 720}},
        {8, fitWidth, {80, 40 - 112}, {0, 112 / fitWidth}, {1280, 1152 / fitWidth}},
    };
    for (const auto& [mode, scale, position, safeMin, safeMax] : cases)
    {
        // Comes before the mode, since setting the mode moves the layout. Afterwards it would wipe
        // out the position to be checked.
        layout->setPosition({0, 0});
        layout->setModeInt(mode);
        // Copied under its own name, because not every compiler lets a lambda capture a structured
        // binding directly.
        const auto expectNear = [mode = mode](const sGuiVec2& seen, const sGuiVec2& expected) {
            EXPECT_LT(seen.distance(expected), 1.0f) << "mode " << mode << ": " << seen.x << ' ' << seen.y;
        };
        EXPECT_FLOAT_EQ(layout->getScale(), scale) << mode;
        expectNear(layout->getPosition(), position);
        expectNear(layout->mSafeMin, safeMin);
        expectNear(layout->mSafeMax, safeMax);
        expectNear(layout->getContentSize(), safeMax - safeMin);
    }

    const shared_ptr<cDockLayout> whole = new cDockLayout(eDockLayout::FitHeight, {1280, 720}, false);
    // 1080 / 720, where the safe area would give 1040 / 720.
    EXPECT_EQ(whole->getScale(), 1.5f) << "without regard to cut-outs";

    layout->setMode(eDockLayout::FitCenter);
    gui.setWindow({1920, 1080}, {}, 0);
    EXPECT_EQ(layout->getScale(), 1.5f) << "follows the window";
    EXPECT_EQ(layout->mWindowMax, (sGuiVec2{1280, 720}));
}
