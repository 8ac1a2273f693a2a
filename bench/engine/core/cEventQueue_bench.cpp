#include "engine/core/cEventQueue.h"
#include "engine/core/cTaskManager.h"

#include <benchmark/benchmark.h>

#include <functional>
#include <memory>

using namespace Zelk;

// 10,000 calls of which half have lost their owner. A plain list of functions is the reference.

static constexpr int gCalls = 10000;

namespace
{
struct sCounter : cWeakPtrBase
{
    void count(float dt) { benchmark::DoNotOptimize(sum += dt); }
    float sum = 0.0f;
};
} // namespace

static void EventQueueRound(benchmark::State& state)
{
    for (auto _ : state)
    {
        state.PauseTiming();
        cEventQueue queue;
        sCounter living;
        auto dying = std::make_unique<sCounter>();
        for (int i = 0; i < gCalls; i++)
        {
            sCounter* owner = i % 2 ? &living : dying.get();
            queue.schedule({owner, &sCounter::count}, owner, 0.0f, false);
        }
        dying.reset();
        state.ResumeTiming();
        queue.process(0.01f);
        state.PauseTiming();
        queue = {};
        state.ResumeTiming();
    }
}
BENCHMARK(EventQueueRound)->Unit(benchmark::kMicrosecond);

static void EventQueueRound_PlainList(benchmark::State& state)
{
    sCounter living;
    std::vector<std::function<void(float)>> calls(gCalls / 2, [&](float dt) { living.count(dt); });
    for (auto _ : state)
        for (const auto& call : calls)
            call(0.01f);
}
BENCHMARK(EventQueueRound_PlainList)->Unit(benchmark::kMicrosecond);
