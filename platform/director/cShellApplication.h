#pragma once

/// The application as the shell sees it: told about start, background and return, and stepped once a frame.
class cShellApplication
{
public:
    virtual ~cShellApplication() = default;

    virtual bool applicationDidFinishLaunching() = 0; // once, as soon as the shell can draw
    virtual void applicationDidEnterBackground() = 0; // the process may be killed without another word
    virtual void applicationWillEnterForeground() = 0;
    virtual bool step(float dt) = 0; // seconds
};
