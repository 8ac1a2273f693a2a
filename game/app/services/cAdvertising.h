#pragma once

#include "engine/core/cEvent.h"
#include "game/app/services/cAdmob.h"
#include "game/app/services/cChartboost.h"
#include "game/app/services/cUnityAds.h"

/// Decides when an advertisement comes, and from which network; when none has any, the picture of our own games takes
/// its place. The game is silent from an advertisement's start until its network reports the end, or the player is back
/// in the game. Main thread only.
class cAdvertising : public Zelk::cWeakPtrBase
{
public:
    cAdvertising(); // the networks begin to load
    ~cAdvertising() override { cSingleton<cAdvertising>::mSingleton = nullptr; }

    /// Whether the law of the player's country wants his consent.
    bool needsAdConsent() const;

    /// Nothing within 90 seconds of the start, the last one or a reward. Every third may be a video, unless an
    /// interstitial is preferred.
    void showFullScreenAd(bool preferInterstitial);
    void resetAdTimer();

    bool isVideoAdAvailable(bool nonRewarded);
    /// Who watches a rewarded one to its end gets the coins, wherever he is by then.
    void showVideoAd(bool nonRewarded, int coins = 0);

    void showOurGames();        // their list, which is downloaded at most once a day
    void showOurGamesOffline(); // only a picture

    Zelk::cEvent<int> mRewardedVideoEvent; // so many coins have been paid for a video

private:
    void _showFullScreenAd(); // an interstitial of either network, else the picture of our games
    bool showInterstitial();
    bool showPlainVideo();
    bool showRewardedVideo();
    void countFullScreenAd();

    void onFullscreeAdFinished();
    void onVideoAdFinished(bool watched);
    void onVideoAdFinishedChartboost(int reward) { onVideoAdFinished(reward != 0); }

    static constexpr char NO_ID[] = "0"; // Java has the real ones
    cChartboost mChartboost{NO_ID, NO_ID};
    cUnityAds mUnityAds{NO_ID};
    cAdmob mAdmob{NO_ID};

    int64_t mAdTimer = 0;       // Unix seconds of the last full-screen advertisement
    int mFullScreenAdCount = 1; // the number of the next one
    int mPromisedCoins = 0;     // for the video that is running
};

inline cAdvertising& advertising()
{
    return *cSingleton<cAdvertising>::mSingleton;
}
