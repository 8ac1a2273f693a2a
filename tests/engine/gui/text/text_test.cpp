/*
 * Draws text with small fonts made on the spot and compares single pixels with the places the font
 * files give. The TextTest constructor writes the font to disk before it loads it through mGui;
 * show then puts a label alone into the corner of the window, and letterAt samples the drawn
 * picture by cell. Plain blocks as letters keep the expected positions easy to work out by hand.
 * Other tests read the fonts in assets/fonts, a fixed font cut out of a picture, and a table of
 * translations.
 */
#include "engine/gui/text/cBMFont.h"
#include "engine/gui/text/cFixFont.h"
#include "engine/gui/text/cLabel.h"
#include "engine/gui/text/cMultiLabel.h"
#include "engine/gui/text/cTextLine.h"
#include "engine/gui/widgets/cButton.h"
#include "tests/engine/gui/GuiFixture.h"

#include <pugixml.hpp>
#include <stb/stb_image.h>

namespace
{

// Transparent in the font's page, and the bare window in the checks.
constexpr sPicture::sPixel BLACK = {0, 0, 0, 0};
constexpr sPicture::sPixel RED = {255, 0, 0, 255};
constexpr sPicture::sPixel GREEN = {0, 255, 0, 255};
constexpr sPicture::sPixel BLUE = {0, 0, 255, 255};
constexpr sPicture::sPixel WHITE = {255, 255, 255, 255};

/// A font whose letters are plain blocks: A red, B green, é white, and the coin (character 1), blue, from a second
/// file. Each is 8 pixels wide and advances by 10, but AB moves together by 2. A line is 20 high.
class TextTest : public GuiFixture
{
protected:
    TextTest()
    {
        writePng("test_fonts/page.png", 64, 32, [](int x, int y) {
            const sPicture::sPixel letters[] = {RED, GREEN, WHITE};
            return x % 10 < 8 && x < 30 && y < 16 ? letters[x / 10] : BLACK;
        });
        writePng("test_fonts/coin.png", 8, 8, [](int, int) { return BLUE; });
        // With lineHeight 20 and yoffset 2, a letter 16 high covers the heights 2 to 17 above the
        // bottom of its line.
        writeFile("test_fonts/blocks.fnt",
                  R"(<font><common lineHeight="20" base="6" pages="1" packed="0"/>
                     <pages><page id="0" file="page.png"/></pages>
                     <chars count="3">
                     <char id="65" x="0" y="0" width="8" height="16" xoffset="0" yoffset="2" xadvance="10"/>
                     <char id="66" x="10" y="0" width="8" height="16" xoffset="0" yoffset="2" xadvance="10"/>
                     <char id="233" x="20" y="0" width="8" height="16" xoffset="0" yoffset="2" xadvance="10"/></chars>
                     <kernings count="1"><kerning first="65" second="66" amount="-2"/></kernings></font>)");
        // Here y counts from the bottom of the line: a yoffset of -12 and a height of 8 put the
        // coin at the heights 4 to 11. The rowSpacing makes a row 24 high.
        writeFile("test_fonts/blocks.fntx",
                  R"(<font_extra><image file="coin.png"/><common rowSpacing="4"/><chars count="1">
                     <char id="1" x="0" y="0" width="8" height="8" xoffset="1" yoffset="-12" xadvance="10"/></chars>
                     </font_extra>)");
        mFont = mGui.load<cFont>(eGuiResourceType::Font, "test_fonts/blocks.fnt");
    }

    /// Draws the label with its bottom-left corner in that of the window.
    sPicture show(cWidget* label)
    {
        // A label may be shown again, so it is taken out before it is added. Tests that do this
        // hold it in a shared_ptr meanwhile.
        mRoot->removeAllChildren();
        mRoot->addChild(label);
        label->setAnchorPoint({0.0f, 0.0f});
        return draw();
    }

