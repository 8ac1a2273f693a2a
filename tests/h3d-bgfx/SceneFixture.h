/*
 * Builds a small scene and renders it into a picture that a test can examine. A test picks the
 * detail first, since it affects what is loaded afterwards, then hangs a camera, models, ground
 * and sun below the root node and calls draw(). Loading goes on until no resource waits for a
 * file, so a pipeline or model arrives together with what it refers to. An error that the test has
 * not taken from the log by the end makes it fail.
 */
#pragma once

#include "h3d-bgfx/h3d.h"
#include "h3d-bgfx/hbGeometry.h"
#include "tests/h3d-bgfx/RendererFixture.h"
#include "tests/support/terrainCommands.h"

#include <filesystem>

/// A scene drawn by the game's own pipeline, shaders and models, through the h3d functions.
class SceneFixture : public RendererFixture
{
protected:
    static constexpr int ROOT = 1;

    void SetUp() override
    {
        RendererFixture::SetUp();
        registerTerrainCommands();
    }

    void TearDown() override
    {
        // The log and the h3d functions need the modules, so both steps come before the base class
        // releases them.
        EXPECT_EQ(takeErrors(), std::vector<std::string>());
        setDetail(0);
        RendererFixture::TearDown();
    }

    /// What the game asks of shaders and pipelines at the levels of detail 0 to 3. For those loaded later.
    static void setDetail(int level)
    {
        // The level is used as an index, so it must be from 0 to 3. Level 1 has bloom without
        // blur, level 2 adds the vignette, and only level 3 defines the shadow map.
        const char* const levels[] = {
            "#define _DISABLE_NORMAL_AND_PARALLAX\n#define _DISABLE_REFRACT\n",
            ("#define _FLAG_COLORING\n#define _DISABLE_NORMAL_AND_PARALLAX\n#define _FLAG_BLOOM\n"
             "#define _FLAG_BLOOM_NO_BLUR\n"),
            "#define _FLAG_COLORING\n#define _FLAG_VIGNETTE\n#define _FLAG_BLOOM\n",
            "#define _FLAG_SHADOWMAP\n#define _FLAG_COLORING\n#define _FLAG_VIGNETTE\n#define _FLAG_BLOOM\n"};
        const std::string preamble = std::string(levels[level]) + "#define _DISABLE_HW_SHADOW_PCF\n";
        // All three shader preambles and the pipelines get the same text, so that they agree on
        // which features are switched on.
        h3dSetShaderPreambles(preamble.c_str(), preamble.c_str(), preamble.c_str());
        h3dSetPipelinePreamble(preamble.c_str());
        h3dSetOption(h3dBgfx::EngineOptions::PlainShadowSampling, 1.0f);
        if (level == 3)
            h3dSetOption(h3dBgfx::EngineOptions::ShadowMapSize, 2048.0f);
    }

    /// A resource with its file and all files that these ask for.
    static int load(int type, const std::string& name)
    {
        const int resource = h3dAddResource(type, name.c_str(), 0);
        loadPending();
        EXPECT_TRUE(h3dIsResLoaded(resource)) << name;
        return resource;
    }

    static void loadPending()
    {
        // Loading a file can add resources that wait for files of their own, so the query is
        // repeated until it returns 0. For a missing file readFile() has already failed the test,
        // and the empty text is still handed over so that the loop moves on.
        while (const int resource = h3dQueryUnloadedResource(0))
        {
            const std::string data = readFile(h3dGetResName(resource));
            h3dLoadResource(resource, data.data(), int(data.size()));
        }
    }

    /// A camera on the game's pipeline that fills the picture.
    int addCamera(const std::string& pipeline = "forward.pipeline")
    {
        // Buffers, viewport and aspect ratio all follow the size of the device, which keeps the
        // picture filled and undistorted. The view is 45 degrees high and reaches from 0.5 to 300
        // units.
        const int resource = load(h3dBgfx::ResourceTypes::Pipeline, pipeline);
        const int width = mDevice.getWidth(), height = mDevice.getHeight();
        h3dResizePipelineBuffers(resource, width, height);
        const int camera = h3dAddCameraNode(ROOT, "", resource);
        h3dSetNodeParamI(camera, H3DCamera::ViewportWidthI, width);
        h3dSetNodeParamI(camera, H3DCamera::ViewportHeightI, height);
        h3dSetupCameraView(camera, 45.0f, float(width) / float(height), 0.5f, 300.0f);
        return camera;
    }

    static int addModel(const std::string& name, float x = 0.0f, float y = 0.0f, float z = 0.0f, float turn = 0.0f)
    {
        const int model = h3dAddModel(ROOT, load(h3dBgfx::ResourceTypes::Model, name));
        h3dSetNodeTransform(model, x, y, z, 0.0f, turn, 0.0f, 1.0f, 1.0f, 1.0f);
        return model;
    }

