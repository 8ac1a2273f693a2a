#pragma once

#include "engine/gui/drawing/cImage.h"
#include "engine/gui/text/cFont.h"

namespace Zelk
{

/// Font of single bytes. Its ".fixfnt" file lists the characters; the ".png" beside it holds them in the same order, in
/// rows of equal height, with at least one pixel of the colour of its top-left corner around each.
class cFixFont : public cFont
{
public:
    explicit cFixFont(const char* name) : cFont(eGuiResourceType::FixedFont, name) {}

    bool load(const void* data, uint32_t size) override;
    bool unload() override;

    int getWidth(const char* text, uint32_t count) const override;
    int getWidth(char character) const;
    int getHeight() const override { return mHeight; }
    int getRowSpacing() const override { return 0; }
    void processString(const char* text, sGuiRenderQuad* quads, uint32_t count) const override;
    cImage* getImage() const override { return mImage.get(); }

private:
    bool loadImage();
    bool isSeparator(int x, int y) const; // so is everything beyond the image
    sGuiRectanglei scanForGlyph(char character, int x, int y) const;

    sGuiRectanglei mGlyphs[256]; // in the image, from its top; empty without a glyph
    int mHeight = 0;
    shared_ptr<cImage> mImage;
};

} // namespace Zelk
