#pragma once

#include "engine/gui/drawing/cImage.h"
#include "engine/gui/text/cFont.h"

#include <unordered_map>
#include <vector>

namespace pugi
{
class xml_node;
}

namespace Zelk
{

/// Font from an XML description with one page image. Reads UTF-8.
///
/// Beside "name.fnt" there may lie "name.fntx" with further glyphs, such as icons. Their image is copied into the
/// bottom-right corner of the page, which must be free.
class cBMFont : public cFont
{
public:
    explicit cBMFont(const char* name) : cFont(eGuiResourceType::BitmapFont, name) {}

    bool load(const void* data, uint32_t size) override;
    bool unload() override;

    int getWidth(const char* text, uint32_t count) const override;
    int getWidth(uint32_t codepoint) const;
    int getKerning(uint32_t first, uint32_t second) const;
    int getHeight() const override { return mLineHeight; }
    int getRowSpacing() const override { return mRowSpacing; }
    void processString(const char* text, sGuiRenderQuad* quads, uint32_t count) const override;
    cImage* getImage() const override { return mImage.get(); }

private:
    struct sGlyph
    {
        sGuiRectanglei rectangle; // in the page, from its top
        int xOffset;
        int bottom; // of the glyph, above the line's
        int advance;
    };

    void loadFont(const pugi::xml_node& font);
    void loadExtra(const pugi::xml_node& extra);
    void loadGlyphs(const pugi::xml_node& chars, int top);
    void loadImage(const char* file, bool buffered);
    void mergeExtra(const cBMFont& extra);
    void mergePixels(const cImage& extra);
    const sGlyph* findGlyph(uint32_t codepoint) const;

    int mLineHeight = 0;
    int mBase = 0; // also the advance of characters without a glyph
    int mExtraSpacingX = 0;
    int mRowSpacing = 0;
    std::unordered_map<uint32_t, sGlyph> mGlyphs; // by code point
    std::unordered_map<uint32_t, int> mKernings;  // by the first code point in the high half, the second in the low one
    shared_ptr<cImage> mImage;
};

} // namespace Zelk
