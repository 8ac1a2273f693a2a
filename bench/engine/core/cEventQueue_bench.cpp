#include "engine/core/cEventQueue.h"

#include <benchmark/benchmark.h>

#include <functional>
#include <memory>

using namespace Zelk;

// The round after half of the owners of 10,000 calls have died. The reference is a list of 10,000 plain functions,
// which was filled just as recently and has run once, too.

namespace
{
struct sCounter : cWeakPtrBase
{
    void count(float dt) { sum += dt; }
    float sum = 0.0f;
};
using tCounters = std::vector<std::unique_ptr<sCounter>>;
} // namespace

static tCounters makeCounters()
{
    tCounters counters(10000);
    for (auto& counter : counters)
        counter = std::make_unique<sCounter>();
    return counters;
}

static void TimedCalls(benchmark::State& state)
{
    for (auto _ : state)
    {
        state.PauseTiming();
        {
            tCounters counters = makeCounters();
            cEventQueue queue;
            for (const auto& counter : counters)
                queue.schedule({counter.get(), &sCounter::count}, counter.get(), 0.0f, false);
            queue.process(0.01f);
            for (size_t i = 0; i < counters.size(); i += 2)
                counters[i].reset();

            state.ResumeTiming();
            queue.process(0.01f);
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
}
BENCHMARK(TimedCalls)->Unit(benchmark::kMicrosecond);

static void TimedCalls_Reference(benchmark::State& state)
{
    for (auto _ : state)
    {
        state.PauseTiming();
        {
            const tCounters counters = makeCounters();
            std::vector<std::function<void(float)>> calls;
            for (const auto& counter : counters)
                calls.emplace_back([counter = counter.get()](float dt) { counter->count(dt); });
            const auto callAll = [&] {
                for (const auto& call : calls)
                    call(0.01f);
            };
            callAll();

            state.ResumeTiming();
            callAll();
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
}
BENCHMARK(TimedCalls_Reference)->Unit(benchmark::kMicrosecond);
