/*
 * Stores the ground as rows of height samples and rows of cell bytes, and answers questions about
 * it by world position or by index. World positions first pass through one conversion to grid
 * units, which also pulls them inside the grid. A ray is clipped to the grid's rectangle, then
 * walked from cell to cell, and each cell on the way is tested as two triangles. Samples number
 * one more per axis than cells, so the two arrays have different row lengths, and every index
 * calculation depends on using the right one.
 */
#include "game/level/terrain/cHeightmap.h"

#include "engine/core/cLogger.h"
#include "engine/core/scalar.h"

using namespace Zelk;

namespace
{

constexpr float TINY = 1e-10f;

/// A stretch of a ray, in metres from its origin.
struct sStretch
{
    float begin, end;

    /// Keeps the part that lies between 0 and `size` on one axis.
    void clip(float origin, float direction, float size)
    {
        // A ray parallel to this axis never crosses its bounds, and dividing by its direction
        // would blow up. The stretch stays as it is, and intersectCell refuses the cells outside.
        if (std::abs(direction) < TINY)
            return;
        // A negative direction meets the high side first, hence the min and max below. From 10
        // with direction -0.5 and size 64, toLow is 20 and toHigh is -108, so the stretch ends at
        // 20 at the latest.
        const float toLow = -origin / direction, toHigh = (size - origin) / direction;
        begin = std::max(begin, std::min(toLow, toHigh));
        end = std::min(end, std::max(toLow, toHigh));
    }
};

/// Follows a line from cell to cell on one axis. Crossings are counted from 0 at its start to 1 at its end.
struct sCellWalk
{
    sCellWalk(float start, float way, float cellSize) : cell(int(start / cellSize))
    {
        // Without movement on this axis nextCrossing keeps its huge default, so the other axis is
        // chosen for each step.
        if (way == 0.0f)
            return;
        step = way > 0.0f ? 1 : -1;
        // With cells of 2, a start at 5 and a way of -6, the walk begins in cell 2, crosses its
        // lower edge at 1/6 of the way and another edge after each further 1/3.
        nextCrossing = (cellSize * float(way > 0.0f ? cell + 1 : cell) - start) / way;
        betweenCrossings = cellSize / std::abs(way);
    }

    void cross()
    {
        cell += step;
        nextCrossing += betweenCrossings;
    }

    int cell;
    int step = 0;
    float nextCrossing = 1e10f;
    float betweenCrossings = 0.0f;
};

} // namespace

// Both vectors start out as zeros, which is what a null array leaves behind. Width and depth must
// be at least 2, or the cell counts and the limits in getTile wrap around.
cHeightmap::cHeightmap(const float* heights, const uint8_t* tiles, uint32_t width, uint32_t depth, float cellSize)
    : mHeights(size_t(width) * depth), mTiles(size_t(width - 1) * (depth - 1)), mWidth(width), mDepth(depth),
      mCellSize(cellSize)
{
    if (heights)
        std::copy_n(heights, mHeights.size(), mHeights.begin());
    if (tiles)
        std::copy_n(tiles, mTiles.size(), mTiles.begin());
}

// --- by the place in the world --------------------------------------------------------------------------------------

inline vec2 cHeightmap::toGrid(float x, float z, float margin) const
{
    // The halving is a whole-number division: with 65 samples, 0 metres falls on sample 32.
    const auto along = [&](float metres, uint32_t samples) { // in this order, what is no number becomes 0
        return std::min(std::max(0.0f, metres / mCellSize + float(samples / 2)), float(samples) - margin);
    };
    return {along(x, mWidth), along(z, mDepth)};
}

