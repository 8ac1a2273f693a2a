/*
 * Gathers quads into batches and submits them, along with primitives and particles, to one bgfx
 * view. Quads are stored with their model transform and packed colour, moved to their place on the
 * CPU when the batch is flushed, and drawn with the projection alone. Primitives skip the batch
 * and leave their model transform to the GPU. Whatever would change how waiting quads look, or
 * draws something else over them, has to call `flushBatch` first; this keeps the painting order. A
 * frame runs from `begin`, which resets the stacks and what is remembered of bgfx's state, to
 * `end`, which flushes the rest and lets go of materials and images.
 */
#include "engine/gui/drawing/cGuiRendererBgfx.h"

#include "h3d-bgfx/hbTransientVertices.h"
#include "pyro/CPyroParticleEmitter.h"

#include <bx/math.h>

#include <span>

namespace Zelk
{

namespace
{

/// Vertex colours hold 0 to 2 in a byte. This brings them back.
constexpr float QUAD_COLOR_SCALE[4] = {2.0f, 2.0f, 2.0f, 1.0f};

void convertTransform(const sGuiTransform& t, float* matrix)
{
    // The transform has two rows, x' = m0 x + m1 y + m2 and y' = m3 x + m4 y + m5. The matrix is
    // written column by column, so the offsets m2 and m5 land in elements 12 and 13.
    const float converted[16] = {t.m0, t.m3, 0, 0, t.m1, t.m4, 0, 0, 0, 0, 1, 0, t.m2, t.m5, 0, 1};
    std::copy_n(converted, 16, matrix);
}

uint64_t getPrimitiveState(eGuiPrimitive::Enum primitive)
{
    switch (primitive)
    {
    case eGuiPrimitive::Points: return BGFX_STATE_PT_POINTS;
    case eGuiPrimitive::Lines: return BGFX_STATE_PT_LINES;
    case eGuiPrimitive::LineStrip: return BGFX_STATE_PT_LINESTRIP;
    // Quads come here too, as the index buffer makes two triangles of each.
    default: return 0; // triangles
    }
}

uint32_t packColor(const sGuiColor3f& color, float alpha)
{
    const auto isOutside = [](float value, float limit) { return value < 0.0f || value > limit; };
    if (isOutside(color.r, 2.0f) || isOutside(color.g, 2.0f) || isOutside(color.b, 2.0f) || isOutside(alpha, 1.0f))
        cLogger::logInternal(eLogSeverity::CodeError, "Color parameter out of range");

    // Colour 1 becomes 127 and colour 2 becomes 254, leaving room to brighten; alpha uses the
    // whole byte. Opaque white is thus 0xff7f7f7f. Values out of range are logged above and
    // clamped here. Red lies in the low byte, as `sGuiVertex` wants it.
    const auto pack = [](float value, float limit, float scale) {
        return uint32_t(std::clamp(value, 0.0f, limit) * scale);
    };
    return pack(color.r, 2.0f, 127.0f) | pack(color.g, 2.0f, 127.0f) << 8 | pack(color.b, 2.0f, 127.0f) << 16 |
           pack(alpha, 1.0f, 255.0f) << 24;
}

} // namespace

cGuiRendererBgfx::cGuiRendererBgfx(sGuiRendererStat* stat) : mStat(stat)
{
    mBatchQuads.reserve(MAX_QUADS);
    mBatchRecords.reserve(MAX_RECORDS);
    createDeviceObjects();
}

cGuiRendererBgfx::~cGuiRendererBgfx()
{
    bgfx::destroy(mQuadIndices);
    // The output multiplier exists only once `setRGBOutputMultiplier` has been called, hence the
    // check.
    for (bgfx::UniformHandle uniform :
         {mColorUniform, mColor2Uniform, mSamplers[0], mSamplers[1], mOutputMultiplierUniform})
        if (bgfx::isValid(uniform))
            bgfx::destroy(uniform);
}

void cGuiRendererBgfx::createDeviceObjects()
{
    // Six indices a quad, for corners in the order of `eGuiPrimitive::Quads`: the second quad gets
    // 4, 5, 6, 7, 6, 5. The indices have 16 bits, so `MAX_QUADS * 4` must not exceed 65536. bgfx
    // takes over the memory.
    const bgfx::Memory* memory = bgfx::alloc(MAX_QUADS * 6 * sizeof(uint16_t));
    auto* index = reinterpret_cast<uint16_t*>(memory->data);
    for (uint32_t first = 0; first < MAX_QUADS * 4; first += 4)
        for (uint32_t corner : {0, 1, 2, 3, 2, 1})
            *index++ = uint16_t(first + corner);
    mQuadIndices = bgfx::createIndexBuffer(memory);

    // The format bits are the index into the layouts. Position, colour and first texture
    // coordinates give 2 + 4 + 8 = 14, with a stride of 8 + 4 + 8 = 20 bytes, which must match
    // `sGuiVertex`. Attributes are added in the order in which a vertex holds them.
    for (uint32_t format = 0; format < std::size(mLayouts); format++)
    {
        bgfx::VertexLayout& layout = mLayouts[format];
        layout.begin();
        if (format & eGuiVertexFormat::Position)
            layout.add(bgfx::Attrib::Position, 2, bgfx::AttribType::Float);
        if (format & eGuiVertexFormat::Color)
            layout.add(bgfx::Attrib::Color0, 4, bgfx::AttribType::Uint8, true);
        if (format & eGuiVertexFormat::Texcoord0)
            layout.add(bgfx::Attrib::TexCoord0, 2, bgfx::AttribType::Float);
        if (format & eGuiVertexFormat::Texcoord1)
            layout.add(bgfx::Attrib::TexCoord1, 2, bgfx::AttribType::Float);
        layout.end();
    }

    mColorUniform = bgfx::createUniform("u_color", bgfx::UniformType::Vec4);
    mColor2Uniform = bgfx::createUniform("u_color2", bgfx::UniformType::Vec4);
    mSamplers[0] = bgfx::createUniform("u_sampler0", bgfx::UniformType::Sampler);
    mSamplers[1] = bgfx::createUniform("u_sampler1", bgfx::UniformType::Sampler);
}

cImage* cGuiRendererBgfx::createImage(const char* name)
{
    return new cImageBgfx(name);
}

cGuiMaterial* cGuiRendererBgfx::createMaterial(const char* name)
{
    return new cGuiMaterialBgfx(name);
}

void cGuiRendererBgfx::begin(const sGuiRectanglei& viewport, const sGuiVec2& size)
{
    mViewport = viewport;
    if (mView == VIEW) // whoever chose another view sets it up
    {
        bgfx::setViewClear(mView, BGFX_CLEAR_NONE, 0x000000ff, 1.0f, 0);
        bgfx::setViewName(mView, "UI");
        reset();
    }
    mHasScissor = false;
    // Replacing the whole stack also drops pushes left over from the last frame.
    mTransforms[eGuiTransform::Model] = {sGuiTransform::identity()};
    // Maps 0 to the size onto -1 to 1, with y upward. At a width of 1000, x = 250 becomes 250 *
    // 0.002 - 1 = -0.5.
    mTransforms[eGuiTransform::Projection] = {{2.0f / size.x, 0.0f, -1.0f, 0.0f, 2.0f / size.y, -1.0f}};
    mBatchMatrix = NO_MATRIX; // bgfx forgets it with every frame
    // Makes the first submission send its colours, even if they equal those of the last frame.
    mColorsSent = false;
    mOutputMultiplier[0] = 1.0f;
}

void cGuiRendererBgfx::end()
{
    // Must come before the batch's material is let go, because the flush draws with it.
    flushBatch();
    mBatchMaterial.reset();
    for (auto& layer : mLayers)
        layer.reset(); // nothing between frames keeps an image from being released
}

void cGuiRendererBgfx::reset()
{
    bgfx::setViewRect(mView, uint16_t(mViewport.x), uint16_t(mViewport.y), uint16_t(mViewport.width),
                      uint16_t(mViewport.height));
    // Keeps the order of submission. By default bgfx sorts draws by state, and widgets would no
    // longer cover each other from back to front.
    bgfx::setViewMode(mView, bgfx::ViewMode::Sequential);
}

void cGuiRendererBgfx::clearScreen(float r, float g, float b, float a)
{
    // bgfx wants red in the highest byte here, the reverse of `packColor`.
    const uint32_t color =
        uint32_t(r * 255) << 24 | uint32_t(g * 255) << 16 | uint32_t(b * 255) << 8 | uint32_t(a * 255);
    bgfx::setViewClear(mView, BGFX_CLEAR_COLOR, color, 1.0f, 0);
    bgfx::touch(mView); // clears even when nothing is drawn
}

/// The batch is projected when it is flushed, so what it holds must go before its projection changes.
sGuiTransform& cGuiRendererBgfx::changeTransform(eGuiTransform::Enum stack)
{
    // Changes to the model stack need no flush, since each record in the batch holds its own copy
    // of that transform.
    if (stack == eGuiTransform::Projection)
    {
        flushBatch();
        mBatchMatrix = NO_MATRIX;
    }
    return mTransforms[stack].back();
}

void cGuiRendererBgfx::setTransform(eGuiTransform::Enum stack, const sGuiTransform& transform)
{
    changeTransform(stack) = transform;
}

void cGuiRendererBgfx::mulTransform(eGuiTransform::Enum stack, const sGuiTransform& transform)
{
    changeTransform(stack) *= transform;
}

void cGuiRendererBgfx::pushTransform(eGuiTransform::Enum stack)
{
    // The top stays equal, so even a push of the projection needs no flush.
    mTransforms[stack].push_back(mTransforms[stack].back());
}

void cGuiRendererBgfx::popTransform(eGuiTransform::Enum stack)
{
    // Called for its flush: the projection below may differ from the one that goes.
    changeTransform(stack);
    mTransforms[stack].pop_back();
}

void cGuiRendererBgfx::set3DTransform(const float* matrix, uint32_t depth)
{
    // Quads collected so far belong to the old matrix and depth setting.
    flushBatch();
    mBatchMatrix = NO_MATRIX;
    mHas3D = matrix;
    if (!matrix)
        return;
    std::copy_n(matrix, 16, mMatrix3D);
    mDepth3D = depth;
}

void cGuiRendererBgfx::getTransform(float* matrix) const
{
    convertTransform(mTransforms[eGuiTransform::Projection].back() * mTransforms[eGuiTransform::Model].back(), matrix);
}

void cGuiRendererBgfx::pushColorAlphaMultiplier(float alpha)
{
    // Entries are finished products: 0.5 within 0.5 is stored as 0.25, and a pop is enough to
    // return to the outer value. Waiting quads are untouched, as their alpha is already packed.
    mAlphaStack.push_back(getAlphaMultiplier() * alpha);
}

void cGuiRendererBgfx::popColorAlphaMultiplier()
{
    if (!mAlphaStack.empty())
        mAlphaStack.pop_back();
}

void cGuiRendererBgfx::setScissor(const sGuiRectanglei* rectangle)
{
    // The scissor applies to a whole submission, so quads from before the change must go out under
    // the old one.
    flushBatch();
    mHasScissor = rectangle;
    if (!rectangle)
        return;
    const int width = mViewport.width;
    const int height = mViewport.height;
    const int left = std::clamp(rectangle->x, 0, width);
    // Flips y, since the rectangle counts from the bottom and bgfx from the top. In a viewport 600
    // high, y = 100 with height 200 gives top 300 and bottom 500. Every edge is clamped by itself,
    // so a rectangle wholly outside shrinks to zero width or height, which `submit` checks for.
    const int top = std::clamp(height - rectangle->y - rectangle->height, 0, height);
    mScissor = {left, top, std::clamp(rectangle->x + rectangle->width, 0, width) - left,
                std::clamp(height - rectangle->y, 0, height) - top};
}

void cGuiRendererBgfx::draw(const sGuiRenderQuad* quads, uint32_t count, cImage* image, const sGuiColor3f& color,
                            float alpha, cGuiMaterial* material)
{
    auto* bgfxImage = static_cast<cImageBgfx*>(image);
    auto* bgfxMaterial = static_cast<cGuiMaterialBgfx*>(material);
    if (!bgfxMaterial || !bgfxMaterial->isValid() || !bgfx::isValid(bgfxImage->getTexture()))
        return;
    const uint32_t packedColor = packColor(color, alpha * getAlphaMultiplier());
    // Cut into parts that fit an empty batch. With `MAX_QUADS + 1` quads the second part holds
    // one.
    for (uint32_t done = 0; done < count; done += MAX_QUADS)
        addToBatch(quads + done, std::min(count - done, MAX_QUADS), *bgfxImage, packedColor, bgfxMaterial);
}

void cGuiRendererBgfx::addToBatch(const sGuiRenderQuad* quads, uint32_t count, const cImageBgfx& image, uint32_t color,
                                  cGuiMaterialBgfx* material)
{
    const bgfx::TextureHandle texture = image.getTexture();
    // One submission has one material, one texture and one set of sampler flags. A new batch also
    // begins when the quads would not fit or the records are used up.
    if (mBatchMaterial.get() != material || mBatchTexture.idx != texture.idx ||
        mBatchSamplerFlags != image.getSamplerFlags() || mBatchQuads.size() + count > MAX_QUADS ||
        mBatchRecords.size() == MAX_RECORDS)
    {
        // Before the fields change, as the flush still draws with the old ones.
        flushBatch();
        mBatchMaterial = material;
        mBatchTexture = texture;
        mBatchSamplerFlags = image.getSamplerFlags();
    }

    // One record serves all quads of the call. It keeps the transform as it is now, so the caller
    // may pop it right away.
    mBatchRecords.push_back({mTransforms[eGuiTransform::Model].back(), color, count});
    const auto [sScale, sOffset, tScale, tOffset] = image.getTexcoordTransform();
    // With `t0 = 0`, `t1 = 1`, a scale of 0.5 and an offset of 0.25, the bottom edge gets 0.75 and
    // the top edge 0.25.
    for (const sGuiRenderQuad& quad : std::span(quads, count)) // image rows run downward: the edges change places
        mBatchQuads.push_back({quad.x0, quad.y0, quad.s0 * sScale + sOffset, quad.t1 * tScale + tOffset, //
                               quad.x1, quad.y1, quad.s1 * sScale + sOffset, quad.t0 * tScale + tOffset});
}

void cGuiRendererBgfx::flushBatch()
{
    if (mBatchQuads.empty())
        return;
    const auto quadCount = uint32_t(mBatchQuads.size());
    bgfx::TransientVertexBuffer buffer;
    // If nothing is to be drawn or the buffer has no room, the quads are dropped: the batch is
    // emptied below either way.
    if (!(mFlags & eGuiRendererFlag::DrawNothing) && allocate(buffer, quadCount * 4, sGuiVertex::FORMAT))
    {
        writeBatch(reinterpret_cast<sGuiVertex*>(buffer.data));
        bgfx::setVertexBuffer(0, &buffer);
        bgfx::setIndexBuffer(mQuadIndices, 0, quadCount * 6);
        bgfx::setTexture(0, mSamplers[0], mBatchTexture, mBatchSamplerFlags);
        // The vertices already contain their model transforms, which lets quads of different
        // widgets share a draw. What remains is the same matrix for many batches, so it is
        // uploaded once and reused by its index in bgfx's cache until the projection, the 3D
        // matrix or the frame changes.
        if (mBatchMatrix == NO_MATRIX)
            mBatchMatrix = applyMatrix(sGuiTransform::identity());
        else
            bgfx::setTransform(mBatchMatrix);
        submit(*mBatchMaterial, QUAD_COLOR_SCALE, 0);
    }
    mBatchQuads.clear();
    mBatchRecords.clear();
}

void cGuiRendererBgfx::writeBatch(sGuiVertex* vertex) const
{
    // Runs on across the records, so their quad counts must add up to the number of quads in the
    // batch.
    const sGuiRenderQuad* quad = mBatchQuads.data();
    for (const sBatchRecord& record : mBatchRecords)
    {
        const sGuiTransform& t = record.transform;
        for (uint32_t i = 0; i < record.quadCount; i++, quad++)
        {
            const auto write = [&](float x, float y, float s, float tex) {
                const sGuiVec2 point = t.transform({x, y});
                *vertex++ = {point.x, point.y, record.color, s, tex};
            };
            // The order of corners must be that of the index buffer: bottom-left, bottom-right,
            // top-left, top-right.
            write(quad->x0, quad->y0, quad->s0, quad->t0);
            write(quad->x1, quad->y0, quad->s1, quad->t0);
            write(quad->x0, quad->y1, quad->s0, quad->t1);
            write(quad->x1, quad->y1, quad->s1, quad->t1);
        }
    }
}

void cGuiRendererBgfx::setMaterial(cGuiMaterial* material)
{
    // No flush needed: waiting quads have a material of their own, and primitives are submitted at
    // once.
    mMaterial = static_cast<cGuiMaterialBgfx*>(material);
}

void cGuiRendererBgfx::setLayerImage(int layer, cImage* image)
{
    if (layer < 0 || layer >= LAYER_COUNT)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "only %d layer is supported now", LAYER_COUNT);
        return;
    }
    mLayers[layer] = static_cast<cImageBgfx*>(image);
}