    /// What lies in the middle of the cell that is 10 wide.
    static sPicture::sPixel letterAt(const sPicture& picture, int cell, int heightAboveBottom)
    {
        // Pixel 4 of the cell lies well inside a block 8 wide. The height is turned around because
        // row 0 is the top.
        return picture.at(cell * 10 + 4, picture.height - 1 - heightAboveBottom);
    }

    static sPicture readPicture(const std::string& file)
    {
        sPicture picture;
        // The 4 makes stb_image deliver RGBA whatever the file holds, which the size of the copy
        // below depends on.
        stbi_uc* pixels = stbi_load(file.c_str(), &picture.width, &picture.height, nullptr, 4);
        picture.rgba.assign(pixels, pixels + size_t(picture.width) * picture.height * 4);
        stbi_image_free(pixels);
        return picture;
    }

    shared_ptr<cFont> mFont;
};

} // namespace

TEST_F(TextTest, GlyphsStandWhereTheFontSaysAlsoAfterAGraphicsReset)
{
    const shared_ptr<cLabel> label = new cLabel("BAB\xc3\xa9\x01", mFont.get());
    // The letters start at 0, 10, 18, 28 and 38: five advances of 10, less 2 for the pair AB. The
    // pair BA before it is not moved together.
    EXPECT_EQ(label->getContentSize(), (sGuiVec2{48, 20}));

    const sPicture picture = show(label.get());
    const auto at = [&](int x, int y) { return picture.at(x, picture.height - 1 - y); };
    struct
    {
        int x, y;
        sPicture::sPixel color;
        const char* what;
    } const expected[] = {
        {0, 2, GREEN, "the first B's lower left corner"},
        {7, 17, GREEN, "its upper right one"},
        {4, 1, BLACK, "below it"},
        {4, 18, BLACK, "above it"},
        {8, 10, BLACK, "beside it"},
        {17, 10, RED, "the end of A"},
        {18, 10, GREEN, "the second B, which moves up to it"},
        {28, 10, WHITE, "the letter of two bytes"},
        {39, 4, BLUE, "the coin's lower left corner"},
        {46, 11, BLUE, "its upper right one"},
        {40, 3, BLACK, "below it"},
        {40, 12, BLACK, "above it"},
    };
    for (const auto& [x, y, color, what] : expected)
        EXPECT_TRUE(at(x, y).isNear(color)) << what << ": " << at(x, y);

    // The glyph pages have to be brought back after the loss, and an equal picture shows that both
    // files were.
    mDevice.loseContext();
    mGui.reloadGraphicsResources();
    EXPECT_EQ(show(label.get()), picture);
}

TEST_F(TextTest, EveryGlyphOfTheGameStandsWhereItsFileSays)
{
    int glyphs = 0;
    for (const auto& entry : std::filesystem::directory_iterator("assets/fonts"))
    {
        const std::string file = entry.path().string();
        const bool isExtra = file.ends_with(".fntx");
        if (!isExtra && !file.ends_with(".fnt"))
            continue;
        pugi::xml_document document;
        ASSERT_TRUE(document.load_file(file.c_str()));
        const pugi::xml_node root = document.first_child();
        const pugi::xml_node image = isExtra ? root.child("image") : root.child("pages").child("page");
        const sPicture page = readPicture(std::string("assets/fonts/") + image.attribute("file").value());
        const int lineHeight =
            root.child("common").attribute("lineHeight").as_int(); // none where y begins at the bottom

        for (const pugi::xml_node& glyph : root.child("chars"))
        {
            const auto get = [&glyph](const char* name) { return glyph.attribute(name).as_int(); };
            const char text[] = {char(get("id")), 0};
            // Cuts the x off ".fntx", because a label names the main font file even for glyphs
            // that come from the extra one.
            auto* label = new cLabel(text, file.substr(0, file.find(".fnt") + 4).c_str());
            label->setPosition({100, 100});
            const sPicture picture = show(label);
            int wrong = 0;
            for (int y = 0; y < get("height"); y++)
                for (int x = 0; x < get("width"); x++)
                {
                    const auto [r, g, b, a] = page.at(get("x") + x, get("y") + y);
                    // The label's bottom edge is 100 above that of the window and its top is
                    // lineHeight further up, from where yoffset counts. With a lineHeight of 0 it
                    // counts from the bottom edge.
                    const sPicture::sPixel seen =
                        picture.at(100 + get("xoffset") + x, picture.height - 100 - lineHeight + get("yoffset") + y);
                    // Over the black window a glyph's pixel appears as its colour times its alpha.
                    // The tolerance of 3 absorbs rounding.
                    wrong += !seen.isNear({r * a / 255, g * a / 255, b * a / 255}, 3);
                }
            EXPECT_EQ(wrong, 0) << "pixels of " << text << " in " << file;
            glyphs++;
        }
    }
    // Fails if the loop found few fonts or none, in which case the checks above would have passed
    // without testing much.
    EXPECT_GT(glyphs, 4 * 95);
}

