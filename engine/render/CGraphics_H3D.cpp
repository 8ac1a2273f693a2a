/*
 * Carries the particle kit's textures, vertices and draw calls over to bgfx. Blend mode and draw
 * parameters are kept in the device and applied to each draw, whereas a texture is bound at once
 * and lasts only until the next submit or discard. So the parameters, blend function and texture
 * have to be set before `RenderQuads2`, and the vertices copied in the same frame.
 */
#include "engine/render/CGraphics_H3D.h"

#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbRenderer.h"
#include "h3d-bgfx/hbTransientVertices.h"

namespace PyroParticles
{

// `bgfx::copy` takes the pixels along, so the bitmap may go right after. At four bytes a pixel, 64
// by 64 makes 16384 bytes.
CTexture_H3D::CTexture_H3D(const PyroGraphics::CBitmap& bitmap)
    : mHandle(bgfx::createTexture2D(uint16_t(bitmap.width), uint16_t(bitmap.height), false, 1,
                                    bgfx::TextureFormat::RGBA8, 0,
                                    bgfx::copy(bitmap.pixels, uint32_t(bitmap.width * bitmap.height * 4))))
{}

// An invalidated texture has nothing to destroy.
CTexture_H3D::~CTexture_H3D()
{
    if (bgfx::isValid(mHandle))
        bgfx::destroy(mHandle);
}

// 28 bytes a vertex: 16 for the position, 4 for the colour, 8 for the texture coordinates.
// `CopyBufferSubData` copies vertices unconverted, so this must match `CVertex`.
CVertexBuffer_H3D::CVertexBuffer_H3D()
{
    mLayout.begin()
        .add(bgfx::Attrib::Position, 4, bgfx::AttribType::Float)
        .add(bgfx::Attrib::Color0, 4, bgfx::AttribType::Uint8, true)
        .add(bgfx::Attrib::TexCoord0, 2, bgfx::AttribType::Float)
        .end();
}

void CVertexBuffer_H3D::CopyBufferSubData(const PyroGraphics::CVertex* vertices, int count)
{
    // On failure the buffer counts as empty and `RenderQuads2` skips the draw.
    mHasData = h3dBgfx::allocTransientVertices(mData, uint32_t(count), mLayout);
    if (mHasData)
        std::memcpy(mData.data, vertices, size_t(count) * sizeof(*vertices));
}

CGraphics_H3D::~CGraphics_H3D()
{
    bgfx::destroy(mSampler);
    bgfx::destroy(mFogMultiplier);
}

// Overwrites the handles without destroying them, so the old ones must be gone already.
void CGraphics_H3D::createUniforms()
{
    mSampler = bgfx::createUniform("particleMap", bgfx::UniformType::Sampler);
    mFogMultiplier = bgfx::createUniform("u_fogMultiplierPyro", bgfx::UniformType::Vec4);
}

PyroGraphics::CBitmap CGraphics_H3D::CreateBitmap(const uint8_t* pixels, int width, int height)
{
    return {pixels, width, height};
}

std::unique_ptr<PyroGraphics::ITexture> CGraphics_H3D::CreateTexture(const PyroGraphics::CBitmap& bitmap)
{
    return std::make_unique<CTexture_H3D>(bitmap);
}

// The device owns the buffer. The pointer stays good while the list grows, because the list holds
// pointers and not the buffers themselves.
PyroGraphics::IVertexBuffer2* CGraphics_H3D::CreateVertexBuffer2()
{
    mVertexBuffers.push_back(std::make_unique<CVertexBuffer_H3D>());
    return mVertexBuffers.back().get();
}

static uint64_t getBlendFactor(int factor)
{
    switch (factor)
    {
    case PyroGraphics::Zero: return BGFX_STATE_BLEND_ZERO;
    case PyroGraphics::One: return BGFX_STATE_BLEND_ONE;
    case PyroGraphics::DestinationColor: return BGFX_STATE_BLEND_DST_COLOR;
    case PyroGraphics::SourceAlpha: return BGFX_STATE_BLEND_SRC_ALPHA;
    case PyroGraphics::InverseSourceAlpha: return BGFX_STATE_BLEND_INV_SRC_ALPHA;
    }
    // An unknown factor is logged and drops its side of the blend.
    h3dBgfx::Modules::_engineLog->writeError("H3D_Pyro: unsupported blend function");
    return BGFX_STATE_BLEND_ZERO;
}

void CGraphics_H3D::SetBlendFunc(int source, int destination)
{
    // The picture's alpha belongs to the effects that come after it.
    mBlendState = BGFX_STATE_BLEND_FUNC_SEPARATE(getBlendFactor(source), getBlendFactor(destination),
                                                 BGFX_STATE_BLEND_ZERO, BGFX_STATE_BLEND_ONE);
    mIsAdditive = destination == PyroGraphics::One;
}

void CGraphics_H3D::SetTexture(const PyroGraphics::ITexture* texture)
{
    const auto* own = static_cast<const CTexture_H3D*>(texture);
    // Without a usable texture nothing is bound. The point filter affects magnification only.
    if (own && bgfx::isValid(own->getHandle()))
        bgfx::setTexture(0, mSampler, own->getHandle(), mHasPointFilter ? BGFX_SAMPLER_MAG_POINT : 0);
}

void CGraphics_H3D::RenderQuads2(const PyroGraphics::IVertexBuffer2& buffer, int quadCount)
{
    const bgfx::TransientVertexBuffer* vertices = static_cast<const CVertexBuffer_H3D&>(buffer).getData();
    if (!vertices || quadCount == 0)
        return bgfx::discard(); // or the next draw, whoever makes it, would have the texture
    bgfx::setVertexBuffer(0, vertices);
    // Six indices make the two triangles of a quad: 10 quads take 60 indices and count as 20
    // triangles.
    bgfx::setIndexBuffer(h3dBgfx::Modules::_renderer->getQuadIndexBuffer(), 0, uint32_t(quadCount) * 6);

    const float fogMultiplier[4] = {mIsAdditive ? 0.0f : 1.0f}; // fog only takes away from what glows
    bgfx::setUniform(mFogMultiplier, fogMultiplier);
    // Depth is tested but not written, so particles don't hide one another. bgfx forgets the state
    // after a submit, which is why each draw sets all of it.
    bgfx::setState(BGFX_STATE_WRITE_RGB | BGFX_STATE_MSAA | mBlendState |
                   (mParams.hasDepthTest ? BGFX_STATE_DEPTH_TEST_LESS : BGFX_STATE_DEPTH_TEST_ALWAYS));
    if (mParams.worldMatrix)
        bgfx::setTransform(mParams.worldMatrix);
    bgfx::setScissor(mParams.scissor);
    bgfx::submit(mParams.view, mParams.program, mParams.sortDepth);
    h3dBgfx::Modules::_statManager->countDraw(uint32_t(quadCount) * 2);
}

} // namespace PyroParticles
