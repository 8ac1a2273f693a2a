#pragma once

#include "game/level/voxels/sVoxelData.h"

#include <algorithm>
#include <array>

/// The six faces of a voxel, and the shade that neighbours cast on their corners.
///
/// A corner looks at the cells in front of its face, up to three away. Each voxel among them hides some of the sky, the
/// nearer the more, and the one that hides most also lends the corner some of its colour.

struct sVoxelFace
{
    uint8_t mask; // eVoxelMask
    vec3i normal;
    std::array<vec3i, 4> corners; // from the voxel's lowest one; counter-clockwise from outside
};

inline constexpr std::array<sVoxelFace, 6> VOXEL_FACES = {{
    {eVoxelMask::PlusX, {1, 0, 0}, {{{1, 0, 0}, {1, 1, 0}, {1, 1, 1}, {1, 0, 1}}}},
    {eVoxelMask::MinusX, {-1, 0, 0}, {{{0, 0, 0}, {0, 0, 1}, {0, 1, 1}, {0, 1, 0}}}},
    {eVoxelMask::Top, {0, 1, 0}, {{{0, 1, 0}, {0, 1, 1}, {1, 1, 1}, {1, 1, 0}}}},
    {eVoxelMask::Bottom, {0, -1, 0}, {{{0, 0, 0}, {1, 0, 0}, {1, 0, 1}, {0, 0, 1}}}},
    {eVoxelMask::PlusZ, {0, 0, 1}, {{{0, 0, 1}, {1, 0, 1}, {1, 1, 1}, {0, 1, 1}}}},
    {eVoxelMask::MinusZ, {0, 0, -1}, {{{1, 0, 0}, {0, 0, 0}, {0, 1, 0}, {1, 1, 0}}}},
}};

/// Those that are drawn, as bits of eVoxelMask.
constexpr uint32_t getVisibleFaces(uint32_t voxel)
{
    return getVoxelMask(voxel) & eVoxelMask::Present ? getVoxelMask(voxel) & eVoxelMask::Faces : 0;
}

inline constexpr int SHADE_REACH = 3; // cells; offsets from a corner run from -3 to 2

/// The offsets from a corner of the cells in front of a face.
constexpr sVoxelBox getShadingCells(const sVoxelFace& face)
{
    const auto first = [](int normal) { return normal > 0 ? 0 : -SHADE_REACH; };
    const auto end = [](int normal) { return normal < 0 ? 0 : SHADE_REACH; };
    const vec3i& n = face.normal;
    return {{first(n.x), first(n.y), first(n.z)}, {end(n.x), end(n.y), end(n.z)}};
}

/// The percent of its octant of the sky that a voxel at this offset from a corner hides.
int getShadeWeight(const vec3i& offset);

constexpr int getOctant(const vec3i& offset)
{
    return (offset.x >= 0) + 2 * (offset.y >= 0) + 4 * (offset.z >= 0);
}

/// What reaches a corner, from 0 to 1, when the weights in the octants around it add up to these.
float getSkyShare(const std::array<int, 8>& octantWeights);

/// Its colour, and in the top byte how strongly it tints the corner.
constexpr uint32_t makeOccluder(uint32_t voxel, int weight)
{
    return (voxel & VOXEL_COLOR_BITS) | uint32_t(std::min(2 * weight, 255)) << VOXEL_MASK_SHIFT;
}

/// `a` at 0, `b` at 1. The top byte is 0.
constexpr uint32_t lerpColor(uint32_t a, uint32_t b, float t)
{
    const uint32_t share = uint32_t(t * 256.0f);
    const auto blend = [&](uint32_t channels) {
        return (share * (b & channels) + (256 - share) * (a & channels)) >> 8;
    };
    constexpr uint32_t RED_BLUE = 0xff00ff, GREEN = 0x00ff00; // far enough apart to be blended at once
    return (blend(RED_BLUE) & RED_BLUE) | (blend(GREEN) & GREEN);
}

/// Red, green and blue times a factor, with 32767 for 1.
void getVoxelSideColorFast(float factor, uint32_t color, int16_t channels[3]);
