#include "h3d-bgfx/hbGeometry.h"
#include "h3d-bgfx/hbMaterial.h"
#include "h3d-bgfx/hbRenderer.h"
#include "h3d-bgfx/hbShader.h"
#include "tests/h3d-bgfx/SceneFixture.h"

#include <benchmark/benchmark.h>

// A street full of zombies: 300 figures of 6 moving parts and 1,000 things, in 40 materials, drawn into the shadow map
// and the picture. The reference hands the same draws to bgfx from a prepared list, in the order of the scene, and
// tells of each only what differs from the one before. What bgfx itself does with them is not measured.

using namespace h3dBgfx;

namespace
{

constexpr int FIGURES = 300, PARTS = 6, THINGS = 1000, MATERIALS = 40;

class Street : public SceneFixture
{
public:
    static std::unique_ptr<Street> build()
    {
        sDevice = std::make_unique<cOffscreenDevice>(320, 240, bgfx::RendererType::Noop);
        return std::make_unique<Street>();
    }
    Street()
    {
        SetUp();
        setDetail(3);
        addGround(100);
        for (int i = 0; i < MATERIALS; i++)
        {
            const int material = h3dAddResource(ResourceTypes::Material, name("m", i).c_str(), 0);
            const std::string text =
                "Shader=model.shader ShaderFlag _F25_VoxelColoring=true float4 diffuseColor=[1,1," +
                std::to_string(float(i) / MATERIALS) + ",1]";
            h3dLoadResource(material, text.data(), int(text.size()));
        }
        loadPending();
        for (int i = 0; i < FIGURES + THINGS; i++)
            addThing(i, i < FIGURES ? PARTS : 1);
        mCamera = addCamera("forward.pipeline");
        h3dSetNodeTransform(mCamera, 0, 10, 20, -10, 0, 0, 1, 1, 1);
        addSun(45, 60);
        loadPending();
        for (int frame = 0; frame < 3; frame++)
        {
            render();
            bgfx::frame();
        }
    }
    ~Street() override
    {
        TearDown();
        sDevice.reset();
    }
    void TestBody() override {}

    void render() const
    {
        h3dRender(mCamera);
        h3dFinalizeFrame();
    }

    static std::string name(const char* prefix, int i) { return prefix + std::to_string(i); }

private:
    void addThing(int i, int count)
    {
        std::string text = "Model m { geometry=ground ";
        for (int part = 0; part < count; part++)
            text += "Mesh " + name("p", part) + " { material=" + name("m", (i + part) % MATERIALS) +
                    " batchCount=60 vertREnd=40 ty=" + std::to_string(part) + " } ";
        text += "}";
        const int resource = h3dAddResource(ResourceTypes::Model, "", 0);
        h3dLoadResource(resource, text.data(), int(text.size()));
        h3dSetNodeTransform(h3dAddModel(ROOT, resource), float(i % 36 - 18), 0, -10.0f - float(i / 36), 0, float(i), 0,
                            0.01f, 0.01f, 0.01f);
    }

    int mCamera = 0;
};

} // namespace

static void RenderStreet(benchmark::State& state)
{
    const std::unique_ptr<Street> street = Street::build();
    for (auto _ : state)
    {
        street->render();
        state.PauseTiming();
        state.counters["draws"] = h3dGetStat(EngineStats::BatchCount, true);
        bgfx::frame();
        state.ResumeTiming();
    }
}
BENCHMARK(RenderStreet)->Unit(benchmark::kMicrosecond);

static void RenderStreet_Reference(benchmark::State& state)
{
    const std::unique_ptr<Street> street = Street::build();
    ResourceManager& resources = *Modules::_resourceManager;
    const auto* geometry = static_cast<GeometryResource*>(resources.findResource(ResourceTypes::Geometry, "ground"));
    const bgfx::IndexBufferHandle indices = geometry->getIndexBuffer();
    const bgfx::VertexBufferHandle vertices = geometry->getVertexBuffer();

    // A pass of a mesh: the shadow map takes shape alone, the picture also colour and shadows.
    struct Pass
    {
        uint64_t state;
        bgfx::ProgramHandle program;
    };
    struct Mesh
    {
        Matrix4f transform;
        Pass shadow, picture;
        Vec4f color;
    };
    std::vector<Mesh> meshes;
    for (int i = 0; i < FIGURES * PARTS + THINGS; i++)
    {
        const auto* material = static_cast<MaterialResource*>(
            resources.findResource(ResourceTypes::Material, Street::name("m", i % MATERIALS)));
        const uint64_t flags = material->getShaderFlags();
        const auto find = [&](const char* context) {
            ShaderResource& shader = *material->getShader();
            const ShaderContext* found = shader.getContext(ShaderContext::getID(context), flags);
            return Pass{found->renderState, shader.getCombination(*found, flags)->program};
        };
        meshes.push_back({{}, find("SHADOWMAP"), find("GEOMETRY"), {1, 1, float(i % MATERIALS) / MATERIALS, 1}});
    }
    const auto uniform = [](const char* name, bgfx::UniformType::Enum type) { return bgfx::createUniform(name, type); };
    const bgfx::UniformHandle color = uniform("diffuseColor", bgfx::UniformType::Vec4);
    const bgfx::UniformHandle toShadowMap = uniform("shadowMats", bgfx::UniformType::Mat4);
    const bgfx::UniformHandle shadowMapSize = uniform("shadowMapSize", bgfx::UniformType::Vec4);
    const bgfx::UniformHandle distances = uniform("shadowSplitDists", bgfx::UniformType::Vec4);
    const bgfx::UniformHandle shadowMap = uniform("shadowMap", bgfx::UniformType::Sampler);
    const bgfx::TextureHandle shadows = bgfx::getTexture(Modules::_renderer->getShadowFB());
    const Matrix4f matrix;
    const Vec4f values;

    const auto draw = [&](bgfx::ViewId view, const Pass& pass, uint32_t transform) {
        bgfx::setState(pass.state);
        bgfx::setTransform(transform);
        bgfx::setIndexBuffer(indices, 0, 60);
        bgfx::setVertexBuffer(0, vertices);
        bgfx::submit(view, pass.program);
    };
    for (auto _ : state)
    {
        for (const Mesh& mesh : meshes)
        {
            bgfx::Transform transform;
            const uint32_t index = bgfx::allocTransform(&transform, 1);
            std::memcpy(transform.data, mesh.transform.x, sizeof(mesh.transform));
            draw(2, mesh.shadow, index);

            if (&mesh == meshes.data()) // the others share them
            {
                bgfx::setUniform(toShadowMap, &matrix);
                bgfx::setUniform(shadowMapSize, &values);
                bgfx::setUniform(distances, &values);
            }
            bgfx::setUniform(color, &mesh.color);
            bgfx::setTexture(7, shadowMap, shadows, BGFX_SAMPLER_UVW_CLAMP | BGFX_SAMPLER_POINT);
            draw(3, mesh.picture, index);
        }
        state.PauseTiming();
        state.counters["draws"] = 2.0 * double(meshes.size());
        bgfx::frame();
        state.ResumeTiming();
    }
}
BENCHMARK(RenderStreet_Reference)->Unit(benchmark::kMicrosecond);
