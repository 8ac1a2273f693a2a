#pragma once

#include <cstdint>
#include <memory>

/// What the kit draws with. The host implements it for its graphics device.

namespace PyroParticles::PyroGraphics
{

struct CVertex
{
    float x, y, z, w;
    uint32_t color; // red in the low byte, alpha in the high one
    float u, v;
};
static_assert(sizeof(CVertex) == 28); // as the graphics device reads it

/// A picture in memory that belongs to somebody else: red, green, blue, alpha, the top row first.
struct CBitmap
{
    const uint8_t* pixels = nullptr;
    int width = 0;
    int height = 0;
};

class ITexture
{
public:
    virtual ~ITexture() = default; // gives it back to the graphics device
    virtual void Invalidate() = 0; // the graphics device was lost, and the texture with it
};

/// Vertices for the next draws, four a quad: counter-clockwise as they are seen.
class IVertexBuffer2
{
public:
    virtual ~IVertexBuffer2() = default;
    virtual void CopyBufferSubData(const CVertex* vertices, int count) = 0;
};

enum eBlendFactor
{
    Zero = 0,
    One = 1,
    DestinationColor = 2,
    SourceAlpha = 4,
    InverseSourceAlpha = 5,
};

class IDevice
{
public:
    virtual ~IDevice() = default;
    virtual CBitmap CreateBitmap(const uint8_t* pixels, int width, int height) = 0;
    virtual std::unique_ptr<ITexture> CreateTexture(const CBitmap& bitmap) = 0;
    virtual IVertexBuffer2* CreateVertexBuffer2() = 0;          // the device keeps it
    virtual void SetBlendFunc(int source, int destination) = 0; // eBlendFactor
    virtual void SetTexture(const ITexture* texture) = 0;       // for one draw
    virtual void RenderQuads2(const IVertexBuffer2& buffer, int quadCount) = 0;
};

} // namespace PyroParticles::PyroGraphics
