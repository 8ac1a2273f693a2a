#pragma once

#include "engine/gui/widgets/cImageWidget.h"

namespace Zelk
{

/// Shows one tile of an image that is cut into tiles of the widget's size. Takes no input.
class cAnimSprite : public cImageWidget
{
    CLASS_DECL2(cAnimSprite, "cWidget")

public:
    cAnimSprite();
    explicit cAnimSprite(const char* imageFile); // the whole image is the only tile
    cAnimSprite(const char* imageFile, const sGuiVec2& tileSize);
    cAnimSprite(cImage* image, const sGuiVec2& tileSize);

    void setTileIndex(const sGuiVec2& index); // column and row; both wrap around
    sGuiVec2 getTileIndex() const { return mTileIndex; }
    void setTileIndexInt(int index); // counted row by row
    void setTileIndexScalar(float index) { setTileIndexInt(int(index)); }
    float getTileIndexScalar() const;
    void setUVOffset(const sGuiVec2& pixels) { mUVOffset = pixels; }
    sGuiVec2 getUVOffset() const { return mUVOffset; }
    void setUVScale(const sGuiVec2& scale) { mUVScale = scale; }

    void draw(cGuiRenderer* renderer) override;

private:
    sGuiVec2 getTileCount() const; // whole numbers, 0 for an image smaller than half a tile

    sGuiVec2 mTileIndex; // whole numbers
    sGuiVec2 mUVOffset;  // pixels of the image
    sGuiVec2 mUVScale = {1.0f, 1.0f};
};

} // namespace Zelk
