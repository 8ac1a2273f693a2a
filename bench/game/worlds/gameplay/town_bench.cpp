#include "bench/game/worlds/gameplay/cTimedRun.h"
#include "engine/core/scalar.h"
#include "engine/physics/btmath.h"

#include <set>

// A minute in the tank through Tidy Town, from the first frame after the loading window: down the streets and through
// rows of houses. The same drive is made three times and each frame counts with its least time, so
// that what is left is the game's doing and not the machine's.

namespace
{

constexpr int DRIVES = 3;
constexpr int LOADING_FRAMES = 3; // the loading window hides at least so many
constexpr vec3 ROUTE[] = {{-40, 0, 90}, {-24, 0, 76}, {28, 0, 76},  {88, 0, 76},    {90, 0, 30},
                          {90, 0, -15}, {30, 0, -15}, {30, 0, -90}, {-150, 0, -90}, {-150, 0, 90}};

class cTownDrive : public cTimedRun
{
public:
    static constexpr int FRAMES = 60 * FRAMES_A_SECOND;

    cTownDrive() : cTimedRun(eVehicleID::Tank)
    {
        begin();
        for (int frame = 0; frame < LOADING_FRAMES; frame++)
            timeFrame();
    }

    void steer()
    {
        constexpr float REACHED = 6.0f;      // metres
        constexpr float STRAIGHT = 0.1f;     // radians
        constexpr float CRAWL = 1.5f;        // metres a second
        constexpr float HOUSE_HEIGHT = 4.0f; // metres

        const vec3 way = flat(ROUTE[mReached % std::size(ROUTE)] - car().getPosition());
        if (length(way) < REACHED)
            mReached++;
        const vec3 ahead = toEngine(car().getBone()->getMatrix().getBasis().getColumn(2));
        const float bearing = wrapAngle(headingOf(way) - headingOf(ahead));
        if (car().getSpeed() > CRAWL)
            mStuckFrames = 0;
        else if (++mStuckFrames % FRAMES_A_SECOND == 0)
            mBackOutFrames = 2 * FRAMES_A_SECOND;

        if (mBackOutFrames-- > 0)
            drive(Brake | Left);
        else
            drive(Gas | (bearing > STRAIGHT ? Left : bearing < -STRAIGHT ? Right : Coast));

        for (const cActorDestroyable* thing : world().mDestroyables)
            if (thing->getKind() == eActorKind::Building && thing->getBoxSize().y > HOUSE_HEIGHT &&
                length(flat(thing->getPosition() - getPlace())) < 0.5f * thing->getBoxSize().x)
                mRammed.insert(thing->getUID());
    }

    size_t getReached() const { return mReached; }
    size_t getRammed() const { return mRammed.size(); }
    static vec3 getPlace() { return car().getPosition(); }

private:
    size_t mReached = 0; // points of the route
    int mStuckFrames = 0;
    int mBackOutFrames = 0;
    std::set<int> mRammed; // houses
};

} // namespace

static void WorstFrame(benchmark::State& state)
{
    std::vector<double> times(cTownDrive::FRAMES, INFINITY);
    std::optional<vec3> end;
    for (int i = 0; i < DRIVES; i++)
    {
        cTownDrive drive;
        for (size_t frame = 0; frame < times.size(); frame++)
        {
            drive.steer();
            times[frame] = std::min(times[frame], drive.timeFrame());
        }
        if (!drive.isOn() || drive.getReached() < std::size(ROUTE) / 2 || drive.getRammed() < 3)
            state.SkipWithError("the tank is stuck");
        if (length(end.value_or(drive.getPlace()) - drive.getPlace()) > 0.0f)
            state.SkipWithError("the drives differ");
        end = drive.getPlace();
        drive.keepPicture("town");
        state.counters["houses"] = double(drive.getRammed());
    }

    const auto worst = std::ranges::max_element(times);
    for (auto _ : state)
        state.SetIterationTime(*worst);
    state.counters["frame"] = double(worst - times.begin());
}
BENCHMARK(WorstFrame)->Iterations(1)->Repetitions(1)->UseManualTime()->Unit(benchmark::kMicrosecond);
