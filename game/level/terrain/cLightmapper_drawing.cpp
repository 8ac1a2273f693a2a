/*
 * Turns the lightmapper's shadow casters, lights and decals into quads and submits them to bgfx.
 * Two pipeline commands lead here: registerCommands ties each name to a member function, and
 * runCommand calls it on the current singleton with the view to draw into. drawLightmap sets the
 * lightmap's transform, then draws single casters, caster groups and lights, while drawDecals
 * answers to a command of its own. They share drawQuads, which counts the things to draw and
 * writes their vertices into a transient buffer.
 */
#include "game/level/terrain/cLightmapper.h"

#include "engine/core/cLogger.h"
#include "h3d-bgfx/hbMaterial.h"
#include "h3d-bgfx/hbPipeline.h"
#include "h3d-bgfx/hbRenderer.h"
#include "h3d-bgfx/hbShader.h"
#include "h3d-bgfx/hbTokenizer.h"
#include "h3d-bgfx/hbTransientVertices.h"

#include <ranges>

using namespace h3dBgfx;
using Zelk::vec2;
using Zelk::vec3;

namespace
{

// Things past this count are left out, not moved to a second draw. A full draw has 4096 vertices
// and 6144 indices.
constexpr size_t MAX_QUADS = 1024; // of one draw

/// A quad's corners, in halves of its size from its centre.
constexpr vec2 CORNERS[] = {{-1.0f, 1.0f}, {-1.0f, -1.0f}, {1.0f, -1.0f}, {1.0f, 1.0f}};

/// Floats for the position and the texture coordinates, and one thing more.
bgfx::VertexLayout makeLayout(uint8_t dimensions, bgfx::Attrib::Enum last, uint8_t count, bgfx::AttribType::Enum type)
{
    bgfx::VertexLayout layout;
    layout.begin()
        .add(bgfx::Attrib::Position, dimensions, bgfx::AttribType::Float)
        .add(bgfx::Attrib::TexCoord0, 2, bgfx::AttribType::Float)
        .add(last, count, type, type == bgfx::AttribType::Uint8)
        .end();
    return layout;
}

// drawQuads writes these structs straight into the vertex buffer, so the members must keep the
// order and types that layout() names. The same holds for the two below.
struct sCasterVertex
{
    static bgfx::VertexLayout layout() { return makeLayout(2, bgfx::Attrib::TexCoord1, 1, bgfx::AttribType::Float); }
    vec2 position, texCoord;
    float strength;
};

struct sLightVertex
{
    static bgfx::VertexLayout layout() { return makeLayout(2, bgfx::Attrib::TexCoord1, 3, bgfx::AttribType::Float); }
    vec2 position, texCoord;
    vec3 color;
};

struct sDecalVertex
{
    static bgfx::VertexLayout layout() { return makeLayout(3, bgfx::Attrib::Color0, 4, bgfx::AttribType::Uint8); }
    vec3 position;
    vec2 texCoord;
    uint32_t color;
};

struct sPass
{
    bgfx::ViewId view;
    const Zelk::cRenderResMaterial& material;
    const char* context;
    bool sparesBorder = false; // the lightmap's stays white, and so does all the ground beyond it
};

/// One draw with a quad for each thing, whose four vertices `makeVertex(thing, corner)` gives.
template <class Things, class MakeVertex>
void drawQuads(const sPass& pass, Things&& things, MakeVertex makeVertex)
{
    using tVertex = decltype(makeVertex(*things.begin(), 0));
    static const bgfx::VertexLayout layout = tVertex::layout();

    // Counting runs a filtered range once, and the loop below runs it again. The filter must give
    // the same answers both times, since the buffer is sized by the first.
    const auto quads = uint32_t(std::min(size_t(std::ranges::distance(things)), MAX_QUADS));
    Renderer& renderer = *Modules::_renderer;
    auto* material =
        Modules::_resourceManager->resolveHandle<MaterialResource>(pass.material.getHandle(), ResourceTypes::Material);
    bgfx::TransientVertexBuffer buffer;
    if (quads == 0 || !allocTransientVertices(buffer, quads * 4, layout) ||
        !renderer.setMaterial(pass.view, material, nullptr, ShaderContext::getID(pass.context), nullptr, 0, 0))
        return;

    auto* vertex = reinterpret_cast<tVertex*>(buffer.data);
    for (const auto& thing : things | std::views::take(quads))
        for (int corner = 0; corner < 4; corner++)
            *vertex++ = makeVertex(thing, corner);

    // Keeps a rim one texel wide undrawn: a target of 512 texels is drawn from 1 to 510.
    if (pass.sparesBorder)
        bgfx::setScissor(1, 1, uint16_t(renderer.getTargetWidth() - 2), uint16_t(renderer.getTargetHeight() - 2));
    bgfx::setVertexBuffer(0, &buffer);
    bgfx::setIndexBuffer(renderer.getQuadIndexBuffer(), 0, quads * 6);
    renderer.submit(pass.view, 0, quads * 6);
}

vec2 cornerOf(const cLightmapper::sProjectedRect& rect, int corner)
{
    // Offset and half size are measured along the rect's axes, so a longer axis also stretches the
    // quad. With position (10, 20), axes (1, 0) and (0, 1), no offset and half size (2, 1), corner
    // 0 is (8, 21).
    return rect.position + rect.firstAxis * (rect.offset.x + rect.halfSize.x * CORNERS[corner].x) +
           rect.secondAxis * (rect.offset.y + rect.halfSize.y * CORNERS[corner].y);
}

bool parseEmptyBlock(PipelineCommand&, Tokenizer& tokens)
{
    return tokens.checkToken("{") && tokens.checkToken("}");
}

template <auto DRAW>
void runCommand(const PipelineCommand&, bgfx::ViewId view)
{
    // DRAW is a template argument, so each command gets a plain function with nothing captured.
    // Without a lightmapper the command does nothing.
    if (const cLightmapper* lightmapper = cSingleton<cLightmapper>::mSingleton)
        (lightmapper->*DRAW)(view);
}

} // namespace