TEST_F(TextTest, WrapsWordsAndColoursThem)
{
    // 35 wide: three letters fit. The coloured é has two bytes, and a row is 24 high.
    const shared_ptr<cMultiLabel> label =
        new cMultiLabel("A A #0000FF\xc3\xa9\xc3\xa9{#C2}\xc3\xa9#BASE\n\xc3\xa9##", 35.0f, mFont.get());
    label->setSecondColor({1.0f, 0.0f, 0.0f});
    // The marks for colours take no room: the widest row is the three é, 30, against 10 + 6 + 10 =
    // 26 for "A A". Spacing lies between rows, not below the last.
    EXPECT_EQ(label->getContentSize(), (sGuiVec2{30, 2 * 24 + 20}));

    sPicture picture = show(label.get());
    // A is red in the font itself, whereas the white é shows the colour of the text: blue from the
    // number, red from the second colour, white again after #BASE.
    const std::vector<std::vector<sPicture::sPixel>> rows = {{RED}, {BLUE, BLUE, RED}, {WHITE}};
    for (int row = 0; row < 3; row++)
        for (int cell = 0; cell < int(rows[row].size()); cell++)
            EXPECT_TRUE(letterAt(picture, cell, (2 - row) * 24 + 10).isNear(rows[row][cell])) << row << ' ' << cell;

    // The 4 are "A A " with its last space and the 2 are one é. The colour mark between them does
    // not count, and the é keeps its place in the second row.
    label->mVisibleChars = 4 + 2; // bytes
    picture = show(label.get());
    EXPECT_TRUE(letterAt(picture, 0, 34).isNear(BLUE));
    EXPECT_TRUE(letterAt(picture, 1, 34).isNear(BLACK));
}

TEST_F(TextTest, LinesBreakWhereTheyMust)
{
    // A width that is met exactly still fits: "A A" is 26 wide and stays together at 26, but not
    // at 25. "ABABAB" is 60 less 2 for each of its three AB, so 54.
    struct
    {
        const char* text;
        float maxWidth;
        int lines;
        float width;
    } const cases[] = {
        {"A\n\nA", 100, 3, 10},          // an empty line stays
        {"A A A A", 26, 2, 26},          // a space is 6 wide
        {"A A A A", 25, 4, 10},          //
        {"AAAAA", 20, 3, 20},            // a word too long is cut
        {"A", 1, 1, 10},                 // but each line holds something
        {"ABABAB", 54, 1, 54},           // with kerning
        {"\xc3\xa9\xc3\xa9", 10, 2, 10}, // never inside a character
    };
    for (const auto& [text, maxWidth, lines, width] : cases)
    {
        const shared_ptr<cMultiLabel> label = new cMultiLabel(text, maxWidth, mFont.get());
        EXPECT_EQ(label->getContentSize(), (sGuiVec2{width, float(lines * 24 - 4)})) << text << ' ' << maxWidth;
    }
}

