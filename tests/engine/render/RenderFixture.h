#pragma once

#include "engine/core/cTimer.h"
#include "engine/render/cRenderNodeCamera.h"
#include "engine/render/cRenderNodeLight.h"
#include "engine/render/cRenderRoot.h"
#include "engine/render/cRenderWorld.h"
#include "h3d-bgfx/hbPipeline.h"
#include "tests/engine/physics/sGameContent.h"
#include "tests/support/GpuFixture.h"

#include <filesystem>
#include <fstream>
#include <memory>
#include <optional>

using namespace Zelk;
using h3dBgfx::ResourceTypes;

/// The render layer over the game's content, new for every test.
class RenderFixture : public GpuFixture
{
protected:
    void SetUp() override
    {
        mRoot.emplace(nullptr);
        mRoot->setWindowSize(uint32_t(mDevice.getWidth()), uint32_t(mDevice.getHeight()));
        for (const int type : {ResourceTypes::Code, ResourceTypes::Shader})
            mRoot->addResourcePath(type, "engine/h3d-bgfx/shaders/");
        mRoot->addResourcePath(ResourceTypes::Material, "engine/h3d-bgfx/materials/");
        mRoot->addResourcePath(ResourceTypes::Pipeline, "engine/h3d-bgfx/pipelines/");
        for (const char* command : {"DrawTerrainLightmap", "DrawTerrainDecal"}) // the terrain brings them
            h3dBgfx::PipelineResource::registerCommand(command, nullptr, nullptr);
        testing::internal::CaptureStderr();
    }

    void TearDown() override
    {
        mWorld.reset();
        mRoot->update();
        EXPECT_EQ(takeLog(), "");
        testing::internal::GetCapturedStderr();
        EXPECT_EQ(h3dGetNodeCount(), 0);
        h3dRelease();
        mRoot.reset();
        GpuFixture::TearDown();
    }

    /// What the engine has logged since the last call. A test that provokes errors takes them away.
    static std::string takeLog()
    {
        std::string log = testing::internal::GetCapturedStderr(), kept;
        testing::internal::CaptureStderr();
        std::istringstream lines(log);
        for (std::string line; std::getline(lines, line);)
            if (line.starts_with("I/zgame: "))
                kept += line.substr(9) + "\n";
        return kept;
    }

    static void writeFile(const std::string& name, std::string_view content)
    {
        std::filesystem::create_directories(std::filesystem::path(name).parent_path());
        std::ofstream(name, std::ios::binary) << content;
    }

    /// A camera as the game's states make it.
    std::unique_ptr<cRenderNodeCamera> addCamera(const vec3& eye, const vec3& target)
    {
        using Camera = cRenderNodeCamera;
        const cRenderResPipeline pipeline("forward.pipeline");
        mRoot->loadResources(-1.0f);
        auto camera = std::make_unique<Camera>(mWorld.get(), pipeline,
                                               Camera::RelativeViewport | Camera::AutoAspect | Camera::ResizeBuffers);
        camera->setProjection(50.0f, 1.0f, 0.5f, 300.0f, 0.0f, 0.0f);
        matrix4 place;
        matrix4SetLookAtTransform(place, eye, target, {0.0f, 1.0f, 0.0f});
        camera->setViewTransform(place);
        return camera;
    }

    sPicture draw(cRenderNodeCamera& camera)
    {
        mRoot->update();
        camera.render();
        sPicture picture = mDevice.finishFrame();
        mWorld->imFrame(0.0f);
        return picture;
    }

    sGameContent mContent;
    cTimer mTimer;
    std::optional<cRenderRoot> mRoot;
    shared_ptr<cRenderWorld> mWorld = new cRenderWorld;
};
