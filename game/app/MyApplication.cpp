/*
 * Passes the shell's calls on to the cApplication singleton, which must exist before the first of
 * them and is deleted here. While mResetArmed is set, step runs the device reset instead and the
 * game stands still.
 */
#include "game/app/MyApplication.h"

#include "engine/frame/cGameEngine.h"
#include "game/app/cApplication.h"
#include "platform/director/shellCalls.h"

using namespace Zelk;

MyApplication* app = nullptr;

MyApplication::MyApplication()
{
    app = this;
}

MyApplication::~MyApplication()
{
    while (mResetArmed) // else the lost device's handles would free what is on the new one
        step(0.0f);
    // The global pointer is cleared only afterwards, so it is still valid while the game shuts
    // down.
    delete cSingleton<cApplication>::mSingleton;
    app = nullptr;
}

bool MyApplication::applicationDidFinishLaunching()
{
    return application().applicationDidFinishLaunching();
}

void MyApplication::applicationDidEnterBackground()
{
    application().applicationDidEnterBackground();
}

void MyApplication::applicationWillEnterForeground()
{
    application().applicationWillEnterForeground();
}

bool MyApplication::step(float dt)
{
    if (!mResetArmed)
        return application().step(dt);

    cLogger::logInternal(eLogSeverity::ImportantInfo, "Resetting phase:%d", mResetPhase);
    if (cSingleton<cGameEngine>::mSingleton->resetGraphicsDevice(mResetPhase))
    {
        hideLoadingWindowJNI();
        mResetArmed = false;
    }
    return true;
}
