#pragma once

#include "engine/render/cRenderResource.h"

namespace Zelk
{

class cRenderResTexture : public cRenderResource
{
public:
    explicit cRenderResTexture(int handle = 0) : cRenderResource(handle) {}
    explicit cRenderResTexture(const std::string& name, int flags = 0)
        : cRenderResource(h3dBgfx::ResourceTypes::Texture, name, flags)
    {}
    /// A new one, black and transparent, with 4 bytes a pixel. Empty when the name is taken.
    cRenderResTexture(const std::string& name, int width, int height, int flags);

    // An image is a mip level, of a cube map those of one face after the other.

    int getWidth(int image) const;
    int getHeight(int image) const;

    /// Where to write all pixels of the image anew; what stood there can't be read. They show after `unmap`.
    void* mapImage(int image);
    void unmap();

    /// Reads back what was drawn into it. False when the pixels don't fit into `size` bytes.
    bool getRenderTargetData(int* width, int* height, int* components, void* destination, int size) const;
};

} // namespace Zelk
