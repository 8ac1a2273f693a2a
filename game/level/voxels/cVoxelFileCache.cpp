#include "game/level/voxels/cVoxelFileCache.h"

#include "engine/io/bytes.h"
#include "engine/io/cFileManager.h"
#include "game/level/voxels/voxelFaces.h"

#include <strings.h>

#include <algorithm>
#include <bit>
#include <numeric>
#include <optional>
#include <span>

// A voxel file is a header and named matrices, all in little-endian words:
//
//   header  version, colour format, handedness, compressed, masks encoded, matrix count
//   matrix  length of the name (one byte), name, size, position, voxels
//
// Compressed voxels come a z slice at a time: single voxels, runs (RUN, count, voxel), and END_OF_SLICE. A matrix named
// "pivot" only marks the model's origin.

using namespace Zelk;

namespace
{

constexpr uint32_t RUN = 2;
constexpr uint32_t END_OF_SLICE = 6;
constexpr uint64_t MAX_CELLS = 1 << 22; // the largest building has 2% of it
constexpr uint64_t MAX_FACES = 1 << 18; // in sight; each takes half a kilobyte once it is a mesh
constexpr uint32_t PIVOT_DEPTH = 2;     // layers by which a model sinks below its pivot

constexpr uint32_t FIRST_NOISE_TILE = 0x110000; // where a voxel with a palette would have its blue
constexpr uint32_t NO_ENTRY = 0xffffffff;

struct sHeader
{
    uint32_t version, colorFormat, handedness, compressed, masksEncoded, matrixCount;
};

struct sMatrix
{
    std::string_view name;
    std::array<uint32_t, 3> size = {}, position = {};
    std::string_view data; // from its voxels to the end of the file

