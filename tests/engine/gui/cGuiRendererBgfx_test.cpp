/*
 * Checks where a sprite's pixels land once its parent has turned, scaled and faded it. The image
 * has another colour in each corner, so a flip or a swapped axis shows up as a wrong colour. The
 * widget tree works out the points, which are then looked up in the picture from draw().
 */
#include "tests/engine/gui/GuiFixture.h"

namespace
{

constexpr sPicture::sPixel Red = {255, 0, 0, 255};
constexpr sPicture::sPixel Green = {0, 255, 0, 255};
constexpr sPicture::sPixel Blue = {0, 0, 255, 255};
constexpr sPicture::sPixel Yellow = {255, 255, 0, 255};

/// 100 x 32 pixels with a colour in each corner.
sPicture::sPixel paintMarks(int x, int y)
{
    return y < 16 ? (x < 50 ? Red : Green) : (x < 50 ? Blue : Yellow);
}

class RendererTest : public GuiFixture
{};

} // namespace

TEST_F(RendererTest, CornersOfATurnedScaledFadedWidgetShowTheRightPixels)
{
    const shared_ptr<cImage> marks = makeImage("marks", 100, 32, paintMarks);
    const shared_ptr<cWidget> parent = new cWidget;
    const shared_ptr<cSprite> sprite = new cSprite(marks.get());
    mRoot->addChild(parent.get());
    parent->addChild(sprite.get());
    parent->setRotation(0.5f);
    parent->setScaleXY({1.5f, 2.0f});
    parent->setOpacityHier(0.5f);
    sprite->setPosition({10.0f, 5.0f});

    // The second size makes setWindow() resize the device, so a projection kept from the first
    // would miss the points.
    for (const auto& [width, height] : {std::pair(320, 240), std::pair(500, 300)})
    {
        setWindow(width, height);
        parent->setPosition({float(width) / 2, float(height) / 2});
        const sPicture picture = draw();

        struct
        {
            sGuiVec2 corner; // a pixel inside the sprite's box
            sPicture::sPixel color;
        } const cases[] = {{{1, 31}, Red}, {{99, 31}, Green}, {{1, 1}, Blue}, {{99, 1}, Yellow}};
        for (const auto& [corner, color] : cases)
        {
            const sGuiVec2 point = sprite->convertToWorldSpace(corner);
            const sPicture::sPixel half = {color.r / 2, color.g / 2, color.b / 2, 255};
            // World y grows upwards, picture rows downwards: with a height of 240, y = 100.6 is
            // row 240 - 1 - 100 = 139.
            const sPicture::sPixel seen = picture.at(int(point.x), height - 1 - int(point.y));
            EXPECT_TRUE(seen.isNear(half)) << seen << " in place of " << half;
        }
    }
}
