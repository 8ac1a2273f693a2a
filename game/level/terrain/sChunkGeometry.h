#pragma once

#include "engine/render/cRenderResModel.h"

#include <array>

class cHeightmap;
class cLevelResources;

/// What is drawn of one square of the terrain, as up to four meshes in one geometry:
///
///     open land    a quad a cell. The colours are the shares of sand, grass, snow and rock.
///     tiles        the same for asphalt, and for all cells while the map is edited; coordinates into the atlas.
///     water        a level quad over each cell that dips below it. Red tells the depth.
///     vegetation   four vertices at each root, which the shader spreads. The normal tells mirroring, size and kind.
///
/// One object builds chunk after chunk in the same memory.
struct sChunkGeometry
{
    static constexpr int CELLS = 16; // along a side

    static constexpr const char* TERRAIN_MESH = "terrain";
    static constexpr const char* WATER_MESH = "water";
    static constexpr const char* VEGETATION_MESH = "vegetation";

    static constexpr const char* LAND_MATERIAL = "levels/materials/terrain_4layer.material";
    static constexpr const char* ASPHALT_MATERIAL = "levels/materials/terrain_asphalt.material";
    static constexpr const char* EDIT_MATERIAL = "levels/materials/terrain_editmode.material";
    static constexpr const char* VEGETATION_MATERIAL = "levels/materials/terrain_grass.material";

    struct sLook
    {
        bool preBaked = true;
        float waterLevel = 0.0f;
        std::string waterMaterial;
        uint32_t vegetationColor = 0;
    };

    sChunkGeometry(const cHeightmap& heightmap, const cLevelResources& resources, sLook look);
    void build(int column, int row);

    Zelk::vec3 origin; // of the chunk in the world; its vertices are counted from there
    Zelk::cRenderResGeometryData data;
    std::vector<Zelk::sRenderResModelMeshDesc> meshes; // those that aren't empty
    std::vector<Zelk::vec2> plants;                    // x and z in the world

private:
    /// What the up to four cells around a sample share.
    struct sCorner
    {
        Zelk::vec3 position, normal;
        uint32_t grounds = 0;
    };

    // Cells and corners are counted from the chunk's first.
    sCorner makeCorner(int i, int j) const;
    const sCorner& cornerAt(int i, int j) const { return mCorners[i + j * (CELLS + 1)]; }
    bool isOpenLand(int i, int j) const;

    void addMesh(const char* name, const std::string& material, void (sChunkGeometry::*addCell)(int, int));
    void addLand(int i, int j);
    void addTile(int i, int j);
    void addGround(int i, int j, Zelk::vec2 texCoord, Zelk::vec2 texSize);
    void addWater(int i, int j);
    void addPlant(int i, int j);
    void addVertex(const Zelk::vec3& position, const Zelk::vec3& normal, Zelk::vec2 texCoord, uint32_t color);

    const cHeightmap& mHeightmap;
    const cLevelResources& mResources;
    const sLook mLook;
    int mFirstColumn = 0, mFirstRow = 0; // in the heightmap
    std::array<sCorner, (CELLS + 1) * (CELLS + 1)> mCorners;
};
