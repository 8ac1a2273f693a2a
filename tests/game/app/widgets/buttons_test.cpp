/*
 * Checks how buttons answer touches, keys and controllers, from the plain test button to the
 * garage tile and the two-ended upgrade button. Presses arrive in mPressed as tags, steps in
 * mSteps as plus and minus signs, so a test can compare the whole sequence at once. Flash,
 * controller hint and focus frame are children of their button and are found through it. Waits
 * between the inputs let the animations reach the state that is checked.
 */
#include "engine/gui/widgets/cScrollArea.h"
#include "game/app/widgets/cButtonPanel.h"
#include "game/app/widgets/cButtonUpgrade.h"
#include "tests/support/ScreenFixture.h"

class Buttons : public ScreenFixture
{
public:
    // Public, because a test body belongs to a derived class, and C++ lets it form
    // &Buttons::stepUp only for a public member.
    void stepUp(cButtonUpgrade*) { mSteps += "+"; }
    void stepDown(cButtonUpgrade*) { mSteps += "-"; }

protected:
    /// In a list that is three times as wide as its frame.
    cButtonPanel* addTileInList(float x)
    {
        mList = guiRoot()->addChild(new cScrollArea({600, 220}));
        mList->setVirtualContentSize({1800, 220}, true);
        auto* tile = addWidget(mList, new cButtonPanel("images/garage/upgrade_panel.png", "FUEL"),
                               {.at = {x, 0}, .anchor = ANCHOR_BOTTOM_LEFT, .tag = 1});
        tile->mOnPressed.addHandler({this, &Buttons::notePress}, this);
        return tile;
    }

    // Null until addTileInList has run.
    cScrollArea* mList = nullptr;
    std::string mSteps;
};

TEST_F(Buttons, ATouchFlashesForAMoment)
{
    cWidget* button = addTestButton(guiRoot(), {300, 200}, 1);
    tap(button);
    EXPECT_EQ(mPressed, std::vector{1});
    EXPECT_EQ(button->getChildCount(), 1u);
    wait(0.35f);
    EXPECT_EQ(button->getChildCount(), 0u);
}

TEST_F(Buttons, TheHintShowsTheSignOfTheControllerThatWasUsedLast)
{
    cButton* back = addTestButton(guiRoot(), {300, 200}, 1);
    cButton* left = addTestButton(guiRoot(), {600, 200}, 2);
    back->mControllerButton = eGuiControllerButton::Back;
    left->mControllerButton = eGuiControllerButton::Left;
    wait(1.1f);
    EXPECT_EQ(left->getChildCount(), 0u);
    ASSERT_EQ(back->getChildCount(), 1u);
    // The cast needs the child that the ASSERT above makes sure of.
    const auto* hint = static_cast<cAnimSprite*>(back->getChild(0));

    // Pairs of controller kind and expected tile. The wait after unplugging lets the hint vanish
    // again, which the next round checks first.
    for (const auto& [kind, tile] : {std::pair{0, 1}, {6, 7}, {4, 13}, {1, 19}})
    {
        EXPECT_FALSE(hint->getVisible());
        plugInController(kind);
        pressControllerButton(eGuiControllerButton::Y);
        wait(0.55f);
        EXPECT_TRUE(hint->getVisible());
        EXPECT_EQ(hint->getTileIndexScalar(), tile);
        unplugController();
        wait(0.55f);
    }
}

TEST_F(Buttons, ATileSinksInAndLetsGoWhenItsListIsDragged)
{
    cWidget* tile = addTileInList(240);
    const sGuiVec2 middle = pointOn(tile);
    touch(eGuiEvent::TouchBegan, middle);
    wait(0.15f);
    EXPECT_FLOAT_EQ(tile->getScale(), 0.95f);
    // The tile is anchored at its bottom left corner, so scaling alone would move its middle. Its
    // position has to make up for that while it is held, and must be back at exactly 240, 0 in the
    // end.
    EXPECT_LT(pointOn(tile).distance(middle), 1.5f);

    // The finger ends 80 units left of where it began. The drag belongs to the list from then on:
    // the tile grows back while the finger is still down, and lifting it over the tile is no
    // press.
    for (const float way : {40.0f, 60.0f, 80.0f})
    {
        touch(eGuiEvent::TouchMoved, middle - sGuiVec2{way, 0});
        wait(0.1f);
    }
    wait(0.2f);
    EXPECT_FLOAT_EQ(tile->getScale(), 1.0f);
    touch(eGuiEvent::TouchEnded, pointOn(tile));
    EXPECT_TRUE(mPressed.empty());
    wait(0.5f);
    EXPECT_EQ(tile->getPosition(), (sGuiVec2{240, 0}));

    tap(tile);
    EXPECT_EQ(mPressed, std::vector{1});
}

TEST_F(Buttons, ATileWithTheFocusWearsAFrameInTheMiddleOfItsList)
{
    cWidget* tile = addTileInList(900);
    const cWidget* frame = tile->getChild(tile->getChildCount() - 1);
    EXPECT_FALSE(frame->getVisible());
    plugInController();
    tile->focus();
    wait(10.0f);
    EXPECT_TRUE(frame->getVisible());
    // 300 is the middle of the 600 wide frame. The tile starts at 900, outside of it, so the list
    // has to scroll by itself.
    EXPECT_NEAR(pointOn(tile).x, 300.0f, 2.0f);
}

TEST_F(Buttons, OnlyATapThatBeginsOnAnEndSteps)
{
    auto* button =
        addWidget(guiRoot(), new cButtonUpgrade("images/slider.png", {0, 0, 320, 32}), {.at = DESIGN_CENTER});
    button->mOnIncrease.addHandler({this, &Buttons::stepUp}, this);
    button->mOnDecrease.addHandler({this, &Buttons::stepDown}, this);
    const sGuiVec2 left = {0.05f, 0.5f}, right = {0.95f, 0.5f};

    // The tap in the centre adds nothing. Neither does the touch that begins elsewhere and ends on
    // the right end, nor the key while the button lacks the focus, hence just "-+".
    for (const sGuiVec2& spot : {left, ANCHOR_CENTER, right})
        tap(button, spot);
    touch(eGuiEvent::TouchBegan, {10, 10});
    touch(eGuiEvent::TouchEnded, pointOn(button, right));
    pressKey(eGuiKey::Left);
    EXPECT_EQ(mSteps, "-+");

    plugInController();
    button->setStateEnabled(eWidgetState::Focusable, true);
    button->focus();
    pressKey(eGuiKey::Left);
    EXPECT_EQ(mSteps, "-+-");
}
