#include "game/level/objects/cVoxelCarver.h"

#include "engine/core/random.h"
#include "engine/core/scalar.h"
#include "game/level/voxels/voxelQueries.h"

using namespace Zelk;

namespace
{

constexpr int SUPPORT_SWEEPS = 3; // each carries it one step further, and what lies four away has none left
constexpr uint32_t STUMP_PATTERN = 0x5208dd0d; // a bit for each column: one layer higher
constexpr int LEAST_SOOT = 10;                 // of 255
constexpr int SOOT_SPREAD = 20;                // of 255

uint32_t blackened(uint32_t voxel)
{
    const uint32_t soot = uint32_t(LEAST_SOOT + randomInt(SOOT_SPREAD));
    for (const int shift : {0, 8, 16})
        voxel -= std::min(voxel >> shift & 0xff, soot) << shift;
    return voxel;
}

// Support is worked out for sixteen cells of a row at once. It counts from 0 meanwhile, so that the lanes which a shift
// leaves empty carry nothing.
using tCells __attribute__((vector_size(16), aligned(1), may_alias)) = uint8_t; // clang aligns only the name
constexpr int LANES = sizeof(tCells);
constexpr uint8_t ON_GROUND = FULL_SUPPORT - NO_SUPPORT;
constexpr tCells LANE = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};

tCells& cellsAt(uint8_t* first)
{
    return *reinterpret_cast<tCells*>(first);
}

tCells stronger(tCells a, tCells b)
{
    return a > b ? a : b;
}

tCells weakened(tCells cells, tCells steps)
{
    return stronger(cells, steps) - steps;
}

/// Air hands nothing up.
void keepUnderVoxels(uint8_t* row, const uint32_t* voxels, int width)
{
    int x = 0;
    for (; x + LANES <= width; x += LANES)
    {
        uint8_t solid[LANES]; // a loop of a fixed length is one for the vector unit
        for (int lane = 0; lane < LANES; lane++)
            solid[lane] = voxels[x + lane] ? 0xff : 0;
        cellsAt(row + x) &= cellsAt(solid);
    }
    for (; x < width; x++)
        row[x] *= voxels[x] != 0;
}

/// Each cell takes from the one that lies so many steps before it.
template <uint8_t STEPS>
tCells takeFromLeft(tCells cells)
{
    const auto shifted = [&]<int... I>(std::integer_sequence<int, I...>)
    {
        return __builtin_shufflevector(tCells{}, cells, (LANES - STEPS + I)...);
    };
    return stronger(cells, weakened(shifted(std::make_integer_sequence<int, LANES>()), tCells{} + STEPS));
}

/// Each cell of a row takes from its four neighbours, in place and from left to right.
void spreadSupport(uint8_t* row, int width, int stride)
{
    uint8_t left = 0;
    for (int x = 0; x < width; x += LANES)
    {
        uint8_t* here = row + x;
        const tCells around = stronger(cellsAt(here + 1), stronger(cellsAt(here - stride), cellsAt(here + stride)));
        tCells cells = stronger(cellsAt(here), weakened(around, tCells{} + 1));
        cells = takeFromLeft<8>(takeFromLeft<4>(takeFromLeft<2>(takeFromLeft<1>(cells))));
        cellsAt(here) = stronger(cells, weakened(tCells{} + left, LANE + 1));
        left = here[LANES - 1];
    }
    cellsAt(row + width) = tCells{}; // no way leads around outside the grid
}

/// From here on it no longer counts from 0.
void writeSupport(uint8_t* row, int8_t* support, int width)
{
    int x = 0;
    for (; x + LANES <= width; x += LANES)
        *reinterpret_cast<tCells*>(support + x) = cellsAt(row + x) + uint8_t(NO_SUPPORT);
    for (; x < width; x++)
        support[x] = int8_t(row[x] + NO_SUPPORT);
}

} // namespace

void computeVoxelSupport(const sVoxelData& voxels, std::span<int8_t> support)
{
    // One layer, in a frame of cells that carry nothing. It climbs through the model.
    const vec3i size = voxels.size;
    const int stride = size.x + LANES;
    std::vector<uint8_t> layer(size_t(stride * (size.z + 2)));
    const auto rowAt = [&](int z) { return layer.data() + (z + 1) * stride; };
    for (int z = 0; z < size.z; z++)
        std::fill_n(rowAt(z), size.x, ON_GROUND);

    for (int y = 0; y < size.y; y++)
    {
        for (int z = 0; z < size.z; z++)
            keepUnderVoxels(rowAt(z), voxels.voxels.data() + voxels.indexOf(0, y, z), size.x);
        for (int sweep = 0; y > 0 && sweep < SUPPORT_SWEEPS; sweep++)
            for (int z = 0; z < size.z; z++)
                spreadSupport(rowAt(z), size.x, stride);
        for (int z = 0; z < size.z; z++)
            writeSupport(rowAt(z), support.data() + voxels.indexOf(0, y, z), size.x);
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

    const sVoxelBox rowsAboveGround = {{0, 1, 0}, {1, mVoxels.size.y, mVoxels.size.z}};
    rowsAboveGround.forEach([&](vec3i cell) {
        const size_t row = mVoxels.indexOf(0, cell.y, cell.z);
        const int8_t *now = mSupport.data() + row, *before = mFormerSupport.data() + row;
        if (std::equal(now, now + mVoxels.size.x, before))
            return;
        for (; cell.x < mVoxels.size.x; cell.x++)
            if (now[cell.x] <= 0 && now[cell.x] != before[cell.x] && mVoxels.at(cell))
                breakOff(cell);
    });
}
