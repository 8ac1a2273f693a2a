#include "bench/game/worlds/gameplay/cTimedRun.h"

#include <malloc.h>

// From the camp into Tidy Town, the largest map: all the work until the loading window has gone, without that of the
// graphics driver. The program itself also prints "MB": what the application then holds on the heap, beyond what the
// Java machine had before it.

namespace
{

double getHeapMegabytes()
{
    const struct mallinfo2 heap = mallinfo2();
    return double(heap.uordblks + heap.hblkhd) / 1e6;
}

class cCampVisit : public cTimedRun
{
public:
    cCampVisit() : cTimedRun(eVehicleID::Tank)
    {
        goTo("base");
        mGame->frame(true);
    }

    double timeDeparture()
    {
        struct sOpened : cGameState
        {
            using cGameState::changeBehindLoadingWindow; // GO would wait until everybody has had their say
        };
        auto& camp = static_cast<cGameState&>(*states().getStateClass("base"));

        const double start = getCpuTime();
        (camp.*&sOpened::changeBehindLoadingWindow)("game", "", eLoadingWindowMode::Career);
        while (mGame->findWidget<cLoadingWindow>())
            mGame->frame(true);
        return getCpuTime() - start;
    }
};

} // namespace

static void CampToRun(benchmark::State& state)
{
    const cBenchPhone phone;
    const double before = getHeapMegabytes();
    cCampVisit visit;
    for (auto _ : state)
        state.SetIterationTime(visit.timeDeparture());
    state.counters["MB"] = getHeapMegabytes() - before;
}
BENCHMARK(CampToRun)->Iterations(1)->Repetitions(1)->UseManualTime()->Unit(benchmark::kMillisecond);