float cHeightmap::getHeight(float x, float z) const
{
    const vec2 at = toGrid(x, z, 1.001f); // just inside the last cell
    const auto column = uint32_t(int(at.x)), row = uint32_t(int(at.y));
    // The row and column must leave room for a neighbour on the far side, since all four corners
    // are read below.
    if (column >= mWidth - 1 || row >= mDepth - 1)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Out of bounds index");
        return 0.0f;
    }

    const float u = at.x - float(column), v = at.y - float(row);
    const float* near = &mHeights[column + size_t(row) * mWidth];
    const float* far = near + mWidth;
    // The cell is split along the diagonal from near[1] to far[0], and each half is a plane
    // through its three corners. With near heights 0 and 4, far[0] at 2, u = 0.25 and v = 0.5, the
    // first half gives 0 + 1 + 1 = 2.
    if (v < 1.0f - u)
        return near[0] + u * (near[1] - near[0]) + v * (far[0] - near[0]);
    return far[1] + (1.0f - u) * (far[0] - far[1]) + (1.0f - v) * (near[1] - far[1]);
}

uint8_t cHeightmap::getTexture(float x, float z) const
{
    int column, row;
    getGridCoords(x, z, column, row);
    return getTileTexture(column, row);
}

void cHeightmap::getGridCoords(float x, float z, int& column, int& row) const
{
    // A margin of 1 lets the result reach the last sample, one past the last cell; getTile pulls
    // that back.
    const vec2 at = toGrid(x, z, 1.0f);
    column = int(at.x);
    row = int(at.y);
}

void cHeightmap::getGridCenterPos(int column, int row, vec3& position) const
{
    // Holds for odd sizes: with 65 samples and cells of 2 metres, cell 32 gets x = 1, midway
    // between the samples at 0 and 2.
    position.x = mCellSize * (float(column) - float(mWidth) / 2.0f + 1.0f);
    position.z = mCellSize * (float(row) - float(mDepth) / 2.0f + 1.0f);
    position.y = getHeight(position.x, position.z);
}

bool cHeightmap::checkIntersection(const vec3& origin, const vec3& segment, vec3& hit) const
{
    const vec2 extent = getExtent();
    const vec3 centre = {extent.x / 2.0f, 0.0f, extent.y / 2.0f};
    const vec3 start = origin + centre; // from the grid's corner
    // A segment of no length gets a zero direction; a single cell is then tested at most, and the
    // zero determinant there means no hit.
    const vec3 direction = normalizedOr(segment, {});

    sStretch inside = {0.0f, length(segment)};
    inside.clip(start.x, direction.x, extent.x);
    inside.clip(start.z, direction.z, extent.y);
    if (inside.begin > inside.end)
        return false;

    const vec3 entry = start + direction * inside.begin, way = direction * (inside.end - inside.begin);
    // The walk only picks cells, along the clipped part of the way. The triangles are tested
    // against the full segment, so clipping does not shift the hit.
    sCellWalk columns(entry.x, way.x, mCellSize), rows(entry.z, way.z, mCellSize);
    while (!intersectCell(columns.cell, rows.cell, start, segment, hit))
    {
        sCellWalk& nearer = columns.nextCrossing < rows.nextCrossing ? columns : rows;
        // 1 is the end of the clipped way. Written as a negation, the test also stops the loop
        // when the crossing is not a number.
        if (!(nearer.nextCrossing <= 1.0f))
            return false;
        nearer.cross();
    }
    // The hit was found in coordinates that start at the grid's corner, so it is moved back into
    // the world's.
    hit -= centre;
    return true;
}

bool cHeightmap::intersectCell(int column, int row, const vec3& origin, const vec3& segment, vec3& hit) const
{
    // A negative index turns into a huge unsigned one, so one comparison guards both ends. The
    // walk may start one cell outside, as when it enters exactly on the far edge, and then steps
    // in.
    if (uint32_t(column) >= mWidth - 1 || uint32_t(row) >= mDepth - 1)
        return false;
    const auto corner = [&](int i, int j) {
        return vec3{mCellSize * float(column + i), getHeightSample(column + i, row + j), mCellSize * float(row + j)};
    };
    float t;
    return rayTriangleIntersection(origin, segment, corner(0, 0), corner(0, 1), corner(1, 1), hit, t) ||
           rayTriangleIntersection(origin, segment, corner(1, 1), corner(1, 0), corner(0, 0), hit, t);
}

// --- samples --------------------------------------------------------------------------------------------------------

float cHeightmap::getHeightSample(int column, int row) const
{
    // Indices beyond the edge repeat the border sample, which lets averages near the edge read a
    // full square.
    return mHeights[std::clamp(column, 0, int(mWidth) - 1) + size_t(std::clamp(row, 0, int(mDepth) - 1)) * mWidth];
}

