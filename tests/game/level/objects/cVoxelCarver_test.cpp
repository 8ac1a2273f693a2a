/*
 * Tests how support spreads through a voxel grid and what a carver removes when it cuts into one.
 * The fast computation is compared with a plain version of the same rule on many random grids, and
 * worked by hand on a gallows. The carver is then judged by the samples it returns and by the
 * voxels left in the grid, which it changes in place.
 */
#include "game/level/objects/cVoxelCarver.h"

#include <gtest/gtest.h>

#include <random>

namespace
{

constexpr uint32_t GREY = 0x01808080;

void fill(sVoxelData& voxels, const sVoxelBox& box)
{
    box.forEach([&](const vec3i& cell) { voxels.at(cell) = GREY; });
}

std::vector<int8_t> supportOf(const sVoxelData& voxels)
{
    std::vector<int8_t> support(voxels.voxels.size());
    computeVoxelSupport(voxels, support);
    return support;
}

/// The rule, a cell at a time.
std::vector<int8_t> supportCellByCell(const sVoxelData& voxels)
{
    std::vector<int8_t> support(voxels.voxels.size());
    const auto at = [&](int x, int y, int z) {
        return voxels.isInside(x, y, z) ? support[voxels.indexOf(x, y, z)] : NO_SUPPORT;
    };
    // Layers go from the ground up, since a cell starts with the support of the one below it.
    for (int y = 0; y < voxels.size.y; y++)
    {
        const sVoxelBox layer = {{0, y, 0}, {voxels.size.x, y + 1, voxels.size.z}};
        layer.forEach([&](const vec3i& c) {
            // An empty cell starts with none, but the sweeps below raise it like a filled one, and
            // the layer above may build on that.
            support[voxels.indexOf(c.x, y, c.z)] = !voxels.at(c) ? NO_SUPPORT : y ? at(c.x, y - 1, c.z) : FULL_SUPPORT;
        });
        for (int sweep = 0; y > 0 && sweep < 3; sweep++)
            layer.forEach([&](const vec3i& c) {
                const int best =
                    std::max({at(c.x - 1, y, c.z), at(c.x + 1, y, c.z), at(c.x, y, c.z - 1), at(c.x, y, c.z + 1)});
                // Each step sideways costs 1, and a cell keeps its own value if that is higher.
                support[voxels.indexOf(c.x, y, c.z)] = int8_t(std::max<int>(at(c.x, y, c.z), best - 1));
            });
    }
    return support;
}

/// A column at x = 8 with a beam on it, which reaches to x = 0.
sVoxelData makeGallows()
{
    sVoxelData gallows({}, {9, 10, 1});
    fill(gallows, {{8, 0, 0}, {9, 10, 1}});
    fill(gallows, {{0, 9, 0}, {9, 10, 1}});
    return gallows;
}

} // namespace

TEST(VoxelSupport, ABeamIsCarriedForThreeCells)
{
    const sVoxelData gallows = makeGallows();
    const std::vector<int8_t> support = supportOf(gallows);
    const int8_t* beam = &support[gallows.indexOf(0, 9, 0)];
    // The empty cells beside the column in layer 8 hold 3, 2 and 1 and hand them to the beam
    // above; three sweeps in layer 9 add 0, -1 and -2. The last two cells are out of reach.
    EXPECT_EQ(std::vector<int>(beam, beam + 9), (std::vector<int>{NO_SUPPORT, NO_SUPPORT, -2, -1, 0, 1, 2, 3, 4}));
}

TEST(VoxelSupport, HoldsForGridsOfAnyShape)
{
    // A fixed seed, so every run tests the same grids.
    std::mt19937 dice(1);
    for (const vec3i& size : {vec3i{1, 1, 1}, {5, 1, 4}, {1, 6, 9}, {16, 5, 1}, {17, 9, 7}, {150, 4, 3}, {33, 12, 20}})
        for (const unsigned oneIn : {2, 9, 200})
        {
            sVoxelData voxels({}, size);
            for (uint32_t& voxel : voxels.voxels)
                voxel = dice() % oneIn ? 0 : GREY;
            // A full column in one corner, so that even the sparsest grid has something that
            // carries.
            fill(voxels, {{}, {1, size.y, 1}});
            EXPECT_EQ(supportOf(voxels), supportCellByCell(voxels)) << size.x << " wide, one in " << oneIn;
        }
}

TEST(VoxelCarver, WhatLosesItsSupportFallsAndWhatNeverHadAnyStays)
{
    sVoxelData gallows = makeGallows();
    cVoxelCarver carver(gallows, 0);
    // The neighbours' centres lie 1 away, outside the radius of 0.6, so the hole is a single cell.
    // Cells 5 to 8 of the column fall with it, and 2 to 8 of the beam; 0 and 1 had no support to
    // lose.
    EXPECT_EQ(carver.carve({8.5f, 4.5f, 0.5f}, 0.6f, 0.0f, false).size(), 1u + 4u + 7u); // hole, column, beam

    EXPECT_NE(gallows.at(8, 3, 0), 0u);
    EXPECT_EQ(gallows.at(8, 5, 0), 0u);
    EXPECT_EQ(gallows.at(2, 9, 0), 0u);
    EXPECT_NE(gallows.at(1, 9, 0), 0u);
}

TEST(VoxelCarver, ARaggedBlackenedStumpRemains)
{
    sVoxelData block({-8, -1, -8}, {16, 5, 16});
    fill(block, block.getCells());
    cVoxelCarver carver(block, 7);
    const auto removed = carver.carve({}, 30.0f, 30.0f, true);
    // Far more voxels vanish than are returned: the list ends at MAX_SAMPLES.
    ASSERT_EQ(removed.size(), size_t(cVoxelCarver::MAX_SAMPLES));
    // The samples keep the colour from before the blackening: 0x80 / 255 is about 0.5.
    EXPECT_NEAR(removed[0].color.y, 0.5f, 0.01f);

    int left[5] = {};
    block.getCells().forEach([&](const vec3i& cell) {
        const uint32_t voxel = block.at(cell), grey = voxel & 0xff;
        left[cell.y] += voxel != 0;
        // What remains is darker by 10 to 29 of 255, still a pure grey, with its top byte
        // unchanged.
        EXPECT_TRUE(!voxel || (grey >= 0x80 - 29 && grey <= 0x80 - 10 && voxel == (0x01000000 | grey * 0x010101)));
    });
    // Two full layers of 16 * 16 = 256 cells remain, then a ragged one, then nothing.
    EXPECT_EQ(left[0] + left[1], 512);
    EXPECT_NEAR(left[2], 104, 20);
    EXPECT_EQ(left[3] + left[4], 0);
    EXPECT_TRUE(carver.carve({}, 30.0f, 30.0f, true).empty()); // the same stump again
}