void cGuiRendererBgfx::setColor(float r, float g, float b, float a)
{
    // The opacity is taken at the time of this call. Pushing a multiplier afterwards does not fade
    // the primitives until the colour is set again.
    const float color[4] = {r, g, b, a * getAlphaMultiplier()};
    std::copy_n(color, 4, mColor);
}

void cGuiRendererBgfx::setColor2(float r, float g, float b, float a)
{
    // Quads are drawn with the second colour as well, unlike the first, for which they use
    // `QUAD_COLOR_SCALE`. Opacity does not touch this one.
    flushBatch();
    const float color[4] = {r, g, b, a};
    std::copy_n(color, 4, mColor2);
}

void cGuiRendererBgfx::draw(eGuiPrimitive::Enum primitive, const void* vertices, uint32_t count, uint32_t vertexFormat)
{
    if (mFlags & eGuiRendererFlag::DrawNothing)
        return;
    // Also guards the lookups in the layouts below.
    if (vertexFormat >= std::size(mLayouts))
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Invalid vertex format");
        return;
    }
    if (vertexFormat & eGuiVertexFormat::Texcoord1)
        cLogger::logInternal(eLogSeverity::CodeError, "Tex1 texcoords not available");
    if (!mMaterial || !mMaterial->isValid())
        return;
    const bool hasImage = mLayers[0] && bgfx::isValid(mLayers[0]->getTexture());
    if (vertexFormat & eGuiVertexFormat::Texcoord0 && !hasImage)
        return;

    // Quads drawn earlier must end up beneath these primitives.
    flushBatch();
    const auto* from = static_cast<const uint8_t*>(vertices);
    // A multiple of four, so no quad is torn apart. Other primitives go in one piece, as a line
    // strip would get a gap where it is cut.
    const uint32_t most = primitive == eGuiPrimitive::Quads ? MAX_QUADS * 4 : count; // the indices reach no further
    for (uint32_t done = 0, part; done < count; done += part)
    {
        part = std::min(count - done, most);
        bgfx::TransientVertexBuffer buffer;
        if (!allocate(buffer, part, vertexFormat | eGuiVertexFormat::Color))
            return;
        writePrimitives(buffer.data, from + size_t(done) * mLayouts[vertexFormat].getStride(), part, vertexFormat);
        bgfx::setVertexBuffer(0, &buffer, 0, part);
        // Rounds down to whole quads: 10 vertices give 12 indices, and the last two vertices are
        // not drawn.
        if (primitive == eGuiPrimitive::Quads)
            bgfx::setIndexBuffer(mQuadIndices, 0, part / 4 * 6);
        // Set anew for each part, because bgfx forgets bindings with every submission.
        for (int layer = 0; layer < LAYER_COUNT; layer++)
            if (mLayers[layer])
                bgfx::setTexture(uint8_t(layer), mSamplers[layer], mLayers[layer]->getTexture(),
                                 mLayers[layer]->getSamplerFlags());
        applyMatrix(mTransforms[eGuiTransform::Model].back());
        submit(*mMaterial, mColor, getPrimitiveState(primitive));
    }
}

