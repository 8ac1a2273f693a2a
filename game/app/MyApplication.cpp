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
    delete cSingleton<cApplication>::mSingleton;
    app = nullptr;
}

bool MyApplication::applicationDidFinishLaunching()
{
    return cSingleton<cApplication>::mSingleton->applicationDidFinishLaunching();
}

void MyApplication::applicationDidEnterBackground()
{
    cSingleton<cApplication>::mSingleton->applicationDidEnterBackground();
}

void MyApplication::applicationWillEnterForeground()
{
    cSingleton<cApplication>::mSingleton->applicationWillEnterForeground();
}

bool MyApplication::step(float dt)
{
    if (!mResetArmed)
        return cSingleton<cApplication>::mSingleton->step(dt);

    cLogger::logInternal(eLogSeverity::ImportantInfo, "Resetting phase:%d", mResetPhase);
    if (cSingleton<cGameEngine>::mSingleton->resetGraphicsDevice(mResetPhase))
    {
        hideLoadingWindowJNI();
        mResetArmed = false;
    }
    return true;
}
