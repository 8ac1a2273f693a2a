/*
 * Packs the frames of a particle's picture into one sheet and makes a texture of it when asked.
 * `read` collects the image files, `decode` lays out a grid with cells as big as the largest
 * frame, and `decodeFrame` fills one cell and notes its place. The pixels outlive the texture, so
 * `createTexture` works again after `destroyTexture`.
 */
#include "pyro/CPyroParticleShape.h"

#include "platform/image/image.h"

#include <algorithm>

namespace PyroParticles
{

constexpr int MAX_SHEET_SIZE = 4096; // every phone takes textures of this size

void CPyroParticleShape::read(Engine::CArchive& file)
{
    constexpr size_t SMALLEST_FRAME = 12;
    const bool countComesFirst = file.version < 0x28000;
    int count = countComesFirst ? file.readCount(SMALLEST_FRAME) : 0;
    file.readString(); // name
    mId = file.readInt();
    if (!countComesFirst)
    {
        const bool framesAreElsewhere = file.readInt() & 1;
        if (framesAreElsewhere)
            return file.reject();
        count = file.readCount(SMALLEST_FRAME);
    }

    std::vector<tImageFile> images;
    for (int i = 0; i < count; i++)
    {
        images.push_back(file.readBlob());
        file.skipValues(2);
    }
    file.skipValues(2);
    file.skipBytes(file.version >= 0x25000 ? 3 : 2);
    // Spans don't own their bytes, so the images are decoded before this method returns.
    if (file.isValid() && !decode(images))
        file.reject();
}

bool CPyroParticleShape::decode(const std::vector<tImageFile>& images)
{
    int frameWidth = 0, frameHeight = 0;
    for (const tImageFile& image : images)
    {
        const sImageInfo info = measureImage(image.data(), image.size());
        if (info.width == 0)
            return false;
        frameWidth = std::max(frameWidth, info.width);
        frameHeight = std::max(frameHeight, info.height);
    }

    // The smallest square grid that holds them: 5 images get 3 columns and 3 rows.
    int columns = 1;
    while (size_t(columns * columns) < images.size())
        columns++;
    // Dividing the limit avoids a product that could overflow. With 3 columns a frame may measure
    // 1365 pixels.
    if (frameWidth > MAX_SHEET_SIZE / columns || frameHeight > MAX_SHEET_SIZE / columns)
        return false;
    mWidth = columns * frameWidth;
    mHeight = columns * frameHeight;
    mPixels.resize(size_t(mWidth) * size_t(mHeight) * 4);

    // Cells fill row by row: with 3 columns, image 4 goes to column 1 of row 1.
    for (int i = 0; i < int(images.size()); i++)
        if (!decodeFrame(images[size_t(i)], i % columns * frameWidth, i / columns * frameHeight))
            return false;
    return true;
}

bool CPyroParticleShape::decodeFrame(tImageFile image, int left, int top)
{
    const auto [width, height, pixels, failure] = decodeImage(image.data(), image.size(), 4);
    if (!pixels)
        return false;
    // Row by row, because the sheet is wider than the frame. A frame smaller than its cell sits at
    // the top left.
    for (int row = 0; row < height; row++)
        std::copy_n(pixels.get() + row * width * 4, width * 4,
                    mPixels.data() + (size_t(top + row) * size_t(mWidth) + size_t(left)) * 4);

    constexpr float INSET = 0.5f; // smooth sampling must not reach into the neighbour
    // On a sheet 128 wide, a frame 64 wide at 64 reaches from 64.5 / 128 to 127.5 / 128.
    mFrames.push_back({(float(left) + INSET) / float(mWidth), (float(top) + INSET) / float(mHeight),
                       (float(left + width) - INSET) / float(mWidth), (float(top + height) - INSET) / float(mHeight)});
    return true;
}

void CPyroParticleShape::createTexture(PyroGraphics::IDevice& device)
{
    // Without frames the sheet has no size, and the texture stays null.
    if (!mFrames.empty())
        mTexture = device.CreateTexture(device.CreateBitmap(mPixels.data(), mWidth, mHeight));
}

void CPyroParticleShape::invalidateTexture()
{
    if (mTexture)
        mTexture->Invalidate();
}

} // namespace PyroParticles
