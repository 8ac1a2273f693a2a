#pragma once

#include "engine/core/IBaseState.h"
#include "engine/gui/widgets/cDockLayout.h"

#include <array>
#include <memory>

namespace Zelk
{
class cButton;
class cRenderNodeCamera;
} // namespace Zelk

/// The first state: mounts the expansion package, shows the splash screen, and makes the game ready behind it. The
/// first start of an installation also measures the graphics device here, to choose the level of detail.
class cGSSplash : public Zelk::IBaseState
{
public:
    cGSSplash();
    ~cGSSplash() override;

    void onEnter(const char* previousState, const char* parameter) override;
    void update(float dt) override;
    void onExit(const char* nextState) override;

    static void OnButtonPressedGlobal(Zelk::cButton* button); // the click of every button

private:
    static constexpr int MEASURED_FRAMES = 30;

    void ShowSplash();

    void measure(float dt);
    void beginMeasuring();
    void endMeasuring();
    void chooseLevelOfDetail();

    void boot();
    void preCacheResources() {} // every state loads its own
    void startGame();

    Zelk::shared_ptr<Zelk::cDockLayout> mSplashLayout;
    int mFrameCounter = 0; // updates since the settings are there, and again since the measurement
    bool mShown = false;

    std::array<float, MEASURED_FRAMES> mFrameTimes{}; // seconds, by the counter
    std::unique_ptr<Zelk::cRenderNodeCamera> mBenchmarkCamera;
    Zelk::shared_ptr<Zelk::cWidget> mBenchmarkViewport;
};
