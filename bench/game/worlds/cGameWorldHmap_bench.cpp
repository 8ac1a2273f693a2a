/*
 * Times ground queries against a world with terrain and walkable rectangles, beside the same
 * points looked up in the height map alone. One map is built at the first call and then shared, so
 * both benchmarks ask about identical random places.
 */
#include "game/worlds/cGameWorldHmap.h"

#include "engine/core/random.h"
#include "engine/core/scalar.h"
#include "game/app/gameClasses.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/terrain/cLevelComponent_Heightmap.h"
#include "tests/support/EngineFixture.h"

#include <benchmark/benchmark.h>

// 300 zombies and 1,200 pieces of debris ask for the ground of a full-sized map with 100 surfaces to walk on.

namespace
{

struct sMap
{
    sMap()
    {
        auto* terrain = new cLevelComponent_Heightmap;
        world.mLevel = std::make_unique<cLevel>(&world);
        world.mLevel->addComponent(terrain);
        // The terrain gets its size before the walkable map is initialised from the level, and the
        // rectangles are added after that.
        terrain->init(257, 257, 2.0f);
        world.initWalkableMap(world.mLevel.get());

        const auto anywhere = [] { return vec3{randomSpread(200.0f), 2.0f, randomSpread(200.0f)}; };
        for (int i = 0; i < 100; i++)
        {
            const float heading = randomSpread(PI);
            // The two vectors stand at right angles, 14 and 8 long, turned together by a random
            // heading.
            world.addWalkMapRect(anywhere(), directionOf(heading) * 14.0f, directionOf(heading + HALF_PI) * 8.0f);
        }
        std::ranges::generate(askers, anywhere);
    }

    cGameWorldHmap world;
    std::array<vec3, 1500> askers;
};

const sMap& map()
{
    if (!cOffscreenEngine::sEngine)
        gOffscreenEngine->SetUp();
    // Engine and classes have to be ready before the static below is constructed, which happens
    // once, in the first call.
    registerGameClasses();
    static const sMap map;
    return map;
}

} // namespace

static void GroundHeight(benchmark::State& state)
{
    const auto& [world, askers] = map();
    for (auto _ : state)
        for (const vec3& at : askers)
            benchmark::DoNotOptimize(world.getGroundHeight(at.x, at.y, at.z));
}
BENCHMARK(GroundHeight)->Unit(benchmark::kMicrosecond);

static void GroundHeight_Reference(benchmark::State& state)
{
    const auto& [world, askers] = map();
    const cHeightmap& terrain = *world.getTerrain()->getHeightmap();
    for (auto _ : state)
        for (const vec3& at : askers)
            benchmark::DoNotOptimize(terrain.getHeight(at.x, at.z));
}
BENCHMARK(GroundHeight_Reference)->Unit(benchmark::kMicrosecond);
