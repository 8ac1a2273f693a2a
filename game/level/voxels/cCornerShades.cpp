/*
 * Works out how solid voxels darken the corners of faces. The constructor packs the cells around
 * each grid point of a row into a window of bits, so later changes to the voxels don't reach the
 * windows. shade answers for one corner from a small memory or else calls measure, which looks up
 * whole rows by their windows in a table made once and adds their weights by octant.
 */
#include "game/level/voxels/cCornerShades.h"

#include "game/level/voxels/voxelFaces.h"

namespace
{

constexpr int SPAN = 2 * SHADE_REACH;
constexpr int WINDOW_COUNT = 1 << SPAN;
constexpr float MAX_TINT = 0.5f; // by an occluder of full strength

/// A cell that shades a corner, as one number. The greater of two is the heavier, or else the one earlier in memory.
constexpr int toRank(int weight, const vec3i& offset)
{
    // Smaller offsets get greater digits, and z counts before y and x, so among equal weights the
    // first cell in memory wins. A digit has 3 bits, which limits SHADE_REACH to 4.
    const auto digit = [](int value) { return SHADE_REACH - 1 - value; };
    return weight << 9 | digit(offset.z) << 6 | digit(offset.y) << 3 | digit(offset.x);
}
constexpr int getRankWeight(int rank)
{
    return rank >> 9;
}
constexpr vec3i getRankOffset(int rank)
{
    const auto value = [](int digit) { return SHADE_REACH - 1 - (digit & 7); };
    return {value(rank), value(rank >> 3), value(rank >> 6)};
}

/// What the solid cells of one row do to a corner.
struct sRowShade
{
    uint8_t weights[2] = {}; // of those towards -x, and towards +x
    uint16_t strongest = 0;  // a rank
};

struct sRowShades
{
    sRowShade byWindow[SPAN][SPAN][WINDOW_COUNT]; // by the row's z and y

    sRowShades()
    {
        // Adds each cell to the windows that have its bit set, so that measure needs one lookup a
        // row instead of a loop over its cells.
        sVoxelBox{{}, {SPAN, SPAN, SPAN}}.forEach([this](const vec3i& cell) {
            const vec3i offset = cell - vec3i{SHADE_REACH, SHADE_REACH, SHADE_REACH};
            const int weight = getShadeWeight(offset);
            for (int window = 0; window < WINDOW_COUNT; window++)
            {
                if (!(window >> cell.x & 1))
                    continue;
                sRowShade& row = byWindow[cell.z][cell.y][window];
                row.weights[offset.x >= 0] += uint8_t(weight);
                row.strongest = std::max(row.strongest, uint16_t(toRank(weight, offset)));
            }
        });
    }
};

} // namespace

cCornerShades::cCornerShades(const sVoxelData& set)
    : mSet(set), mWindows(size_t(set.size.x + 1) * set.size.y * set.size.z), mMemory(1 << MEMORY_BITS)
{
    const int width = set.size.x;
    uint8_t* windows = mWindows.data();
    for (size_t first = 0; first < set.voxels.size(); first += width, windows += width + 1)
    {
        const uint32_t* row = &set.voxels[first];
        unsigned window = 0;
        for (int x = 0; x < width + SHADE_REACH; x++) // the cell that slides in
        {
            // Once stored, bit 0 is the cell SHADE_REACH before the point, and the top bit is the
            // farthest one after it. Cells beyond the ends of the row count as empty.
            window = window >> 1 | unsigned(x < width && row[x]) << (SPAN - 1);
            if (const int point = x - (SHADE_REACH - 1); point >= 0)
                windows[point] = uint8_t(window);
        }
    }
}

uint32_t cCornerShades::shade(uint32_t voxel, const vec3i& point, int face)
{
    constexpr uint32_t GOLDEN_RATIO = 0x9e3779b9; // of 2^32: scatters neighbouring numbers
    const uint32_t index = uint32_t(point.x + (mSet.size.x + 1) * (point.y + (mSet.size.y + 1) * point.z));
    const uint32_t corner = index * uint32_t(VOXEL_FACES.size()) + face;

    sShade& shade = mMemory[corner * GOLDEN_RATIO >> (32 - MEMORY_BITS)];
    // Corners that scatter to the same slot overwrite each other, so the full number is compared.
    if (shade.corner != corner)
    {
        shade = measure(point, face);
        shade.corner = corner;
    }
    return lerpColor(voxel, shade.occluder, shade.tint) | shade.sky << VOXEL_MASK_SHIFT;
}

cCornerShades::sShade cCornerShades::measure(const vec3i& point, int face) const
{
    static const sRowShades rows;
    const sVoxelBox offsets = getShadingCells(VOXEL_FACES[face]);
    const sVoxelBox cells = mSet.clip({point + offsets.start, point + offsets.end});
    // The bits of a window whose cells lie in front of the face.
    const int inFront = (1 << (offsets.end.x + SHADE_REACH)) - (1 << (offsets.start.x + SHADE_REACH));

    std::array<int, 8> octantWeights = {};
    int strongest = 0;
    for (int z = cells.start.z; z < cells.end.z; z++)
    {
        for (int y = cells.start.y; y < cells.end.y; y++)
        {
            const int window = mWindows[point.x + (mSet.size.x + 1) * (y + mSet.size.y * z)] & inFront;
            if (!window)
                continue;
            const vec3i offset = {-1, y - point.y, z - point.z};
            const sRowShade& row = rows.byWindow[offset.z + SHADE_REACH][offset.y + SHADE_REACH][window];
            // The offset has x = -1, so it names the octant towards -x; the one towards +x follows
            // it.
            octantWeights[getOctant(offset)] += row.weights[0];
            octantWeights[getOctant(offset) + 1] += row.weights[1];
            strongest = std::max<int>(strongest, row.strongest);
        }
    }
    // Without this, rank 0 would be read as an offset, and the voxel there taken for an occluder.
    if (getRankWeight(strongest) == 0)
        return {.sky = 255};

    // The occluder's mask sets the tint: 51 gives 0.1, and 255 gives the full 0.5.
    const uint32_t occluder = makeOccluder(mSet.at(point + getRankOffset(strongest)), getRankWeight(strongest));
    return {.occluder = occluder,
            .tint = float(getVoxelMask(occluder)) / 255.0f * MAX_TINT,
            .sky = uint32_t(getSkyShare(octantWeights) * 255.0f)};
}
