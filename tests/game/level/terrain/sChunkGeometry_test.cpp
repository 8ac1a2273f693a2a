/*
 * Builds the geometry of one terrain chunk from a small heightmap and checks how cells are shared
 * out among meshes, which texture coordinates they get and when water appears. Each test shapes
 * the map first and then calls build, since the chunk reflects the map as it stood then.
 */
#include "game/level/terrain/sChunkGeometry.h"

#include "tests/game/level/terrain/TerrainFixture.h"

class sChunkGeometryTest : public TerrainFixture
{
protected:
    static constexpr uint8_t ROCK = 24, ASPHALT = 32, CENTRE_LINE = 61;

    sChunkGeometry build(bool preBaked = true) const
    {
        sChunkGeometry chunk(mMap, mResources, {preBaked, -0.5f, "water.material", 0});
        chunk.build(0, 0);
        return chunk;
    }

    // 17 samples a side make 16 by 16 cells, the 256 that the first test paints.
    cHeightmap mMap{nullptr, nullptr, 17, 17, 2.0f};
};

TEST_F(sChunkGeometryTest, AsphaltFollowsTheOpenLandInAMeshOfItsOwn)
{
    for (int cell = 0; cell < 256; cell++)
        mMap.setTileTexture(cell % 16, cell / 16, cell < 200 ? ROCK : ASPHALT);
    const sChunkGeometry chunk = build();
    ASSERT_EQ(chunk.meshes.size(), 2u);
    // Six indices per cell: 200 rock cells give 1200, the other 56 give 336.
    EXPECT_EQ(chunk.meshes[0].batchCount, 1200);
    EXPECT_EQ(chunk.meshes[1].batchStart, 1200);
    EXPECT_EQ(chunk.meshes[1].batchCount, 336);
    EXPECT_EQ(chunk.data.colors.front(), 0xfe000000) << "all rock";
    EXPECT_EQ(chunk.data.colors.back(), 0x0000ff00u) << "grass, for want of anything else";
}

TEST_F(sChunkGeometryTest, WhileEditedAllCellsShowTheirTiles)
{
    mMap.setTileTexture(0, 0, CENTRE_LINE);
    mMap.setTileTexture(8, 0, ROCK + 2);
    const sChunkGeometry chunk = build(false);
    ASSERT_EQ(chunk.meshes.size(), 1u);
    EXPECT_FLOAT_EQ(chunk.data.texCoords[0].x, 0.5f + 1.25f / 32.0f);
    EXPECT_FLOAT_EQ(chunk.data.texCoords[0].y, 0.125f - 0.25f / 32.0f);
    // Vertex 32 is the first of cell 8, at four per cell. Tile 26 is column 2, row 3 of eight: 2/8
    // = 0.25 and 1 - 3/8 = 0.625, plus a small inset.
    EXPECT_FLOAT_EQ(chunk.data.texCoords[32].x, 0.25f + 1.5f / 64.0f);
    EXPECT_FLOAT_EQ(chunk.data.texCoords[32].y, 0.625f - 0.5f / 64.0f);
}

TEST_F(sChunkGeometryTest, WaterBeginsJustAboveItsLevelAndKnowsItsDepth)
{
    mMap.setHeightSamples(-0.399f);
    EXPECT_EQ(build().meshes.size(), 1u);

    // Sample (0, 0) touches a single cell, hence six water indices. It lies 1 below the water
    // level of -0.5, and that depth is stored as 200.
    mMap.setHeightSample(0, 0, -1.5f);
    const sChunkGeometry chunk = build();
    const sRenderResModelMeshDesc& water = chunk.meshes.at(1);
    EXPECT_EQ(water.batchCount, 6);
    EXPECT_EQ(chunk.data.positions[water.vertRStart].y, -0.5f);
    EXPECT_EQ(chunk.data.colors[water.vertRStart], 200u);
}
