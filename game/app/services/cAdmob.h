#pragma once

#include "engine/core/cEvent1.h"
#include "engine/core/cSingleton.h"
#include "platform/jni/JniBridge.h"

namespace eAdPosition
{
enum Enum : int
{
    Top = 0,
    Bottom = 1,
};
}

/// The advertising network behind the Java class `com/utils/Admob`: interstitials, rewarded ads and a banner. The game
/// shows only the first. Without the class there never is one. All keys are Java's own. Main thread only.
class cAdmob
{
public:
    explicit cAdmob(const char* appID);
    ~cAdmob() { cSingleton<cAdmob>::mSingleton = nullptr; }

    void setInterstitialKey(const char* key) {}
    void cacheInterstitial();
    bool showInterstitial(); // false when none is ready

    void setRewardedAdKey(const char* key) {}
    bool hasCachedRewardedAd();
    void showRewardedAd();

    void setBannerKey(const char* key, eAdPosition::Enum position);
    void setBannerVisible(bool visible);
    bool isBannerVisible() const { return mBannerVisible; }

    cEvent0 mInterstitialFinishedEvent;
    cEvent1<bool> mRewardedFinishedEvent; // whether the reward was earned

private:
    cJavaInstance mJava;
    jmethodID mCacheInterstitial = nullptr;
    jmethodID mShowInterstitial = nullptr;
    jmethodID mHasCachedRewarded = nullptr;
    jmethodID mShowRewarded = nullptr;
    jmethodID mSetBannerPosition = nullptr;
    jmethodID mSetBannerVisible = nullptr;

    bool mBannerVisible = false;
};
