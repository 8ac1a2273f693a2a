/*
 * Finds glyphs by scanning an image whose top-left pixel gives the separator colour. load first
 * has loadImage measure the common height, which scanForGlyph needs to step from row to row, and
 * then assigns the glyphs it meets to the bytes of the description in order. The scan reads pixels
 * from memory, so the image must be buffered. Measuring and drawing afterwards just look up
 * mGlyphs by byte.
 */
#include "engine/gui/text/cFixFont.h"

#include "engine/gui/cGuiManager.h"
#include "engine/gui/drawing/cGuiRenderer.h"
#include "engine/io/cFileManager.h"

namespace Zelk
{

bool cFixFont::load(const void* data, uint32_t size)
{
    if (mLoaded)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "resoure already loaded");
        return false;
    }
    if (!loadImage())
    {
        cLogger::logInternal(eLogSeverity::AssetError, "fixfont, invalid image:%s", mName.c_str());
        return false;
    }
    std::ranges::fill(mGlyphs, sGuiRectanglei());
    sGuiRectanglei glyph;
    // Each byte uses up one glyph, line breaks included, and a byte listed twice keeps the later
    // one. The search goes on from the separator after the last glyph: one at 1 with a width of 5
    // ends at 6, and the next can start at 7.
    for (const char character : std::string_view(static_cast<const char*>(data), size))
    {
        glyph = scanForGlyph(character, glyph.x + glyph.width, glyph.y);
        mGlyphs[uint8_t(character)] = glyph;
    }
    mLoaded = true;
    return true;
}

/// Finds the image and measures its first glyph, which gives the height of all. False when there is none.
bool cFixFont::loadImage()
{
    if (!mImage)
    {
        cGuiManager& gui = *cSingleton<cGuiManager>::mSingleton;
        std::string directory;
        std::string name;
        cFileManager::splitPath(mName, &directory, &name, nullptr);
        mImage = gui.findOrAddImage((directory + "/" + name + ".png").c_str());
        if (mImage && !mImage->isLoaded())
        {
            mImage->setBuffered(true);
            gui.loadResource(mImage.get());
            // Nearest filtering keeps the separator colour from blending into the glyphs' edges.
            mImage->setFilter(eImageFilter::Nearest, eImageFilter::Nearest);
        }
    }
    // An image that was loaded elsewhere without keeping its pixels fails here, too.
    if (!mImage || !mImage->getBuffer())
        return false;

    // Walks along the top row to the first glyph, then down that glyph's left column. Both loops
    // end at the image's edge, as isSeparator is true beyond it; an image of one colour gives a
    // height of 0.
    int left = 0;
    while (left < mImage->getWidth() && isSeparator(left, 0))
        left++;
    mHeight = 0;
    while (!isSeparator(left, mHeight))
        mHeight++;
    return mHeight > 0;
}

bool cFixFont::isSeparator(int x, int y) const
{
    const int width = mImage->getWidth();
    if (x >= width || y >= mImage->getHeight())
        return true;
    const uint8_t* pixels = mImage->getBuffer();
    // All four bytes count, so a pixel that differs only in alpha belongs to a glyph.
    return std::memcmp(pixels, pixels + (size_t(y) * width + x) * 4, 4) == 0;
}

/// The next glyph to the right of a place, else in the rows below.
sGuiRectanglei cFixFont::scanForGlyph(char character, int x, int y) const
{
    const auto reportEnd = [&] {
        cLogger::logInternal(eLogSeverity::AssetError, "Image %s with font is corrupt near character %c", mName.c_str(),
                             character);
    };
    do
    {
        if (++x < mImage->getWidth())
            continue;
        x = 0;
        // Rows start mHeight + 1 apart: with a height of 8, at 0, 9 and 18.
        y += mHeight + 1;
        if (y >= mImage->getHeight())
        {
            reportEnd();
            return {0, mImage->getHeight(), 0, 0}; // nor is there anything for those that follow
        }
    } while (isSeparator(x, y));

    // Only the glyph's top row is looked at, so a separator-coloured pixel there ends the glyph.
    int width = 1;
    while (!isSeparator(x + width, y))
        width++;
    // A glyph that touches the right edge has no separator after it. It is reported but still
    // used.
    if (x + width == mImage->getWidth())
        reportEnd();
    return {x, y, width, mHeight};
}

bool cFixFont::unload()
{
    if (mImage)
        mImage->unload();
    mImage.reset();
    mLoaded = false;
    return true;
}

// A byte without a glyph is as wide as the space, or 0 when there is no glyph for that either.
int cFixFont::getWidth(char character) const
{
    const int width = mGlyphs[uint8_t(character)].width;
    return width > 0 ? width : mGlyphs[uint8_t(' ')].width;
}

int cFixFont::getWidth(const char* text, uint32_t count) const
{
    int width = 0;
    // `count` is in bytes and a zero does not end the text, so that many must be readable.
    for (const char character : std::string_view(text, count))
        width += getWidth(character);
    return width;
}

void cFixFont::processString(const char* text, sGuiRenderQuad* quads, uint32_t count) const
{
    if (!mImage)
        return;
    const auto imageWidth = float(mImage->getWidth());
    const auto imageHeight = float(mImage->getHeight());
    int pen = 0;
    for (uint32_t i = 0; i < count; i++)
    {
        const auto [x, y, width, height] = mGlyphs[uint8_t(text[i])];
        quads[i] = {float(pen),         0.0f,          float(x) / imageWidth,         float(y) / imageHeight,
                    float(pen + width), float(height), float(x + width) / imageWidth, float(y + height) / imageHeight};
        pen += getWidth(text[i]);
    }
}

} // namespace Zelk
