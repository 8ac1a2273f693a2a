/*
 * Times a single process call of a cEventQueue whose 10,000 scheduled calls have just lost every
 * second owner, and the same round over a hand-made list. Both benchmarks build owners and calls
 * anew in each iteration with the clock stopped, run one untimed round while the owners all live,
 * destroy half of them and start the clock only for the round that meets the dead ones.
 */
#include "engine/core/cEventQueue.h"

#include <benchmark/benchmark.h>

#include <functional>
#include <memory>

using namespace Zelk;

// The round after half of the owners of 10,000 calls have died. The reference does the same with the standard
// library: weak pointers and functions in a list, from which the dead are erased.

namespace
{
constexpr size_t CALL_COUNT = 10000;

struct sCounter : cWeakPtrBase
{
    void count(float dt) { sum += dt; }
    float sum = 0.0f;
};
using tCounters = std::vector<std::unique_ptr<sCounter>>;
} // namespace

static tCounters makeCounters()
{
    tCounters counters(CALL_COUNT);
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
            // Declared after the counters, so it is destroyed before the owners that are still
            // alive.
            cEventQueue queue;
            for (const auto& counter : counters)
                queue.schedule({counter.get(), &sCounter::count}, counter.get(), 0.0f, false);
            queue.process(0.01f);
            // Even indices die, so 5,000 dead and 5,000 living owners alternate.
            for (size_t i = 0; i < counters.size(); i += 2)
                counters[i].reset();

            state.ResumeTiming();
            queue.process(0.01f);
            // Stops the clock before the closing brace, which destroys the queue and the remaining
            // counters.
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
}
BENCHMARK(TimedCalls)->Unit(benchmark::kMicrosecond);

static void TimedCalls_Reference(benchmark::State& state)
{
    struct sCall
    {
        std::weak_ptr<sCounter> owner;
        std::function<void(float)> function;
    };
    for (auto _ : state)
    {
        state.PauseTiming();
        {
            std::vector<std::shared_ptr<sCounter>> counters(CALL_COUNT);
            for (auto& counter : counters)
                counter = std::make_shared<sCounter>();
            std::vector<sCall> calls;
            // The function holds a plain pointer that doesn't keep its counter alive, so the owner
            // has to be tested before the call.
            for (const auto& counter : counters)
                calls.push_back({counter, [counter = counter.get()](float dt) { counter->count(dt); }});
            const auto process = [&] {
                std::erase_if(calls, [](const sCall& call) {
                    if (call.owner.expired())
                        return true;
                    call.function(0.01f);
                    return false;
                });
            };
            process();
            for (size_t i = 0; i < counters.size(); i += 2)
                counters[i].reset();

            state.ResumeTiming();
            process();
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
}
BENCHMARK(TimedCalls_Reference)->Unit(benchmark::kMicrosecond);
