/*
 * Owns a level's ground: it reads the grid from the level file or makes an empty one, and builds
 * collision, visible chunks and materials from it. Loading and replacing the grid only change
 * data; create does the building. The collision shape reads the samples inside the grid, so body
 * and shape must go before the grid does, and swapping the grid leaves the ground without
 * collision until it is built again. Theme and ground types come from shared level resources,
 * which are looked up anew at each use.
 */
#include "game/level/terrain/cLevelComponent_Heightmap.h"

#include "engine/core/cLogger.h"
#include "engine/io/cChunkReader.h"
#include "engine/io/cFileManager.h"
#include "engine/physics/BulletRigidBody.h"
#include "engine/physics/BulletShape.h"
#include "engine/render/cRenderNodeModel.h"
#include "engine/render/loadResource.h"
#include "engine/world/cGameWorld.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cResourceProject.h"
#include "game/level/nodes/sEnvironmentParams.h"
#include "game/level/terrain/cLevelResources.h"
#include "game/level/terrain/sChunkGeometry.h"

using namespace Zelk;

namespace
{

constexpr float PHYSICS_REACH = 16.0f; // metres up and down; bodies fall through ground beyond it
constexpr float RESTITUTION = 0.1f;
// Leaves the trigger group out of the low eight groups, so the ground does not collide with
// triggers.
constexpr uint16_t GROUND_MEETS = 0xff & ~eCollisionGroup::Trigger;
constexpr float EVERYWHERE = 1e9f;    // metres
constexpr float WIDEST_MAP = 8192.0f; // metres; the world keeps lists for each few of them

/// The game makes them while it starts. A terrain that comes earlier makes its own, which last until the process ends.
const cLevelResources& levelResources()
{
    static std::unique_ptr<cLevelResources> own;
    if (!cSingleton<cLevelResources>::mSingleton)
    {
        // Cleared first so that the old object is gone before the new one is constructed; a plain
        // assignment would have both alive for a moment. The return below relies on the
        // constructor having set the singleton.
        own.reset();
        own = std::make_unique<cLevelResources>();
    }
    return *cSingleton<cLevelResources>::mSingleton;
}

} // namespace

void sTextureData::init(uint32_t capacity)
{
    bytes = {};
    // Only makes room: the data stays empty until push_back appends to it.
    bytes.reserve(capacity);
}

void sTextureData::push_back(const void* data, uint32_t size)
{
    const auto* first = static_cast<const uint8_t*>(data);
    bytes.insert(bytes.end(), first, first + size);
}

void cLevelComponent_Heightmap::registerClass()
{
    addClass();
}

cLevelComponent_Heightmap::cLevelComponent_Heightmap()
{
    // No name leads to the default theme, if there is one.
    setTheme("");
}

cLevelComponent_Heightmap::~cLevelComponent_Heightmap()
{
    destroy(true);
}

// --- the level file -------------------------------------------------------------------------------------------------

void cLevelComponent_Heightmap::readFromFile(cChunkReader& reader, const char* path)
{
    setLevelFilename(path);
    mPreBaked = true;
    // The chunk is closed in the loop's own step, so one with an unknown tag is closed like the
    // others and reading goes on with the next.
    for (uint32_t tag; reader.readChunkBegin(&tag, nullptr); reader.readChunkEnd())
    {
        if (tag == chunkTag("HMAP"))
            readHeightmap(reader);
        else if (tag == chunkTag("WATR"))
            mWaterLevel = reader.readFloat(mWaterLevel);
        else if (tag == chunkTag("THME"))
            setTheme(reader.readString(""));
    }
}

/// A broken grid leaves the old one in place.
void cLevelComponent_Heightmap::readHeightmap(cChunkReader& reader)
{
    // Held in 64 bits so that the product of two 32-bit sizes below cannot overflow.
    const int64_t width = reader.readInt32(0), depth = reader.readInt32(0);
    const float cellSize = reader.readFloat(0.0f), lowest = reader.readFloat(0.0f), highest = reader.readFloat(0.0f);
    // Each sample takes one byte, so the size is compared with what the chunk still holds before
    // any memory is reserved for it. The negated test on the cell size also refuses a value that
    // is not a number, and the finite difference rules out broken limits.
    if (width < 2 || depth < 2 || width * depth > reader.getChunkRemaining() || !(cellSize > 0.0f) ||
        cellSize * float(std::max(width, depth)) > WIDEST_MAP || !std::isfinite(highest - lowest))
    {
        cLogger::logInternal(eLogSeverity::AssetError, "Invalid heightmap size");
        return;
    }

    std::vector<float> heights(size_t(width * depth));
    const auto* codes = static_cast<const uint8_t*>(reader.readData(uint32_t(heights.size())));
    const auto* tiles = static_cast<const uint8_t*>(reader.readData(uint32_t((width - 1) * (depth - 1))));
    // The check above covers only the height codes, so the tiles, which follow them, need their
    // own.
    if (!tiles)
        return;
    // With limits of -4 and 12, code 127 gives 4 metres. Code 255 lies a step above the highest
    // and gives about 12.06. The codes are read here after the tiles have been fetched, so both
    // pointers must still be valid.
    for (float& height : heights)
        height = lowest + (highest - lowest) * float(*codes++) / cHeightmap::HIGHEST_CODE;
    setHeightmap(std::make_unique<cHeightmap>(heights.data(), tiles, width, depth, cellSize));
}

