/*
 * Decides when an advertisement may appear and which network shows it, and pays the coins for
 * rewarded videos. Full-screen ads are held apart by mAdTimer, and mFullScreenAdCount decides
 * whose turn may be a video. Starting an ad mutes the sound, and the networks' events or the app's
 * return unmute it. The coins promised in showVideoAd wait in mPromisedCoins until
 * onVideoAdFinished pays or drops them. The last part opens the windows with our other games.
 */
#include "game/app/services/cAdvertising.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/core/random.h"
#include "game/app/cApplication.h"
#include "game/app/services/addresses.h"
#include "game/app/services/cDeviceAndSystem.h"
#include "game/app/services/clock.h"
#include "game/app/windows/cInHouseAdsWindow.h"
#include "game/app/windows/cOurGamesWindow.h"
#include "game/data/save/cUserData.h"
#include "game/data/save/settings.h"
#include "platform/director/cDirector.h"

using namespace Zelk;

static constexpr std::string_view CONSENT_COUNTRIES[] = {"AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR",
                                                         "DE", "GR", "HU", "IE", "IT", "LV", "LT", "LU", "MT", "NL",
                                                         "PL", "PT", "RO", "SK", "SI", "ES", "SE", "GB"};

static constexpr int64_t TIME_BETWEEN_ADS = 90;     // seconds
static constexpr int VIDEO_TURN = 3;                // every third advertisement may be a video
static constexpr int CHARTBOOST_FIRST_PERCENT = 61; // of interstitials
static constexpr int UNITY_FIRST_PERCENT = 50;      // of rewarded videos

static constexpr char PROMOTION_DATE[] = "OurGamesLastUpdateTime"; // a setting

cAdvertising::cAdvertising()
{
    cSingleton<cAdvertising>::mSingleton = this;
    // Counts the start as an advertisement, so the first one has to wait the full time too.
    resetAdTimer();

    mChartboost.mInterstitialFinishedEvent.addHandler({this, &cAdvertising::onFullscreeAdFinished}, this);
    mChartboost.mRewardedVideoEvent.addHandler({this, &cAdvertising::onVideoAdFinishedChartboost}, this);
    mUnityAds.mVideoFinishedEvent.addHandler({this, &cAdvertising::onVideoAdFinished}, this);
    mAdmob.mInterstitialFinishedEvent.addHandler({this, &cAdvertising::onFullscreeAdFinished}, this);
    cDirector::get().mResumeEvent.addHandler({this, &cAdvertising::onFullscreeAdFinished}, this); // not all report it

    mChartboost.cacheInterstitial(cChartboost::DEFAULT_LOCATION);
    mChartboost.cacheRewardedVideoAd(cChartboost::DEFAULT_LOCATION);
    mAdmob.setInterstitialKey(NO_ID);
    mAdmob.cacheInterstitial();
}

bool cAdvertising::needsAdConsent() const
{
    const char* country = cSingleton<cDeviceAndSystem>::mSingleton->getCountryCode();
    // A string_view must not be made from null, so the pointer is tested first; an unknown country
    // gives false.
    return country && std::ranges::count(CONSENT_COUNTRIES, std::string_view(country)) > 0;
}

void cAdvertising::showFullScreenAd(bool preferInterstitial)
{
    cLogger::logInternal(eLogSeverity::ImportantInfo, "showFullScreenAd@1");
    if (!hasElapsed(mAdTimer, TIME_BETWEEN_ADS))
        return;
    cLogger::logInternal(eLogSeverity::ImportantInfo, "showFullScreenAd@2 - %ld - %ld", long(getUnixTime()),
                         long(mAdTimer));

    // The count is taken before this ad is added: at 0, 3 and 6 a video may come, at 1, 2, 4 and 5
    // the call goes straight to an interstitial.
    if (preferInterstitial || mFullScreenAdCount % VIDEO_TURN != 0 || !isVideoAdAvailable(false))
        return _showFullScreenAd();
    showVideoAd(true);
    countFullScreenAd();
}

// Our own window stands in when no network has an ad. It leaves the sound on, as no network would
// report its end. Both cases restart the timer and count as a turn.
void cAdvertising::_showFullScreenAd()
{
    if (showInterstitial())
        cSingleton<cAudioEngine>::mSingleton->mute();
    else
        showOurGamesOffline();
    countFullScreenAd();
}