TEST_F(TextTest, ShortLinesLieWhereTheAlignmentSays)
{
    const shared_ptr<cMultiLabel> label = new cMultiLabel("A\nBBB", 30.0f, mFont.get());
    for (const auto alignment : {eMultiLabelAlign::Left, eMultiLabelAlign::Center, eMultiLabelAlign::Right})
    {
        label->setAlignment(alignment);
        const sPicture picture = show(label.get());
        for (int cell = 0; cell < 3; cell++)
        {
            // The values of the alignments serve as cell numbers: in a label 30 wide the A, 10
            // wide, starts at 0, 10 or 20.
            EXPECT_TRUE(letterAt(picture, cell, 34).isNear(cell == alignment ? RED : BLACK)) << alignment << cell;
            EXPECT_TRUE(letterAt(picture, cell, 10).isNear(GREEN)) << alignment << cell;
        }
    }
}

TEST_F(TextTest, AButtonCarriesItsTextInTheMiddle)
{
    // In a face 50 wide the letter, 10 wide, starts at 20, which is cell 2. The offset of 20 moves
    // it to cell 4.
    const shared_ptr<cImage> face = makeImage("face", 50, 20, [](int, int) { return sPicture::sPixel{0, 0, 0, 255}; });
    const shared_ptr<cButton> button = new cButton(face.get(), "A", mFont.get());
    EXPECT_TRUE(letterAt(show(button.get()), 2, 10).isNear(RED));
    button->setTextOffset({20.0f, 0.0f});
    const sPicture moved = show(button.get());
    EXPECT_TRUE(letterAt(moved, 2, 10).isNear(BLACK) && letterAt(moved, 4, 10).isNear(RED));
}

TEST_F(TextTest, AnyBytesCanBeShown)
{
    // A fixed start gives the same texts in each run, so a failure can be repeated. Nothing is
    // compared here: the test passes if the labels get through without a crash.
    uint32_t random = 1;
    for (int i = 0; i < 2000; i++)
    {
        std::string text;
        // Lengths run from 0 to 11. The bytes come from the top bits, as the low bits of such a
        // generator repeat after a short time.
        for (int length = int(random >> 8) % 12; length > 0; length--)
            text += char((random = random * 1664525 + 1013904223) >> 24);
        // Moves on even if the text was empty. Otherwise the same length of 0 would be drawn in
        // all later rounds.
        random = random * 1664525 + 1013904223;
        mRoot->removeAllChildren();
        mRoot->addChild(new cLabel(cLocalizedString(text.c_str(), FromFLOC), mFont.get()));
        mRoot->addChild(new cMultiLabel(cLocalizedString(text.c_str(), FromFLOC), 25.0f, mFont.get()));
        mGui.draw();
        // bgfx gathers draw calls until frame() hands them over, so this is done now and then.
        if (i % 64 == 0)
            bgfx::frame();
        mGui.update(0.0f);
    }
}

