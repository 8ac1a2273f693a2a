#pragma once

#include "engine/core/vecmath.h"
#include "game/level/voxels/sVoxelAnimPalette.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

/// A cell of a grid, or a number of cells along each axis. Signed, since ranges around a point may begin outside.
struct vec3i
{
    int x = 0, y = 0, z = 0;

    int& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }
    int operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
    vec3i operator+(const vec3i& v) const { return {x + v.x, y + v.y, z + v.z}; }
    vec3i operator-(const vec3i& v) const { return {x - v.x, y - v.y, z - v.z}; }
    bool operator==(const vec3i&) const = default;
    Zelk::vec3 toFloat() const { return {float(x), float(y), float(z)}; }
};

/// Cells by their indices, from `start` up to but without `end`.
struct sVoxelBox
{
    vec3i start, end;

    bool operator==(const sVoxelBox&) const = default;

    /// In the order in which they lie in memory.
    void forEach(const auto& visit) const
    {
        for (int z = start.z; z < end.z; z++)
            for (int y = start.y; y < end.y; y++)
                for (int x = start.x; x < end.x; x++)
                    visit(vec3i{x, y, z});
    }
};

/// The top byte of a voxel: whether it is drawn, and which of its faces can be seen.
namespace eVoxelMask
{
enum Enum : uint8_t
{
    Present = 0x01,
    PlusX = 0x02,
    MinusX = 0x04,
    Top = 0x08,
    Bottom = 0x10,
    PlusZ = 0x20,
    MinusZ = 0x40,
    Faces = 0x7e,
    Glass = 0x80,
};
}

// A voxel is one word: red in the lowest byte, then green, blue and the mask. 0 is an empty cell.
inline constexpr int VOXEL_MASK_SHIFT = 24;
inline constexpr uint32_t VOXEL_COLOR_BITS = 0xffffff;

constexpr uint32_t getVoxelMask(uint32_t voxel)
{
    return voxel >> VOXEL_MASK_SHIFT;
}
/// In a set with a palette.
constexpr uint32_t getVoxelEntry(uint32_t voxel)
{
    return voxel & 0xfff;
}
/// Red, green and blue from 0 to 1.
inline Zelk::vec3 getVoxelColor(uint32_t voxel)
{
    return {float(voxel & 0xff) / 255.0f, float(voxel >> 8 & 0xff) / 255.0f, float(voxel >> 16 & 0xff) / 255.0f};
}

struct sRaycastResult
{
    vec3i voxel;           // in model space
    vec3i normal;          // of the face through which the ray came in; 0 when it began inside
    float distance = 0.0f; // to where the ray leaves the voxel, in lengths of its direction
};

/// A model made of cubes. In model space a cube is one unit long, and that with the indices (0, 0, 0) has its lowest
/// corner at the origin.
struct sVoxelData
{
    sVoxelData() = default;
    sVoxelData(const vec3i& origin, const vec3i& size); // all empty
    sVoxelData(sVoxelData&&) = default;
    sVoxelData& operator=(sVoxelData&&) = default;

    std::unique_ptr<sVoxelData> clone() const;

    // By indices, which must lie in the grid.
    size_t indexOf(int x, int y, int z) const { return size_t(x + size.x * (y + size.y * z)); }
    uint32_t& at(int x, int y, int z) { return voxels[indexOf(x, y, z)]; }
    uint32_t at(int x, int y, int z) const { return voxels[indexOf(x, y, z)]; }
    uint32_t& at(const vec3i& cell) { return at(cell.x, cell.y, cell.z); }
    uint32_t at(const vec3i& cell) const { return at(cell.x, cell.y, cell.z); }

    sVoxelBox getCells() const { return {{}, size}; }
    sVoxelBox clip(const sVoxelBox& box) const; // to the grid

    /// Visits the cells of the box that are not empty, in the order in which they lie in memory. Most are empty.
    void forEachVoxel(const sVoxelBox& box, const auto& visit) const
    {
        sVoxelBox{{0, box.start.y, box.start.z}, {1, box.end.y, box.end.z}}.forEach([&](const vec3i& first) {
            const uint32_t* row = voxels.data() + indexOf(0, first.y, first.z);
            const uint32_t *voxel = row + box.start.x, *end = row + std::max(box.start.x, box.end.x);
            while ((voxel = std::find_if(voxel, end, std::identity())) != end)
                visit(vec3i{int(voxel++ - row), first.y, first.z});
        });
    }

    // In model space. False outside, and the getters also for an empty cell.
    bool isInside(int x, int y, int z) const;
    bool get(int x, int y, int z, uint32_t& value) const;
    bool getColor(int x, int y, int z, Zelk::vec3& color) const;
    bool set(int x, int y, int z, uint32_t value);

    void setAnimPalette(const sVoxelAnimPalette& colors);

    /// Finds anew which faces can be seen: after voxels came or went.
    void calculateVisibilityMask();
    void clearVisibilityMaskBits(uint8_t bits); // eVoxelMask

    /// The share of the sky that reaches a corner of a face; see voxelFaces.h. `occluder` gets the colour of the voxel
    /// that shades it most, and in its top byte how strongly.
    float getVoxelSideAO(const vec3i& position, int face, int corner, uint32_t& occluder) const;

    /// The first voxel on the way, in model space. The direction may have any length.
    bool rayCast(const Zelk::vec3& from, const Zelk::vec3& direction, float maxDistance, sRaycastResult& result) const;

    std::string name;
    vec3i origin;
    vec3i size;
    std::vector<uint32_t> voxels;               // x runs fastest, then y
    std::unique_ptr<sVoxelAnimPalette> palette; // with one, the low bits of a voxel are an entry of it, not a colour
};
