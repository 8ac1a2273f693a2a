/*
 * Keeps up a crowd around a circling car and times the frames of the fight, or one blast into the
 * midst of it. The constructor starts the level, fills the cast, sets the car going and runs the
 * warm-up. Each measured round of a fight then refills the cast before it times a frame. Times are
 * reported by hand, so refilling and checking stay out of the result, and counts taken before and
 * after show whether a fight took place.
 */
#include "bench/game/worlds/gameplay/cTimedRun.h"
#include "engine/core/scalar.h"
#include "game/actors/zombies/cActorZombie.h"
#include "h3d-bgfx/h3d.h"
#include "h3d-bgfx/hbTypes.h"

// A pick-up circles through a crowd of all kinds of zombies and fires. Nobody sleeps, and whoever dies or is smashed is
// replaced between two frames by one of the same kind, at the edge of the crowd.

namespace
{

constexpr int PICK_UP = 1;
constexpr int CROWD = 300;
constexpr float CROWD_RADIUS = 28.0f; // metres: about as much ground as the camera sees
constexpr int ZOMBIES_A_CRATE = 25;
constexpr int WARM_UP = 300, MEASURED = 900; // frames; after the first, as much debris lies about as ever will

constexpr const char* BOSSES[] = {"zombie_boss", "zombie_boss_thrower", "zombie_boss_corrosive", "zombie_boss_charger",
                                  "zombie_mother"};
/// As the late chapters mix them.
constexpr const char* COMMON[] = {"zombie_basic", "zombie_armored",   "zombie_basic", "zombie_exploding",
                                  "zombie_basic", "zombie_thrower",   "zombie_basic", "zombie_heavy",
                                  "zombie_basic", "zombie_corrosive", "zombie_basic", "zombie_armored",
                                  "zombie_basic", "zombie_mortar"};

class cFight : public cTimedRun
{
public:
    // The radius grows with the root of the crowd, which keeps the density: 1,200 zombies get 28 *
    // sqrt(4) = 56 metres.
    explicit cFight(int zombies) : cTimedRun(PICK_UP), mRadius(CROWD_RADIUS * std::sqrt(float(zombies) / float(CROWD)))
    {
        map().mLevel = testLevel("battlefield");
        map().mVirtualization = false;
        begin();

        // The bosses count towards the crowd, so 300 zombies are 5 bosses and 295 common ones; the
        // crates come on top. Bosses start within the smaller radius even when the crowd is four
        // times as large.
        for (const char* boss : BOSSES)
            enlist(boss, CROWD_RADIUS);
        for (size_t i = 0; std::ssize(mCast) < zombies; i++)
            enlist(COMMON[i % std::size(COMMON)], mRadius);
        for (int i = 0; i < zombies / ZOMBIES_A_CRATE; i++)
            enlist("container", mRadius);

        drive(Gas | Left);
        for (int frame = 0; frame < WARM_UP; frame++)
        {
            replaceTheFallen();
            timeFrame();
        }
    }

    void replaceTheFallen()
    {
        // A weak pointer goes empty once its actor is gone, so both a vanished and a dead one are
        // caught. The role keeps its kind, and so the mix stays the same.
        for (sRole& role : mCast)
            if (!role.actor || !role.actor->isAlive())
                role.actor = spawnAt(role.kind, mRadius);
    }

    /// The frame of a blast that just reaches so many, or the next if that is worse.
    double timeBlast(int victims)
    {
        constexpr float FORCE = 300.0f;
        constexpr int DAMAGE = 100000;

        const vec3 center = car().getPosition();
        // Squared distance less the squared bounding radius, so that bigger zombies count as
        // nearer. One 10 metres away with a radius of 1 gives 99, and thus a blast radius of about
        // 9.95.
        const auto distance = [&](const cActorZombie* zombie) {
            return lengthSquared(zombie->getPosition() - center) - square(zombie->getBoundingRadius());
        };
        std::vector<cActorZombie*> zombies = getZombies();
        std::ranges::sort(zombies, {}, distance);
        // Index 100 is the zombie that follows the hundred nearest, so more than `victims` have to
        // be alive.
        const float radius = std::sqrt(distance(zombies[size_t(victims)]));

        const double start = getCpuTime();
        world().explosionOccured(
            {.center = center, .radius = radius, .force = FORCE, .damage = DAMAGE, .scorches = true});
        const double blast = getCpuTime() - start;
        const double first = blast + timeFrame();
        return std::max(first, timeFrame());
    }

