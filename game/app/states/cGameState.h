#pragma once

#include "engine/core/IBaseState.h"
#include "game/app/windows/cLoadingWindow.h"

/// A state that is left and entered behind the loading window:
///
///     changeBehindLoadingWindow("game", "survival", eLoadingWindowMode::Survival);
///
/// calls, some frames apart, this state's `onLoadingDeinit` and `onExit`, then the other's `onEnter` and, when the
/// renderer has loaded what that asked for, its `onLoadingFinished`.
class cGameState : public Zelk::IBaseState
{
public:
    virtual void onLoadingDeinit() {}   // the screen is covered: let go of what is large
    virtual void onLoadingFinished() {} // the window begins to fade

protected:
    void changeBehindLoadingWindow(const char* state, const char* parameter, eLoadingWindowMode::Enum mode);
    static void changeAtOnce(const char* state); // in the next frame, without a window and its two calls
};