/// Gives vertices without a colour a white one, and maps texture coordinates to the image's place in its texture.
void cGuiRendererBgfx::writePrimitives(uint8_t* to, const uint8_t* from, uint32_t count, uint32_t vertexFormat) const
{
    // The buffer's layout always has a colour, so its stride may be larger than that of the
    // source.
    const bgfx::VertexLayout& written = mLayouts[vertexFormat | eGuiVertexFormat::Color];
    const bool hasColor = vertexFormat & eGuiVertexFormat::Color;
    const bool hasTexcoords = vertexFormat & eGuiVertexFormat::Texcoord0;
    const uint32_t stride = mLayouts[vertexFormat].getStride();
    const uint32_t beforeColor = written.getOffset(bgfx::Attrib::Color0);

    for (uint32_t i = 0; i < count; i++, from += stride, to += written.getStride())
    {
        if (hasColor)
        {
            std::memcpy(to, from, stride);
        }
        else
        {
            // Opens a gap of four bytes. A vertex of position and texture coordinates has 16
            // bytes: 8 are copied, 4 are filled with white, and the other 8 follow, 20 in all.
            std::memcpy(to, from, beforeColor);
            std::memset(to + beforeColor, 0xff, 4);
            std::memcpy(to + beforeColor + 4, from + beforeColor, stride - beforeColor);
        }
        if (hasTexcoords)
        {
            // The image is there: `draw` gives up earlier when the format has texture coordinates
            // and layer 0 has no valid texture.
            const sTexcoordTransform& texcoords = mLayers[0]->getTexcoordTransform();
            auto* st = reinterpret_cast<float*>(to + written.getOffset(bgfx::Attrib::TexCoord0));
            st[0] = st[0] * texcoords.sScale + texcoords.sOffset;
            // The vertical direction stays as given, unlike for quads, whose edges are exchanged.
            st[1] = st[1] * texcoords.tScale + texcoords.tOffset;
        }
    }
}

