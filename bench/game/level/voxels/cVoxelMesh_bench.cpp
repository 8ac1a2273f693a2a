#include "game/level/voxels/cVoxelFileCache.h"
#include "game/level/voxels/voxelQueries.h"
#include "tests/game/level/voxels/plainMesher.h"
#include "tests/support/EngineFixture.h"

#include <benchmark/benchmark.h>

// A hollow house of 64 x 48 x 64 with two inner floors. The reference asks `getVoxelSideAO` about every corner and
// gives the same bytes. Meshing ends with the vertices, a dent with the model that the renderer has loaded.

namespace
{

sVoxelData makeHouse()
{
    sVoxelData house({-32, -1, -32}, {64, 48, 64});
    house.getCells().forEach([&](const vec3i& cell) {
        const bool wall = cell.x % 63 == 0 || cell.z % 63 == 0;
        const bool floor = cell.y == 15 || cell.y == 31 || cell.y == 47;
        const bool window = cell.y % 16 >= 6 && cell.y % 16 < 11 &&
                            (cell.x % 21 > 14 && cell.x % 21 < 20) != (cell.z % 21 > 14 && cell.z % 21 < 20);
        if (floor || (wall && !window))
            house.at(cell) = floor ? 0x014080c0 : 0x01a0c0d0;
    });
    house.calculateVisibilityMask();
    return house;
}

const sVoxelBox ABOVE_GROUND = {{0, 1, 0}, {64, 48, 64}};

/// Each round knocks another hole into the front, and `rebuild` follows.
void dent(benchmark::State& state, const auto& rebuild)
{
    if (!cOffscreenEngine::sEngine)
    {
        gOffscreenEngine->SetUp();
        std::atexit([] { gOffscreenEngine->TearDown(); });
    }

    cVoxelFileCache cache;
    sVoxelData house;
    cRenderResModel model;
    int hit = 0;
    for (auto _ : state)
    {
        state.PauseTiming();
        if (hit % 8 == 0)
            model = rebuild(cache, house = makeHouse());
        removeSphere(house, {float(hit++ % 8 * 7 - 25), 13.0f, 32.0f}, 4.0f, nullptr, 0);
        bgfx::frame(); // frees the buffers of the last round
        state.ResumeTiming();

        house.calculateVisibilityMask();
        model = rebuild(cache, house);
    }
}

} // namespace

static void MeshHouse(benchmark::State& state)
{
    const sVoxelData house = makeHouse();
    if (toGeometry(cVoxelMesh(house, ABOVE_GROUND)).makeImage() != meshPlainly(house, ABOVE_GROUND).makeImage())
        state.SkipWithError("not the bytes of the reference");
    for (auto _ : state)
        benchmark::DoNotOptimize(toGeometry(cVoxelMesh(house, ABOVE_GROUND)));
}
BENCHMARK(MeshHouse)->Unit(benchmark::kMicrosecond);

static void MeshHouse_Reference(benchmark::State& state)
{
    const sVoxelData house = makeHouse();
    for (auto _ : state)
        benchmark::DoNotOptimize(meshPlainly(house, ABOVE_GROUND));
}
BENCHMARK(MeshHouse_Reference)->Unit(benchmark::kMicrosecond);

static void RebuildDentedHouse(benchmark::State& state)
{
    dent(state, [](cVoxelFileCache& cache, const sVoxelData& house) {
        return cache.generateModel("house", &house, &ABOVE_GROUND, nullptr);
    });
}
BENCHMARK(RebuildDentedHouse)->Unit(benchmark::kMicrosecond);

static void RebuildDentedHouse_Reference(benchmark::State& state)
{
    dent(state, [](cVoxelFileCache&, const sVoxelData& house) {
        cRenderResGeometry geometry("house_geom");
        geometry.unload();
        geometry.load(meshPlainly(house, ABOVE_GROUND));
        cRenderResModel model("house");
        model.unload();
        model.load("house_geom",
                   {{"", "voxel_diff_ao.material", 0, geometry.getIndexCount(), 0, geometry.getVertexCount() - 1}});
        return model;
    });
}
BENCHMARK(RebuildDentedHouse_Reference)->Unit(benchmark::kMicrosecond);
