/*
 * Creates textures and gives access to their sizes and pixels; without a handle the results are 0,
 * null or false.
 */
#include "engine/render/cRenderResTexture.h"

namespace Zelk
{

cRenderResTexture::cRenderResTexture(const std::string& name, int width, int height, int flags)
{
    constexpr int RGBA8 = 1;
    // A new texture arrives with a reference for its creator, which the base class's destructor
    // gives back, so none is added here.
    mHandle = h3dCreateTexture(name.c_str(), width, height, 1, RGBA8, flags, nullptr);
}

int cRenderResTexture::getWidth(int image) const
{
    return mHandle ? h3dGetResParamI(mHandle, H3DTexRes::ImageElem, image, H3DTexRes::ImgWidthI) : 0;
}

int cRenderResTexture::getHeight(int image) const
{
    return mHandle ? h3dGetResParamI(mHandle, H3DTexRes::ImageElem, image, H3DTexRes::ImgHeightI) : 0;
}

void* cRenderResTexture::mapImage(int image)
{
    return mHandle ? h3dMapResStream(mHandle, H3DTexRes::ImageElem, image, H3DTexRes::ImgPixelStream, false, true)
                   : nullptr;
}

void cRenderResTexture::unmap()
{
    if (mHandle)
        h3dUnmapResStream(mHandle);
}

bool cRenderResTexture::getRenderTargetData(int* width, int* height, int* components, void* destination, int size) const
{
    return mHandle && h3dReadTexture(mHandle, 0, width, height, components, destination, size);
}

} // namespace Zelk
