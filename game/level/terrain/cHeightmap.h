#pragma once

#include "engine/core/vecmath.h"

#include <cstdint>
#include <memory>
#include <vector>

/// The terrain's data: a grid of heights, centred on the origin, with columns along x and rows along z. Between four
/// samples lies a cell, which has a texture index and may bear a plant. Sizes should be odd, so that the middle sample
/// lies at the origin, and are 2 at least.
///
/// Getters take the nearest place inside the grid; setters ignore what lies outside.
class cHeightmap
{
public:
    // A cell's byte.
    static constexpr uint8_t TEXTURE_BITS = 0x7f;
    static constexpr uint8_t VEGETATION_BIT = 0x80;

    /// Files hold a height as one byte, from 0 for the lowest to this for the highest.
    static constexpr float HIGHEST_CODE = 254.0f;
    static constexpr float LOWEST_EDITED = -4.0f, HIGHEST_EDITED = 12.0f; // metres

    /// Copies both arrays, row after row. One that is null becomes all 0.
    cHeightmap(const float* heights, const uint8_t* tiles, uint32_t width, uint32_t depth, float cellSize);
    std::unique_ptr<cHeightmap> clone() const { return std::make_unique<cHeightmap>(*this); }

    uint32_t getWidth() const { return mWidth; } // samples
    uint32_t getDepth() const { return mDepth; }
    float getCellSize() const { return mCellSize; }
    Zelk::vec2 getExtent() const { return {mCellSize * float(mWidth - 1), mCellSize * float(mDepth - 1)}; } // metres
    bool hasSizeOf(const cHeightmap& other) const { return mWidth == other.mWidth && mDepth == other.mDepth; }

    // By the place in the world.

    /// On the triangles that are drawn and driven on.
    float getHeight(float x, float z) const;
    uint8_t getTexture(float x, float z) const;
    /// The sample at the lower corner of the point's cell; beyond the far edges the last one.
    void getGridCoords(float x, float z, int& column, int& row) const;
    void getGridCenterPos(int column, int row, Zelk::vec3& position) const;
    /// Whether the way from the origin to origin + segment meets the ground, and where.
    bool checkIntersection(const Zelk::vec3& origin, const Zelk::vec3& segment, Zelk::vec3& hit) const;

    // Samples. They stay at their place in memory: the physics reads them there.

    const float* getHeightSamples() const { return mHeights.data(); }
    float getHeightSample(int column, int row) const;
    void setHeightSample(uint32_t column, uint32_t row, float height);
    void setHeightSamples(float height);
    void setHeightSamples(const cHeightmap& other); // only from a grid of this size
    void clampHeight(float minimum, float maximum);
    /// Rounds to what a byte holds of the editor's range, and lifts what lies below `floor`.
    void quantizeHeight8bit(float floor);

    // Cells.

    uint8_t getTileTexture(uint32_t column, uint32_t row) const { return getTile(column, row) & TEXTURE_BITS; }
    void setTileTexture(uint32_t column, uint32_t row, uint8_t texture);
    bool hasVegetation(uint32_t column, uint32_t row) const { return getTile(column, row) & VEGETATION_BIT; }
    void setVegetation(uint32_t column, uint32_t row, bool on);
    void setTileAttributes(const cHeightmap& other); // only from a grid of this size

private:
    Zelk::vec2 toGrid(float x, float z, float margin) const; // in cells, at most the size less the margin
    uint8_t getTile(uint32_t column, uint32_t row) const;
    void setTileBits(uint32_t column, uint32_t row, uint8_t mask, uint8_t bits);
    bool intersectCell(int column, int row, const Zelk::vec3& origin, const Zelk::vec3& segment, Zelk::vec3& hit) const;

    std::vector<float> mHeights; // metres
    std::vector<uint8_t> mTiles;
    uint32_t mWidth;
    uint32_t mDepth;
    float mCellSize; // metres
};

/// Whether the way from the origin to origin + segment meets the triangle: at `hit`, after the share `t` of the way.
bool rayTriangleIntersection(const Zelk::vec3& origin, const Zelk::vec3& segment, const Zelk::vec3& a,
                             const Zelk::vec3& b, const Zelk::vec3& c, Zelk::vec3& hit, float& t);
