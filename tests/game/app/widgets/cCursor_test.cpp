/*
 * Drives the focus cursor over five tagged buttons with controller and keyboard input and reads
 * back the tag of the focused widget. Most tests plug in a controller first, because without one a
 * request for the focus is merely remembered. The positions of the buttons matter: the expected
 * moves follow from which ones lie straight ahead of each other.
 */
#include "tests/support/ScreenFixture.h"

class Cursor : public ScreenFixture
{
protected:
    // The tag of the focused widget, or -1 without a focus; the buttons here have positive tags,
    // so the two can't be confused.
    int getFocus() const { return mCursor->getFocusedWidget() ? int(mCursor->getFocusedWidget()->getTag()) : -1; }

    //          4
    // 1  2  3
    // 5
    cWidget* mFirst = addTestButton(guiRoot(), {200, 400}, 1);
    // These initialisers run while the fixture is constructed, before SetUp, so guiRoot() has to
    // work by then.
    cWidget* mSecond = addTestButton(guiRoot(), {450, 400}, 2);
    cWidget* mThird = addTestButton(guiRoot(), {700, 400}, 3);
    cWidget* mAside = addTestButton(guiRoot(), {1000, 600}, 4);
    cWidget* mBelow = addTestButton(guiRoot(), {200, 200}, 5);
};

TEST_F(Cursor, WaitsForAControllerAndThenGoesWhereItWasAskedLast)
{
    mFirst->focus();
    mThird->focus();
    wait(0.1f);
    pressKey(eGuiKey::Confirm);
    EXPECT_EQ(getFocus(), -1);

    plugInController();
    pressControllerButton(eGuiControllerButton::Confirm);
    EXPECT_EQ(mPressed, std::vector{3});
}

TEST_F(Cursor, MovesToTheNearestWidgetStraightAhead)
{
    using namespace eGuiControllerButton;
    plugInController();
    mFirst->focus();
    // Button 4 is never reached: from 3 it lies 300 to the right and 200 up, which is straight
    // ahead in neither direction. Where nothing lies ahead, the focus stays.
    for (const auto& [button, focus] :
         {std::pair{Left, 1}, {Down, 5}, {Right, 5}, {Up, 1}, {Right, 2}, {Right, 3}, {Right, 3}, {Up, 3}})
    {
        pressControllerButton(button);
        EXPECT_EQ(getFocus(), focus);
    }
    // A hidden widget is passed over, so Left leads from 3 directly to 1.
    mSecond->setVisible(false);
    pressKey(eGuiKey::Left);
    EXPECT_EQ(getFocus(), 1);
}

TEST_F(Cursor, ASliderKeepsLeftAndRightForItself)
{
    auto* slider = addWidget(
        guiRoot(), new cSlider("images/slider_sound.png", {0, 0, 300, 46}, {300, 0, 43, 46}, eSliderType::Knob),
        {.at = {550, 200}, .tag = 6});
    slider->setValue(0.5f);
    plugInController();
    slider->focus();
    pressControllerButton(eGuiControllerButton::Left);
    EXPECT_EQ(getFocus(), 6);
    EXPECT_LT(slider->getValue(), 0.5f);
}

TEST_F(Cursor, AModalWindowTakesTheFocusAndGivesItBack)
{
    plugInController();
    mFirst->focus();
    cWidget* window = guiRoot()->addChild(new cWidget, eLayer::Popup);
    makeModal(window);
    addTestButton(window, {450, 300}, 10);
    addTestButton(window, {700, 300}, 11)->setStateEnabled(eWidgetState::PreferredFocus, true);
    wait(FRAME);
    EXPECT_EQ(getFocus(), 11);
    pressControllerButton(eGuiControllerButton::Left);
    // Button 2 lies straight above button 10 but outside the window, so the focus must not get
    // there.
    pressControllerButton(eGuiControllerButton::Up);
    EXPECT_EQ(getFocus(), 10);

    window->removeFromParent();
    wait(2 * FRAME);
    // Not button 1, which had the focus before the window, but button 2, 100 units above where
    // button 10 was.
    EXPECT_EQ(getFocus(), 2);
}

TEST_F(Cursor, ColoursComeBackWhenTheFocusLeaves)
{
    cWidget* price = addLabel(mFirst, "450", FONT_TEXT, {.color = COLOR_RED});
    plugInController();
    mFirst->focus();
    wait(0.5f);
    EXPECT_NEAR(price->getColor().r, 0.75f, 0.02f);
    mFirst->focus(); // must not take the pulse for its colour
    wait(1.0f);
    EXPECT_NEAR(price->getColor().r, 1.2f, 0.02f);

    mCursor->setEnabled(false);
    wait(0.3f);
    EXPECT_EQ(price->getColor(), COLOR_RED);
    EXPECT_EQ(getFocus(), -1);
    EXPECT_FALSE(send({.kind = eGuiEvent::KeyDown, .code = eGuiKey::Left})); // it steers the car now
}
