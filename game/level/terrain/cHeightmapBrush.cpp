/*
 * Computes how strongly a round brush works at a given distance, and keeps a flat disc in the
 * scene as its preview. The disc's geometry is rebuilt whenever a setting changes, while the
 * preview model refers to it by name and is made once. The geometry must therefore be loaded
 * before the model.
 */
#include "game/level/terrain/cHeightmapBrush.h"

#include "engine/core/scalar.h"
#include "engine/render/cRenderNodeModel.h"
#include "engine/render/loadResource.h"

using namespace Zelk;

static constexpr uint32_t SEGMENTS = 32; // of the disc

cHeightmapBrush::cHeightmapBrush(cRenderWorld* world)
{
    refreshRenderModel();
    createRenderModel(world);
}

// Defined here because destroying mPreview needs the complete node type, which the header only
// declares.
cHeightmapBrush::~cHeightmapBrush() = default;

void cHeightmapBrush::setFalloff(float falloff)
{
    mFalloff = falloff;
    refreshRenderModel();
}

void cHeightmapBrush::setRadius(float radius)
{
    mRadius = radius;
    refreshRenderModel();
}

float cHeightmapBrush::get(float distance) const
{
    const float fromRim = 1.0f - std::abs(distance) / mRadius;
    // The negated test also gives 0 when a radius of 0 makes this not a number.
    if (!(fromRim > 0.0f))
        return 0.0f;
    // With radius 16, falloff 0.8 and distance 8, this is 0.5 / 0.8 = 0.625, which Smooth turns
    // into about 0.68. A falloff of 0 gives full weight right up to the rim.
    const float weight = std::min(fromRim / mFalloff, 1.0f);
    switch (mProfile)
    {
    case eHeightmapBrush::Smooth: return square(weight) * (3.0f - 2.0f * weight);
    case eHeightmapBrush::Round: return 1.0f - square(1.0f - weight);
    case eHeightmapBrush::Sharp: return square(weight);
    default: return weight;
    }
}

void cHeightmapBrush::createRenderModel(cRenderWorld* world)
{
    const auto material = loadResource<cRenderResMaterial>("brush.material");
    cRenderResModel model("");
    // The counts must match the disc: 96 indices over vertices 0 to 32.
    model.load(mDisc.getName(), {{"brush_mesh", material.getName(), 0, 3 * SEGMENTS, 0, SEGMENTS}});
    mPreview = std::make_unique<cRenderNodeModel>(world, model);
}

void cHeightmapBrush::refreshRenderModel()
{
    cRenderResGeometryData disc;
    disc.positions = {vec3()};
    disc.texCoords = {{1.0f, 0.0f}};
    for (uint32_t i = 1; i <= SEGMENTS; i++)
    {
        const float angle = TWO_PI * float(i) / SEGMENTS;
        disc.positions.push_back({mRadius * std::cos(angle), 0.0f, mRadius * std::sin(angle)});
        disc.texCoords.emplace_back();
        // The remainder closes the circle: the last triangle joins vertex 32 to vertex 1.
        disc.indices.insert(disc.indices.end(), {0, i, i % SEGMENTS + 1});
    }
    if (mDisc.isLoaded())
        mDisc.unload();
    mDisc.load(disc);
}