    /// Alive and awake.
    static std::vector<cActorZombie*> getZombies()
    {
        std::vector<cActorZombie*> found;
        for (const shared_ptr<cActor>& actor : world().mActors)
            if (auto* zombie = dynamic_cast<cActorZombie*>(actor.get()); zombie && zombie->isAlive())
                found.push_back(zombie);
        return found;
    }
    static int getKills() { return world().getKillCount(); }
    static int getShots() { return userData().getStatistic(eStatistic::BulletsFired, true); }

private:
    struct sRole
    {
        // Points to string literals, which live as long as the program, so the text needs no copy.
        const char* kind;
        weak_ptr<cActorDestroyable> actor;
    };

    /// Anywhere in that circle, but not on the car.
    void enlist(const char* kind, float radius)
    {
        constexpr float CLEARANCE = 5.0f; // metres
        // The root of an even draw between the squares spreads the actors evenly over the ring.
        // Between 25 and 784 the middle draw, 404.5, lands at about 20.1 metres, not halfway at
        // 16.5.
        mCast.push_back({kind, spawnAt(kind, std::sqrt(randomFloat(square(CLEARANCE), square(radius))))});
    }
    static cActorDestroyable* spawnAt(const char* kind, float distance)
    {
        const vec3 place = directionOf(randomSpread(PI)) * distance + Y_AXIS;
        // The cast is unchecked: each kind named in this file has to be the template of a
        // destroyable actor.
        return static_cast<cActorDestroyable*>(world().spawnActorByTemplate(kind, place));
    }

    const float mRadius; // metres
    std::vector<sRole> mCast;
};

void measureFight(benchmark::State& state, int zombies)
{
    cFight fight(zombies);
    const int kills = fight.getKills(), shots = fight.getShots();
    // Reading with true also resets the counter, which keeps the draws of the warm-up out of the
    // average below.
    h3dGetStat(h3dBgfx::EngineStats::BatchCount, true);
    for (auto _ : state)
    {
        fight.replaceTheFallen();
        if (!fight.isOn() || std::ssize(fight.getZombies()) < zombies)
            state.SkipWithError("the fight is over");
        state.SetIterationTime(fight.timeFrame());
    }
    if (fight.getKills() == kills || fight.getShots() == shots)
        state.SkipWithError("nobody fights");
    state.counters["kills"] = fight.getKills() - kills;
    state.counters["shots"] = fight.getShots() - shots;
    // An average per frame, which holds as long as the fights are registered with exactly MEASURED
    // iterations.
    state.counters["draws"] = h3dGetStat(h3dBgfx::EngineStats::BatchCount, true) / MEASURED;
    fight.keepPicture("fight_" + std::to_string(zombies));
}

} // namespace

static void Fight(benchmark::State& state)
{
    measureFight(state, CROWD);
}
BENCHMARK(Fight)->Iterations(MEASURED)->Repetitions(3)->UseManualTime()->Unit(benchmark::kMicrosecond);

static void FightScaling(benchmark::State& state)
{
    measureFight(state, 4 * CROWD);
}
BENCHMARK(FightScaling)->Iterations(MEASURED)->Repetitions(3)->UseManualTime()->Unit(benchmark::kMicrosecond);

static void MassKill(benchmark::State& state)
{
    constexpr int VICTIMS = 100;

    cFight fight(CROWD);
    const int kills = fight.getKills();
    for (auto _ : state)
        state.SetIterationTime(fight.timeBlast(VICTIMS));
    if (fight.getKills() < kills + VICTIMS)
        state.SkipWithError("too many have survived");
    state.counters["kills"] = fight.getKills() - kills;

    // Untimed frames, a quarter of a second at 60 a second, between the blast and its picture.
    for (int frame = 0; frame < 15; frame++)
        fight.timeFrame();
    fight.keepPicture("mass_kill");
}
BENCHMARK(MassKill)->Iterations(1)->Repetitions(3)->UseManualTime()->Unit(benchmark::kMicrosecond);
