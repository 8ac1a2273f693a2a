#pragma once

#include "engine/core/cEvent1.h"
#include "engine/core/cSingleton.h"
#include "platform/jni/JniBridge.h"

/// The advertising network behind the Java class `com/utils/UnityAds`: videos, by the name of their placement. It loads
/// them unasked. Without the class there never is one. Main thread only.
class cUnityAds
{
public:
    static constexpr char PLAIN_VIDEO[] = "video"; // in place of an interstitial
    static constexpr char REWARDED_VIDEO[] = "rewardedVideo";

    explicit cUnityAds(const char* gameID); // Java has its own
    ~cUnityAds() { cSingleton<cUnityAds>::mSingleton = nullptr; }

    bool hasCachedVideoAd(const char* placement);
    void showVideoAd(const char* placement);

    cEvent1<bool> mVideoFinishedEvent; // whether it was watched to its end

private:
    cJavaInstance mJava;
    jmethodID mHasCachedRewardedVideoAd = nullptr;
    jmethodID mShowRewardedVideoAd = nullptr;
};