void cLevelComponent_Heightmap::setHeightmap(std::unique_ptr<cHeightmap> heightmap)
{
    destroyGroundPhysics(); // it reads the old samples
    mHeightmap = std::move(heightmap);
}

// --- building -------------------------------------------------------------------------------------------------------

void cLevelComponent_Heightmap::create()
{
    createGround();
    setupMaterials();
}

// Without `release`, the grid and the theme's name survive, and create can build everything again
// from them.
void cLevelComponent_Heightmap::destroy(bool release)
{
    destroyChunks();
    mNonWalkableNodes.clear();
    mSafeFrameNode.reset();
    // Must come before the grid is freed below, since the shape still points into its samples.
    destroyGroundPhysics();
    if (release)
    {
        mHeightmap.reset();
        mThemeName.clear();
    }
}

eGroundType::Enum cLevelComponent_Heightmap::getGroundType(float x, float z) const
{
    // A place beyond the edge gets the type of the nearest cell, as getTexture pulls it inside.
    return mHeightmap ? levelResources().getGroundType(mHeightmap->getTexture(x, z)) : eGroundType::None;
}

void cLevelComponent_Heightmap::createGround()
{
    destroyChunks();
    createGroundPhysics();
    createGroundRender(-1, -1);
}

void cLevelComponent_Heightmap::createGroundPhysics()
{
    // An existing shape is kept: it reads the samples where they lie, so changed heights need no
    // new one. Only a new grid does, and setHeightmap removes the old shape for that.
    if (mShape || !mHeightmap)
        return;
    mShape = std::make_unique<BulletShapeHeightField>();
    mShape->init(btTransform::getIdentity(), nullptr, 0.0f);
    // Bullet centres a height field on the middle of its height range. The range is symmetric, so
    // that middle is 0 and the identity transform leaves the heights where they are.
    mShape->setData(mHeightmap->getHeightSamples(), int(mHeightmap->getWidth()), int(mHeightmap->getDepth()),
                    -PHYSICS_REACH, PHYSICS_REACH, mHeightmap->getCellSize());

    mBody = mLevel->getWorld()->mPhysicsWorld->createRigidBody(mShape.get(), btTransform::getIdentity());
    mBody->setCollisionFiltering(eCollisionGroup::Scenery, GROUND_MEETS);
    mBody->setRestitution(RESTITUTION);
}

void cLevelComponent_Heightmap::destroyGroundPhysics()
{
    // The body uses the shape and so goes first.
    mBody.reset();
    mShape.reset();
}

const sEnvironmentParams* cLevelComponent_Heightmap::getEnvironment() const
{
    // Gives null when no project is loaded as well, so callers must check.
    cResourceProject* project = cSingleton<cResourceProject>::mSingleton;
    return project ? project->getEnvironmentParams(mLevel->mEnvironmentName) : nullptr;
}

const sLevelTheme* cLevelComponent_Heightmap::findTheme() const
{
    return levelResources().getThemeByName(mThemeName);
}

void cLevelComponent_Heightmap::setupMaterials() const
{
    if (!mHeightmap)
        return;

    // Roads bend across cells, so asphalt and open land show the same pictures and meet without a seam.
    const vec2 extent = mHeightmap->getExtent();
    for (const char* name : {sChunkGeometry::LAND_MATERIAL, sChunkGeometry::ASPHALT_MATERIAL})
    {
        auto material = loadResource<cRenderResMaterial>(name);
        // Turns metres into shares of the whole map: across 128 metres the scale is 1 / 128. It is
        // set even when there are no pictures.
        material.setUniform("mapScale", 1.0f / extent.x, 1.0f / extent.y, 0.0f, 0.0f, true);
        if (mFullTextureName.empty())
            continue; // made from scratch
        material.setTexture("albedoAmbientMap", cRenderResTexture(mAmbientTextureName), 0, true);
        material.setTexture("albedoFullMap", cRenderResTexture(mFullTextureName), 0, true);
        material.setTexture("roadMap", cRenderResTexture(mRoadTextureName), 0, true);
    }
    if (const sEnvironmentParams* environment = getEnvironment())
        loadResource<cRenderResMaterial>(sChunkGeometry::VEGETATION_MATERIAL)
            .setTexture("albedoMap", cRenderResTexture(environment->vegetationTexture), 0, true);
}

