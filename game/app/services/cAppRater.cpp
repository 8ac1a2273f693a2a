/*
 * Reports launches and user events to a Java class and asks it for a rating prompt.
 */
#include "game/app/services/cAppRater.h"

#include <android/log.h>

static void logInfo(const char* text)
{
    __android_log_write(ANDROID_LOG_INFO, "game", text);
}

cAppRater::cAppRater(const char* appName)
{
    cSingleton<cAppRater>::mSingleton = this;
    if (!mJava.bind("com/utils/AppRater"))
    {
        logInfo("AppRater_class not found");
        return;
    }
    mRateNow = mJava.getMethod("rateNow", "()Z");
    mEventRaise = mJava.getMethod("eventRaise", "()V");
    // Building the object is what reports a launch, so a second object in the same run would
    // report another.
    mJava.callVoid(mJava.getMethod("appLaunched", "(Ljava/lang/String;)V"), appName);
}

void cAppRater::userEvent()
{
    logInfo("AppRater - Event() - 1");
    mJava.callVoid(mEventRaise);
}

bool cAppRater::rateNow()
{
    logInfo("AppRater - RateNow()");
    return mJava.callBool(mRateNow);
}