TEST_F(TextTest, AFixedFontFindsItsGlyphsInThePicture)
{
    // Two rows of glyphs, 5 high: a red of 3 pixels, a green of 4; below them a blue one of 2.
    writePng("test_fonts/fixed.png", 12, 13, [](int x, int y) {
        if (y < 5 && x >= 1 && x < 4)
            return RED;
        if (y < 5 && x >= 6 && x < 10)
            return GREEN;
        if (y >= 6 && y < 11 && x >= 1 && x < 3)
            return BLUE;
        // White parts the glyphs from each other, so their widths can differ.
        return WHITE;
    });
    // Names the glyphs in the order of the picture, left to right and from the upper row down: the
    // space is 3 wide, a is 4 and b is 2.
    writeFile("test_fonts/fixed.fixfnt", " ab");
    const shared_ptr<cFont> font = mGui.load<cFont>(eGuiResourceType::Font, "test_fonts/fixed.FIXFNT");
    // A failed load still gives a font object, which can be asked whether it is loaded.
    EXPECT_FALSE(font->isLoaded()) << "files are found by their exact name";
    const shared_ptr<cFont> fixed = mGui.load<cFont>(eGuiResourceType::Font, "test_fonts/fixed.fixfnt");
    ASSERT_TRUE(dynamic_cast<cFixFont*>(fixed.get()));
    EXPECT_EQ(fixed->getHeight(), 5);
    // The question mark has no glyph and counts 3, as much as the space.
    EXPECT_EQ(fixed->getWidth(" ab?", 4), 3 + 4 + 2 + 3);
    EXPECT_EQ(fixed->getStringIndexAt(" ab", 3), 2u);

    writeFile("test_fonts/fixed.fixfnt", "ba");
    // Reloads into the font object already held: the first glyph, 3 wide, now belongs to b.
    mGui.reloadResource("test_fonts/fixed.fixfnt");
    EXPECT_TRUE(fixed->isLoaded());
    EXPECT_EQ(fixed->getWidth("b", 1), 3);
}

/// Stays the last test: the table is there for good, and whatever text comes later is looked up in it.
TEST(Localization, TextsComeFromTheLanguagesColumn)
{
    const cFileManager files;
    // The temporary stream closes at the end of the statement, so the file is complete before it
    // is read. The table holds a byte order mark, a row that ends early, escapes, a key that comes
    // twice and an empty cell.
    std::ofstream("texts.txt") << "\xef\xbb\xbfKEY\tEN\tDE\r\nPLAY\tPlay\tSpielen\r\nSTOP\tStop\r\n"
                                  "COIN\tCoin\tM\\xFCnze\\n\\x41\\t\r\nPLAY\ttwice\ttwice\r\nHINT\tHint\t\r\n";
    EXPECT_STREQ(localize("PLAY"), "PLAY") << "without a table";
    EXPECT_FALSE(isLocalized("PLAY"));

    initLocalization("texts.txt", "DE");
    bool missing = true;
    // The first of the two PLAY rows counts.
    EXPECT_STREQ(localize("PLAY", &missing), "Spielen");
    EXPECT_FALSE(missing);
    // This row ends before the DE column, which is not the same as the empty cell of HINT below.
    EXPECT_STREQ(localize("STOP"), "!!MISSING!!");
    // The escape \x with two digits becomes a byte and \n a line break, but \t leaves just the
    // letter t.
    EXPECT_STREQ(localize("COIN"), "M\xFCnze\nAt");
    EXPECT_STREQ(localize("HINT"), "") << "an empty cell";
    // A key without a row comes back between colons, so it stands out on the screen.
    EXPECT_STREQ(localize("FOO", &missing), "::FOO::");
    EXPECT_TRUE(missing);
    EXPECT_STREQ(localize(""), "");
    initLocalization("texts.txt", "FR");
    EXPECT_STREQ(localize("STOP"), "STOP") << "a language that the table lacks";
    EXPECT_STREQ(LocalizedStringPrintf("%d %s", 25, "coins").c_str(), "25 coins");
}

// GoogleTest runs the tests of a suite together, so this one still runs before the Localization
// test above it.
TEST_F(TextTest, AFontWithAbsurdMeasuresIsRefused)
{
    // The yoffset is the largest int, so adding the glyph's height to it would overflow. The other
    // measures are ordinary ones.
    writeFile("test_fonts/absurd.fnt",
              R"(<font><common lineHeight="20" base="6" pages="1" packed="0"/>
                 <pages><page id="0" file="page.png"/></pages><chars count="1">
                 <char id="65" x="0" y="0" width="8" height="16" yoffset="2147483647" xadvance="10"/></chars></font>)");
    cTextLine line;
    line.setFont("test_fonts/absurd.fnt");
    EXPECT_STREQ(line.getFontFilename(), "") << "the font of all widgets takes its place";
}
