#pragma once

#include "engine/core/IBaseState.h"
#include "engine/gui/widgets/cDockLayout.h"

/// The first state: mounts the expansion package, shows the splash screen, and makes the game ready behind it.
class cGSSplash : public Zelk::IBaseState
{
public:
    void onEnter(const char* previousState, const char* parameter) override;
    void update(float dt) override;
    void onExit(const char* nextState) override;

    /// The splash picture, fitted into the safe area on black, on top of the GUI root.
    static Zelk::shared_ptr<Zelk::cDockLayout> ShowSplash();

private:
    void boot();

    Zelk::shared_ptr<Zelk::cDockLayout> mSplashLayout;
    int mFrameCounter = 0; // updates since the settings are there
    bool mShown = false;
};
