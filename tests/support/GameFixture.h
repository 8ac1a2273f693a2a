#pragma once

#include "engine/core/random.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/data/save/settings.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruziCallback.h"
#include "tests/support/EngineLog.h"
#include "tests/support/Phone.h"
#include "tests/support/cRunningGame.h"

using namespace Zelk;

/// Tests of the real game on a new phone. The application has booted and stands between its screens; a test sets the
/// save game as it likes, and plays one of the tests' levels or goes to a state:
///
///     play("lane");
///     drive(Gas);
///     ASSERT_TRUE(mGame->waitUntil([&] { return world().getKillCount() == 10; }, 5.0f));
///
/// Whatever the game logs and no test takes away is a failure.
class GameFixture : public testing::Test
{
protected:
    enum eDriving
    {
        Coast = 0,
        Gas = 1,
        Brake = 2,
        Left = 4,
        Right = 8,
    };

    /// Holds the world of a run, and notes how it asked to be left.
    struct sRunState : IBaseState, cGameWorldZoduzoruziCallback
    {
        void update(float dt) override
        {
            if (world)
                world->update(dt);
        }
        void onExit(const char*) override { world.reset(); }
        void exitToBase() override { exits++; }
        void nextLevel() override { nextLevels++; }

        shared_ptr<cGameWorldZoduzoruzi> world;
        int exits = 0, nextLevels = 0;
    };

    void SetUp() override { boot(); }
    void TearDown() override
    {
        mGame.reset();
        EXPECT_EQ(mLog.take(), "");
    }

    /// Ends the application, if it runs, and starts it with what it has saved.
    void boot(int width = 960, int height = 540, int levelOfDetail = 3)
    {
        mGame.reset();
        gFixedSeed = 1;
        mGame = std::make_unique<cRunningGame>(width, height);
        for (const char* package : mPackages)
            cSingleton<cFileManager>::mSingleton->loadPackage(package, ePackageMode::HeaderInMemory);

        cApplication& application = *cSingleton<cApplication>::mSingleton;
        config().setInt("AutoDetail", 1); // no measuring
        application.mLevelOfDetail = levelOfDetail;
        application.setupLevelOfDetail(true);
        ASSERT_TRUE(mGame->waitUntil([] { return cSingleton<cUserData>::mSingleton != nullptr; }, 1.0f));
        application.eraseSafeModeFlag();

        states().registerState("test run", mRun = new sRunState);
        goTo("test run");
        mBootLog = mLog.take();
    }

    static StateManager& states() { return cRunningGame::engine().mStateManager; }
    void goTo(const char* state, const char* parameter = "")
    {
        states().changeState(state, parameter, 0.0f, true);
        mGame->frame();
    }

    /// The record of the current chapter, for a test to bend.
    static cMapData& map() { return const_cast<cMapData&>(*userData().getCurrentMapData()); }
    /// These in place of the chapter's; all that can begin do.
    static void useMissions(std::vector<sMission> missions)
    {
        map().mMissions = std::move(missions);
        while (userData().findNewMission() != cUserData::NO_SLOT)
            ;
    }

    static std::string testLevel(const std::string& name) { return "levels/test/" + name + ".lvl"; }

    /// A new run on "levels/NAME.py" beside some test, as the current chapter.
    template <class World = cGameWorldZoduzoruzi>
    World& play(const std::string& name)
    {
        map().mLevel = testLevel(name);
        return play<World>();
    }
    /// On the level that this kind of world chooses.
    template <class World>
    World& play()
    {
        mRun->world.reset();
        auto* world = new World(mRun);
        mRun->world = world;
        mRun->world->setup();
        mRun->world->onLoadingFinished();
        return *world;
    }

    cGameWorldZoduzoruzi& world() const { return *mRun->world; }
    cActorVehicle& car() const { return *world().getPlayerVehicle(0); }

    /// Holds just these keys from the next frame on. A pedal starts the run.
    void drive(int held)
    {
        for (const auto& [control, key] :
             {std::pair{Gas, eGuiKey::Up}, {Brake, eGuiKey::Down}, {Left, eGuiKey::Left}, {Right, eGuiKey::Right}})
            mGame->key(key, held & control);
    }
    /// Starts the run and leaves the car standing.
    void start()
    {
        drive(Gas);
        drive(Coast);
        mGame->frame();
    }

    /// A thing of that template, created on the spot.
    template <class Actor = cActorDestroyable>
    Actor* spawn(const char* templateName, const vec3& position) const
    {
        return dynamic_cast<Actor*>(world().spawnActorByTemplate(templateName, position));
    }
    /// By the id that the level gave it, awake or not; null when it is gone.
    template <class Actor = cActorDestroyable>
    Actor* actor(int id) const
    {
        return dynamic_cast<Actor*>(world().getActorByUID(id));
    }
    /// Those that are awake.
    template <class Actor>
    std::vector<Actor*> all() const
    {
        std::vector<Actor*> found;
        for (const shared_ptr<cActor>& each : world().mActors)
            if (auto* fitting = dynamic_cast<Actor*>(each.get()); fitting && each->getState() == eActorState::InWorld)
                found.push_back(fitting);
        return found;
    }

    std::vector<const char*> mPackages = {"test_levels.obb", "test_records.obb"}; // they hide the game's own files
    std::string mBootLog;
    cEngineLog mLog;
    cPhone mPhone;
    std::unique_ptr<cRunningGame> mGame;
    sRunState* mRun = nullptr;
};
