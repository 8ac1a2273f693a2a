/*
 * Times the mesher on a whole house and on one that loses voxels round by round, each beside a
 * plain mesher. Both dent benchmarks share one loop, which makes the hole untimed, then times the
 * visibility mask and the callback that turns voxels into a model. One callback goes through the
 * file cache, the other fills geometry and model itself.
 */
#include "bench/game/level/voxels/house.h"
#include "game/level/voxels/cVoxelFileCache.h"
#include "game/level/voxels/voxelQueries.h"
#include "tests/game/level/voxels/plainMesher.h"
#include "tests/support/EngineFixture.h"

#include <benchmark/benchmark.h>

// The reference asks `getVoxelSideAO` about every corner and
// gives the same bytes. Meshing ends with the vertices, a dent with the model that the renderer has loaded.

namespace
{

/// Each round knocks another hole into the front, and `rebuild` follows.
void dent(benchmark::State& state, const auto& rebuild)
{
    // The engine is set up here unless it already runs, and then stays up until the program exits.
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
        // Eight holes in a row at x = -25, -18 and so on to 24, then a fresh house. With radius 4
        // and 7 between centres, neighbours just overlap.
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
    // Compared before the clock starts; after a mismatch the loop does not run a single round.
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
        // One batch spans the whole geometry, and its last vertex is inclusive: 400 vertices give
        // 0 to 399.
        model.load("house_geom",
                   {{"", "voxel_diff_ao.material", 0, geometry.getIndexCount(), 0, geometry.getVertexCount() - 1}});
        return model;
    });
}
BENCHMARK(RebuildDentedHouse_Reference)->Unit(benchmark::kMicrosecond);
