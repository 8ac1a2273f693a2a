/*
 * Shows sprites, checkboxes, a button and sliders that use parts of one tiled image, and checks by
 * colour which tile appears where. Since the tiles differ in colour, one pixel is enough to tell
 * them apart. The table builds its widgets first; the loop then shows them one at a time in the
 * corner of the window and samples them from left to right.
 */
#include "engine/gui/widgets/cAnimSprite.h"
#include "engine/gui/widgets/cButton.h"
#include "engine/gui/widgets/cCheckbox.h"
#include "engine/gui/widgets/cSlider.h"
#include "tests/engine/gui/GuiFixture.h"

namespace
{

/// An image of four by two tiles, each 20 x 20 pixels in a colour of its own: 0 to 3 above, 4 to 7 below.
class ImageWidgetTest : public GuiFixture
{
protected:
    // Red and blue tell the column and green the row: tile 6 is {160, 200, 95}.
    static sPicture::sPixel getColor(int tile) { return {tile % 4 * 80, tile / 4 * 200, 255 - tile % 4 * 80, 255}; }

    static constexpr sGuiRectangle TOP_ROW = {0, 0, 80, 20};
    static constexpr sGuiRectangle BOTTOM_ROW = {0, 20, 80, 20};
    static constexpr sGuiRectangle LAST_TILE = {60, 20, 20, 20};

    const shared_ptr<cImage> mTiles =
        makeImage("tiles", 80, 40, [](int x, int y) { return getColor(y / 20 * 4 + x / 20); });
};

} // namespace

TEST_F(ImageWidgetTest, EachShowsItsPartsOfTheImage)
{
    // Takes the call that picks the tile as a parameter, so the three ways to choose one share the
    // rest.
    const auto makeSprite = [&](auto setTile) {
        auto* sprite = new cAnimSprite(mTiles.get(), {20, 20});
        setTile(*sprite);
        return sprite;
    };
    const auto makeCheckbox = [&](bool checked) {
        auto* box = new cCheckbox(mTiles.get(), {20, 0, 20, 20}, LAST_TILE);
        box->setChecked(checked);
        return box;
    };
    const auto makeSlider = [&](eSliderType::Enum type, const sGuiRectangle& part) {
        auto* slider = new cSlider(mTiles.get(), TOP_ROW, part, type);
        // Set for both types of slider, but the expected tiles show it just where there is a knob.
        slider->setExtraRect(1, LAST_TILE);
        slider->setValue(0.5f);
        return slider;
    };
    auto* button = new cButton(mTiles.get(), "", nullptr);
    button->setImageRectangle({40, 20, 20, 20});

    struct
    {
        const char* name;
        cWidget* widget;
        std::vector<int> tiles; // seen from the left to the right, every 20 units
    } const cases[] = {
        {"tile by number", makeSprite([](cAnimSprite& sprite) { sprite.setTileIndexInt(6); }), {6}},
        {"tile by column and row",
         makeSprite([](cAnimSprite& sprite) {
             // Column 5 wraps around within the four columns to column 1, which in row 1 is tile
             // 5.
             sprite.setTileIndex({5, 1});
         }),
         {5}},
        {"tile moved by pixels",
         makeSprite([](cAnimSprite& sprite) {
             // 40 pixels are two tiles to the right and 20 are one down, from tile 0 to tile 6.
             sprite.setUVOffset({40, 20});
         }),
         {6}},
        {"unchecked box", makeCheckbox(false), {1}},
        {"checked box", makeCheckbox(true), {7}},
        {"part on a button", button, {6}},
        {"half full bar", makeSlider(eSliderType::Fill, BOTTOM_ROW), {4, 5, 2, 3}},
        {"bar with a knob over its middle", makeSlider(eSliderType::FillAndKnob, BOTTOM_ROW), {4, 7, 7, 3}},
    };
    for (const auto& [name, widget, tiles] : cases)
    {
        mRoot->removeAllChildren();
        mRoot->addChild(widget)->setAnchorPoint({0, 0});
        const sPicture picture = draw();
        for (int i = 0; i < int(tiles.size()); i++)
        {
            // At half value the knob covers x 30 to 50 of the 80. The samples lie at 15, 35, 45
            // and 65, so the two in the middle hit it and the outer ones show the bar.
            const int x = i * 20 + (i < 2 ? 15 : 5); // a knob over the middle reaches that far
            const sPicture::sPixel seen = picture.at(x, 230);
            EXPECT_TRUE(seen.isNear(getColor(tiles[i]))) << name << ", " << i << ": " << seen;
        }
        // One pixel past the right edge the window must be bare, which catches a widget that shows
        // more than its part.
        EXPECT_TRUE(picture.at(int(tiles.size()) * 20 + 1, 230).isNear({})) << name << " ends there";
    }
}
