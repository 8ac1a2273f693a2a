/*
 * Passes placement names to a Java object and brings the end of a video back: the native
 * onVideoAdFinished copies the flag, and postTo raises mVideoFinishedEvent with it on the main
 * thread.
 */
#include "game/app/services/cUnityAds.h"

#include "game/app/services/javaCallback.h"

static void onVideoAdFinished(JNIEnv*, jobject, jboolean watched)
{
    postTo<cUnityAds>([watched](cUnityAds& network) { network.mVideoFinishedEvent.callAll(watched); });
}

cUnityAds::cUnityAds(const char* gameID)
{
    cSingleton<cUnityAds>::mSingleton = this;
    // Both method IDs stay null after this.
    if (!mJava.bind("com/utils/UnityAds"))
        return;
    mHasCachedRewardedVideoAd = mJava.getMethod("hasCachedRewardedVideoAd", "(Ljava/lang/String;)Z");
    mShowRewardedVideoAd = mJava.getMethod("showRewardedVideoAd", "(Ljava/lang/String;)V");
    mJava.registerNative("onVideoAdFinished", "(Z)V", onVideoAdFinished);
}

bool cUnityAds::hasCachedVideoAd(const char* placement)
{
    return mJava.callBool(mHasCachedRewardedVideoAd, placement);
}

void cUnityAds::showVideoAd(const char* placement)
{
    mJava.callVoid(mShowRewardedVideoAd, placement);
}
