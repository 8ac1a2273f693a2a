/*
 * Checks the renderer by its pictures and its count of submissions: where pixels land, how quads
 * are gathered, how materials blend, and how colour and clipping carry from one draw to the next.
 * Where a sprite cannot make the calls needed, a small widget inside the test calls the renderer
 * from its own draw(). Positions count from the bottom and picture rows from the top, so in a
 * window 240 high y stands in row 239 - y.
 */
#include "engine/gui/widgets/cSprite9Patch.h"
#include "tests/engine/gui/GuiFixture.h"

namespace
{

constexpr sPicture::sPixel RED = {255, 0, 0, 255};
constexpr sPicture::sPixel GREEN = {0, 255, 0, 255};
constexpr sPicture::sPixel BLUE = {0, 0, 255, 255};
constexpr sPicture::sPixel YELLOW = {255, 255, 0, 255};

/// 100 x 32 pixels with a colour in each corner.
sPicture::sPixel paintMarks(int x, int y)
{
    return y < 16 ? (x < 50 ? RED : GREEN) : (x < 50 ? BLUE : YELLOW);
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

    for (const auto& [width, height] : {std::pair(320, 240), std::pair(500, 300)})
    {
        setWindow(width, height);
        parent->setPosition({float(width) / 2, float(height) / 2});
        const sPicture picture = draw();

        struct
        {
            sGuiVec2 corner; // a pixel inside the sprite's box
            sPicture::sPixel color;
        } const cases[] = {{{1, 31}, RED}, {{99, 31}, GREEN}, {{1, 1}, BLUE}, {{99, 1}, YELLOW}};
        for (const auto& [corner, color] : cases)
        {
            const sGuiVec2 point = sprite->convertToWorldSpace(corner);
            // An opacity of 0.5 over black halves the colours: 255 / 2 = 127. Alpha stays 255,
            // since the ground is opaque.
            const sPicture::sPixel half = {color.r / 2, color.g / 2, color.b / 2, 255};
            const sPicture::sPixel seen = picture.at(int(point.x), height - 1 - int(point.y));
            EXPECT_TRUE(seen.isNear(half)) << seen << " in place of " << half;
        }
    }
}

TEST_F(RendererTest, QuadsAreBatchedUpToTheLimits)
{
    const shared_ptr<cImage> image = makeImage("dot", 2, 2, [](int, int) { return RED; });
    struct sManyQuads : cWidget
    {
        void draw(cGuiRenderer* renderer) override
        {
            const std::vector<sGuiRenderQuad> quads(size_t(quadsPerDraw), {0, 0, 0, 0, 1, 1, 1, 1});
            for (int i = 0; i < draws; i++)
                renderer->draw(quads.data(), uint32_t(quads.size()), image.get(), {}, 1.0f, _getMaterialToUse());
        }
        shared_ptr<cImage> image;
        int quadsPerDraw = 0;
        int draws = 0;
    };
    const shared_ptr<sManyQuads> widget = new sManyQuads;
    widget->image = image;
    mRoot->addChild(widget.get());

    // Two limits show here: 64 draws and 4096 quads to a submission. One more of either starts
    // another; 3 x 2000 = 6000 quads need two, and 9000 from a single draw need three, as two hold
    // only 8192.
    const struct
    {
        int quadsPerDraw, draws, submissions;
    } cases[] = {{1, 0, 0}, {1, 64, 1}, {1, 65, 2}, {4096, 1, 1}, {4097, 1, 2}, {2000, 3, 2}, {9000, 1, 3}};
    for (const auto& [quadsPerDraw, draws, submissions] : cases)
    {
        widget->quadsPerDraw = quadsPerDraw;
        widget->draws = draws;
        draw();
        EXPECT_EQ(mGui.getStat(eGuiStat::DrawCount), float(submissions)) << quadsPerDraw << " x " << draws;
    }

    // More than a frame has room for is left out; the next frame is whole again.
    widget->quadsPerDraw = 4096;
    // This asks for 20 x 4096 = 81920 quads in one frame.
    widget->draws = 20;
    draw();
    widget->draws = 1;
    EXPECT_TRUE(draw().at(0, 239).isNear(RED));
    EXPECT_EQ(mGui.getStat(eGuiStat::DrawCount), 1.0f);
}

TEST_F(RendererTest, EachMaterialBlendsItsWay)
{
    const shared_ptr<cImage> half = makeImage("half", 10, 10, [](int, int) {
        return sPicture::sPixel{200, 100, 0, 128};
    });
    auto* ground = new cSprite(mGui.mWhiteImage.get());
    ground->setScale(200.0f);
    ground->setColor({0.5f, 0.5f, 0.5f});
    mRoot->addChild(ground);
    auto* sprite = new cSprite(half.get());
    sprite->setPosition({100, 100});
    mRoot->addChild(sprite);

    // The ground is about 127 and the sprite's alpha about a half. Take red: default gives 200 / 2
    // + 127 / 2 = 163. multiply first makes 200 x 127 / 255 = 100 of it and then mixes that to 50
    // + 63 = 113. premul adds the 200 unweighted, and 200 + 63 = 263 is cut to 255. greyscale
    // makes the three channels equal.
    const std::pair<const char*, sPicture::sPixel> cases[] = {{"default.gmt", {163, 113, 63}},
                                                              {"greyscale.gmt", {122, 122, 122}},
                                                              {"multiply.gmt", {113, 88, 63}},
                                                              {"premul.gmt", {255, 163, 63}}};
    for (const auto& [material, expected] : cases)
    {
        sprite->setMaterial(material);
        const sPicture::sPixel seen = draw().at(100, 139);
        EXPECT_TRUE(seen.isNear(expected, 3)) << material << seen;
        EXPECT_GE(seen.a, 253) << "the frame stays opaque under " << material;
    }
}

TEST_F(RendererTest, PrimitivesNeedNoImage)
{
    struct sLines : cWidget
    {
        void draw(cGuiRenderer* renderer) override
        {
            const sGuiVec2 triangle[] = {{10, 10}, {60, 10}, {10, 60}};
            renderer->setMaterial(_getMaterialToUse());
            renderer->setColor(0.0f, 1.0f, 0.0f, 1.0f);
            renderer->draw(eGuiPrimitive::Triangles, triangle, 3, eGuiVertexFormat::Position);
        }
    };
    auto* lines = new sLines;
    lines->setMaterial("color.gmt");
    lines->setPosition({100, 0});
    mRoot->addChild(lines);
    const sPicture picture = draw();
    // Measured from the widget at x = 100, the two pixels are (15, 15) and (55, 55). The long side
    // runs where x + y = 70, so the first is inside; the second is outside, though within the box
    // around the triangle.
    EXPECT_TRUE(picture.at(115, 239 - 15).isNear(GREEN));
    EXPECT_TRUE(picture.at(155, 239 - 55).isNear({}));
}

TEST_F(RendererTest, AWidgetThatIsClippedAwayKeepsItsColourToItself)
{
    struct sPatch : cWidget
    {
        void draw(cGuiRenderer* renderer) override
        {
            const sGuiVec2 triangle[] = {{10, 10}, {60, 10}, {10, 60}};
            renderer->setMaterial(_getMaterialToUse());
            renderer->setColor(1.0f, 0.0f, 0.0f, 1.0f);
            renderer->draw(eGuiPrimitive::Triangles, triangle, 3, eGuiVertexFormat::Position);
            // A width of 0 lets nothing through. The green set meanwhile must still hold once the
            // scissor is gone, as the third draw sets no colour of its own; if it were lost, the
            // triangle would stay red.
            const sGuiRectanglei nothing = {10, 10, 0, 40};
            renderer->setScissor(&nothing);
            renderer->setColor(0.0f, 1.0f, 0.0f, 1.0f);
            renderer->draw(eGuiPrimitive::Triangles, triangle, 3, eGuiVertexFormat::Position);
            renderer->setScissor(nullptr);
            renderer->draw(eGuiPrimitive::Triangles, triangle, 3, eGuiVertexFormat::Position);
        }
    };
    auto* patch = new sPatch;
    patch->setMaterial("color.gmt");
    mRoot->addChild(patch);
    EXPECT_TRUE(draw().at(15, 239 - 15).isNear(GREEN));
}

TEST_F(RendererTest, APanelKeepsItsCorners)
{
    const shared_ptr<cImage> marks = makeImage("marks", 100, 32, paintMarks);
    auto* panel = new cSprite9Patch(marks.get(), {200, 100});
    panel->setPosition({160, 120});
    mRoot->addChild(panel);
    const sPicture picture = draw();
    // The panel is centred on its position, so it fills columns 60 to 259 and rows 70 to 169.
    // Pixel (108, 84) is 48 across and 14 down, still inside the 50 x 16 red block at its own
    // size. The last two pixels tested lie just outside the panel.
    EXPECT_TRUE(picture.at(61, 71).isNear(RED) && picture.at(108, 84).isNear(RED));
    EXPECT_TRUE(picture.at(258, 71).isNear(GREEN) && picture.at(61, 168).isNear(BLUE));
    EXPECT_TRUE(picture.at(258, 168).isNear(YELLOW));
    EXPECT_TRUE(picture.at(59, 71).isNear({}) && picture.at(61, 69).isNear({}));
}
