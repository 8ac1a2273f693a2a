/*
 * Plays the fades, the sign effect and the bounce on a test screen and samples opacity, position,
 * rotation and scale at chosen moments. The tests move time on themselves, in frames or uneven
 * steps, so each expected number belongs to one point of a curve. Weak pointers show when an
 * animation has removed its widgets. The last test plays nothing and checks how a tile number
 * becomes a rectangle.
 */
#include "game/app/widgets/animations.h"

#include "tests/support/ScreenFixture.h"

using Animations = ScreenFixture;

TEST_F(Animations, AWindowRisesIntoItsOwnPlacesAndOpacitiesAndLeavesNothingBehind)
{
    auto* window = guiRoot()->addChild(new cDockLayout(eDockLayout::FitCenter, DESIGN_SIZE, true));
    cWidget* panel = addPanel(window, {400, 300}, {.at = {600, 400}, .opacity = 0.5f});
    cWidget* unseen = addLabel(panel, "LATER", FONT_TEXT, {.at = {10, 20}, .opacity = 0.0f});
    // Weak, because the fade-out below deletes the window with its children and the test then asks
    // whether the button is gone.
    const weak_ptr<cWidget> button = addTestButton(panel, {200, 50}, 1);

    FadeInHier(window, 0.1f, 0.2f, true);
    // The panel starts 60 units below its place (400 - 340), while the window and the label inside
    // the panel stay where they are.
    EXPECT_EQ(panel->getOpacity(), 0.0f);
    EXPECT_EQ(panel->getPosition().y, 340.0f);
    EXPECT_EQ(window->getPosition().y, 0.0f);
    EXPECT_EQ(unseen->getPosition().y, 20.0f);
    // Uneven steps that add up to 0.587 s; the end values must not depend on the frame rate.
    for (const float dt : {0.001f, 0.07f, 0.09f, 0.016f, 0.11f, 0.3f})
        guiManager().update(dt);
    EXPECT_NEAR(panel->getPosition().y, 400.0f, 0.001f);
    EXPECT_FLOAT_EQ(panel->getOpacity(), 0.5f);
    EXPECT_FLOAT_EQ(button.get()->getOpacity(), 1.0f);
    EXPECT_EQ(unseen->getOpacity(), 0.0f);

    FadeOutHier(window, 0.0f, 0.25f, true, true);
    tap(button.get());
    EXPECT_TRUE(mPressed.empty());
    wait(0.125f);
    // Half of the 0.25 s has passed, so an opacity of 1 is near 0.5.
    EXPECT_NEAR(button.get()->getOpacity(), 0.5f, 0.07f);
    EXPECT_NEAR(panel->getPosition().y, 415.0f, 4.0f);
    wait(0.2f);
    EXPECT_FALSE(button.get());
}

TEST_F(Animations, ASignSpinsInShakesAroundItsPlaceAndIsSquashedAway)
{
    const sGuiVec2 place = {300, 200};
    AnimateSpriteBurnout(guiRoot(), place, 0.0f, 1.5f, "images/tick.png", -1, true);
    const weak_ptr<cWidget> sign = guiRoot()->getChild(0);

    float furthest = 0.0f;
    for (int i = 0; i < 64; i++)
    {
        wait(FRAME);
        furthest = std::max(furthest, sign.get()->getPosition().distance(place));
    }
    EXPECT_GT(furthest, 1.0f);
    EXPECT_LE(furthest, 8.0f);
    EXPECT_EQ(sign.get()->getPosition(), place);
    EXPECT_EQ(sign.get()->getRotation(), 0.0f);
    EXPECT_EQ(sign.get()->getOpacity(), 1.0f);

    wait(0.8f);
    EXPECT_TRUE(sign.get());
    wait(0.2f);
    EXPECT_FALSE(sign.get());
}

TEST_F(Animations, ABounceDiesDown)
{
    cWidget* widget = guiRoot()->addChild(new cWidget);
    widget->runAction(AnimateBounceScale(1.6f));
    // Sampled every 0.2 s (20 steps of 0.01 s). The scale swings over and under 1 by less each
    // time: 0.6, 0.28, 0.27, 0.13, 0.06, 0.
    for (const float scale : {1.6f, 0.7194f, 1.27f, 0.8696f, 1.06f, 1.0f})
    {
        for (int i = 0; i < 20; i++)
            guiManager().update(0.01f);
        EXPECT_NEAR(widget->getScale(), scale, 0.02f);
    }
}

TEST_F(Animations, TilesAreCountedRowByRow)
{
    const shared_ptr<cImage> sheet = guiManager().loadImage("images/controller_buttons.png");
    // The sheet is 192 wide and so holds three tiles of 64 in a row. Tile 5 is in row 1, column 2:
    // x = 2 * 64, y = 1 * 32.
    const sGuiRectangle tile = GetGuiRect(sheet.get(), {64, 32}, 5);
    EXPECT_EQ((sGuiVec2{tile.x, tile.y}), (sGuiVec2{128, 32}));
    EXPECT_EQ(GetGuiRect(sheet.get(), {1000, 32}, 5).width, 192.0f);
    EXPECT_EQ(GetGuiRect(nullptr, {64, 32}, 5).x, 0.0f);
}
