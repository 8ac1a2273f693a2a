/*
 * Checks how the view numbers fingers and how it turns screen cutouts into insets.
 */
#include "platform/director/cGLView.h"
#include "tests/platform/director/journal.h"

#include <gtest/gtest.h>

TEST(cGLView, FingersHoldTheLowestFreeSlotAndASixthIsNotSeen)
{
    cGLView view;
    for (int finger = 10; finger < 16; finger++)
        view.touchBegan(finger, 0.0f, 0.0f);
    view.touchBegan(10, 0.0f, 0.0f); // already there
    EXPECT_EQ(takeJournal(), "17:0 17:1 17:2 17:3 17:4");

    view.touchEnded(12, 0.0f, 0.0f);
    view.touchCancelled(11, 0.0f, 0.0f);
    // A finger that came too late gets no slot even when some are free again. The next new finger
    // takes slot 1, the lowest one.
    view.touchMoved(15, 0.0f, 0.0f); // the sixth, still unseen
    view.touchBegan(16, 0.0f, 0.0f);
    view.touchMoved(16, 0.0f, 0.0f);
    EXPECT_EQ(takeJournal(), "18:2 19:1 17:1 20:1");
}

TEST(cGLView, InsetsAreWholePixelsOfTheFrame)
{
    cGLView view;
    view.setFrameSize(1280.0f, 720.0f);
    view.setCutout({.left = 0.05f, .right = 0.0f, .top = 0.1001f, .bottom = 0.0f});
    const sInsets insets = view.getSafeAreaInsets();
    // Parts of pixels round up: 0.1001 * 720 is 72.07 and gives 73.
    EXPECT_EQ(insets.left, 64.0f);
    EXPECT_EQ(insets.top, 73.0f);
    EXPECT_EQ(insets.right + insets.bottom, 0.0f);
}