bool cAdvertising::showInterstitial()
{
    // The draw only settles who is asked first. The second network is asked only when the first
    // has nothing to show, so true means that exactly one ad was started.
    if (randomPercent(CHARTBOOST_FIRST_PERCENT))
        return mChartboost.showInterstitial(cChartboost::DEFAULT_LOCATION) || mAdmob.showInterstitial();
    return mAdmob.showInterstitial() || mChartboost.showInterstitial(cChartboost::DEFAULT_LOCATION);
}

void cAdvertising::countFullScreenAd()
{
    resetAdTimer();
    mFullScreenAdCount++;
}

void cAdvertising::resetAdTimer()
{
    mAdTimer = getUnixTime();
}

bool cAdvertising::isVideoAdAvailable(bool nonRewarded)
{
    if (nonRewarded)
        return mUnityAds.hasCachedVideoAd(cUnityAds::PLAIN_VIDEO);
    return mChartboost.hasCachedRewardedVideoAd(cChartboost::DEFAULT_LOCATION) ||
           mUnityAds.hasCachedVideoAd(cUnityAds::REWARDED_VIDEO);
}

void cAdvertising::showVideoAd(bool nonRewarded, int coins)
{
    if (!(nonRewarded ? showPlainVideo() : showRewardedVideo()))
        return;
    // Reached only when a video was started, so a failed attempt leaves an earlier promise as it
    // was. A plain video promises 0, which onVideoAdFinished takes as nothing to pay.
    mPromisedCoins = nonRewarded ? 0 : coins;
    cSingleton<cAudioEngine>::mSingleton->mute();
}

bool cAdvertising::showPlainVideo()
{
    if (!mUnityAds.hasCachedVideoAd(cUnityAds::PLAIN_VIDEO))
        return false;
    mUnityAds.showVideoAd(cUnityAds::PLAIN_VIDEO);
    return true;
}

bool cAdvertising::showRewardedVideo()
{
    const bool chartboostHasOne = mChartboost.hasCachedRewardedVideoAd(cChartboost::DEFAULT_LOCATION);
    const bool unityHasOne = mUnityAds.hasCachedVideoAd(cUnityAds::REWARDED_VIDEO);
    // With videos from both networks the draw decides; with one, that one is shown and nothing is
    // drawn. The result is true exactly when one of the branches has run.
    if (unityHasOne && (!chartboostHasOne || randomPercent(UNITY_FIRST_PERCENT)))
        mUnityAds.showVideoAd(cUnityAds::REWARDED_VIDEO);
    else if (chartboostHasOne)
        mChartboost.showRewardedVideoAd(cChartboost::DEFAULT_LOCATION);
    return chartboostHasOne || unityHasOne;
}

// Can run twice for one ad, once by the network's report and once when the app resumes.
void cAdvertising::onFullscreeAdFinished()
{
    cSingleton<cAudioEngine>::mSingleton->unMute();
}

void cAdvertising::onVideoAdFinished(bool watched)
{
    onFullscreeAdFinished();
    // Taking the promise and clearing it in one step means that a second report pays nothing. A
    // video that was not watched loses its promise here as well.
    const int coins = std::exchange(mPromisedCoins, 0);
    // Rewarded videos also push the next full-screen ad back, counted from their end.
    if (watched)
        resetAdTimer();
    if (!watched || coins == 0)
        return;
    // The coins are added and saved before the event, so they are kept even if nobody listens or
    // the game is closed right after.
    userData().addCurrency(coins);
    application().saveConfig();
    mRewardedVideoEvent.raiseNow(coins);
}

// --- our other games ------------------------------------------------------------------------------------------------

void cAdvertising::showOurGames()
{
    int64_t lastDownload = 0;
    const void* data;
    uint32_t size;
    // Without a stored date, or with one that is too short, lastDownload stays 0 and the list
    // counts as stale. The size is tested before the copy, which would otherwise read past the
    // blob.
    if (config().getBlob(PROMOTION_DATE, &data, &size) && size >= sizeof lastDownload)
        std::memcpy(&lastDownload, data, sizeof lastDownload);

    cInHouseAds& ads = *cSingleton<cInHouseAds>::mSingleton;
    const bool stale = hasElapsed(lastDownload, DAY);
    if (stale)
    {
        ads.start(PROMOTION_BASE_URL);
        // The stored date is that of the download's start, so further calls within the day use the
        // cached list.
        lastDownload = getUnixTime();
        config().setBlob(PROMOTION_DATE, &lastDownload, sizeof lastDownload);
        application().saveConfig();
    }
    else
    {
        ads.loadCachedOrDefault();
    }
    if (!ads.getGames().empty())
        new cInHouseAdsWindow(&ads, stale);
}

void cAdvertising::showOurGamesOffline()
{
    new cOurGamesWindow;
}
