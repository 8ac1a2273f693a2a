#pragma once

#include "h3d-bgfx/hbResource.h"

#include <bgfx/bgfx.h>

#include <cstdint>
#include <string>
#include <vector>

namespace h3dBgfx
{

/// A texture on the GPU: from a compressed container (DDS, KTX, PVR3), from an ordinary picture, or made by the host,
/// which may write into it at any time. A texture without content shows a default colour.
class TextureResource final : public Resource
{
public:
    enum eKind
    {
        Texture2D,
        Texture3D,
        TextureCube,
    };

    TextureResource(const std::string& name, uint32_t flags);
    TextureResource(const std::string& name, int width, int height, int depth, bgfx::TextureFormat::Enum format,
                    uint32_t flags, const void* data = nullptr);
    ~TextureResource() override { TextureResource::release(); }

    static void initializationFunc(); // the default textures; again after every graphics reset
    static void releaseFunc();
    static uint32_t getMemoryUsage(); // bytes of all textures

    void initDefault() override;
    void release() override;
    bool load(const char* data, int size) override;
    /// A texture without a file is left out; one with a broken file shows the default colour, which is noticed.
    bool isShown() const { return isLoaded() || _wasRefused; }

    /// Makes a black texture, or one with the given pixels: every face with all its mip levels, largest first. Render
    /// targets are always RGBA8.
    bool load(int width, int height, int depth, bgfx::TextureFormat::Enum format, uint32_t flags,
              const void* data = nullptr);

    /// What came from a file waits for it again. What the host has made is there again, but black.
    void reset(bool before) override;

    int getElemCount(int elem) override;
    int getParamI(int param, int index) override;

    /// Gives a block to write an image into; unmapping shows it, and makes the smaller mip levels anew. Not for
    /// textures from containers.
    void* mapStream(int stream, int index, bool read, bool write) override;
    void unmapStream() override;

    /// Starts reading a level of a 32-bit texture; the destination is filled two frames later.
    bool read(int mip, int* width, int* height, int* components, void* destination, int size);

    bgfx::TextureHandle getTexObject() const;             // the default colour when it is not loaded
    bgfx::TextureHandle getTexObjectLOD(int level) const; // with that many top mip levels missing
    bool isFlat() const { return _kind == Texture2D; }
    int getWidth() const { return _width; }
    int getHeight() const { return _height; }

private:
    bool raiseError(const std::string& message);
    bool loadContainer(const char* data, int size);
    bool loadImage(const char* data, int size);
    bool createTexture(int width, int height, int depth, bgfx::TextureFormat::Enum format, bool mipmaps,
                       uint64_t flags = BGFX_TEXTURE_NONE); // without content
    void updateImage(int face, int mip, const uint8_t* pixels);
    void updateMips(int face, const uint8_t* pixels); // from the top level, where the format allows it
    int getImageSize(int mip) const;                  // bytes
    int getFaceCount() const { return _kind == TextureCube ? 6 : 1; }

    eKind _kind = Texture2D;
    bgfx::TextureFormat::Enum _format = bgfx::TextureFormat::RGBA8;
    int _width = 0;
    int _height = 0;
    int _depth = 0;
    int _mipCount = 1;
    bgfx::TextureHandle _texObject = BGFX_INVALID_HANDLE; // none without content
    std::vector<bgfx::TextureHandle> _lodObjects;         // the same with one, two, three... top mip levels missing
    uint32_t _memorySize = 0;                             // bytes
    bool _isHostMade = false;                             // there is no file
    bool _isWritable = false;                             // not so what came from a container
    bool _wasRefused = false;                             // its file was broken

    std::vector<uint8_t> _mapped; // the image that the host is writing
    int _mappedImage = -1;
};

} // namespace h3dBgfx
