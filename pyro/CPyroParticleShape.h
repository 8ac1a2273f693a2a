#pragma once

#include "pyro/CArchive.h"
#include "pyro/PyroGraphics.h"

#include <memory>
#include <vector>

namespace PyroParticles
{

/// The picture of a particle, as one or several frames. They lie side by side on one sheet, so that a whole layer of
/// particles is drawn at once. The sheet stays in memory for the next graphics device.
class CPyroParticleShape
{
public:
    struct CPyroParticleShapeFrame
    {
        float u0, v0, u1, v1; // its place on the sheet
    };

    void read(Engine::CArchive& file);
    int getId() const { return mId; }
    const std::vector<CPyroParticleShapeFrame>& getFrames() const { return mFrames; }

    void createTexture(PyroGraphics::IDevice& device);
    void invalidateTexture();
    void destroyTexture() { mTexture.reset(); }
    const PyroGraphics::ITexture* getTexture() const { return mTexture.get(); }

private:
    using tImageFile = std::span<const uint8_t>;
    bool decode(const std::vector<tImageFile>& images);
    bool decodeFrame(tImageFile image, int left, int top);

    int mId = 0;
    std::vector<CPyroParticleShapeFrame> mFrames;
    std::vector<uint8_t> mPixels; // red, green, blue, alpha
    int mWidth = 0, mHeight = 0;
    std::unique_ptr<PyroGraphics::ITexture> mTexture;
};

} // namespace PyroParticles
