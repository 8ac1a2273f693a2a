#pragma once

#include "bench/game/cBenchPhone.h"
#include "game/app/states/cGSGame.h"
#include "tests/support/GameFixture.h"

#include <benchmark/benchmark.h>

/// A day in Tidy Town, the seventh chapter, in the real application, with the game's own records and the finest
/// graphics, whose frames are submitted, not drawn, and timed. Nothing can hurt the car, and its gun never runs dry.
class cTimedRun : protected GameFixture
{
public:
    ~cTimedRun() override { mGame.reset(); }

    /// Seconds that all threads work on the next frame, until it is submitted and its physics is over.
    double timeFrame()
    {
        car().addAmmo(1.0f);
        const double start = getCpuTime();
        mGame->frame(true);
        return getCpuTime() - start;
    }

    static bool isOn() { return world().isPlaying() && !world().isPaused(); }

    /// With WRECKHAVEN_PICTURES set, the next frame is drawn after all and kept.
    void keepPicture(const std::string& name)
    {
        if (!getenv("WRECKHAVEN_PICTURES"))
            return;
        mGame->loseGraphicsContext();
        mGame->frame(true);
        mGame->look(name);
    }

protected:
    static constexpr int FRAMES_A_SECOND = 60;

    explicit cTimedRun(int vehicle)
    {
        constexpr int TIDY_TOWN = 6, KILL_THE_RESIDENTS = 1;

        mPackages = {"test_levels.obb"};
        boot(1280, 720);
        useDeviceThatDrawsNothing();
        userData().forceActiveMission(TIDY_TOWN, KILL_THE_RESIDENTS);
        userData().unlockVehicle(vehicle);
        userData().setCurrentVehicle(vehicle);
        userData().unlockWeapon(eWeaponID::MachineGun);
        userData().setCurrentWeapon(vehicle, eWeaponID::MachineGun);
    }

    void begin()
    {
        goTo("game");
        state().onLoadingFinished();
        car().makeInvulnerable();
    }

    static cGameWorldZoduzoruzi& world() { return *state().getWorld(); }
    static cActorVehicle& car() { return *world().getPlayerVehicle(0); }

    static double getCpuTime() { return double(std::clock()) / CLOCKS_PER_SEC; }

private:
    /// The engine takes it for the device that it has just made itself, after a loss.
    static void useDeviceThatDrawsNothing()
    {
        cGameEngine& engine = cRunningGame::engine();
        int phase = 0;
        engine.resetGraphicsDevice(phase);

        bgfx::shutdown();
        bgfx::Init init;
        init.type = bgfx::RendererType::Noop;
        init.resolution.width = engine.getWindowWidth();
        init.resolution.height = engine.getWindowHeight();
        init.platformData.context = eglGetCurrentContext();
        bgfx::init(init);
        while (!engine.resetGraphicsDevice(phase))
            bgfx::frame();
    }

    static cGSGame& state() { return static_cast<cGSGame&>(*states().getStateClass("game")); }
    void TestBody() override {}

    cBenchPhone mWholePhone;
};
