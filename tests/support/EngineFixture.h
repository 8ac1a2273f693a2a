#pragma once

#include "engine/core/cClassInfo.h"
#include "engine/frame/cGameEngine.h"
#include "engine/io/cPackage.h"
#include "engine/render/cRenderNodeCamera.h"
#include "engine/world/cGameWorld.h"
#include "tests/support/EngineLog.h"
#include "tests/support/GpuFixture.h"
#include "tests/support/sGameContent.h"
#include "tests/support/terrainCommands.h"

#include <memory>

using namespace Zelk;

/// The engine as the game starts it, but in front of a surface in memory. As in the game there is one for the process.
class cOffscreenEngine : public testing::Environment
{
public:
    static constexpr int WIDTH = 320, HEIGHT = 240;

    void SetUp() override
    {
        useGameContent();
        setenv("ALSOFT_DRIVERS", "null", 1); // nobody listens
        sContext = std::make_unique<cOffscreenContext>();
        sEngine = std::make_unique<cGameEngine>(cGameEngine::ThreadedTasks);
        sEngine->setWindowSize(WIDTH, HEIGHT);
        for (const char* package : {"test_levels.obb", "wreckhaven.obb"})
            cSingleton<cFileManager>::mSingleton->loadPackage(package, ePackageMode::HeaderInMemory);
    }
    void TearDown() override
    {
        sEngine.reset();
        sContext.reset();
    }

    /// The system takes the graphics device away and gives a new one.
    static void loseDevice()
    {
        sContext.reset();
        sContext = std::make_unique<cOffscreenContext>();
        int phase = 0;
        while (!sEngine->resetGraphicsDevice(phase))
            ;
    }

    static inline std::unique_ptr<cOffscreenContext> sContext;
    static inline std::unique_ptr<cGameEngine> sEngine;
};
inline testing::Environment* const gOffscreenEngine = testing::AddGlobalTestEnvironment(new cOffscreenEngine);

/// Tests that play in a world of their own. Whatever the engine logs and no test takes away is a failure.
class EngineFixture : public testing::Test
{
protected:
    void TearDown() override
    {
        mCamera.reset();
        mWorld.reset();
        EXPECT_EQ(mLog.take(), "");
    }

    /// One frame of the game, up to where the next one has begun: the physics is over, and tests may change the world.
    void frame(float dt = 1.0f / 60.0f)
    {
        mWorld->update(dt);
        mEngine.updateAndRender(dt);
        bgfx::frame();
        mEngine.beginFrame();
    }

    /// An actor as levels make them.
    template <class Actor = cActor>
    Actor* add(const char* className, std::initializer_list<std::pair<const char*, const char*>> properties)
    {
        auto* actor = dynamic_cast<Actor*>(cClassManager::create(className));
        for (const auto& [name, text] : properties)
            actor->getProperty(name)->fromString(actor, text);
        mWorld->addActor(actor);
        return actor;
    }

    void addCamera(const vec3& eye, const vec3& target)
    {
        registerTerrainCommands();
        using Camera = cRenderNodeCamera;
        cRenderResPipeline pipeline("forward.pipeline");
        pipeline.loadFromFile();
        mCamera = std::make_unique<Camera>(mWorld->mRenderWorld.get(), pipeline,
                                           Camera::RelativeViewport | Camera::AutoAspect | Camera::ResizeBuffers);
        mCamera->setProjection(50.0f, 1.0f, 0.5f, 300.0f, 0.0f, 0.0f);
        matrix4 place;
        matrix4SetLookAtTransform(place, eye, target, {0.0f, 1.0f, 0.0f});
        mCamera->setViewTransform(place);
    }

    /// What the camera sees.
    sPicture look()
    {
        mCamera->render();
        bgfx::frame();
        return cOffscreenEngine::sContext->read(cOffscreenEngine::WIDTH, cOffscreenEngine::HEIGHT);
    }

    /// The pixel that shows a point of the world.
    sPicture::sPixel lookAt(const sPicture& picture, const vec3& point) const
    {
        float x, y;
        EXPECT_TRUE(mCamera->project(point, x, y));
        return picture.at(int(x * float(picture.width)), int((1.0f - y) * float(picture.height)));
    }

    /// The model under that pixel.
    cRenderNode* pick(const vec3& point) const
    {
        float x, y;
        EXPECT_TRUE(mCamera->project(point, x, y));
        return mCamera->pickNode(x, y);
    }

    cEngineLog mLog;
    cGameEngine& mEngine = *cOffscreenEngine::sEngine;
    shared_ptr<cGameWorld> mWorld = new cGameWorld(false, false, true);
    std::unique_ptr<cRenderNodeCamera> mCamera;
};
