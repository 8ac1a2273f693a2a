/*
 * Draws one tile of an image as a quad of the widget's size. The content size is also the tile
 * size, so resizing the widget changes how the image is cut. The tile is kept as column and row,
 * and a running index is converted with the current number of columns.
 */
#include "engine/gui/widgets/cAnimSprite.h"

namespace Zelk
{

void cAnimSprite::registerClass()
{
    cClassInfo& info = addClass();
    info.property("ImageFilename", &cAnimSprite::getImageFilename, &cAnimSprite::setImageFilename)
        .addFlags(IMAGE_FILE_FLAG);
    info.property("TileIndex", &cAnimSprite::getTileIndex, &cAnimSprite::setTileIndex);
    info.property("TileIndexScalar", &cAnimSprite::getTileIndexScalar, &cAnimSprite::setTileIndexScalar);
    info.property("UVOffset", &cAnimSprite::getUVOffset, &cAnimSprite::setUVOffset);
}

cAnimSprite::cAnimSprite()
{
    setActive(false);
    // getTileCount divides by this size, so it does not start at 0.
    setContentSize({1.0f, 1.0f});
}

cAnimSprite::cAnimSprite(const char* imageFile) : cAnimSprite()
{
    setImage(imageFile);
    if (mImage && mImage->isLoaded())
        setContentSize(getImageSize());
}

cAnimSprite::cAnimSprite(const char* imageFile, const sGuiVec2& tileSize) : cAnimSprite()
{
    setImage(imageFile);
    setContentSize(tileSize);
}

cAnimSprite::cAnimSprite(cImage* image, const sGuiVec2& tileSize) : cAnimSprite()
{
    setImage(image);
    setContentSize(tileSize);
}

sGuiVec2 cAnimSprite::getTileCount() const
{
    const sGuiVec2 image = getImageSize();
    const sGuiVec2 tile = getContentSize();
    // Rounded to the nearest whole number: an image 127 wide still has 4 tiles of 32.
    return {std::floor(image.x / tile.x + 0.5f), std::floor(image.y / tile.y + 0.5f)};
}

void cAnimSprite::setTileIndex(const sGuiVec2& index)
{
    const sGuiVec2 count = getTileCount();
    // With 4 columns, 5.7 becomes column 1. The lower limit of 1 keeps fmod from dividing by 0.
    mTileIndex = {std::fmod(std::floor(index.x), std::max(count.x, 1.0f)),
                  std::fmod(std::floor(index.y), std::max(count.y, 1.0f))};
}

void cAnimSprite::setTileIndexInt(int index)
{
    const int columns = int(getTileCount().x);
    // With 4 columns, index 6 is column 2 in row 1, and getTileIndexScalar turns it back into 2 +
    // 1 * 4 = 6.
    mTileIndex = columns < 1 ? sGuiVec2() : sGuiVec2{float(index % columns), float(index / columns)};
}

float cAnimSprite::getTileIndexScalar() const
{
    return mTileIndex.x + mTileIndex.y * getTileCount().x;
}

void cAnimSprite::draw(cGuiRenderer* renderer)
{
    if (!mImage)
        return;
    const sGuiVec2 image = getImageSize();
    const sGuiVec2 tile = getContentSize();
    // Computed in pixels and divided by the image size below: column 2 of 32-pixel tiles in an
    // image 128 wide runs from 0.5 to 0.75.
    const sGuiVec2 from = (tile * mTileIndex + mUVOffset) * mUVScale;
    const sGuiVec2 to = (tile * mTileIndex + mUVOffset + tile) * mUVScale;
    const sGuiRenderQuad quad = {0.0f,   0.0f,   from.x / image.x, from.y / image.y,
                                 tile.x, tile.y, to.x / image.x,   to.y / image.y};
    renderer->draw(&quad, 1, mImage.get(), getColor(), getOpacity(), _getMaterialToUse());
}

} // namespace Zelk