    /// A flat grey plain around the origin, made in code.
    static int addGround(float halfSize)
    {
        using namespace h3dBgfx;
        // 20 * 20 cells share 21 * 21 = 441 vertices and take 2400 indices. The vertex count must
        // stay within 65536, as the indices are written as 16-bit numbers.
        constexpr int CELLS = 20, SIDE = CELLS + 1, VERTICES = SIDE * SIDE, INDICES = CELLS * CELLS * 6;
        // There is no file for this resource, so NotQueried keeps it out of the loop in
        // loadPending().
        const int geometry = h3dAddResource(ResourceTypes::Geometry, "ground", ResourceFlags::NotQueried);
        EXPECT_TRUE(h3dLoadGeometry(geometry, VERTICES, INDICES));
        const auto map = [geometry](int stream) { return h3dMapResStream(geometry, 0, 0, stream, false, true); };

        auto* position = static_cast<Vec3f*>(map(H3DGeoRes::PositionStream));
        auto* space = static_cast<VertexTangentSpace*>(map(H3DGeoRes::TangentSpaceStream));
        auto* rest = static_cast<VertexStaticData*>(map(H3DGeoRes::StaticStream));
        for (int i = 0; i < VERTICES; i++)
        {
            const float step = 2.0f * halfSize / CELLS;
            // Vertices run along x first, then along z. With a halfSize of 200 the step is 20, and
            // vertex 22 is column 1 of row 1, at (-180, 0, -180).
            position[i] = {float(i % SIDE) * step - halfSize, 0.0f, float(i / SIDE) * step - halfSize};
            space[i].normal = {0.0f, 1.0f, 0.0f};
            rest[i] = {{}, {}, {255}, {}, {150, 150, 150, 255}};
        }
        h3dUnmapResStream(geometry);
        auto* index = static_cast<uint16_t*>(map(H3DGeoRes::IndexStream));
        // Two triangles for each cell, wound so that they face up. Cell 21 is column 1 of row 1
        // and starts at vertex 22, which gives 22, 43, 44 and 44, 23, 22.
        for (int cell = 0; cell < CELLS * CELLS; cell++)
            for (int corner : {0, SIDE, SIDE + 1, SIDE + 1, 1, 0})
                *index++ = uint16_t(cell / CELLS * SIDE + cell % CELLS + corner);
        h3dUnmapResStream(geometry);

        const int model = h3dAddResource(ResourceTypes::Model, "ground", ResourceFlags::NotQueried);
        // The geometry is found by its name, so it has to exist before this text is loaded.
        // vertREnd is the last vertex itself, 440, not the one after it.
        const std::string text = "Model ground { geometry=ground Mesh ground { material=painted.material batchCount=" +
                                 std::to_string(INDICES) + " vertREnd=" + std::to_string(VERTICES - 1) + " } }";
        EXPECT_TRUE(h3dLoadResource(model, text.data(), int(text.size())));
        loadPending();
        return h3dAddModel(ROOT, model);
    }

    /// The light of the afternoon. As everywhere in the game, its negative Z axis points to the sun.
    static int addSun(float altitude, float azimuth)
    {
        const int sun = h3dAddLightNode(ROOT, "", 0, "LIGHTING", "SHADOWMAP");
        h3dSetNodeTransform(sun, 0.0f, 0.0f, 0.0f, altitude, azimuth, 0.0f, 1.0f, 1.0f, 1.0f);
        h3dSetNodeParamF(sun, H3DLight::RadiusF, 0, 1e20f);
        h3dSetNodeParamF(sun, H3DLight::FovF, 0, 0.0f);
        h3dSetNodeParamI(sun, H3DLight::ShadowMapCountI, 1);
        // hbLight_test.cpp repeats this 60 and the depth extension of 50 below as REACH and
        // EXTENSION, so they have to change together.
        h3dSetNodeParamF(sun, H3DLight::ShadowSplitDistF4, 0, 60.0f);
        h3dSetNodeParamI(sun, H3DLight::StabiliseI, 1);
        h3dSetNodeParamF(sun, H3DLight::DepthExtensionF, 0, 50.0f);

        const int shared = load(h3dBgfx::ResourceTypes::Material, "renderWorldGlobal.material");
        const float* matrix = nullptr;
        // Elements 8 to 10 of the absolute matrix are the Z axis of the light. They are negated
        // for the uniform: without any rotation the axis is (0, 0, 1) and the shaders get (0, 0,
        // -1).
        h3dGetNodeTransMats(sun, nullptr, &matrix);
        h3dSetMaterialUniform(shared, "uview_sunDirection", -matrix[8], -matrix[9], -matrix[10], 0.0f);
        return sun;
    }

    sPicture draw(int camera)
    {
        h3dRender(camera);
        h3dFinalizeFrame();
        return mDevice.finishFrame();
    }

private:
    static std::string readFile(const std::string& name)
    {
        const std::string renderer = "engine/h3d-bgfx/", file = std::filesystem::path(name).filename();
        // The full name is tried first, then only its last part in the folders of the engine, so
        // directories in the name don't matter there. The first match wins.
        for (const std::string& path : {name, renderer + "shaders/" + file, renderer + "materials/" + file,
                                        renderer + "pipelines/" + file, "engine/textures/" + file})
            if (std::filesystem::exists("assets/" + path))
                return readAsset(path);
        ADD_FAILURE() << "no file " << name;
        return {};
    }
};
