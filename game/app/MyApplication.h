#pragma once

#include "platform/director/cShellApplication.h"

#include <memory>

class cApplication;

/// The game as the shell sees it. While the graphics device is being rebuilt it runs one phase of that a frame instead
/// of the game.
class MyApplication : public cShellApplication
{
public:
    MyApplication();
    ~MyApplication() override;

    bool applicationDidFinishLaunching() override;
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;
    bool step(float dt) override;

    bool mResetArmed = false; // the context was lost and made anew
    int mResetPhase = 0;
};

extern MyApplication* app;
