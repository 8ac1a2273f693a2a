#include "h3d-bgfx/hbGeometry.h"
#include "h3d-bgfx/hbModules.h"
#include "tests/h3d-bgfx/BinaryFile.h"
#include "tests/support/GpuFixture.h"

#include <benchmark/benchmark.h>

// Every hit on a house of voxels loads its 60,000 vertices anew. The reference copies the bytes that go in and come
// out.

using namespace h3dBgfx;

namespace
{

constexpr uint32_t VERTEX_COUNT = 60000, INDEX_COUNT = VERTEX_COUNT / 4 * 6;

std::string makeVoxels()
{
    BinaryFile file;
    file.put(0x47443348, 5u, 0u, 3u, VERTEX_COUNT);
    file.put(0u, 12u).bytes.append(VERTEX_COUNT * 12, '\1');
    file.put(1u, 6u).bytes.append(VERTEX_COUNT * 6, '\1');
    file.put(8u, 4u).bytes.append(VERTEX_COUNT * 4, '\1');
    file.put(INDEX_COUNT).bytes.append(INDEX_COUNT * 4, '\0');
    return file.put(0u).bytes;
}

} // namespace

static void LoadGeometry(benchmark::State& state)
{
    cOffscreenDevice device(64, 64, bgfx::RendererType::Noop);
    Modules::init();
    const std::string file = makeVoxels();
    {
        GeometryResource geometry("house.geo", 0);
        for (auto _ : state)
        {
            geometry.unload();
            geometry.load(file.data(), int(file.size()));
            state.PauseTiming();
            bgfx::frame(); // frees the buffers of the last round
            state.ResumeTiming();
        }
    }
    Modules::release();
}
BENCHMARK(LoadGeometry)->Unit(benchmark::kMicrosecond);

static void LoadGeometry_Reference(benchmark::State& state)
{
    const std::string file = makeVoxels();
    for (auto _ : state)
    {
        std::string in = file;
        std::string out(VERTEX_COUNT * 56 + INDEX_COUNT * 2, '\1');
        benchmark::DoNotOptimize(in);
        benchmark::DoNotOptimize(out);
    }
}
BENCHMARK(LoadGeometry_Reference)->Unit(benchmark::kMicrosecond);
