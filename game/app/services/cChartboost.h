#pragma once

#include "engine/core/cEvent1.h"
#include "engine/core/cSingleton.h"
#include "platform/jni/JniBridge.h"

/// The advertising network behind the Java class `com/utils/ChartBoost`: interstitials and rewarded videos, by the name
/// of their location. Without the class there never is one. Main thread only.
class cChartboost
{
public:
    static constexpr char DEFAULT_LOCATION[] = "Default";

    cChartboost(const char* appID, const char* appSignature); // Java has its own
    ~cChartboost() { cSingleton<cChartboost>::mSingleton = nullptr; }

    void cacheInterstitial(const char* location);
    bool showInterstitial(const char* location); // false when none is ready

    void cacheRewardedVideoAd(const char* location);
    bool hasCachedRewardedVideoAd(const char* location); // when not, one is asked for
    void showRewardedVideoAd(const char* location);

    cEvent0 mInterstitialFinishedEvent;
    cEvent1<int> mRewardedVideoEvent; // the reward's amount; 0 for a video that was closed early

private:
    cJavaInstance mJava;
    jmethodID mCacheInterstitial = nullptr;
    jmethodID mShowInterstitial = nullptr;
    jmethodID mCacheRewardedVideoAd = nullptr;
    jmethodID mHasCachedRewardedVideoAd = nullptr;
    jmethodID mShowRewardedVideoAd = nullptr;
};
