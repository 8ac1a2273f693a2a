#pragma once

#include "engine/gui/drawing/cGuiMaterialBgfx.h"
#include "engine/gui/drawing/cGuiRenderer.h"
#include "engine/gui/drawing/cImageBgfx.h"
#include "engine/render/CGraphics_H3D.h"

#include <bgfx/bgfx.h>

#include <vector>

namespace Zelk
{

/// The GUI's renderer on bgfx. Everything goes into one view, in the order in which it was drawn.
///
/// The corners of quads are transformed here and not on the device: that lets quads of different widgets share a
/// submission.
class cGuiRendererBgfx : public cGuiRenderer
{
public:
    static constexpr uint8_t VIEW = 30;

    explicit cGuiRendererBgfx(sGuiRendererStat* stat);
    ~cGuiRendererBgfx() override;

    cImage* createImage(const char* name) override;
    cGuiMaterial* createMaterial(const char* name) override;

    void begin(const sGuiRectanglei& viewport, const sGuiVec2& size) override;
    void end() override;
    void reset() override;
    void clearScreen(float r, float g, float b, float a) override;

    void setTransform(eGuiTransform::Enum stack, const sGuiTransform& transform) override;
    void mulTransform(eGuiTransform::Enum stack, const sGuiTransform& transform) override;
    void pushTransform(eGuiTransform::Enum stack) override;
    void popTransform(eGuiTransform::Enum stack) override;
    void set3DTransform(const float* matrix, uint32_t depth) override;
    void getTransform(float* matrix) const override;

    void pushColorAlphaMultiplier(float alpha) override;
    void popColorAlphaMultiplier() override;
    void setScissor(const sGuiRectanglei* rectangle) override;

    void draw(const sGuiRenderQuad* quads, uint32_t count, cImage* image, const sGuiColor3f& color, float alpha,
              cGuiMaterial* material) override;

    void setMaterial(cGuiMaterial* material) override;
    void setLayerImage(int layer, cImage* image) override;
    void setColor(float r, float g, float b, float a) override;
    void setColor2(float r, float g, float b, float a) override;
    void draw(eGuiPrimitive::Enum primitive, const void* vertices, uint32_t count, uint32_t vertexFormat) override;

    PyroParticles::PyroGraphics::IDevice& getParticleDevice() override { return mParticleDevice; }
    void draw(PyroParticles::CPyroParticleEmitter& emitter, const sGuiColor3f& color, float alpha,
              cGuiMaterial* material) override;

    void setRGBOutputMultiplier(float multiplier) override;
    void setFlags(uint32_t flags) override { mFlags = flags; }
    uint32_t getFlags() const override { return mFlags; }
    void setView(uint8_t view) override
    {
        mView = view;
        mColorsSent = false;
    }
    uint8_t getView() const override { return mView; }
    void onDeviceReset() override;

private:
    static constexpr uint32_t MAX_QUADS = 4096; // of a submission
    static constexpr size_t MAX_RECORDS = 64;
    static constexpr int LAYER_COUNT = 2;
    static constexpr uint32_t NO_MATRIX = UINT32_MAX;

    /// Quads of the open batch that share transform and colour.
    struct sBatchRecord
    {
        sGuiTransform transform;
        uint32_t color; // red in the low byte
        uint32_t quadCount;
    };

    void createDeviceObjects();
    sGuiTransform& changeTransform(eGuiTransform::Enum stack);
    void addToBatch(const sGuiRenderQuad* quads, uint32_t count, const cImageBgfx& image, uint32_t color,
                    cGuiMaterialBgfx* material);
    void flushBatch();
    void writeBatch(sGuiVertex* vertex) const;
    void writePrimitives(uint8_t* to, const uint8_t* from, uint32_t count, uint32_t vertexFormat) const;
    bool allocate(bgfx::TransientVertexBuffer& buffer, uint32_t vertexCount, uint32_t vertexFormat) const;
    void getFinalMatrix(const sGuiTransform& transform, float* matrix) const;
    uint16_t applyScissor() const;                              // bgfx's number for it
    uint32_t applyMatrix(const sGuiTransform& transform) const; // bgfx's number for it
    void submit(const cGuiMaterialBgfx& material, const float* color, uint64_t primitiveState);
    void sendColors(const float* color);
    float getAlphaMultiplier() const { return mAlphaStack.empty() ? 1.0f : mAlphaStack.back(); }

    sGuiRendererStat* mStat;
    uint32_t mFlags = 0;
    uint8_t mView = VIEW;

    sGuiRectanglei mViewport;
    std::vector<sGuiTransform> mTransforms[2]; // by eGuiTransform; the last one counts
    std::vector<float> mAlphaStack;            // each entry already holds the product of those before it
    float mMatrix3D[16] = {};
    bool mHas3D = false;
    uint32_t mDepth3D = 0;   // sort depth of submissions
    sGuiRectanglei mScissor; // pixels from the view's top-left corner
    bool mHasScissor = false;

    // Of the primitives. bgfx forgets textures with each submission, so they are kept here.
    shared_ptr<cGuiMaterialBgfx> mMaterial;
    shared_ptr<cImageBgfx> mLayers[LAYER_COUNT];
    float mColor[4] = {1.0f, 1.0f, 1.0f, 1.0f};
    float mColor2[4] = {1.0f, 1.0f, 1.0f, 1.0f};
    float mOutputMultiplier[4] = {1.0f, 1.0f, 1.0f, 1.0f}; // only the first is used

    // The colours of the last submission. They hold for the next ones in the same view.
    bool mColorsSent = false;
    float mSentColor[4] = {};
    float mSentColor2[4] = {};

    // The open batch.
    shared_ptr<cGuiMaterialBgfx> mBatchMaterial;
    bgfx::TextureHandle mBatchTexture = BGFX_INVALID_HANDLE;
    uint32_t mBatchSamplerFlags = 0;
    std::vector<sGuiRenderQuad> mBatchQuads; // with the coordinates of the texture; t0 belongs to y1
    std::vector<sBatchRecord> mBatchRecords;
    uint32_t mBatchMatrix = NO_MATRIX; // bgfx's number for the projection, which all batches share

    PyroParticles::CGraphics_H3D mParticleDevice;

    bgfx::IndexBufferHandle mQuadIndices = BGFX_INVALID_HANDLE;
    bgfx::VertexLayout mLayouts[32]; // by vertex format
    bgfx::UniformHandle mColorUniform = BGFX_INVALID_HANDLE;
    bgfx::UniformHandle mColor2Uniform = BGFX_INVALID_HANDLE;
    bgfx::UniformHandle mOutputMultiplierUniform = BGFX_INVALID_HANDLE; // made on first use
    bgfx::UniformHandle mSamplers[LAYER_COUNT] = {BGFX_INVALID_HANDLE, BGFX_INVALID_HANDLE};
};

} // namespace Zelk
