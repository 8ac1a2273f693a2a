/*
 * Forwards advertisement requests to a Java class and turns its answers into events. Requests go
 * straight through the method ids that the constructor looked up. Answers enter by the two native
 * functions registered there, which use postTo to reach the cChartboost whose listeners are then
 * called.
 */
#include "game/app/services/cChartboost.h"

#include "game/app/services/javaCallback.h"

static void onInterstitialFinished(JNIEnv*, jobject)
{
    postTo<cChartboost>([](cChartboost& network) { network.mInterstitialFinishedEvent.callAll(); });
}

static void onDidShowRewardedVideoAd(JNIEnv*, jobject, jstring location, jint reward)
{
    // Only the reward travels on. The location is a JNI local reference, which ends with this
    // native call, so the posted function must not capture it.
    postTo<cChartboost>([reward](cChartboost& network) { network.mRewardedVideoEvent.callAll(reward); });
}

cChartboost::cChartboost(const char* appID, const char* appSignature)
{
    cSingleton<cChartboost>::mSingleton = this;
    if (!mJava.bind("com/utils/ChartBoost"))
        return;
    mCacheInterstitial = mJava.getMethod("cacheInterstitial", "(Ljava/lang/String;)V");
    mShowInterstitial = mJava.getMethod("showInterstitial", "(Ljava/lang/String;)Z");
    mCacheRewardedVideoAd = mJava.getMethod("cacheRewardedVideoAd", "(Ljava/lang/String;)V");
    mHasCachedRewardedVideoAd = mJava.getMethod("hasCachedRewardedVideoAd", "(Ljava/lang/String;)Z");
    mShowRewardedVideoAd = mJava.getMethod("showRewardedVideoAd", "(Ljava/lang/String;)V");
    mJava.registerNative("onInterstitialFinished", "()V", onInterstitialFinished);
    mJava.registerNative("onDidShowRewardedVideoAd", "(Ljava/lang/String;I)V", onDidShowRewardedVideoAd);
}

void cChartboost::cacheInterstitial(const char* location)
{
    mJava.callVoid(mCacheInterstitial, location);
}

bool cChartboost::showInterstitial(const char* location)
{
    return mJava.callBool(mShowInterstitial, location);
}

void cChartboost::cacheRewardedVideoAd(const char* location)
{
    mJava.callVoid(mCacheRewardedVideoAd, location);
}

bool cChartboost::hasCachedRewardedVideoAd(const char* location)
{
    if (mJava.callBool(mHasCachedRewardedVideoAd, location))
        return true;
    // The question has a side effect: a "no" also requests a video, so that a later call can find
    // one.
    cacheRewardedVideoAd(location);
    return false;
}

void cChartboost::showRewardedVideoAd(const char* location)
{
    mJava.callVoid(mShowRewardedVideoAd, location);
}