void cLightmapper::registerCommands()
{
    static bool registered = false;
    if (std::exchange(registered, true))
        return;
    PipelineResource::registerCommand("DrawTerrainLightmap", parseEmptyBlock, runCommand<&cLightmapper::drawLightmap>);
    PipelineResource::registerCommand("DrawTerrainDecal", parseEmptyBlock, runCommand<&cLightmapper::drawDecals>);
}

void cLightmapper::createBgfxResources()
{
    mTransformUniform = bgfx::createUniform("terrainLightmapUVTransform", bgfx::UniformType::Vec4, 2);
}

void cLightmapper::onDeviceReset(bool before)
{
    if (before)
        mTransformUniform = BGFX_INVALID_HANDLE; // it goes with the device
    else
        createBgfxResources();
}

bool cLightmapper::sArea::touches(const sArea& other) const
{
    // Boxes that only share an edge touch too: half extents of 4 and 6 reach across centres 10
    // apart.
    return std::abs(center.x - other.center.x) <= halfExtent.x + other.halfExtent.x &&
           std::abs(center.y - other.center.y) <= halfExtent.y + other.halfExtent.y;
}

// Sequential mode keeps the order of submission, which bgfx would otherwise be free to sort:
// single casters, groups, lights.
void cLightmapper::drawLightmap(bgfx::ViewId view) const
{
    // A uniform travels with the next draw. The ground needs it even when no shadow is in view.
    bgfx::setViewMode(view, bgfx::ViewMode::Sequential);
    bgfx::setUniform(mTransformUniform, mTransform.data(), 2);
    bgfx::touch(view);

    drawShadowCasters(view);
    for (const sShadowCasterGroup& group : mGroups)
        if (!group.positions.empty() && mWindow.touches(group.area))
            drawShadowCasterGroup(view, group);
    drawLights(view);
}

void cLightmapper::drawShadowCasters(bgfx::ViewId view) const
{
    const auto isInView = [&](const sProjectedRect& rect) {
        // Scaled by the longer axis, which errs towards drawing: axes of length 1 and 2 with a
        // radius of 3 give a reach of 6.
        const float reach = rect.radius * std::max(length(rect.firstAxis), length(rect.secondAxis));
        return !rect.isFree() && mWindow.touches({rect.position, {reach, reach}});
    };
    drawQuads(
        {view, mCasterMaterial, "AO", true}, mShadowCasters | std::views::filter(isInView),
        [&](const sProjectedRect& rect, int corner) {
            return sCasterVertex{cornerOf(rect, corner), rect.texCoords[corner], rect.strength * mStrengthMultiplier};
        });
}

void cLightmapper::drawShadowCasterGroup(bgfx::ViewId view, const sShadowCasterGroup& group) const
{
    if (group.positions.size() >= MAX_QUADS)
        Zelk::cLogger::logInternal(Zelk::eLogSeverity::CodeError, "Too many caster in group");

    const sProjectedRect& shape = group.shape;
    // Worked out once for the group. They contain the shape's own position, so the group's
    // positions count as shifts from there.
    const vec2 corners[] = {cornerOf(shape, 0), cornerOf(shape, 1), cornerOf(shape, 2), cornerOf(shape, 3)};
    drawQuads({view, mCasterMaterial, "AO", true}, group.positions, [&](vec2 position, int corner) {
        return sCasterVertex{position + corners[corner], shape.texCoords[corner], shape.strength * mStrengthMultiplier};
    });
}

void cLightmapper::drawLights(bgfx::ViewId view) const
{
    const auto isInView = [&](const sLight& light) {
        return light.enabled && mWindow.touches({{light.position.x, light.position.z}, {light.radius, light.radius}});
    };
    drawQuads({view, mCasterMaterial, "LIGHT"}, mLights | std::views::filter(isInView),
              [](const sLight& light, int corner) {
                  // The light is a square seen from above, two radii wide; its height plays no
                  // part. Corner 0, (-1, 1), gets the texture coordinates (0, 1).
                  return sLightVertex{vec2{light.position.x, light.position.z} + CORNERS[corner] * light.radius,
                                      (CORNERS[corner] + vec2{1.0f, 1.0f}) * 0.5f, light.color * light.intensity};
              });
}

void cLightmapper::drawDecals(bgfx::ViewId view) const
{
    // No test against the window here: each decal that isn't free is drawn, up to the limit of one
    // draw.
    drawQuads({view, mDecalMaterial, "GEOMETRY"}, mDecals | std::views::filter(std::not_fn(&sProjectedRect::isFree)),
              [](const sProjectedRect& rect, int corner) {
                  const vec2 place = cornerOf(rect, corner);
                  // Clamped first, because a strength above 1 would not fit the byte. A strength
                  // of 0.5 gives 127, which takes the place of the top byte of value.
                  const auto alpha = uint32_t(std::clamp(rect.strength, 0.0f, 1.0f) * 255.0f);
                  return sDecalVertex{
                      {place.x, rect.height, place.y}, rect.texCoords[corner], (rect.value & 0xffffff) | alpha << 24};
              });
}
