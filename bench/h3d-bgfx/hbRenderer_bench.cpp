#include "h3d-bgfx/hbGeometry.h"
#include "h3d-bgfx/hbMaterial.h"
#include "h3d-bgfx/hbRenderer.h"
#include "h3d-bgfx/hbShader.h"
#include "tests/h3d-bgfx/SceneFixture.h"

#include <benchmark/benchmark.h>

// A street full of zombies: 300 figures of 6 moving parts and 1,000 things, in 40 materials, drawn into the shadow map and
// the picture. The reference hands bgfx the same draws from a prepared list. What bgfx itself does with them is not
// measured.

using namespace h3dBgfx;

namespace
{

constexpr int figures = 300, parts = 6, things = 1000, materials = 40;

struct Device : SceneFixture // must be there before the scene
{
    using SceneFixture::SetUpTestSuite;
    using SceneFixture::TearDownTestSuite;
};

class Street : public SceneFixture
{
public:
    static std::unique_ptr<Street> build()
    {
        Device::SetUpTestSuite();
        return std::make_unique<Street>();
    }
    Street()
    {
        SetUp();
        setDetail(3);
        addGround(100);
        for (int i = 0; i < materials; i++)
        {
            const int material = h3dAddResource(ResourceTypes::Material, name("m", i).c_str(), 0);
            const std::string text =
                "Shader=model.shader ShaderFlag _F25_VoxelColoring=true float4 diffuseColor=[1,1," +
                std::to_string(float(i) / materials) + ",1]";
            h3dLoadResource(material, text.data(), int(text.size()));
        }
        loadPending();
        for (int i = 0; i < figures + things; i++)
        {
            const int count = i < figures ? parts : 1;
            std::string text = "Model m { geometry=ground ";
            for (int part = 0; part < count; part++)
                text += "Mesh " + name("p", part) + " { material=" + name("m", (i + part) % materials) +
                        " batchCount=60 vertREnd=40 ty=" + std::to_string(part) + " } ";
            const int resource = h3dAddResource(ResourceTypes::Model, "", 0);
            text += "}";
            h3dLoadResource(resource, text.data(), int(text.size()));
            const int model = h3dAddModel(Root, resource);
            h3dSetNodeTransform(model, float(i % 36 - 18), 0, -10.0f - float(i / 36), 0, float(i), 0, 0.01f, 0.01f, 0.01f);
            models.push_back(model);
        }
        camera = addCamera("forward.pipeline");
        h3dSetNodeTransform(camera, 0, 10, 20, -10, 0, 0, 1, 1, 1);
        addSun(45, 60);
        loadPending();
        for (int frame = 0; frame < 3; frame++)
            draw(camera);
    }
    ~Street() override
    {
        TearDown();
        Device::TearDownTestSuite();
    }
    void TestBody() override {}

    static std::string name(const char* prefix, int i) { return prefix + std::to_string(i); }

    int camera = 0;
    std::vector<int> models;
};

/// Time that this thread has worked; others may use the machine, too.
double workedSeconds()
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

} // namespace

static void RenderStreet(benchmark::State& state)
{
    const std::unique_ptr<Street> street = Street::build();
    for (auto _ : state)
    {
        const double start = workedSeconds();
        h3dRender(street->camera);
        state.SetIterationTime(workedSeconds() - start);
        state.PauseTiming();
        state.counters["draws"] = h3dGetStat(EngineStats::BatchCount, true);
        bgfx::frame();
        state.ResumeTiming();
    }
}
BENCHMARK(RenderStreet)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(300);

static void RenderStreet_PlainBgfx(benchmark::State& state)
{
    const std::unique_ptr<Street> street = Street::build();
    struct Draw
    {
        bgfx::ViewId view;
        const ShaderCombination* combination;
        const ShaderContext* context;
        const ShaderResource* shader;
        const float* color;
        const GeometryResource* geometry;
        Matrix4f transform;
    };
    std::vector<Draw> draws;
    ResourceManager& resources = *Modules::_resourceManager;
    auto* geometry = static_cast<GeometryResource*>(resources.findResource(ResourceTypes::Geometry, "ground"));
    for (int i = 0; i < figures * parts + things; i++)
        for (const char* context : {"SHADOWMAP", "GEOMETRY"})
        {
            auto* material = static_cast<MaterialResource*>(
                resources.findResource(ResourceTypes::Material, Street::name("m", i % materials)));
            ShaderResource* shader = material->getShader();
            const ShaderContext* pass = shader->getContext(ShaderContext::getID(context), material->getShaderFlags());
            draws.push_back({bgfx::ViewId(2 + (context[0] == 'G')), shader->getCombination(*pass, material->getShaderFlags()), pass,
                             shader, material->getUniforms()[0].values, geometry, {}});
        }
    const Vec4f values[4] = {};
    const auto uniform = [](const char* name, bgfx::UniformType::Enum type) { return bgfx::createUniform(name, type); };
    const bgfx::UniformHandle mats = uniform("shadowMats", bgfx::UniformType::Mat4);
    const bgfx::UniformHandle size = uniform("shadowMapSize", bgfx::UniformType::Vec4);
    const bgfx::UniformHandle splits = uniform("shadowSplitDists", bgfx::UniformType::Vec4);
    const bgfx::UniformHandle map = uniform("shadowMap", bgfx::UniformType::Sampler);
    const bgfx::TextureHandle shadows = bgfx::getTexture(Modules::_renderer->getShadowFB());
    for (auto _ : state)
    {
        const double start = workedSeconds();
        uint32_t transform = 0;
        for (const Draw& draw : draws)
        {
            const bool first = draw.view == 2;
            if (first)
                transform = bgfx::setTransform(draw.transform.x);
            else
                bgfx::setTransform(transform);
            bgfx::setState(draw.context->renderState);
            for (const auto& pair : draw.combination->uniforms)
                bgfx::setUniform(pair.handle, draw.color);
            if (!first)
            {
                bgfx::setUniform(mats, values);
                bgfx::setUniform(size, values);
                bgfx::setUniform(splits, values);
                bgfx::setTexture(7, map, shadows);
            }
            bgfx::setIndexBuffer(draw.geometry->getIndexBuffer(), 0, 60);
            bgfx::setVertexBuffer(0, draw.geometry->getVertexBuffer());
            bgfx::submit(draw.view, draw.combination->program);
        }
        state.SetIterationTime(workedSeconds() - start);
        state.PauseTiming();
        state.counters["draws"] = double(draws.size());
        bgfx::frame();
        state.ResumeTiming();
    }
}
BENCHMARK(RenderStreet_PlainBgfx)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(300);
