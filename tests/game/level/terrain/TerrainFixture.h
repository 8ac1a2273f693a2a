#pragma once

#include "engine/render/cRenderRoot.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cResourceProject.h"
#include "game/level/terrain/cLevelComponent_Heightmap.h"
#include "game/level/terrain/cLevelResources.h"
#include "game/level/terrain/cLightmapper.h"
#include "tests/support/EngineFixture.h"

/// A level with what the game sets up for terrains while it starts.
class TerrainFixture : public EngineFixture
{
protected:
    static void SetUpTestSuite()
    {
        if (cLevelComponent::mClassInfo)
            return;
        cLevelComponent::registerClass();
        cLevelComponent_Heightmap::registerClass();
    }

    void TearDown() override
    {
        mLevel.reset();
        EngineFixture::TearDown();
    }

    /// Only the ground and its light.
    void loadGrounds()
    {
        ASSERT_TRUE(mLevel->loadFromFile("levels/test/grounds.lvl"));
        mLog.take(); // this room knows no actors
        terrain().create();
        mLevel->createEnvironment();
    }

    /// A flat one without pictures, not yet built.
    cHeightmap& addTerrain(uint32_t size)
    {
        mLevel->addComponent(new cLevelComponent_Heightmap);
        terrain().init(size, size, 2.0f);
        return *terrain().getHeightmap();
    }

    cLevelComponent_Heightmap& terrain() const { return *mLevel->getComponent<cLevelComponent_Heightmap>(); }

    /// From where the game's camera would be.
    sPicture lookDownOn(float x, float z)
    {
        addCamera({x, 23.0f, z - 15.0f}, {x, 2.0f, z});
        mLightmapper.update(*mCamera);
        cSingleton<cRenderRoot>::mSingleton->loadResources(100.0f);
        return look();
    }

    cResourceProject mProject{"levels/"};
    cLevelResources mResources;
    cLightmapper mLightmapper;
    std::unique_ptr<cLevel> mLevel = std::make_unique<cLevel>(mWorld.get());
};
