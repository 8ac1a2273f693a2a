#pragma once

#include "pyro/PyroGraphics.h"

#include <bgfx/bgfx.h>

#include <vector>

/// The particle kit's graphics device on bgfx. The scene has one and the GUI another; both need the 3D renderer.

namespace PyroParticles
{

class CTexture_H3D : public PyroGraphics::ITexture
{
public:
    explicit CTexture_H3D(const PyroGraphics::CBitmap& bitmap);
    ~CTexture_H3D() override;
    void Invalidate() override { mHandle = BGFX_INVALID_HANDLE; } // the number may be somebody else's by now

    bgfx::TextureHandle getHandle() const { return mHandle; }

private:
    bgfx::TextureHandle mHandle;
};

/// Vertices for the next draws of this frame.
class CVertexBuffer_H3D : public PyroGraphics::IVertexBuffer2
{
public:
    CVertexBuffer_H3D();
    void CopyBufferSubData(const PyroGraphics::CVertex* vertices, int count) override;

    const bgfx::TransientVertexBuffer* getData() const { return mHasData ? &mData : nullptr; } // null: no room was left

private:
    bgfx::VertexLayout mLayout;
    bgfx::TransientVertexBuffer mData;
    bool mHasData = false;
};

class CGraphics_H3D : public PyroGraphics::IDevice
{
public:
    CGraphics_H3D() { createUniforms(); }
    ~CGraphics_H3D() override;
    void createUniforms(); // again after the graphics device was lost, and they with it

    /// What the next draws have in common.
    struct sDrawParams
    {
        bgfx::ViewId view = 0;
        bgfx::ProgramHandle program = BGFX_INVALID_HANDLE;
        uint32_t sortDepth = 0; // smaller ones are drawn first, where the view sorts
        bool hasDepthTest = true;
        const float* worldMatrix = nullptr; // 16 floats by column; null: places are in the world
        uint16_t scissor = UINT16_MAX;      // what bgfx::setScissor answered, if anything is clipped
    };
    void SetDrawParams(const sDrawParams& params) { mParams = params; }
    void setPointFilter(bool on) { mHasPointFilter = on; } // large pictures show their pixels

    PyroGraphics::CBitmap CreateBitmap(const uint8_t* pixels, int width, int height) override;
    std::unique_ptr<PyroGraphics::ITexture> CreateTexture(const PyroGraphics::CBitmap& bitmap) override;
    PyroGraphics::IVertexBuffer2* CreateVertexBuffer2() override;
    void SetBlendFunc(int source, int destination) override;
    void SetTexture(const PyroGraphics::ITexture* texture) override;
    void RenderQuads2(const PyroGraphics::IVertexBuffer2& buffer, int quadCount) override;

private:
    sDrawParams mParams;
    uint64_t mBlendState = 0;
    bool mIsAdditive = false;
    bool mHasPointFilter = false;
    std::vector<std::unique_ptr<CVertexBuffer_H3D>> mVertexBuffers;
    bgfx::UniformHandle mSampler = BGFX_INVALID_HANDLE;
    bgfx::UniformHandle mFogMultiplier = BGFX_INVALID_HANDLE;
};

} // namespace PyroParticles
