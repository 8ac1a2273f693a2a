/*
 * Makes, rebuilds and removes the square pieces of terrain that are drawn. A chunk's data comes
 * from the height grid and becomes a geometry, a model and a scene node, plus a shadow group for
 * its plants if there is a lightmapper. Adding does not look for a chunk already there, so a
 * rebuild removes first. The list is in no fixed order: a chunk is known by its stored index.
 */
#include "game/level/terrain/cLevelComponent_Heightmap.h"

#include "engine/render/cRenderNodeModel.h"
#include "engine/world/cGameWorld.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/sEnvironmentParams.h"
#include "game/level/terrain/cLevelResources.h"
#include "game/level/terrain/cLightmapper.h"
#include "game/level/terrain/sChunkGeometry.h"

using namespace Zelk;

static constexpr float WATER_SORT_OFFSET = 50.0f; // metres: spray lies over it, wherever the middle of its chunk is

/// Half of the light that falls on open ground: a byte has no room for more than 1.
static uint32_t vegetationColor(const sEnvironmentParams& environment)
{
    const vec3 ambient = (environment.ambientBottomColor + environment.ambientTopColor) * 0.5f;
    // Clamped because a channel above 1 would spill into the next one's bits. Sun 1 at intensity 1
    // with ambient 0.5 gives 0.75, stored as 191.
    const vec3 light = min((environment.sunColor * environment.sunIntensity + ambient) * 0.5f, {1.0f, 1.0f, 1.0f});
    return int(light.x * 255.0f) | int(light.y * 255.0f) << 8 | int(light.z * 255.0f) << 16;
}

static int chunksAlong(uint32_t samples)
{
    // Samples sit on the corners of cells, so there is one cell fewer. The division drops a
    // remainder: cells after the last full chunk are not drawn.
    return int(samples - 1) / sChunkGeometry::CELLS;
}

bool cLevelComponent_Heightmap::createGroundRender(int column, int row)
{
    const sEnvironmentParams* environment = getEnvironment();
    const sLevelTheme* theme = findTheme();
    if (!environment || !mHeightmap || !theme)
        return false;

    sChunkGeometry geometry(*mHeightmap, *cSingleton<cLevelResources>::mSingleton,
                            {.preBaked = mPreBaked,
                             .waterLevel = mWaterLevel,
                             .waterMaterial = theme->water,
                             .vegetationColor = vegetationColor(*environment)});
    const int columns = chunksAlong(mHeightmap->getWidth()), rows = chunksAlong(mHeightmap->getDepth());
    const bool all = column < 0 || row < 0;
    for (int j = 0; j < rows; j++)
        for (int i = 0; i < columns; i++)
            if (all || (i == column && j == row))
            {
                geometry.build(i, j);
                // `refresh` must count with the same formula, or it would remove the wrong chunk:
                // with 4 columns, column 2 of row 1 is 6.
                addChunk(i + j * columns, geometry);
            }
    return true;
}

void cLevelComponent_Heightmap::addChunk(int index, const sChunkGeometry& built)
{
    cRenderResGeometry geometry("heightmap_geom_" + std::to_string(index));
    cRenderResModel model("heightmap_model_" + std::to_string(index));
    // The names depend on the index alone, so a rebuilt chunk can meet its predecessor's data,
    // which must go before the new is loaded.
    if (geometry.isLoaded())
        geometry.unload();
    if (model.isLoaded())
        model.unload();
    geometry.load(built.data);
    model.load(geometry.getName(), built.meshes);

    sGroundChunk& chunk = mChunks.emplace_back();
    chunk.index = index;
    chunk.node = std::make_unique<cRenderNodeModel>(mLevel->getWorld()->mRenderWorld.get(), model);
    chunk.node->place(built.origin);
    chunk.node->setTransparentZOrderOffset(WATER_SORT_OFFSET);
    if (cLightmapper* lightmapper = cSingleton<cLightmapper>::mSingleton)
        chunk.shadowGroup = lightmapper->createShadowCasterGroup("Grass_A_Sprite", built.plants);

    // The switches live in the component, not in the node; without this a refresh would bring
    // hidden water back.
    showMeshes({&chunk, 1}, sChunkGeometry::TERRAIN_MESH, mTerrainVisible);
    showMeshes({&chunk, 1}, sChunkGeometry::WATER_MESH, mWaterVisible);
    showMeshes({&chunk, 1}, sChunkGeometry::VEGETATION_MESH, mVegetationVisible);
}

void cLevelComponent_Heightmap::refresh(float minX, float minZ, float maxX, float maxZ)
{
    if (!mHeightmap)
        return;
    const vec2 extent = mHeightmap->getExtent();
    const float chunkSize = sChunkGeometry::CELLS * mHeightmap->getCellSize();
    // The map's middle is the world's origin, hence the half size. On a 256 metre map with 32
    // metre chunks, x from -100 to -90 becomes 28 to 38 and touches columns 0 and 1.
    const auto isBetween = [&](int chunk, float from, float to, float mapSize) {
        const auto chunkAt = [&](float metres) { return std::floor((metres + mapSize / 2.0f) / chunkSize); };
        return chunkAt(from) <= float(chunk) && float(chunk) <= chunkAt(to);
    };

    const int columns = chunksAlong(mHeightmap->getWidth()), rows = chunksAlong(mHeightmap->getDepth());
    for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++)
            if (isBetween(column, minX, maxX, extent.x) && isBetween(row, minZ, maxZ, extent.y))
            {
                destroyChunk(column + row * columns);
                createGroundRender(column, row);
            }
}

int cLevelComponent_Heightmap::getGroundNodeIndex(const cRenderNode* node) const
{
    // This is a position in the list, which `destroyChunk` reorders, so it holds only until chunks
    // change.
    const auto chunk = std::ranges::find_if(mChunks, [&](const sGroundChunk& each) { return each.node.get() == node; });
    return chunk == mChunks.end() ? -1 : int(chunk - mChunks.begin());
}

void cLevelComponent_Heightmap::destroyChunk(int index)
{
    // Running backwards keeps the swap sound: the last entry, which fills the gap, has already
    // been looked at.
    for (size_t at = mChunks.size(); at-- > 0;)
    {
        if (mChunks[at].index != index)
            continue;
        if (cLightmapper* lightmapper = cSingleton<cLightmapper>::mSingleton)
            lightmapper->destroyShadowCasterGroup(mChunks[at].shadowGroup);
        std::swap(mChunks[at], mChunks.back());
        mChunks.pop_back();
    }
}

void cLevelComponent_Heightmap::destroyChunks()
{
    while (!mChunks.empty())
        destroyChunk(mChunks.back().index);
}

void cLevelComponent_Heightmap::showMeshes(std::span<const sGroundChunk> chunks, std::string_view name, bool shown)
{
    // Water and plants stay out of ray queries even when shown, so a ray meets the terrain under
    // them.
    const int flagsWhenShown = name == sChunkGeometry::TERRAIN_MESH ? 0 : h3dBgfx::SceneNodeFlags::SkipRayQuery;
    for (const sGroundChunk& chunk : chunks)
        for (const int mesh : chunk.node->findMeshes(name))
            cRenderNodeModel::setMeshFlags(mesh, shown ? flagsWhenShown : cRenderNode::HIDDEN, true);
}