bool cGuiRendererBgfx::allocate(bgfx::TransientVertexBuffer& buffer, uint32_t vertexCount, uint32_t vertexFormat) const
{
    if (h3dBgfx::allocTransientVertices(buffer, vertexCount, mLayouts[vertexFormat]))
        return true;
    cLogger::logInternal(eLogSeverity::CodeError, "Cannot render GUI: not enough space in transient vertex buffer");
    return false;
}

void cGuiRendererBgfx::getFinalMatrix(const sGuiTransform& transform, float* matrix) const
{
    convertTransform(mTransforms[eGuiTransform::Projection].back() * transform, matrix);
    if (!mHas3D)
        return;
    // A copy, because `mtxMul` must not write into one of its own inputs. The flat matrix comes
    // first in the product and so acts first.
    float flat[16];
    std::copy_n(matrix, 16, flat);
    bx::mtxMul(matrix, flat, mMatrix3D);
}

uint16_t cGuiRendererBgfx::applyScissor() const
{
    // bgfx takes this value to mean no scissor. Otherwise the result is the index of the cached
    // rectangle, which the particle device is given.
    if (!mHasScissor)
        return UINT16_MAX;
    return bgfx::setScissor(uint16_t(mScissor.x), uint16_t(mScissor.y), uint16_t(mScissor.width),
                            uint16_t(mScissor.height));
}

