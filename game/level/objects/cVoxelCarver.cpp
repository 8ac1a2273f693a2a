#include "game/level/objects/cVoxelCarver.h"

#include "engine/core/random.h"
#include "engine/core/scalar.h"
#include "game/level/voxels/voxelQueries.h"

using namespace Zelk;

namespace
{

constexpr int SUPPORT_SWEEPS = 3;
constexpr uint32_t STUMP_PATTERN = 0x5208dd0d; // a bit for each column: one layer higher
constexpr int LEAST_SOOT = 10;                 // of 255, as the next
constexpr int SOOT_SPREAD = 20;

uint32_t blackened(uint32_t voxel)
{
    const uint32_t soot = uint32_t(LEAST_SOOT + randomInt(SOOT_SPREAD));
    for (const int shift : {0, 8, 16})
        voxel -= std::min(voxel >> shift & 0xff, soot) << shift;
    return voxel;
}

/// Each cell of a row takes from its four neighbours, in place. The row has a cell to spare at its end.
void spreadSupport(int8_t* row, const int8_t* previousRow, const int8_t* nextRow, int width)
{
    int left = NO_SUPPORT;
    for (int x = 0; x < width; x++)
    {
        const int fromOthers = std::max<int>(row[x], std::max({row[x + 1], previousRow[x], nextRow[x]}) - 1);
        left = std::max(fromOthers, left - 1);
        row[x] = int8_t(left);
    }
}

} // namespace

void computeVoxelSupport(const sVoxelData& voxels, std::span<int8_t> support)
{
    // One layer, in a frame of cells that carry nothing. It climbs through the model.
    const vec3i size = voxels.size;
    const int stride = size.x + 1;
    std::vector<int8_t> layer(size_t(stride * (size.z + 2)), NO_SUPPORT);
    const auto rowAt = [&](int z) { return layer.data() + (z + 1) * stride; };

    for (int y = 0; y < size.y; y++)
    {
        for (int z = 0; z < size.z; z++)
        {
            const uint32_t* cells = voxels.voxels.data() + voxels.indexOf(0, y, z);
            int8_t* row = rowAt(z);
            for (int x = 0; x < size.x; x++)
                row[x] = !cells[x] ? NO_SUPPORT : y == 0 ? FULL_SUPPORT : row[x];
        }
        for (int sweep = 0; y > 0 && sweep < SUPPORT_SWEEPS; sweep++)
            for (int z = 0; z < size.z; z++)
                spreadSupport(rowAt(z), rowAt(z - 1), rowAt(z + 1), size.x);
        for (int z = 0; z < size.z; z++)
            std::copy_n(rowAt(z), size.x, support.data() + voxels.indexOf(0, y, z));
    }
}

void shuffle(std::span<int> values)
{
    const int count = int(values.size());
    for (int i = 0; i < count - 1; i++)
        std::swap(values[i], values[i + std::rand() / (RAND_MAX / (count - i) + 1)]);
}

cVoxelCarver::cVoxelCarver(sVoxelData& voxels, unsigned seed)
    : mVoxels(voxels), mSeed(seed), mSupport(voxels.voxels.size()), mFormerSupport(voxels.voxels.size())
{
    computeVoxelSupport(mVoxels, mSupport);
}

std::span<const sRemovedVoxel> cVoxelCarver::carve(const vec3& center, float removalRadius, float darkeningRadius,
                                                   bool protectBottom)
{
    mSampleCount = 0;
    getSphereCells(mVoxels, center, std::max(removalRadius, darkeningRadius)).forEach([&](const vec3i& cell) {
        uint32_t& voxel = mVoxels.at(cell);
        if (!voxel)
            return;
        const float distance2 = lengthSquared(getCenter(cell) - center);
        if (distance2 < square(removalRadius) && (!protectBottom || cell.y > getStumpHeight(cell.x, cell.z)))
            breakOff(cell);
        else if (distance2 < square(darkeningRadius))
            voxel = blackened(voxel);
    });
    dropUnsupported();
    return {mSamples.data(), mSampleCount};
}

int cVoxelCarver::getStumpHeight(int x, int z) const
{
    return 1 + int(STUMP_PATTERN >> (mSeed + unsigned(101 * z + x)) % 32 & 1);
}

vec3 cVoxelCarver::getCenter(const vec3i& cell) const
{
    return (mVoxels.origin + cell).toFloat() + vec3{0.5f, 0.5f, 0.5f};
}

void cVoxelCarver::breakOff(const vec3i& cell)
{
    const uint32_t voxel = std::exchange(mVoxels.at(cell), 0);

    // Once there are enough, every other one takes the place of an earlier one.
    const size_t sample = mSampleCount < MAX_SAMPLES ? mSampleCount++ : size_t(randomInt(2 * MAX_SAMPLES));
    if (sample < MAX_SAMPLES)
        mSamples[sample] = {getCenter(cell), getVoxelColor(voxel)};
}

void cVoxelCarver::dropUnsupported()
{
    std::swap(mSupport, mFormerSupport);
    computeVoxelSupport(mVoxels, mSupport);

    const sVoxelBox aboveGround = {{0, 1, 0}, mVoxels.size};
    aboveGround.forEach([&](const vec3i& cell) {
        const size_t i = mVoxels.indexOf(cell.x, cell.y, cell.z);
        if (mSupport[i] != mFormerSupport[i] && mSupport[i] <= 0 && mVoxels.voxels[i])
            breakOff(cell);
    });
}
