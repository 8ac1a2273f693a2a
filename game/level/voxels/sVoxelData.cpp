/*
 * Stores a model as a flat array of voxel words and works out which faces need drawing. Access in
 * model space goes through isInside first, because at checks nothing, and then subtracts the
 * origin. Writing a voxel leaves the masks of its neighbours as they were, so
 * calculateVisibilityMask has to follow a batch of changes.
 */
#include "game/level/voxels/sVoxelData.h"

#include <algorithm>

using namespace Zelk;

sVoxelData::sVoxelData(const vec3i& origin, const vec3i& size)
    : origin(origin), size(size), voxels(size_t(size.x) * size_t(size.y) * size_t(size.z))
{}

std::unique_ptr<sVoxelData> sVoxelData::clone() const
{
    // Member by member, because the palette's unique_ptr rules out a copy constructor; a new field
    // must be added here too.
    auto copy = std::make_unique<sVoxelData>();
    copy->name = name;
    copy->origin = origin;
    copy->size = size;
    copy->voxels = voxels;
    if (palette)
        copy->palette = palette->clone();
    return copy;
}

sVoxelBox sVoxelData::clip(const sVoxelBox& box) const
{
    // Ends are exclusive and may equal the size. In a grid 10 wide, 12 to 15 becomes 10 to 10,
    // which is empty.
    const auto keepInside = [this](const vec3i& v) {
        return vec3i{std::clamp(v.x, 0, size.x), std::clamp(v.y, 0, size.y), std::clamp(v.z, 0, size.z)};
    };
    return {keepInside(box.start), keepInside(box.end)};
}

bool sVoxelData::isInside(int x, int y, int z) const
{
    // In 64 bits, so that first + count cannot overflow.
    const auto isWithin = [](int64_t value, int64_t first, int count) {
        return value >= first && value < first + count;
    };
    return isWithin(x, origin.x, size.x) && isWithin(y, origin.y, size.y) && isWithin(z, origin.z, size.z);
}

bool sVoxelData::get(int x, int y, int z, uint32_t& value) const
{
    const uint32_t voxel = isInside(x, y, z) ? at(vec3i{x, y, z} - origin) : 0;
    if (voxel)
        value = voxel;
    return voxel != 0;
}

bool sVoxelData::getColor(int x, int y, int z, vec3& color) const
{
    uint32_t voxel = 0;
    if (!get(x, y, z, voxel))
        return false;
    color = getVoxelColor(voxel);
    return true;
}

bool sVoxelData::set(int x, int y, int z, uint32_t value)
{
    if (!isInside(x, y, z))
        return false;
    at(vec3i{x, y, z} - origin) = value;
    return true;
}

void sVoxelData::setAnimPalette(const sVoxelAnimPalette& colors)
{
    palette = colors.clone();
}

/// Glass is hidden by anything, but hides only other glass.
static bool hides(uint32_t neighbour, bool faceOfGlass)
{
    const uint32_t kind = getVoxelMask(neighbour) & (eVoxelMask::Present | eVoxelMask::Glass);
    return faceOfGlass ? kind != 0 : kind == eVoxelMask::Present;
}

void sVoxelData::calculateVisibilityMask()
{
    using namespace eVoxelMask;
    const ptrdiff_t row = size.x, slice = row * size.y;
    // Masks can be rewritten during the walk, since hides looks only at Present and Glass, and
    // both are kept.
    forEachVoxel(getCells(), [&](const vec3i& cell) {
        uint32_t* const voxel = &at(cell);
        if (!(getVoxelMask(*voxel) & Present))
            return;

        const uint32_t glass = getVoxelMask(*voxel) & Glass;
        const auto face = [&](uint32_t bit, bool atEdge, ptrdiff_t step) {
            // The edge comes first, as voxel[step] would otherwise read from another row or beyond
            // the array. An opaque voxel beside glass keeps its face, while the glass loses its
            // own.
            return atEdge || !hides(voxel[step], glass) ? bit : 0;
        };
        const uint32_t faces = face(PlusX, cell.x == size.x - 1, 1) | face(MinusX, cell.x == 0, -1) |
                               face(Top, cell.y == size.y - 1, row) | face(Bottom, cell.y == 0, -row) |
                               face(PlusZ, cell.z == size.z - 1, slice) | face(MinusZ, cell.z == 0, -slice);
        *voxel = (*voxel & VOXEL_COLOR_BITS) | (Present | glass | faces) << VOXEL_MASK_SHIFT;
    });
}

void sVoxelData::clearVisibilityMaskBits(uint8_t bits)
{
    for (uint32_t& voxel : voxels)
        voxel &= ~(uint32_t(bits) << VOXEL_MASK_SHIFT);
}
