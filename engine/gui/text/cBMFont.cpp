/*
 * Reads an XML font description into glyph and kerning tables and a page image, and turns text
 * into quads on that page. A `font` document goes through loadFont, which first asks the GUI
 * manager for the companion font; a `font_extra` document goes through loadExtra and becomes a
 * cBMFont of its own, which mergeExtra then copies into the main one. Once loaded, the tables are
 * only read until unload empties them. getWidth and processString advance by the same rule,
 * kerning plus advance, so measured and drawn widths agree.
 */
#include "engine/gui/text/cBMFont.h"

#include "engine/gui/cGuiManager.h"
#include "engine/gui/drawing/cGuiRenderer.h"
#include "engine/gui/text/utf8.h"
#include "engine/io/cFileManager.h"

#include <pugixml.hpp>

namespace Zelk
{

/// Measures are added up as plain integers, which only those of a real font can bear.
static bool hasAbsurdMeasure(const pugi::xml_node& node)
{
    constexpr int LARGEST = 32767; // pixels
    static constexpr const char* MEASURES[] = {"lineHeight", "base",    "rowSpacing", "extraSpacingX",
                                               "x",          "y",       "width",      "height",
                                               "xoffset",    "yoffset", "xadvance",   "amount"};
    return std::ranges::any_of(MEASURES, [&](const char* name) {
        // An attribute that a node lacks reads as 0 and passes, so the same list can be tried on
        // nodes of every kind.
        const int value = node.attribute(name).as_int();
        return value < -LARGEST || value > LARGEST;
    });
}

// A second load without unload in between is refused. A missing image is no failure here: the font
// counts as loaded, and processString then gives empty quads.
bool cBMFont::load(const void* data, uint32_t size)
{
    if (mLoaded)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "resoure already loaded");
        return false;
    }
    pugi::xml_document document;
    // find_node walks the whole tree, so one absurd measure anywhere rejects the document before a
    // table is touched.
    if (!document.load_buffer(data, size) || !document.first_child() || document.find_node(hasAbsurdMeasure))
    {
        cLogger::logInternal(eLogSeverity::AssetError, "canot parse %s (not a valid xml)", mName.c_str());
        return false;
    }
    if (const pugi::xml_node font = document.child("font"))
        loadFont(font);
    else
        loadExtra(document.child("font_extra"));
    mLoaded = true;
    return true;
}

void cBMFont::loadFont(const pugi::xml_node& font)
{
    // The companion comes first because loadImage has to know whether the page's pixels will be
    // needed in memory for merging.
    const shared_ptr<cBMFont> extra =
        cSingleton<cGuiManager>::mSingleton->load<cBMFont>(eGuiResourceType::BitmapFont, (mName + "x").c_str(), false);
    const bool hasExtra = extra && extra->mImage && extra->mImage->getHeight() > 0 && !extra->mGlyphs.empty();

    const pugi::xml_node common = font.child("common");
    mLineHeight = common.attribute("lineHeight").as_int();
    mBase = common.attribute("base").as_int();
    if (common.attribute("pages").as_int() != 1 && common.attribute("packed").as_int() != 0)
        cLogger::logInternal(eLogSeverity::CodeError, "Unsupported BMFont");

    loadImage(font.child("pages").child("page").attribute("file").value(), hasExtra);
    // mLineHeight must have been read by now, since glyph positions are converted with it.
    loadGlyphs(font.child("chars"), mLineHeight);
    for (const pugi::xml_node& kerning : font.child("kernings").children("kerning"))
    {
        const int first = kerning.attribute("first").as_int();
        // The cast keeps the second code point out of the key's high half. The pair 65, 86 gets
        // the key 65 * 65536 + 86 = 4259926. Of duplicate pairs the first one stays, as emplace
        // does not overwrite.
        const auto second = uint16_t(kerning.attribute("second").as_int());
        if (first >= 0 && first <= 0xffff)
            mKernings.emplace(uint32_t(first) << 16 | second, kerning.attribute("amount").as_int());
    }
    if (hasExtra)
        mergeExtra(*extra);
}