// --- editing --------------------------------------------------------------------------------------------------------

void cLevelComponent_Heightmap::init(uint32_t width, uint32_t depth, float cellSize)
{
    // Also clears the theme's name, which is why a theme is set again at the end. The new grid is
    // flat at height 0, and nothing is built from it here.
    destroy(true);
    setHeightmap(std::make_unique<cHeightmap>(nullptr, nullptr, width, depth, cellSize));
    setTheme("");
}

void cLevelComponent_Heightmap::resize(uint32_t width, uint32_t depth)
{
    if (!mHeightmap)
        return;
    const cHeightmap& old = *mHeightmap;
    auto resized = std::make_unique<cHeightmap>(nullptr, nullptr, width, depth, old.getCellSize());
    // Keeps the middle in place. Growing from 65 to 129 samples gives a shift of -32, so old
    // sample 32 moves to 64, the new middle. What is added around it has height 0 and texture 0.
    const int shiftX = (int(old.getWidth()) - int(width)) / 2, shiftZ = (int(old.getDepth()) - int(depth)) / 2;
    for (uint32_t row = 0; row < old.getDepth(); row++)
        for (uint32_t column = 0; column < old.getWidth(); column++)
        {
            // When shrinking, a column left of the new edge wraps round to a huge unsigned number,
            // which the setters' range checks turn away.
            const uint32_t i = column - shiftX, j = row - shiftZ; // the setters ignore what has fallen off
            resized->setHeightSample(i, j, old.getHeightSample(int(column), int(row)));
            // There is one cell fewer than samples on each axis. Without this, getTile would
            // answer with the last cell again, and a grown grid would get a copy of it next to the
            // real one.
            if (column + 1 == old.getWidth() || row + 1 == old.getDepth())
                continue;
            resized->setTileTexture(i, j, old.getTileTexture(column, row));
            resized->setVegetation(i, j, old.hasVegetation(column, row));
        }
    // Frees the old grid, so `old` must not be used after this.
    setHeightmap(std::move(resized));
}

void cLevelComponent_Heightmap::setTheme(const std::string& name)
{
    // Set before the search, because findTheme looks for mThemeName. An unknown name gives way to
    // the default theme's, but stays if there is no default.
    mThemeName = name;
    if (const sLevelTheme* first = levelResources().getDefaultTheme(); first && !findTheme())
        mThemeName = first->name;
}

void cLevelComponent_Heightmap::setLevelFilename(const std::string& path)
{
    std::string directory, name;
    cFileManager::splitPath(cFileManager::cleanPath(path), &directory, &name, nullptr);
    // An empty directory must not leave a leading slash, which would point to the root. Directory
    // "tracks" and name "hill" give "tracks/hill_tex0.tga".
    const std::string stem = directory.empty() ? name : directory + "/" + name;
    mAmbientTextureName = stem + "_tex0.tga";
    mFullTextureName = stem + "_tex1.tga";
    mRoadTextureName = stem + "_roads.tga";
}

void cLevelComponent_Heightmap::setWaterLevel(float level)
{
    mWaterLevel = level;
    // The rectangle is far larger than the widest map that readHeightmap accepts, so it takes in
    // the whole grid.
    refresh(-EVERYWHERE, -EVERYWHERE, EVERYWHERE, EVERYWHERE);
}

void cLevelComponent_Heightmap::setPreBakedMode(bool on)
{
    if (std::exchange(mPreBaked, on) == on)
        return;
    // Keeps the grid and the theme, from which create then rebuilds ground, collision and
    // materials.
    destroy(false);
    create();
}

void cLevelComponent_Heightmap::setTerrainVisible(bool on)
{
    // The choice is remembered apart from the meshes, so it is kept even while there are no chunks
    // to show or hide.
    mTerrainVisible = on;
    showMeshes(mChunks, sChunkGeometry::TERRAIN_MESH, on);
}

void cLevelComponent_Heightmap::setWaterVisible(bool on)
{
    mWaterVisible = on;
    showMeshes(mChunks, sChunkGeometry::WATER_MESH, on);
}

void cLevelComponent_Heightmap::setVegetationVisible(bool on)
{
    mVegetationVisible = on;
    showMeshes(mChunks, sChunkGeometry::VEGETATION_MESH, on);
}

void cLevelComponent_Heightmap::setNonWalkableVisible(bool on)
{
    mNonWalkableVisible = on;
    for (const auto& node : mNonWalkableNodes)
        node->show(on);
}

void cLevelComponent_Heightmap::setSafeFrameVisible(bool on)
{
    mSafeFrameVisible = on;
    // The frame may not exist, as after destroy; then only the flag changes.
    if (mSafeFrameNode)
        mSafeFrameNode->show(on);
}