uint32_t cGuiRendererBgfx::applyMatrix(const sGuiTransform& transform) const
{
    float matrix[16];
    getFinalMatrix(transform, matrix);
    return bgfx::setTransform(matrix);
}

/// Draws the buffers, textures and matrix that were just set.
void cGuiRendererBgfx::submit(const cGuiMaterialBgfx& material, const float* color, uint64_t primitiveState)
{
    if (mHasScissor && (mScissor.width == 0 || mScissor.height == 0))
        return bgfx::discard(); // it would drop the draw in any case, but together with colours that the next one needs

    // After the check above, so that colours are not noted as sent for a draw that is discarded.
    sendColors(color);
    if (bgfx::isValid(mOutputMultiplierUniform))
        bgfx::setUniform(mOutputMultiplierUniform, mOutputMultiplier);

    applyScissor();
    // Depth is tested in 3D but not written, so GUI parts at the same depth still cover each other
    // by order.
    bgfx::setState(material.getBlendState() | BGFX_STATE_WRITE_RGB | BGFX_STATE_WRITE_A | primitiveState |
                   (mHas3D ? BGFX_STATE_DEPTH_TEST_LEQUAL : 0));
    bgfx::submit(mView, material.getProgram(), mHas3D ? mDepth3D : 0);
    mStat->mDrawCount++;
}

