#pragma once

#include "game/level/voxels/sVoxelData.h"

/// Answers what `sVoxelData::getVoxelSideAO` does, for many corners of one set and several times as fast: it weighs six
/// cells of a row with one look-up, and remembers the last corners, since up to four faces of a wall meet in each.
class cCornerShades
{
public:
    explicit cCornerShades(const sVoxelData& set); // which must not change meanwhile

    /// The colour of a voxel at a corner of its face, with the corner's share of the sky in the top byte. The point is
    /// counted from the set's origin.
    uint32_t shade(uint32_t voxel, const vec3i& point, int face);

private:
    struct sShade
    {
        uint32_t corner = UINT32_MAX; // point and face
        uint32_t occluder = 0;        // its colour
        float tint = 0.0f;            // how much of that the corner takes on
        uint32_t sky = 0;             // 255 is all of it
    };
    static constexpr int MEMORY_BITS = 13; // room for the corners of two slices of a large building

    sShade measure(const vec3i& point, int face) const;

    const sVoxelData& mSet;
    /// For each point on a row of cells, a bit for each of the six cells around it: is it solid?
    std::vector<uint8_t> mWindows;
    std::vector<sShade> mMemory; // by a hash of the corner
};
