#pragma once

#include "engine/gui/drawing/cGuiResource.h"
#include "engine/gui/guimath.h"

namespace Zelk
{

namespace eImageFilter
{
enum Enum
{
    Nearest = 0,
    Linear = 1,
};
}

namespace eImageFormat
{
enum Enum
{
    None = 0, // one byte a pixel, in memory only
    Rgba8 = 1,
    R8 = 2,
};
}

/// Maps an image's own texture coordinates, 0 to 1, onto its place in the texture.
struct sTexcoordTransform
{
    float sScale = 1.0f, sOffset = 0.0f;
    float tScale = 1.0f, tOffset = 0.0f;
};

/// A picture: a texture of its own, or a rectangle of another image's texture.
class cImage : public cGuiResource
{
public:
    using cGuiResource::load;

    /// A texture of its own from pixels, the top row first.
    virtual bool load(const void* pixels, uint32_t size, int width, int height, eImageFormat::Enum format) = 0;

    /// A part of another image, which must be loaded and stays so.
    virtual bool load(cImage* source, const sGuiRectanglei& rectangle) = 0;

    virtual void setFilter(eImageFilter::Enum min, eImageFilter::Enum mag) = 0;

    /// Repeats the picture beyond its edges. Shows when the texture is next made.
    virtual void setWrap(bool s, bool t) = 0;

    /// Whether the next load keeps its pixels in memory, too. They outlive a lost graphics device.
    virtual void setBuffered(bool buffered) = 0;
    virtual uint8_t* getBuffer() const = 0; // null without such a copy
    virtual void upload() = 0;              // shows what was changed in it

    /// What images made from now on begin with.
    static void setDefaultFilter(eImageFilter::Enum min, eImageFilter::Enum mag);

    int getWidth() const { return mRectangle.width; }
    int getHeight() const { return mRectangle.height; }
    const sGuiRectanglei& getRectangle() const { return mRectangle; }
    const sTexcoordTransform& getTexcoordTransform() const { return mTexcoords; }
    int getTextureWidth() const { return mTextureWidth; }
    int getTextureHeight() const { return mTextureHeight; }
    eImageFormat::Enum getFormat() const { return mFormat; }
    cImage* getSource() const { return mSource.get(); } // the image whose texture this one shares, or null

protected:
    explicit cImage(const char* name) : cGuiResource(eGuiResourceType::Image, name) {}

    int mTextureWidth = 0; // pixels, of the whole texture
    int mTextureHeight = 0;
    shared_ptr<cImage> mSource;
    sGuiRectanglei mRectangle; // in the texture
    sTexcoordTransform mTexcoords;
    eImageFilter::Enum mMinFilter = msDefaultMinFilter;
    eImageFilter::Enum mMagFilter = msDefaultMagFilter;
    bool mWrapS = false;
    bool mWrapT = false;
    bool mBuffered = false;
    eImageFormat::Enum mFormat = eImageFormat::None;

private:
    static inline eImageFilter::Enum msDefaultMinFilter = eImageFilter::Linear;
    static inline eImageFilter::Enum msDefaultMagFilter = eImageFilter::Linear;
};

inline void cImage::setDefaultFilter(eImageFilter::Enum min, eImageFilter::Enum mag)
{
    msDefaultMinFilter = min;
    msDefaultMagFilter = mag;
}

} // namespace Zelk
