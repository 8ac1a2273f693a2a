#include "bench/game/cBenchPhone.h"
#include "bench/game/level/voxels/house.h"
#include "engine/world/cGameWorld.h"
#include "game/level/objects/cActorDestroyable.h"
#include "game/level/voxels/cVoxelFileCache.h"
#include "tests/game/level/voxels/plainMesher.h"
#include "tests/support/EngineLog.h"
#include "tests/support/cRunningGame.h"

#include <benchmark/benchmark.h>

using namespace Zelk;

// One hit of a car on a house, with all that it brings: the hole, what loses its support, the debris and the model that
// the renderer has loaded. The reference only meshes the house plainly.

namespace
{

class cHouse : public cActorDestroyable
{
    void createRenderNode() override
    {
        mVoxels = makeHouse().clone();
        replaceVoxelModel();
    }
};

} // namespace

static void Dent(benchmark::State& state)
{
    const cEngineLog unheard;
    const cBenchPhone phone;
    cRunningGame game(320, 240);
    game.waitUntil([] { return cSingleton<cVoxelFileCache>::mSingleton != nullptr; }, 5.0f);

    const shared_ptr<cGameWorld> world = new cGameWorld(false, false, true);
    const shared_ptr<cHouse> house = new cHouse;
    house->setVoxelScale(0.25f);
    house->setPhysicsFilename("models/buildings/house.xml");
    for (auto _ : state)
    {
        state.PauseTiming();
        world->destroyActors();
        world->addActor(house.get());
        bgfx::frame(); // frees the buffers of the last round
        state.ResumeTiming();

        if (!house->handleDeform({0.0f, 1.0f, 8.0f}, {0.0f, 0.0f, -15.0f}, 3.0f, 3.0f, 0.0f, true))
            state.SkipWithError("a miss");
    }
}
BENCHMARK(Dent)->Unit(benchmark::kMicrosecond);

static void Dent_Reference(benchmark::State& state)
{
    const sVoxelData house = makeHouse();
    for (auto _ : state)
        benchmark::DoNotOptimize(meshPlainly(house, ABOVE_GROUND));
}
BENCHMARK(Dent_Reference)->Unit(benchmark::kMicrosecond);