void cBMFont::loadExtra(const pugi::xml_node& extra)
{
    mExtraSpacingX = extra.attribute("extraSpacingX").as_int();
    mRowSpacing = extra.child("common").attribute("rowSpacing").as_int();
    // Buffered in any case, as mergePixels copies out of this image's memory.
    loadImage(extra.child("image").attribute("file").value(), true);
    loadGlyphs(extra.child("chars"), 0); // these are measured from the line's bottom
    if (!mImage)
        return;
    for (const auto& [codepoint, glyph] : mGlyphs)
    {
        const sGuiRectanglei& r = glyph.rectangle;
        // This only logs; the glyph stays in the table.
        if (r.x + r.width > mImage->getWidth() || r.y + r.height > mImage->getHeight())
            cLogger::logInternal(eLogSeverity::CodeError, "Character(%u) has out of bounds rectangle in %s", codepoint,
                                 mName.c_str());
    }
}

// Turns the distance from the line's top into one from its bottom. With a top of 32, a glyph 20
// high and a yoffset of 6, the bottom is 32 - 20 - 6 = 6. With a top of 0, the same glyph needs a
// yoffset of -26 to get there.
void cBMFont::loadGlyphs(const pugi::xml_node& chars, int top)
{
    for (const pugi::xml_node& node : chars.children("char"))
    {
        const auto get = [&node](const char* attribute) { return node.attribute(attribute).as_int(); };
        const int id = get("id");
        if (id > 0xffff)
            cLogger::logInternal(eLogSeverity::AssetError, "Invalid char id:%d in %s", id, mName.c_str());
        if (id < 0 || id > 0xffff)
            continue;
        const sGuiRectanglei rectangle = {get("x"), get("y"), get("width"), get("height")};
        // When an id comes twice, the later entry wins.
        mGlyphs[uint32_t(id)] = {rectangle, get("xoffset"), top - rectangle.height - get("yoffset"), get("xadvance")};
    }
}

/// The file lies beside the font's. Another font or an atlas may have brought the image already.
void cBMFont::loadImage(const char* file, bool buffered)
{
    cGuiManager& gui = *cSingleton<cGuiManager>::mSingleton;
    std::string path;
    cFileManager::splitPath(mName, &path, nullptr);
    mImage = gui.findOrAddImage((path + "/" + file).c_str());
    // An image that is loaded already stays as it is, so `buffered` has no effect on it.
    if (!mImage || mImage->isLoaded())
        return;
    mImage->setBuffered(buffered);
    gui.loadResource(mImage.get());
}

void cBMFont::mergeExtra(const cBMFont& extra)
{
    // Where the companion's top-left corner lands in the page. A page of 512 by 512 and a
    // companion of 128 by 64 give 384 and 448, so a glyph at 10, 5 moves to 394, 453. Without a
    // page, or with one that is too small, the font stays as it was.
    const int freeX = mImage ? mImage->getWidth() - extra.mImage->getWidth() : -1;
    const int freeY = mImage ? mImage->getHeight() - extra.mImage->getHeight() : -1;
    if (freeX < 0 || freeY < 0)
        return;
    mRowSpacing = extra.mRowSpacing;
    for (const auto& [codepoint, glyph] : extra.mGlyphs)
    {
        // A companion glyph replaces the page's own for the same code point. It is a copy, so the
        // companion's rectangle does not move.
        sGlyph& merged = mGlyphs[codepoint] = glyph;
        merged.rectangle.x += freeX;
        merged.rectangle.y += freeY;
    }
    // This runs after the glyphs are joined, so that old and new ones alike get the extra spacing
    // exactly once.
    for (auto& [codepoint, glyph] : mGlyphs)
        glyph.advance += extra.mExtraSpacingX;
    mergePixels(*extra.mImage);
}

