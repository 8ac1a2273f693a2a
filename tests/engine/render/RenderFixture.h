/*
 * Runs the engine's render layer on a test device and offers tests a ground, a sun, a camera and a
 * finished picture. SetUp builds the root with its resource paths and begins to capture the log;
 * TearDown takes things apart in a fixed order and fails the test if errors or nodes are left.
 * Scene nodes are made in mWorld and go with it. A camera belongs to the test and has to be gone
 * before TearDown. Resources have to be loaded before they are drawn, which addSun and addCamera
 * see to for what was requested until then.
 */
#pragma once

#include "engine/core/cTimer.h"
#include "engine/render/cRenderNodeCamera.h"
#include "engine/render/cRenderNodeLight.h"
#include "engine/render/cRenderRoot.h"
#include "engine/render/cRenderWorld.h"
#include "tests/support/GpuFixture.h"
#include "tests/support/sGameContent.h"
#include "tests/support/terrainCommands.h"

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
        registerTerrainCommands();
        // From here on a capture is running, which takeLog relies on when it ends one and begins
        // the next.
        testing::internal::CaptureStderr();
    }

    void TearDown() override
    {
        // The world releases its nodes and update runs once more before they are counted; checked
        // any earlier, they could still be there. The root goes after h3dRelease and before the
        // device.
        mWorld.reset();
        mRoot->update();
        EXPECT_EQ(takeLog(), "");
        // takeLog has begun another capture. It has to be ended here, because GoogleTest aborts
        // when the next test starts a second one.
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
        // Lines with the game's own log tag are kept without its 9 characters; other output on
        // stderr, such as a driver's, is dropped.
        for (std::string line; std::getline(lines, line);)
            if (line.starts_with("I/zgame: "))
                kept += line.substr(9) + "\n";
        return kept;
    }

    void setDetail(const char* preamble)
    {
        mRoot->setOption(eRenderOption::PlainShadowSampling, 1.0f);
        mRoot->setShaderPreambles(preamble, preamble, preamble);
        mRoot->setPipelinePreamble(preamble);
    }

    void addGround(uint32_t color = 0xff9098a0) // red in the low byte
    {
        cRenderResGeometryData data;
        for (const vec3& corner : {vec3{-30, 0, -30}, vec3{-30, 0, 30}, vec3{30, 0, 30}, vec3{30, 0, -30}})
            data.positions.push_back(corner);
        data.normals.assign(4, {0.0f, 1.0f, 0.0f});
        data.colors.assign(4, color);
        // Both triangles run counter-clockwise as seen from above, which agrees with the normals
        // pointing up.
        data.indices = {0, 1, 2, 2, 3, 0};
        cRenderResGeometry geometry("ground_geom");
        geometry.load(data);

        cRenderResModel model("ground", h3dBgfx::ResourceFlags::NotQueried);
        // One part with six indices from 0 on, using the vertices 0 to 3. The numbers have to
        // match the geometry above.
        model.load("ground_geom", {{"ground", "painted.material", 0, 6, 0, 3}});
        // The node isn't kept here because it belongs to the world, and TearDown expects none to
        // outlive it.
        new cRenderNodeModel(mWorld.get(), model);
    }

    /// Its negative Z axis points to the sun, and the light reaches everywhere.
    void addSun()
    {
        mSun = new cRenderNodeLight(mWorld.get(), cRenderResMaterial());
        mSun->setTransform({}, ypr{0.7f, -0.9f, 0.0f}, {1.0f, 1.0f, 1.0f});
        mSun->setAttenuation(1.0f, 1e20f);
        mSun->setFov(0.0f);
        const float splitDistance = 61.0f;
        // The count of 1 belongs to the single distance behind the pointer; more splits would need
        // an array.
        mSun->setShadowParams(1, &splitDistance, 0.0f, true, 50.0f);
        // Built from the same angles as the light's transform. Both have to change together, or
        // shading and shadows would disagree about where the sun is.
        const vec3 toSun = quat(ypr{0.7f, -0.9f, 0.0f}) * vec3{0.0f, 0.0f, -1.0f};
        mRoot->loadResources(-1.0f);
        cRenderResMaterial("renderWorldGlobal.material")
            .setUniform("uview_sunDirection", toSun.x, toSun.y, toSun.z, 0.0f, false);
    }

    /// The system takes the graphics device away and gives a new one.
    void loseDevice()
    {
        h3dHandleBgfxReset(true);
        mDevice.loseContext();
        h3dHandleBgfxReset(false);
        // loadResources returns false while something is left to load, so this repeats until
        // everything is on the new device.
        while (!mRoot->loadResources(1.0f))
            ;
    }

    /// A camera as the game's states make it.
    std::unique_ptr<cRenderNodeCamera> addCamera(const vec3& eye, const vec3& target)
    {
        using Camera = cRenderNodeCamera;
        const cRenderResPipeline pipeline("forward.pipeline");
        // The pipeline was requested one line above and has to be loaded before the camera is
        // built on it.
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
        // Brings the root up to date first, so that what the test changed since the last picture
        // is part of this one.
        mRoot->update();
        camera.render();
        sPicture picture = mDevice.finishFrame();
        mWorld->imFrame(0.0f);
        return picture;
    }

    sGameContent mContent;
    cTimer mTimer;
    // Optional, so that SetUp can build the root and TearDown can end it before the base class
    // takes the device down.
    std::optional<cRenderRoot> mRoot;
    shared_ptr<cRenderWorld> mWorld = new cRenderWorld;
    // Null until addSun is called. The world owns the light, so the pointer must not be used after
    // mWorld is reset.
    cRenderNodeLight* mSun = nullptr;
};
