/*
 * Passes calls on to a Java class through JNI and turns its two callbacks into events. The
 * constructor looks up the methods once, and the others call them by the stored IDs. The callbacks
 * are free functions, so they reach the object through postTo.
 */
#include "game/app/services/cAdmob.h"

#include "game/app/services/javaCallback.h"

static void interstitialFinishedCallback(JNIEnv*, jobject)
{
    postTo<cAdmob>([](cAdmob& network) { network.mInterstitialFinishedEvent.callAll(); });
}

static void rewardedFinishedCallback(JNIEnv*, jobject, jboolean earned)
{
    // The result is captured by value, since the posted call may run after this function has
    // returned.
    postTo<cAdmob>([earned](cAdmob& network) { network.mRewardedFinishedEvent.callAll(earned); });
}

cAdmob::cAdmob(const char* appID)
{
    cSingleton<cAdmob>::mSingleton = this;
    // Without the Java class the method IDs stay null and no callback is registered, but the
    // object is still there as the singleton.
    if (!mJava.bind("com/utils/Admob"))
        return;
    // Name and signature have to match the Java method exactly: "()Z" takes nothing and returns a
    // boolean, "(I)V" takes an int and returns nothing.
    mCacheInterstitial = mJava.getMethod("CacheInterstitial", "()V");
    mShowInterstitial = mJava.getMethod("ShowInterstitial", "()Z");
    mHasCachedRewarded = mJava.getMethod("HasCachedRewarded", "()Z");
    mShowRewarded = mJava.getMethod("ShowRewarded", "()V");
    mSetBannerPosition = mJava.getMethod("SetBannerPosition", "(I)V");
    mSetBannerVisible = mJava.getMethod("SetBannerVisible", "(Z)V");
    mJava.registerNative("interstitialFinishedCallback", "()V", interstitialFinishedCallback);
    mJava.registerNative("rewardedFinishedCallback", "(Z)V", rewardedFinishedCallback);
}

void cAdmob::cacheInterstitial()
{
    mJava.callVoid(mCacheInterstitial);
}

bool cAdmob::showInterstitial()
{
    return mJava.callBool(mShowInterstitial);
}

bool cAdmob::hasCachedRewardedAd()
{
    return mJava.callBool(mHasCachedRewarded);
}

void cAdmob::showRewardedAd()
{
    mJava.callVoid(mShowRewarded);
}

void cAdmob::setBannerKey(const char* key, eAdPosition::Enum position)
{
    mJava.callVoid(mSetBannerPosition, jint(position));
}

void cAdmob::setBannerVisible(bool visible)
{
    // Records what was asked for, not whether a banner is really on the screen.
    mBannerVisible = visible;
    mJava.callVoid(mSetBannerVisible, visible);
}