void cBMFont::mergePixels(const cImage& extra)
{
    if (extra.getSource() != mImage->getSource())
        cLogger::logInternal(eLogSeverity::CodeError, "Both image must have the same atlas if any");
    if (extra.getSource() || mImage->getSource()) // the atlas has put the pixels there already
        return;
    if (!extra.getBuffer() || !mImage->getBuffer())
        return;
    const int width = mImage->getWidth();
    const int left = width - extra.getWidth();
    const int top = mImage->getHeight() - extra.getHeight();
    const size_t rowBytes = size_t(extra.getWidth()) * 4;
    // The images differ in width, so each row is copied by itself, at four bytes a pixel. In the
    // example of 512 and 128 by 64, the first row goes to byte (448 * 512 + 384) * 4 = 919040.
    for (int row = 0; row < extra.getHeight(); row++)
        std::memcpy(mImage->getBuffer() + (size_t(top + row) * width + left) * 4, extra.getBuffer() + row * rowBytes,
                    rowBytes);
    mImage->upload();
}

// Gives up only this font's hold on the image, which others may share. Clearing mLoaded lets load
// run again.
bool cBMFont::unload()
{
    mLineHeight = mBase = mExtraSpacingX = mRowSpacing = 0;
    mGlyphs.clear();
    mKernings.clear();
    mImage.reset();
    mLoaded = false;
    return true;
}

// The pointer leads into mGlyphs and is valid until unload.
const cBMFont::sGlyph* cBMFont::findGlyph(uint32_t codepoint) const
{
    const auto found = mGlyphs.find(codepoint);
    return found == mGlyphs.end() ? nullptr : &found->second;
}

int cBMFont::getWidth(uint32_t codepoint) const
{
    const sGlyph* glyph = findGlyph(codepoint);
    return glyph ? glyph->advance : mBase;
}

int cBMFont::getKerning(uint32_t first, uint32_t second) const
{
    // Larger code points do not fit the key's halves. This also covers UINT32_MAX, which callers
    // pass as the previous character at the start of a text.
    if (first > 0xffff || second > 0xffff)
        return 0;
    const auto found = mKernings.find(first << 16 | second);
    return found == mKernings.end() ? 0 : found->second;
}

int cBMFont::getWidth(const char* text, uint32_t count) const
{
    int width = 0;
    uint32_t previous = UINT32_MAX;
    // `count` goes down by one for each code point, however many bytes it has, and the terminating
    // zero ends the text early.
    for (uint32_t codepoint; count > 0 && *text; count--, previous = codepoint)
    {
        text = utf8Codepoint(text, codepoint);
        width += getKerning(previous, codepoint) + getWidth(codepoint);
    }
    return width;
}

void cBMFont::processString(const char* text, sGuiRenderQuad* quads, uint32_t count) const
{
    sGuiRenderQuad* quad = quads;
    if (mImage && mImage->isLoaded())
    {
        const auto pageWidth = float(mImage->getWidth());
        const auto pageHeight = float(mImage->getHeight());
        int pen = 0;
        uint32_t previous = UINT32_MAX;
        for (uint32_t codepoint; *text; previous = codepoint)
        {
            text = utf8Codepoint(text, codepoint);
            pen += getKerning(previous, codepoint);
            *quad = {};
            const sGlyph* glyph = findGlyph(codepoint);
            if (glyph)
            {
                const auto [x, y, width, height] = glyph->rectangle;
                const int left = pen + glyph->xOffset;
                *quad = {float(left),
                         float(glyph->bottom),
                         float(x) / pageWidth,
                         float(y) / pageHeight,
                         float(left + width),
                         float(glyph->bottom + height),
                         float(x + width) / pageWidth,
                         float(y + height) / pageHeight};
            }
            // A character without a glyph keeps its empty quad, yet the pen moves on by mBase.
            quad++;
            pen += glyph ? glyph->advance : mBase;
        }
    }
    // Code points of several bytes leave quads over: a two-byte letter and "!" have a count of 3
    // but fill two. Without a loaded image all of them are emptied here.
    while (quad < quads + count)
        *quad++ = {};
}

} // namespace Zelk
