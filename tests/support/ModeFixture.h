/*
 * Drives the game's own "game" state, where the base fixture holds a bare world in a state of its
 * own. A test enters a mission, waits for the loading window, then works the HUD by touch and
 * looks at the run through static accessors. These ask the state anew each time, so a reference
 * kept from one run should not be used after entering again or rebooting.
 */
#pragma once

#include "engine/core/scalar.h"
#include "game/app/states/cGSGame.h"
#include "game/app/widgets/layout.h"
#include "tests/support/GameFixture.h"

/// Runs as the game's own state begins and ends them, worked by fingers alone.
class ModeFixture : public GameFixture
{
protected:
    static constexpr int THUMB = 0;
    static constexpr float RESULTS_WAIT = 3.5f; // seconds from a run's end

    void TearDown() override
    {
        // The game ends before the log is read, so that what it logs while shutting down is
        // checked too.
        mGame.reset();
        expectNoComplaints();
    }
    void expectNoComplaints()
    {
        // Taking empties the log, so a line is judged once. Requests for a full-screen ad are let
        // through, unlike in the base class, which wants an empty log.
        std::istringstream lines(mLog.take());
        for (std::string line; std::getline(lines, line);)
            EXPECT_TRUE(line.starts_with("showFullScreenAd@")) << line;
    }
    /// The application is killed without warning, and started anew.
    void reboot(int width = 960, int height = 540, int levelOfDetail = 3)
    {
        // Must come before the boot, which moves whatever is in the log to mBootLog, where these
        // checks don't look.
        expectNoComplaints();
        boot(width, height, levelOfDetail);
    }

    static cGSGame& state() { return static_cast<cGSGame&>(*states().getStateClass("game")); }
    static cGameWorldZoduzoruzi& run() { return *state().getWorld(); }
    static cActorVehicle& ownCar() { return *run().getPlayerVehicle(0); }

    /// On the mission's first day.
    void enterMission(int mapIndex, int mission)
    {
        userData().forceActiveMission(mapIndex, mission);
        enter();
    }
    void enter(const char* parameter = "")
    {
        // Passing through the test's state leaves a run that is still on, so the game state is
        // entered afresh.
        goTo("test run");
        goTo("game", parameter);
        state().onLoadingFinished();
    }
    /// Until the loading window has come and gone.
    bool waitForLoading()
    {
        // The window must be open already: without one this is false at once, as it is when the
        // window outlasts ten seconds.
        return mGame->findWidget<cLoadingWindow>() &&
               mGame->waitUntil([&] { return !mGame->findWidget<cLoadingWindow>(); }, 10.0f);
    }

    static cWidget* hudWidget(int tag) { return run().getHudRoot()->getChildByTagRec(tag); }
    static sGuiVec2 gasPedal() { return cRunningGame::middleOf(*hudWidget(258)); }
    void pressGas() { mGame->touch(THUMB, gasPedal()); }
    void tapPause() { mGame->tap(hudWidget(200)); }

    void wreckCar() { ownCar().addDamage(100000, ownCar().getPosition(), nullptr, 0); }
    bool waitFor(std::string_view words, float seconds)
    {
        return mGame->waitUntil([&] { return mGame->shows(words); }, seconds);
    }

    /// Awake or asleep.
    template <class Actor>
    static std::vector<Actor*> everyone()
    {
        std::vector<Actor*> found;
        const auto consider = [&](cActor* actor) {
            if (auto* fitting = dynamic_cast<Actor*>(actor))
                found.push_back(fitting);
        };
        // Awake actors come first, then the sleepers. The pointers own nothing and hold only while
        // the run keeps its actors.
        for (const shared_ptr<cActor>& actor : run().mActors)
            if (actor->getState() == eActorState::InWorld)
                consider(actor.get());
        for (const auto& sleeper : run().mSleepers.getVirtualActors())
            consider(sleeper.actor.get());
        return found;
    }
};