    bool isPivot() const { return name.size() >= 5 && strncasecmp(name.data(), "pivot", 5) == 0; }
};

/// What lies beyond the end reads as zeros.
bool readData(std::string_view& rest, void* destination, size_t length)
{
    const bool whole = length <= rest.size();
    if (whole)
        std::memcpy(destination, rest.data(), length);
    else
        std::memset(destination, 0, length);
    rest.remove_prefix(std::min(length, rest.size()));
    return whole;
}

/// At most `limit`: three words can overflow any product.
uint64_t multiply(const std::array<uint32_t, 3>& factors, uint32_t limit)
{
    uint64_t product = 1;
    for (const uint32_t factor : factors)
        product = std::min<uint64_t>(product * factor, limit);
    return product;
}

/// Into `cells`; what does not fit is dropped.
void unpackSlice(std::string_view& rest, std::span<uint32_t> cells)
{
    for (uint32_t voxel; readData(rest, &voxel, sizeof voxel) && voxel != END_OF_SLICE;)
    {
        uint32_t count = 1;
        if (voxel == RUN)
        {
            readData(rest, &count, sizeof count);
            readData(rest, &voxel, sizeof voxel);
        }
        const size_t kept = std::min<size_t>(count, cells.size());
        std::ranges::fill(cells.first(kept), voxel);
        cells = cells.subspan(kept);
    }
}

/// Moves past one without unpacking it. Nothing when the file ends before its voxels begin.
std::optional<sMatrix> takeMatrix(std::string_view& rest, bool compressed)
{
    sMatrix matrix;
    uint8_t nameLength;
    if (!takeValue(rest, nameLength) || !takeBytes(rest, nameLength, matrix.name) || !takeValue(rest, matrix.size) ||
        !takeValue(rest, matrix.position))
        return {};

    matrix.data = rest;
    if (compressed)
        for (uint32_t z = 0; z < matrix.size[2] && !rest.empty(); z++)
            unpackSlice(rest, {});
    else
        rest.remove_prefix(std::min<uint64_t>(multiply(matrix.size, UINT32_MAX) * sizeof(uint32_t), rest.size()));
    return matrix;
}

/// An empty one when there is no such matrix. Its position is taken from the pivot.
sMatrix findMatrix(std::string_view rest, const sHeader& header, std::string_view name)
{
    std::optional<sMatrix> wanted, pivot;
    for (uint32_t i = 0; i < header.matrixCount; i++)
    {
        const std::optional<sMatrix> matrix = takeMatrix(rest, header.compressed);
        if (!matrix)
            break;
        if (matrix->isPivot())
            pivot = matrix;
        else if (name.empty() ? !wanted : matrix->name == name)
            wanted = matrix;
    }

    sMatrix found = wanted.value_or(sMatrix());
    if (pivot)
    {
        found.position[0] -= pivot->position[0];
        found.position[1] -= pivot->position[1] + PIVOT_DEPTH;
        found.position[2] -= pivot->position[2];
    }
    return found;
}

/// Null when it is too large.
std::unique_ptr<sVoxelData> makeEmptySet(const sMatrix& matrix)
{
    // Loops run over the other two even where one size is 0.
    const auto [x, y, z] = matrix.size;
    if (multiply({std::max(x, 1u), std::max(y, 1u), std::max(z, 1u)}, MAX_CELLS + 1) > MAX_CELLS)
        return nullptr;
    try
    {
        return std::make_unique<sVoxelData>(std::bit_cast<vec3i>(matrix.position), std::bit_cast<vec3i>(matrix.size));
    }
    catch (const std::bad_alloc&)
    {
        return nullptr;
    }
}

void readVoxels(std::string_view rest, bool compressed, sVoxelData& set)
{
    if (set.voxels.empty())
        return;
    if (!compressed)
    {
        readData(rest, set.voxels.data(),
                 std::min(set.voxels.size(), rest.size() / sizeof(uint32_t)) * sizeof(uint32_t));
        return;
    }
    for (int z = 0; z < set.size.z && !rest.empty(); z++)
        unpackSlice(rest, {&set.at(0, 0, z), size_t(set.size.x * set.size.y)});
}

/// As its file says, whatever the neighbours are.
uint64_t countVisibleFaces(const sVoxelData& set)
{
    return std::transform_reduce(set.voxels.begin(), set.voxels.end(), uint64_t(0), std::plus(),
                                 [](uint32_t voxel) { return std::popcount(getVisibleFaces(voxel)); });
}

void moveColorsToPalette(sVoxelData& set)
{
    set.setAnimPalette({});
    for (uint32_t& voxel : set.voxels)
    {
        if (!getVoxelMask(voxel))
            continue;
        const int entry = set.palette->addColor(&voxel, 1, false);
        if (entry < 0)
            cLogger::logInternal(eLogSeverity::CodeError, "Too many colors???");
        voxel = entry < 0 ? NO_ENTRY : uint32_t(entry) | FIRST_NOISE_TILE | (voxel & ~VOXEL_COLOR_BITS);
    }
    set.calculateVisibilityMask();
}

std::unique_ptr<sVoxelData> readSet(const char* path, const char* matrixName)
{
    const shared_ptr<cFile> file = cSingleton<cFileManager>::mSingleton->load(path);
    std::string_view rest(file->getData(), file->getSize());
    sHeader header;
    if (!takeValue(rest, header))
        return nullptr;
    if (header.colorFormat != 0)
        cLogger::logInternal(eLogSeverity::AssetError, "colorFormat != 0 in :%s", path);
    if (!header.masksEncoded)
        cLogger::logInternal(eLogSeverity::AssetError, "visibilityMaskEncoded is false in :%s", path);

    const sMatrix matrix = findMatrix(rest, header, matrixName);
    std::unique_ptr<sVoxelData> set = makeEmptySet(matrix);
    if (set)
        readVoxels(matrix.data, header.compressed, *set);
    if (!set || countVisibleFaces(*set) > MAX_FACES)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "Voxel matrix is too large in %s", path);
        return nullptr;
    }
    if (set->size.x == 0)
        cLogger::logInternal(eLogSeverity::AssetError, "No '%s' matrix found in %s", matrixName, path);

    set->name = matrix.name;
    set->clearVisibilityMaskBits(eVoxelMask::Glass);
    return set;
}

} // namespace

cVoxelFileCache::cVoxelFileCache()
{
    cSingleton<cVoxelFileCache>::mSingleton = this;
}

cVoxelFileCache::~cVoxelFileCache()
{
    cSingleton<cVoxelFileCache>::mSingleton = nullptr;
}

const sVoxelData* cVoxelFileCache::loadVoxelData(const char* file, const char* matrixName, bool withPalette)
{
    if (!matrixName)
        matrixName = "";
    const std::string key = std::string(file) + '#' + matrixName + (withPalette ? "_1" : "_0");
    if (const auto known = mSets.find(key); known != mSets.end())
        return known->second.get();

    std::unique_ptr<sVoxelData> set = readSet(file, matrixName);
    if (!set)
        return nullptr;
    if (withPalette)
        moveColorsToPalette(*set);
    return (mSets[key] = std::move(set)).get();
}
