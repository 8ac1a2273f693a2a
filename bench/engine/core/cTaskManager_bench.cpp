/*
 * Measures two things about cTaskManager: how fast four threads at once can ask for their thread
 * number, and what a group of tasks costs from adding to waiting. Groups run once with real work,
 * to compare with a plain loop, and once with empty functions, so that only the handling is left.
 * Results are in real time, because the work of other threads doesn't show in the CPU time of the
 * measuring thread.
 */
#include "engine/core/cTaskManager.h"

#include <benchmark/benchmark.h>

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

using namespace Zelk;

/// 100,000 calls from each of four threads.
template <class Call>
static void callFromFourThreads(benchmark::State& state, Call call)
{
    // Starting and joining the four threads is part of the time, in the reference as well, spread
    // over 400,000 calls.
    for (auto _ : state)
    {
        std::vector<std::thread> threads;
        for (int i = 0; i < 4; i++)
            threads.emplace_back([&] {
                for (int k = 0; k < 100000; k++)
                    benchmark::DoNotOptimize(call());
            });
        for (std::thread& thread : threads)
            thread.join();
    }
}

static void ThreadNumber(benchmark::State& state)
{
    callFromFourThreads(state, cTaskManager::getThreadID);
}
BENCHMARK(ThreadNumber)->Unit(benchmark::kMicrosecond)->UseRealTime();

/// A list of threads behind a mutex.
static void ThreadNumber_Reference(benchmark::State& state)
{
    static std::mutex mutex;
    static std::vector<std::thread::id> list;
    callFromFourThreads(state, [] {
        const std::lock_guard lock(mutex);
        const auto found = std::find(list.begin(), list.end(), std::this_thread::get_id());
        if (found == list.end())
            list.push_back(std::this_thread::get_id());
        return found - list.begin();
    });
    // The list is static and outlives this call; ids of finished threads would lengthen the search
    // in the next run.
    list.clear();
}
BENCHMARK(ThreadNumber_Reference)->Unit(benchmark::kMicrosecond)->UseRealTime();

/// About 20 microseconds of work.
static void work()
{
    float sum = 0.0f;
    // DoNotOptimize makes each partial sum count as used, otherwise the compiler could drop the
    // loop.
    for (int i = 0; i < 20000; i++)
        benchmark::DoNotOptimize(sum += float(i));
}

/// One frame's group of tasks, added and waited for.
static void FrameOfTasks(benchmark::State& state)
{
    cTaskManager tasks(-1);
    for (auto _ : state)
    {
        // The group is a task without a function. It is begun first, so that the others can name
        // it, and finished only after all of them are added.
        const tTask group = tasks.beginAdd({}, 0, 0);
        for (int i = 0; i < state.range(0); i++)
            tasks.finishAdd(tasks.beginAdd(work, group, 0));
        tasks.finishAdd(group);
        tasks.wait(group);
    }
}
BENCHMARK(FrameOfTasks)->Arg(1)->Arg(64)->Arg(1000)->Unit(benchmark::kMicrosecond)->UseRealTime();

/// The same work on one thread.
static void FrameOfTasks_Reference(benchmark::State& state)
{
    for (auto _ : state)
        for (int i = 0; i < state.range(0); i++)
            work();
}
BENCHMARK(FrameOfTasks_Reference)->Arg(1)->Arg(64)->Arg(1000)->Unit(benchmark::kMicrosecond)->UseRealTime();

/// What the manager itself costs: tasks that do nothing.
static void FrameOfEmptyTasks(benchmark::State& state)
{
    // The second number of each Args pair goes to the manager, the first is the count of tasks.
    cTaskManager tasks(int(state.range(1)));
    for (auto _ : state)
    {
        const tTask group = tasks.beginAdd({}, 0, 0);
        for (int i = 0; i < state.range(0); i++)
            tasks.finishAdd(tasks.beginAdd([] {}, group, 0));
        tasks.finishAdd(group);
        tasks.wait(group);
    }
}
BENCHMARK(FrameOfEmptyTasks)
    ->Args({1, 0})
    ->Args({64, 0})
    ->Args({1000, 0})
    ->Args({1, -1})
    ->Args({64, -1})
    ->Args({1000, -1})
    ->Unit(benchmark::kMicrosecond)
    ->UseRealTime();
