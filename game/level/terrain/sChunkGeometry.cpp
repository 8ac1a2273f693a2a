/*
 * Builds the vertices, indices and mesh list of one terrain chunk from the heightmap. build first
 * works out the 17 by 17 corners, then makes four passes over the 16 by 16 cells, in which a cell
 * adds four vertices or none. addLand and addTile split the cells between them by isOpenLand;
 * addWater and addPlant add their own quads where a cell is low or has vegetation. The results
 * stay in the public members until the next build clears them, so the caller has to take them
 * before that.
 */
#include "game/level/terrain/sChunkGeometry.h"

#include "engine/core/scalar.h"
#include "game/level/terrain/cHeightmap.h"
#include "game/level/terrain/cLevelResources.h"
#include "game/level/terrain/integerNoise.h"

using namespace Zelk;

namespace
{

/// A quad's vertices. Its diagonal is the one that the height query and the physics use.
constexpr std::pair<int, int> QUAD[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
// Two triangles that share the diagonal from (1, 0) to (0, 1). They count on vertices being added
// in the order of QUAD.
constexpr uint32_t QUAD_INDICES[] = {0, 2, 1, 1, 2, 3};

// The place in this list is the byte in a corner's colour: sand lowest, rock highest. Asphalt
// isn't in it and so has no share.
constexpr eGroundType::Enum LAYERS[] = {eGroundType::Sand, eGroundType::Grass, eGroundType::Snow, eGroundType::Rock};

// The atlas has 8 by 8 large tiles, which repeat. Its last four are cut into small ones, each for a single cell.
constexpr int LARGE_IN_A_ROW = 8, SMALL_IN_A_ROW = 16;
// Four large tiles side by side hold 16 by 4 small ones, so the small ones are numbered from 60 to
// 123.
constexpr int FIRST_SMALL_TILE = 60;
constexpr int LARGE_TILE = 8, SMALL_TILE = 2; // cells along a side, one of them margin
constexpr int TILE_REPEAT = LARGE_TILE - 1;
constexpr float ATLAS_CELL = 1.0f / (LARGE_IN_A_ROW * LARGE_TILE);

constexpr float SHORE_MARGIN = 0.1f; // metres above the water within which a cell gets some
constexpr int WATER_REPEAT = 4;      // cells
constexpr float SHORE_RED = 120.0f, RED_PER_METRE = 80.0f;

constexpr float PLANT_STRAY = 0.45f;                                            // cells from the middle of its own
constexpr int PLANT_SIZE = 16384, PLANT_SIZE_SPREAD = 4096, PLANT_MIRROR = 100; // as the normal's 16 bits hold them
constexpr float PLANT_KINDS = 4.0f;

/// Which cell of the atlas a cell of the map shows.
vec2 findInAtlas(int tile, int column, int row)
{
    const auto cornerOf = [](int index, int inARow, int size) {
        return vec2{float(index % inARow * size), float(index / inARow * size)};
    };
    // Tile 10 starts at cell (16, 8), and in column 9, row 0 it shows (18, 8), as 9 % 7 is 2. Tile
    // 61 always shows cell (34, 56).
    if (tile < FIRST_SMALL_TILE)
        return cornerOf(tile, LARGE_IN_A_ROW, LARGE_TILE) + vec2{float(column % TILE_REPEAT), float(row % TILE_REPEAT)};
    return cornerOf(FIRST_SMALL_TILE, LARGE_IN_A_ROW, LARGE_TILE) +
           cornerOf(tile - FIRST_SMALL_TILE, SMALL_IN_A_ROW, SMALL_TILE);
}

/// The part of a normal that is stored as this number.
float storedAs(int number)
{
    // Aims half a step further from zero, so that a small rounding error can't push the value
    // below the number when it is cut off: 100 becomes 100.5 / 32767.
    return (float(number) + std::copysign(0.5f, float(number))) / 32767.0f;
}

} // namespace

sChunkGeometry::sChunkGeometry(const cHeightmap& heightmap, const cLevelResources& resources, sLook look)
    : mHeightmap(heightmap), mResources(resources), mLook(std::move(look))
{}

void sChunkGeometry::build(int column, int row)
{
    mFirstColumn = column * CELLS;
    mFirstRow = row * CELLS;
    const vec2 start =
        vec2{float(mFirstColumn), float(mFirstRow)} * mHeightmap.getCellSize() - mHeightmap.getExtent() * 0.5f;
    origin = {start.x, 0.0f, start.y};
    for (int j = 0; j <= CELLS; j++)
        for (int i = 0; i <= CELLS; i++)
            mCorners[i + j * (CELLS + 1)] = makeCorner(i, j);

    data.positions.clear();
    data.normals.clear();
    data.texCoords.clear();
    data.colors.clear();
    data.indices.clear();
    meshes.clear();
    plants.clear();

    addMesh(TERRAIN_MESH, LAND_MATERIAL, &sChunkGeometry::addLand);
    addMesh(TERRAIN_MESH, mLook.preBaked ? ASPHALT_MATERIAL : EDIT_MATERIAL, &sChunkGeometry::addTile);
    addMesh(WATER_MESH, mLook.waterMaterial, &sChunkGeometry::addWater);
    addMesh(VEGETATION_MESH, VEGETATION_MATERIAL, &sChunkGeometry::addPlant);
}

sChunkGeometry::sCorner sChunkGeometry::makeCorner(int i, int j) const
{
    const int column = mFirstColumn + i, row = mFirstRow + j;
    const auto height = [&](int x, int z) { return mHeightmap.getHeightSample(column + x, row + z); };
    const float cell = mHeightmap.getCellSize();
    // The neighbouring samples may lie outside the chunk. Two chunks thus get the same normal
    // along their common border, and no seam shows in the light.
    sCorner corner = {{cell * float(i), height(0, 0), cell * float(j)},
                      normalized({height(-1, 0) - height(1, 0), cell, height(0, -1) - height(0, 1)})};

    float weights[] = {0.0f, 0.0001f, 0.0f, 0.0f}; // where no cell has a say, it is grass
    for (const auto& [x, z] : QUAD)
    {
        // Before the map's first column or row there are no cells, so the first ones count again.
        const uint8_t texture = mHeightmap.getTileTexture(std::max(column - x, 0), std::max(row - z, 0));
        for (int layer = 0; layer < 4; layer++)
            weights[layer] += float(mResources.getGroundType(texture) == LAYERS[layer]);
    }
    // Never zero, thanks to the trace of grass. Two cells of sand and two of grass give 127 in
    // each of the two lower bytes.
    const float sum = weights[0] + weights[1] + weights[2] + weights[3];
    for (int layer = 0; layer < 4; layer++)
        corner.grounds |= uint32_t(weights[layer] / sum * 255.0f) << 8 * layer;
    return corner;
}

bool sChunkGeometry::isOpenLand(int i, int j) const
{
    const uint8_t texture = mHeightmap.getTileTexture(mFirstColumn + i, mFirstRow + j);
    return mLook.preBaked && mResources.getGroundType(texture) != eGroundType::Asphalt;
}

/// `addCell` adds the vertices of one quad, or none.
void sChunkGeometry::addMesh(const char* name, const std::string& material, void (sChunkGeometry::*addCell)(int, int))
{
    const int firstVertex = int(data.positions.size()), firstIndex = int(data.indices.size());
    for (int j = 0; j < CELLS; j++)
        for (int i = 0; i < CELLS; i++)
            (this->*addCell)(i, j);

    const int endVertex = int(data.positions.size());
    // Ten quads after 256 others start at vertex 1024 and index 1536 and have 60 indices; their
    // last vertex, which the mesh names inclusively, is 1063.
    for (int quad = firstVertex; quad < endVertex; quad += 4)
        for (const uint32_t index : QUAD_INDICES)
            data.indices.push_back(quad + index);
    if (endVertex > firstVertex)
        meshes.push_back(
            {name, material, firstIndex, int(data.indices.size()) - firstIndex, firstVertex, endVertex - 1});
}

void sChunkGeometry::addLand(int i, int j)
{
    if (!isOpenLand(i, j))
        return;
    // The picture spans the whole map once: with 257 samples along a side, a cell takes 1/256 of
    // it.
    const vec2 size = {1.0f / float(mHeightmap.getWidth() - 1), 1.0f / float(mHeightmap.getDepth() - 1)};
    addGround(i, j, {float(mFirstColumn + i) * size.x, float(mFirstRow + j) * size.y}, size);
}

void sChunkGeometry::addTile(int i, int j)
{
    if (isOpenLand(i, j))
        return;
    const int column = mFirstColumn + i, row = mFirstRow + j;
    const vec2 cell = findInAtlas(mHeightmap.getTileTexture(column, row), column, row);
    constexpr vec2 MARGIN = {0.5f, 0.5f}; // keeps the neighbouring tiles out of the filter
    addGround(i, j, (cell + MARGIN) * ATLAS_CELL, {ATLAS_CELL, ATLAS_CELL});
}

/// The coordinates count from the picture's top.
void sChunkGeometry::addGround(int i, int j, vec2 texCoord, vec2 texSize)
{
    for (const auto& [x, z] : QUAD)
    {
        const sCorner& corner = cornerAt(i + x, j + z);
        addVertex(corner.position, corner.normal,
                  {texCoord.x + texSize.x * float(x), 1.0f - texCoord.y - texSize.y * float(z)}, corner.grounds);
    }
}

void sChunkGeometry::addWater(int i, int j)
{
    // One low corner is enough, so that the water runs on into the slope instead of ending before
    // it.
    const auto isWet = [&](std::pair<int, int> step) {
        return cornerAt(i + step.first, j + step.second).position.y < mLook.waterLevel + SHORE_MARGIN;
    };
    if (std::ranges::none_of(QUAD, isWet))
        return;
    for (const auto& [x, z] : QUAD)
    {
        const vec3& bed = cornerAt(i + x, j + z).position;
        // At the water level red is 120, a metre down it is 200, and from about 1.7 metres it
        // stays at 255.
        const float red = std::clamp((mLook.waterLevel - bed.y) * RED_PER_METRE + SHORE_RED, 0.0f, 255.0f);
        // The remainder is taken before the step is added, so the fourth cell runs from 0.75 to
        // 1.0 and not back to 0.
        const vec2 texCoord = vec2{float(i % WATER_REPEAT + x), float(j % WATER_REPEAT + z)} * (1.0f / WATER_REPEAT);
        addVertex({bed.x, mLook.waterLevel, bed.z}, Y_AXIS, texCoord, uint32_t(int(red)));
    }
}

/// All that varies comes from the cell's place in the chunk: a map always grows the same plants.
void sChunkGeometry::addPlant(int i, int j)
{
    if (!mHeightmap.hasVegetation(mFirstColumn + i, mFirstRow + j))
        return;
    const float x = mHeightmap.getCellSize() * (float(i) + 0.5f + PLANT_STRAY * integerNoise(i + 57 * j));
    const float z = mHeightmap.getCellSize() * (float(j) + 0.5f + PLANT_STRAY * integerNoise(3 * j + 114 * i));
    const vec2 place = plants.emplace_back(vec2{origin.x + x, origin.z + z});

    // Halving i gives pairs of cells in a row the same size, between 12288 and 20480. For the
    // kind, a noise of 0.3 gives 2.6, which is cut down to 2 and stored as 0.5.
    const vec3 traits = {storedAs(integerNoise(j + 57 * i) < 0.0f ? PLANT_MIRROR : -PLANT_MIRROR),
                         storedAs(int(integerNoise(4 * j + 57 * (i / 2)) * PLANT_SIZE_SPREAD + PLANT_SIZE)),
                         std::floor((integerNoise(2 * i + 171 * j) * 0.5f + 0.5f) * PLANT_KINDS) / PLANT_KINDS};
    const vec3 root = {x, mHeightmap.getHeight(place.x, place.y), z};
    for (const auto& [u, v] : QUAD)
        addVertex(root, traits, {float(u), float(v)}, mLook.vegetationColor);
}

void sChunkGeometry::addVertex(const vec3& position, const vec3& normal, vec2 texCoord, uint32_t color)
{
    data.positions.push_back(position);
    data.normals.push_back(normal);
    data.texCoords.push_back(texCoord);
    data.colors.push_back(color);
}
