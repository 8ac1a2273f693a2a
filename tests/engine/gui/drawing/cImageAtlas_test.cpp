/*
 * Packs forty images, a font's page and a small extra one into an atlas and checks that sprites,
 * text and plain white then go out in a single submission. The files are written first, then the
 * atlas is loaded, and only then are sprites made by the names of the single files. Two more draws
 * follow: one after the device lost its context, one after the atlas was unloaded.
 */
#include "engine/gui/drawing/cImageAtlas.h"

#include "engine/gui/text/cLabel.h"
#include "tests/engine/gui/GuiFixture.h"

namespace
{

class AtlasTest : public GuiFixture
{
protected:
    // Stays in range up to index 39, which gives {234, 21, 255}; blue changes between neighbours.
    static sPicture::sPixel getColor(int index) { return {index * 6, 255 - index * 6, index % 2 * 255, 255}; }
    static std::string getName(int index) { return "test_atlas/" + std::to_string(index) + ".png"; }
};

} // namespace

TEST_F(AtlasTest, ImagesTextAndPlainColourShareASubmission)
{
    std::string list = "{ atlas = { width = \"256\" } images = [";
    for (int i = 0; i < 40; i++)
    {
        writePng(getName(i), 10 + i, 20, [i](int, int) { return getColor(i); });
        list += "\"" + getName(i) + "\" ";
    }
    writePng("test_atlas/font.png", 16, 16, [](int, int) { return sPicture::sPixel{255, 255, 255, 255}; });
    writePng("test_atlas/coin.png", 6, 4, [](int, int) { return sPicture::sPixel{255, 200, 0, 255}; });
    writeFile("test_atlas/font.fnt", R"(<font><common lineHeight="16" base="8" pages="1"/>
        <pages><page file="font.png"/></pages>
        <chars><char id="65" x="0" y="0" width="8" height="8" yoffset="0" xadvance="8"/></chars></font>)");
    // The list ends in a name without a file and a bare number; the rest must load in spite of
    // them.
    writeFile("test_atlas/all.atlas",
              list + "{ font = \"test_atlas/font.png\" ext = \"test_atlas/coin.png\" } \"missing.png\" 7 ] }");

    const shared_ptr<cGuiResource> atlas = mGui.loadResource(eGuiResourceType::ImageAtlas, "test_atlas/all.atlas");
    for (int i = 0; i < 40; i++)
    {
        auto* sprite = new cSprite(getName(i).c_str());
        EXPECT_EQ(sprite->getContentSize(), (sGuiVec2{float(10 + i), 20}));
        sprite->setAnchorPoint({0, 0});
        sprite->setPosition({float(i % 5 * 60), float(i / 5 * 22)});
        mRoot->addChild(sprite);
    }
    for (int i = 0; i < 12; i++)
    {
        auto* label = new cLabel("AA", "test_atlas/font.fnt");
        label->setPosition({float(10 + 20 * i), 190});
        mRoot->addChild(label);
        auto* white = new cSprite(mGui.mWhiteImage.get());
        white->setPosition({float(10 + 20 * i), 220});
        mRoot->addChild(white);
    }

    const sPicture picture = draw();
    EXPECT_EQ(mGui.getStat(eGuiStat::DrawCount), 1.0f);
    for (int i = 0; i < 40; i++)
    {
        const int x = i % 5 * 60;
        const int bottom = 239 - i / 5 * 22;
        // The lower left and upper right pixels: image i is 10 + i wide, so its last column is x +
        // 9 + i.
        for (const auto& seen : {picture.at(x, bottom), picture.at(x + 9 + i, bottom - 19)})
            EXPECT_TRUE(seen.isNear(getColor(i))) << i << ": " << seen;
    }
    EXPECT_TRUE(picture.at(10, 239 - 220).isNear({255, 255, 255}));
    EXPECT_TRUE(picture.at(5, 239 - 195).isNear({255, 255, 255}));

    mDevice.loseContext();
    mGui.reloadGraphicsResources();
    EXPECT_EQ(draw(), picture);

    atlas->unload();
    EXPECT_TRUE(draw().at(10, 239 - 220).isNear({255, 255, 255})) << "plain colour does without the atlas";
}
