/*
 * Builds the voxel house that the benchmarks share and names the box of it that they mesh, which
 * starts one layer up.
 */
#pragma once

#include "game/level/voxels/sVoxelData.h"

/// A hollow house of 64 x 48 x 64 with two inner floors.
inline sVoxelData makeHouse()
{
    sVoxelData house({-32, -1, -32}, {64, 48, 64});
    house.getCells().forEach([&](const vec3i& cell) {
        const bool wall = cell.x % 63 == 0 || cell.z % 63 == 0;
        const bool floor = cell.y == 15 || cell.y == 31 || cell.y == 47;
        // On a wall along x, z % 21 is 0, so x alone decides: windows at 15 to 19, 36 to 40 and 57
        // to 61.
        const bool window = cell.y % 16 >= 6 && cell.y % 16 < 11 &&
                            (cell.x % 21 > 14 && cell.x % 21 < 20) != (cell.z % 21 > 14 && cell.z % 21 < 20);
        if (floor || (wall && !window))
            house.at(cell) = floor ? 0x014080c0 : 0x01a0c0d0;
    });
    house.calculateVisibilityMask();
    return house;
}

inline const sVoxelBox ABOVE_GROUND = {{0, 1, 0}, {64, 48, 64}};
