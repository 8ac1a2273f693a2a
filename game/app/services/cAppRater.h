#pragma once

#include "engine/core/cSingleton.h"
#include "platform/jni/JniBridge.h"

/// Counts launches and events for the store's own rating prompt, kept by the Java class `com/utils/AppRater`.
/// The game shows a rating window of its own and doesn't create this.
class cAppRater
{
public:
    explicit cAppRater(const char* appName);
    ~cAppRater() { cSingleton<cAppRater>::mSingleton = nullptr; }

    void userEvent();
    bool rateNow(); // false when the store has no prompt to show

private:
    cJavaInstance mJava;
    jmethodID mRateNow = nullptr;
    jmethodID mEventRaise = nullptr;
};
