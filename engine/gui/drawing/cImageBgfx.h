#pragma once

#include "engine/gui/drawing/cImage.h"

#include <bgfx/bgfx.h>

#include <vector>

namespace Zelk
{

/// Image on the graphics device.
class cImageBgfx : public cImage
{
public:
    explicit cImageBgfx(const char* name) : cImage(name) {}
    ~cImageBgfx() override { destroyTexture(); }

    bool load(const void* data, uint32_t size) override; // a PNG, JPEG or TGA file
    bool load(const void* pixels, uint32_t size, int width, int height, eImageFormat::Enum format) override;
    bool load(cImage* source, const sGuiRectanglei& rectangle) override;
    bool unload() override;
    bool reuploadDeviceResources() override;

    void setFilter(eImageFilter::Enum min, eImageFilter::Enum mag) override;
    void setWrap(bool s, bool t) override;
    void setBuffered(bool buffered) override;
    uint8_t* getBuffer() const override { return mBuffer.empty() ? nullptr : const_cast<uint8_t*>(mBuffer.data()); }
    void upload() override;

    bgfx::TextureHandle getTexture() const; // invalid while there is nothing to show
    uint32_t getSamplerFlags() const { return mSamplerFlags; }

private:
    void createTexture(const void* pixels);
    void destroyTexture();
    uint32_t computeTextureFlags() const;
    uint32_t getByteCount() const;

    bgfx::TextureHandle mTexture = BGFX_INVALID_HANDLE; // own textures only
    uint32_t mSamplerFlags = UINT32_MAX;                // this value stands for the texture's own flags
    std::vector<uint8_t> mBuffer;                       // the pixels of a buffered image
};

} // namespace Zelk
