#include "engine/core/cTimer.h"
#include "engine/core/profiler.h"

#include <benchmark/benchmark.h>

using namespace Zelk;

// What the end of a frame costs before anybody measures and after, and what timing a node costs. Two looks at the clock
// are the reference. The order matters: the profiler starts with the first node.

static void ProfilerFrameOff(benchmark::State& state)
{
    cTimer timer;
    for (auto _ : state)
        ProfileNextFrame();
}
BENCHMARK(ProfilerFrameOff);

static void ProfilerFrameOn(benchmark::State& state)
{
    cTimer timer;
    ProfileNodeID("physics");
    for (auto _ : state)
        ProfileNextFrame();
}
BENCHMARK(ProfilerFrameOn);

static void ProfilerNode(benchmark::State& state)
{
    cTimer timer;
    const int node = ProfileNodeID("physics");
    for (auto _ : state)
    {
        ProfileBegin(node);
        ProfileEnd(node);
    }
}
BENCHMARK(ProfilerNode);

static void ProfilerNode_Reference(benchmark::State& state)
{
    cTimer timer;
    for (auto _ : state)
    {
        benchmark::DoNotOptimize(timer.getPC());
        benchmark::DoNotOptimize(timer.getPC());
    }
}
BENCHMARK(ProfilerNode_Reference);
