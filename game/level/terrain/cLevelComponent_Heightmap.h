#pragma once

#include "game/level/nodes/cLevelComponent.h"
#include "game/level/terrain/cHeightmap.h"
#include "game/level/terrain/eGroundType.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

struct sChunkGeometry;
struct sEnvironmentParams;
struct sLevelTheme;

namespace Zelk
{
class BulletRigidBody;
class BulletShapeHeightField;
class cRenderNode;
class cRenderNodeModel;
} // namespace Zelk

/// A growing buffer for a picture of the ground that is being made.
struct sTextureData
{
    void init(uint32_t capacity); // empty, with room for so many bytes
    void push_back(const void* data, uint32_t size);

    std::vector<uint8_t> bytes;
};

/// A level's terrain: its grid of heights, the water over it and the plants on it. From the grid it builds what is
/// seen, in square chunks, and one body that all things rest on. Main thread only; the physics reads the grid's samples
/// in place, so they may change only between its steps.
///
/// Its part of the level file:
///
///     HMAP   width, depth, cell size, lowest and highest height; a byte a sample; a byte a cell
///     WATR   the water level
///     THME   the theme's name
///
/// Beside "city.lvl" lie pictures of the whole map: "city_tex0.tga" without the sun, "city_tex1.tga" with it, and
/// "city_roads.tga", from which the ground's shader draws the roads.
class cLevelComponent_Heightmap : public cLevelComponent
{
    CLASS_DECL2(cLevelComponent_Heightmap, "cLevelComponent")

public:
    cLevelComponent_Heightmap();
    ~cLevelComponent_Heightmap() override;

    void readFromFile(Zelk::cChunkReader& reader, const char* path) override;
    void create() override;
    void destroy(bool release) override;

    cHeightmap* getHeightmap() const { return mHeightmap.get(); }        // null when the level has none
    const Zelk::BulletRigidBody* getBody() const { return mBody.get(); } // null until `create`
    eGroundType::Enum getGroundType(float x, float z) const;
    float getWaterLevel() const { return mWaterLevel; }
    const std::string& getTheme() const { return mThemeName; }

    // Building.

    void createGround(); // as `create`, but leaves the materials alone
    void createGroundPhysics();
    /// Adds one chunk, or all for a negative place. False without a grid, a theme or the level's environment.
    bool createGroundRender(int column, int row);
    /// Builds the chunks anew that touch this part of the world.
    void refresh(float minX, float minZ, float maxX, float maxZ);
    int getGroundNodeIndex(const Zelk::cRenderNode* node) const; // among the chunks, or -1

    // Editing. A new grid shows after the next `create`.

    void init(uint32_t width, uint32_t depth, float cellSize); // flat, with the first theme
    void resize(uint32_t width, uint32_t depth);               // about the middle
    void setTheme(const std::string& name);                    // an unknown name gives the first
    void setLevelFilename(const std::string& path);
    void setWaterLevel(float level);
    void setPreBakedMode(bool on);
    void generateTexture() {}     // the pictures come baked with the level
    void createPlaySafeFrame() {} // the game shows none

    void setTerrainVisible(bool on);
    void setWaterVisible(bool on);
    void setVegetationVisible(bool on);
    void setNonWalkableVisible(bool on);
    void setSafeFrameVisible(bool on);

private:
    struct sGroundChunk
    {
        int index = 0; // row after row
        std::unique_ptr<Zelk::cRenderNodeModel> node;
        int shadowGroup = -1; // of its plants, in the lightmapper
    };

    void readHeightmap(Zelk::cChunkReader& reader);
    void setHeightmap(std::unique_ptr<cHeightmap> heightmap);
    void destroyGroundPhysics();
    const sEnvironmentParams* getEnvironment() const; // null when there is none
    const sLevelTheme* findTheme() const;
    void setupMaterials() const;

    // In cLevelComponent_Heightmap_chunks.cpp.
    void addChunk(int index, const sChunkGeometry& built);
    void destroyChunk(int index);
    void destroyChunks();
    static void showMeshes(std::span<const sGroundChunk> chunks, std::string_view name, bool shown);

    std::string mThemeName;
    std::unique_ptr<cHeightmap> mHeightmap;
    float mWaterLevel = -0.5f;
    bool mPreBaked = false; // open land shows the baked pictures; while it is edited, tiles

    std::string mAmbientTextureName, mFullTextureName, mRoadTextureName;
    sTextureData mAmbientTextureData, mFullTextureData;

    std::vector<sGroundChunk> mChunks;
    std::unique_ptr<Zelk::BulletShapeHeightField> mShape;
    std::unique_ptr<Zelk::BulletRigidBody> mBody;

    // An editor's overlays.
    std::vector<std::unique_ptr<Zelk::cRenderNode>> mNonWalkableNodes;
    std::unique_ptr<Zelk::cRenderNode> mSafeFrameNode;

    bool mTerrainVisible = true;
    bool mWaterVisible = true;
    bool mVegetationVisible = true;
    bool mNonWalkableVisible = false;
    bool mSafeFrameVisible = true;
};