void cGuiRendererBgfx::sendColors(const float* color)
{
    // Uniforms keep their values from one submission to the next within a frame, so equal colours
    // need not be sent again. The comparison is with what was last sent, not with what was last
    // set.
    if (mColorsSent && std::equal(color, color + 4, mSentColor) && std::equal(mColor2, mColor2 + 4, mSentColor2))
        return;
    mColorsSent = true;
    std::copy_n(color, 4, mSentColor);
    std::copy_n(mColor2, 4, mSentColor2);
    bgfx::setUniform(mColorUniform, mSentColor);
    bgfx::setUniform(mColor2Uniform, mSentColor2);
}

void cGuiRendererBgfx::draw(PyroParticles::CPyroParticleEmitter& emitter, const sGuiColor3f& color, float alpha,
                            cGuiMaterial* material)
{
    const auto* bgfxMaterial = static_cast<cGuiMaterialBgfx*>(material);
    if (mFlags & eGuiRendererFlag::DrawNothing || !bgfxMaterial || !bgfxMaterial->isValid() || !emitter.HasParticles())
        return;
    // The emitter draws by itself, past the batch, so waiting quads must go first to stay beneath
    // it.
    flushBatch();
    float matrix[16];
    getFinalMatrix(mTransforms[eGuiTransform::Model].back(), matrix);
    // The matrix lives on the stack here, so the parameters hold for the `Render` below and must
    // be set again for each emitter.
    mParticleDevice.SetDrawParams({.view = mView,
                                   .program = bgfxMaterial->getProgram(),
                                   .sortDepth = mHas3D ? mDepth3D : 0,
                                   .hasDepthTest = mHas3D,
                                   .worldMatrix = matrix,
                                   .scissor = applyScissor()});
    emitter.SetTintColor(color.r, color.g, color.b, alpha * getAlphaMultiplier());
    emitter.Render();
}

void cGuiRendererBgfx::setRGBOutputMultiplier(float multiplier)
{
    // Quads collected so far keep the old multiplier.
    flushBatch();
    // Created on first use; until then `submit` does not send it.
    if (!bgfx::isValid(mOutputMultiplierUniform))
        mOutputMultiplierUniform = bgfx::createUniform("u_rgb_output_multiplier", bgfx::UniformType::Vec4);
    mOutputMultiplier[0] = multiplier;
}

void cGuiRendererBgfx::onDeviceReset()
{
    mFlags = 0;
    // The old handle is forgotten, not destroyed, and the next `setRGBOutputMultiplier` creates a
    // new one.
    mOutputMultiplierUniform = BGFX_INVALID_HANDLE;
    createDeviceObjects(); // the old ones went with the device
    mParticleDevice.createUniforms();
}

} // namespace Zelk
