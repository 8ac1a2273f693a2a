/*
 * Builds one scene of effect nodes on first use and shares it between an update and a render
 * benchmark, while a third does comparable work without the engine. The constructor loads effect
 * and material, lays out the nodes and runs them in before any clock starts. Updating ages the
 * shared scene, so rendering draws it in whatever state earlier updates have left it.
 */
#include "tests/engine/render/EffectFixture.h"

#include <benchmark/benchmark.h>

// A fight full of smoke: 60 emitters with 150 particles each, and 500 effects that wait for their turn. The reference
// moves as many points in plain arrays and writes their corners.

namespace
{

constexpr float FRAME_TIME = 1.0f / 60.0f;
constexpr int BUSY_COUNT = 60, IDLE_COUNT = 500, PARTICLE_COUNT = 150;

struct sFight : EffectFixture
{
    sFight()
    {
        SetUp();
        camera = addCamera();
        h3dSetNodeTransform(camera, 0, 0, 60, 0, 0, 0, 1, 1, 1);
        const int file = h3dAddResource(H3DEXTPyro::RESOURCE_TYPE, "crowd", 0);
        std::ifstream stream("tests/test_effect_files/28000.pyro", std::ios::binary);
        const std::string data{std::istreambuf_iterator<char>(stream), {}};
        h3dLoadResource(file, data.data(), int(data.size()));
        const int material = load(h3dBgfx::ResourceTypes::Material, "particle.material");
        // The nodes fill rows of 30, and the first 60 are not switched off. Node 559 has column
        // 559 % 30 = 19 and row 559 / 30 = 18, so it stands at x = 4, y = 8.
        for (int i = 0; i < BUSY_COUNT + IDLE_COUNT; i++)
        {
            const int node = h3dextAddPyroNode(ROOT, "", file, "crowd", material);
            h3dSetNodeTransform(node, float(i % 30 - 15), float(i / 30 % 20 - 10), 0, 0, 0, 0, 1, 1, 1);
            nodes.push_back(node);
            if (i >= BUSY_COUNT)
                h3dSetNodeParamI(node, H3DEXTPyro::EmittingI, 0);
        }
        // Two seconds of effect time, 120 steps of 1/60, pass before anything is measured.
        for (int i = 0; i < 120; i++)
            update();
        finishFrame(); // the textures must not reach the device only when the program ends
    }
    void TestBody() override {}

    void update()
    {
        for (int node : nodes)
            h3dextUpdatePyro(node, FRAME_TIME);
    }
    void finishFrame()
    {
        h3dFinalizeFrame();
        bgfx::frame();
    }

    static sFight& get()
    {
        // Never deleted, so no destructor of the scene runs at program exit. The suite's setup has
        // to come first, because the constructor already creates resources and nodes.
        static sFight* fight = nullptr;
        if (!fight)
        {
            SetUpTestSuite(); // makes the device
            fight = new sFight;
        }
        return *fight;
    }

    int camera;
    std::vector<int> nodes;
};

} // namespace

static void Effects_Update(benchmark::State& state)
{
    sFight& fight = sFight::get();
    for (auto _ : state)
        fight.update();
}
BENCHMARK(Effects_Update)->Unit(benchmark::kMicrosecond);

static void Effects_Render(benchmark::State& state)
{
    sFight& fight = sFight::get();
    for (auto _ : state)
    {
        h3dRender(fight.camera);
        state.PauseTiming(); // the software device takes longer than all else
        fight.finishFrame();
        state.ResumeTiming();
    }
}
BENCHMARK(Effects_Render)->Unit(benchmark::kMicrosecond)->Iterations(300);

static void Effects_PlainArrays(benchmark::State& state)
{
    struct sPoint
    {
        float place[3], speed[3], size;
        uint32_t color;
    };
    std::vector<sPoint> points(BUSY_COUNT * PARTICLE_COUNT, {{}, {1.0f, 2.0f, 3.0f}, 1.0f, ~0u});
    std::vector<PyroParticles::PyroGraphics::CVertex> vertices(points.size() * 4);
    for (auto _ : state)
    {
        for (sPoint& point : points)
            for (int i = 0; i < 3; i++)
                point.place[i] += point.speed[i] * FRAME_TIME;
        auto* vertex = vertices.data();
        for (const sPoint& point : points)
            for (int corner = 0; corner < 4; corner++, vertex++)
            {
                // Corners 0 to 3 go round the square: (-,-), (+,-), (+,+), (-,+). Corner 3 has 3 %
                // 3 = 0, hence left, and 3 / 2 = 1, hence up.
                const float right = corner % 3 ? point.size : -point.size, up = corner / 2 ? point.size : -point.size;
                *vertex = {point.place[0] + right, point.place[1] + up, point.place[2], 1.0f, point.color, right, up};
            }
        benchmark::DoNotOptimize(vertices.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(Effects_PlainArrays)->Unit(benchmark::kMicrosecond);
