/*
 * Keeps a GUI image as a bgfx texture. An image either owns a texture, made from a decoded file or
 * from raw pixels, or shows a rectangle of a source image and borrows that one's texture through
 * `getTexture`. Size and format must be set before `createTexture` or `upload` runs, because both
 * compute their byte count from them. A buffered image also keeps its pixels in memory, so that
 * they can be changed and the texture can be made again after the device is lost.
 */
#include "engine/gui/drawing/cImageBgfx.h"

#include "platform/image/image.h"

namespace Zelk
{

bool cImageBgfx::load(const void* data, uint32_t size)
{
    if (mLoaded)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Already loaded");
        return false;
    }
    const sDecodedImage image = decodeImage(data, size, 4);
    if (!image.pixels)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "Invalid or missing image file: %s", mName.c_str());
        return false;
    }
    return load(image.pixels.get(), uint32_t(image.width) * image.height * 4, image.width, image.height,
                eImageFormat::Rgba8);
}

bool cImageBgfx::load(const void* pixels, uint32_t size, int width, int height, eImageFormat::Enum format)
{
    if (mLoaded)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Already loaded");
        return false;
    }
    // Checked before a member changes, so an image that is refused here stays unloaded and can be
    // loaded again.
    const int largest = int(bgfx::getCaps()->limits.maxTextureSize);
    if (width > largest || height > largest)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "Unsupported texture size: %s", mName.c_str());
        return false;
    }
    mRectangle = {0, 0, width, height};
    mTextureWidth = width;
    mTextureHeight = height;
    mFormat = format;
    if (mBuffered)
    {
        const auto* bytes = static_cast<const uint8_t*>(pixels);
        // `pixels` must hold as many bytes as the size and format set above call for: 64 x 32 in
        // Rgba8 takes 8192.
        mBuffer.assign(bytes, bytes + getByteCount());
    }
    createTexture(pixels);
    mLoaded = true;
    return true;
}

bool cImageBgfx::load(cImage* source, const sGuiRectanglei& rectangle)
{
    if (mLoaded)
        return false;
    mSource = source;
    mTextureWidth = source->getTextureWidth();
    mTextureHeight = source->getTextureHeight();
    mRectangle = rectangle;
    // Scale and offset for each axis, as fractions of the whole texture: 64 pixels at x = 128 in a
    // texture 256 wide give 0.25 and 0.5.
    mTexcoords = {float(rectangle.width) / mTextureWidth, float(rectangle.x) / mTextureWidth,
                  float(rectangle.height) / mTextureHeight, float(rectangle.y) / mTextureHeight};
    mLoaded = true;
    return true;
}

bool cImageBgfx::unload()
{
    destroyTexture();
    mSource.reset();
    mTextureWidth = 0;
    mTextureHeight = 0;
    mRectangle = {};
    mTexcoords = {};
    // The filter and wrap settings are kept, and the next texture is made with them.
    mSamplerFlags = UINT32_MAX;
    mBuffered = false;
    mBuffer.clear();
    mFormat = eImageFormat::None;
    mLoaded = false;
    return true;
}

bool cImageBgfx::reuploadDeviceResources()
{
    // The texture belongs to the source, which has to restore it itself. `getTexture` then finds
    // the new one.
    if (mSource)
        return true;
    mTexture = BGFX_INVALID_HANDLE; // it went with the device: the number may be another texture's by now
    if (mBuffer.empty())
        return false;
    // The new texture is made with the current filter and wrap, so an override from `setFilter` is
    // no longer needed.
    mSamplerFlags = UINT32_MAX;
    createTexture(mBuffer.data());
    return true;
}

void cImageBgfx::setFilter(eImageFilter::Enum min, eImageFilter::Enum mag)
{
    if (min == mMinFilter && mag == mMagFilter)
        return;
    mMinFilter = min;
    mMagFilter = mag;
    // The flags of a finished texture are fixed, so the new filter goes into an override. Without
    // a texture there is nothing to override: `createTexture` reads the filter itself.
    if (bgfx::isValid(getTexture()))
        mSamplerFlags = computeTextureFlags();
}

void cImageBgfx::setWrap(bool s, bool t)
{
    mWrapS = s;
    mWrapT = t;
}

void cImageBgfx::setBuffered(bool buffered)
{
    mBuffered = buffered;
    if (!buffered)
        mBuffer.clear();
}

void cImageBgfx::upload()
{
    // bgfx reads the memory later, so it gets a copy and the buffer may change right after this
    // call.
    if (!mBuffer.empty() && bgfx::isValid(mTexture))
        bgfx::updateTexture2D(mTexture, 0, 0, 0, 0, uint16_t(mTextureWidth), uint16_t(mTextureHeight),
                              bgfx::copy(mBuffer.data(), getByteCount()));
}

bgfx::TextureHandle cImageBgfx::getTexture() const
{
    // A source may itself be a part of another image, so this goes on until it reaches the one
    // that owns the texture.
    return mSource ? static_cast<cImageBgfx*>(mSource.get())->getTexture() : mTexture;
}

void cImageBgfx::createTexture(const void* pixels)
{
    if (mFormat == eImageFormat::None)
        return;
    const auto format = mFormat == eImageFormat::Rgba8 ? bgfx::TextureFormat::RGBA8 : bgfx::TextureFormat::R8;
    const bgfx::Memory* memory = bgfx::copy(pixels, getByteCount());
    const auto width = uint16_t(mTextureWidth);
    const auto height = uint16_t(mTextureHeight);
    if (!mBuffered)
    {
        mTexture = bgfx::createTexture2D(width, height, false, 1, format, computeTextureFlags(), memory);
        return;
    }
    // A texture that is made with its pixels can never be changed, and `upload` would do nothing.
    mTexture = bgfx::createTexture2D(width, height, false, 1, format, computeTextureFlags());
    bgfx::updateTexture2D(mTexture, 0, 0, 0, 0, width, height, memory);
}

void cImageBgfx::destroyTexture()
{
    if (bgfx::isValid(mTexture))
        bgfx::destroy(mTexture);
    mTexture = BGFX_INVALID_HANDLE;
}

uint32_t cImageBgfx::computeTextureFlags() const
{
    uint32_t flags = BGFX_SAMPLER_MIP_POINT;
    flags |= mMagFilter == eImageFilter::Nearest ? BGFX_SAMPLER_MAG_POINT : 0;
    flags |= mMinFilter == eImageFilter::Nearest ? BGFX_SAMPLER_MIN_POINT : 0;
    flags |= mWrapS ? 0 : BGFX_SAMPLER_U_CLAMP;
    flags |= mWrapT ? 0 : BGFX_SAMPLER_V_CLAMP;
    return flags;
}

uint32_t cImageBgfx::getByteCount() const
{
    return uint32_t(mTextureWidth) * uint32_t(mTextureHeight) * (mFormat == eImageFormat::Rgba8 ? 4 : 1);
}

} // namespace Zelk