void cHeightmap::setHeightSample(uint32_t column, uint32_t row, float height)
{
    if (column < mWidth && row < mDepth)
        mHeights[column + size_t(row) * mWidth] = height;
}

void cHeightmap::setHeightSamples(float height)
{
    std::ranges::fill(mHeights, height);
}

void cHeightmap::setHeightSamples(const cHeightmap& other)
{
    if (hasSizeOf(other))
        std::ranges::copy(other.mHeights, mHeights.begin());
}

void cHeightmap::clampHeight(float minimum, float maximum)
{
    for (float& height : mHeights)
        height = std::min(std::max(height, minimum), maximum);
}

void cHeightmap::quantizeHeight8bit(float floor)
{
    constexpr float RANGE = HIGHEST_EDITED - LOWEST_EDITED;
    clampHeight(std::max(floor, LOWEST_EDITED), HIGHEST_EDITED);
    for (float& height : mHeights)
    {
        // The 254 steps over 16 metres are about 0.063 metres each. A height of 1 gets code 79 and
        // comes back as about 0.976, so even a floor may end up slightly lower after rounding.
        const float code = std::floor((height - LOWEST_EDITED) / RANGE * HIGHEST_CODE + 0.5f);
        height = code / HIGHEST_CODE * RANGE + LOWEST_EDITED;
    }
}

// --- cells ----------------------------------------------------------------------------------------------------------

void cHeightmap::setTileTexture(uint32_t column, uint32_t row, uint8_t texture)
{
    // Too large an index is reported but still stored by its low seven bits: 200 becomes 72. The
    // vegetation bit is not disturbed.
    if (texture > TEXTURE_BITS)
        cLogger::logInternal(eLogSeverity::CodeError, "Invalid Texture tile index");
    setTileBits(column, row, TEXTURE_BITS, texture);
}

void cHeightmap::setVegetation(uint32_t column, uint32_t row, bool on)
{
    setTileBits(column, row, VEGETATION_BIT, on ? VEGETATION_BIT : 0);
}

void cHeightmap::setTileAttributes(const cHeightmap& other)
{
    if (hasSizeOf(other))
        mTiles = other.mTiles;
}

uint8_t cHeightmap::getTile(uint32_t column, uint32_t row) const
{
    // An index past the end, or a negative one that has wrapped around, gives the last cell.
    return mTiles[std::min(column, mWidth - 2) + size_t(std::min(row, mDepth - 2)) * (mWidth - 1)];
}

void cHeightmap::setTileBits(uint32_t column, uint32_t row, uint8_t mask, uint8_t bits)
{
    if (column >= mWidth - 1 || row >= mDepth - 1)
        return;
    uint8_t& tile = mTiles[column + size_t(row) * (mWidth - 1)];
    // Replaces only the masked bits: 0x85 with mask 0x7f and bits 9 becomes 0x89, so the plant
    // stays while the texture changes.
    tile = (tile & ~mask) | (bits & mask);
}

bool rayTriangleIntersection(const vec3& origin, const vec3& segment, const vec3& a, const vec3& b, const vec3& c,
                             vec3& hit, float& t)
{
    const vec3 ab = b - a, ac = c - a, p = cross(segment, ac);
    const float determinant = dot(ab, p);
    // A determinant near 0 means that the segment runs parallel to the triangle or that the
    // triangle has no area. Taking the absolute value lets hits from either side count.
    if (std::abs(determinant) < TINY)
        return false;

    const vec3 fromA = origin - a, q = cross(fromA, ab);
    // u and v are the shares of ab and ac that lead from a to the meeting point; inside the
    // triangle neither is negative and their sum is at most 1.
    const float u = dot(fromA, p) / determinant, v = dot(segment, q) / determinant;
    if (u < 0.0f || v < 0.0f || u + v > 1.0f)
        return false;

    // Both outputs are written before the last check, so they may be changed even when the answer
    // is false.
    t = dot(ac, q) / determinant;
    hit = origin + segment * t;
    return t >= 0.0f && t <= 1.0f;
}
