// When the game turns to the world outside: consent, the rating prompt, advertisements, promotion and the cloud.

#include "game/app/cApplication.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/core/cTimer.h"
#include "engine/core/random.h"
#include "game/app/services/addresses.h"
#include "game/app/services/cAdmob.h"
#include "game/app/services/cChartboost.h"
#include "game/app/services/cDeviceAndSystem.h"
#include "game/app/services/cSocialGaming.h"
#include "game/app/services/cUnityAds.h"
#include "game/app/widgets/actions.h"
#include "game/app/widgets/layout.h"
#include "game/app/windows/cInHouseAdsWindow.h"
#include "game/app/windows/cOurGamesWindow.h"
#include "game/app/windows/cRateWindow.h"
#include "game/data/save/cUserData.h"
#include "game/data/save/settings.h"

using namespace Zelk;

static constexpr std::string_view CONSENT_COUNTRIES[] = {"AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR",
                                                         "DE", "GR", "HU", "IE", "IT", "LV", "LT", "LU", "MT", "NL",
                                                         "PL", "PT", "RO", "SK", "SI", "ES", "SE", "GB"};

static constexpr char RATE_TIMER[] = "WrkhvRateTimer";
static constexpr char RATE_PERIOD[] = "RateTimeLimit";
static constexpr char LEVELS_ASKED[] = "RateBYLVL";
static constexpr char PROMOTION_DATE[] = "OurGamesLastUpdateTime";

static constexpr int64_t DAY = 86400; // seconds
static constexpr int DAYS_BETWEEN_PROMPTS = 3;
static constexpr int LEVELS_WITH_PROMPT[] = {1, 3, 5};

static constexpr int64_t TIME_BETWEEN_ADS = 90;     // seconds
static constexpr int VIDEO_TURN = 3;                // every third advertisement may be a video
static constexpr int CHARTBOOST_FIRST_PERCENT = 61; // of interstitials
static constexpr int UNITY_FIRST_PERCENT = 50;      // of rewarded videos

static constexpr int STORE_PAGE_TAG = 797;
static constexpr sGuiVec2 INDICATOR_BASE_SIZE = {480.0f, 320.0f}; // layout units
static constexpr float INDICATOR_HALF_TURN = 0.3f;                // seconds

static int64_t now()
{
    return cSingleton<cTimer>::mSingleton->getUnixTime();
}

bool cApplication::needsAdConsent() const
{
    const char* country = mDevice->getCountryCode();
    return country && std::ranges::count(CONSENT_COUNTRIES, std::string_view(country)) > 0;
}

// --- the rating prompt ----------------------------------------------------------------------------------------------

/// True once for each of the levels that have a prompt.
static bool takeLevelPrompt(int level)
{
    const int asked = config().getInt(LEVELS_ASKED, 0);
    if (std::ranges::count(LEVELS_WITH_PROMPT, level) == 0 || (asked & 1 << level))
        return false;
    config().setInt(LEVELS_ASKED, asked | 1 << level);
    config().save();
    return true;
}

void cApplication::showRate(eRateMode mode, int level)
{
    if (cRateWindow::isVersionRated())
        return;
    if ((mode == AfterLevel && takeLevelPrompt(level)) || (mode == InRampage && takeTimedPrompt()))
        (new cRateWindow)->show();
}

bool cApplication::takeTimedPrompt()
{
    if (mRateTimer > now() - config().getInt(RATE_PERIOD, DAYS_BETWEEN_PROMPTS) * DAY)
        return false;
    updateRateTimer(now());
    if (config().getInt(SETTING_HAS_PLAYED, 0) != 0)
        updateRateTimePeriod(DAYS_BETWEEN_PROMPTS);
    return true;
}

void cApplication::updateRateTimer(int64_t unixTime)
{
    mRateTimer = unixTime;
    config().setBlob(RATE_TIMER, &mRateTimer, sizeof mRateTimer);
    saveConfig();
}

void cApplication::updateRateTimePeriod(int days)
{
    config().setInt(RATE_PERIOD, days);
    config().save();
}

void cApplication::loadRateTimer()
{
    const void* data;
    uint32_t size;
    if (config().getBlob(RATE_TIMER, &data, &size))
        std::memcpy(&mRateTimer, data, std::min<size_t>(size, sizeof mRateTimer));
    else
        updateRateTimer(now());
}

// --- advertisements -------------------------------------------------------------------------------------------------

static cChartboost& chartboost()
{
    return *cSingleton<cChartboost>::mSingleton;
}

static cUnityAds& unityAds()
{
    return *cSingleton<cUnityAds>::mSingleton;
}

static bool showInterstitial()
{
    cAdmob& admob = *cSingleton<cAdmob>::mSingleton;
    if (randomPercent(CHARTBOOST_FIRST_PERCENT))
        return chartboost().showInterstitial(cChartboost::DEFAULT_LOCATION) || admob.showInterstitial();
    return admob.showInterstitial() || chartboost().showInterstitial(cChartboost::DEFAULT_LOCATION);
}

static bool showPlainVideo()
{
    if (!unityAds().hasCachedVideoAd(cUnityAds::PLAIN_VIDEO))
        return false;
    unityAds().showVideoAd(cUnityAds::PLAIN_VIDEO);
    return true;
}

static bool showRewardedVideo()
{
    const bool chartboostHasOne = chartboost().hasCachedRewardedVideoAd(cChartboost::DEFAULT_LOCATION);
    const bool unityHasOne = unityAds().hasCachedVideoAd(cUnityAds::REWARDED_VIDEO);
    if (unityHasOne && (!chartboostHasOne || randomPercent(UNITY_FIRST_PERCENT)))
        unityAds().showVideoAd(cUnityAds::REWARDED_VIDEO);
    else if (chartboostHasOne)
        chartboost().showRewardedVideoAd(cChartboost::DEFAULT_LOCATION);
    return chartboostHasOne || unityHasOne;
}

void cApplication::showFullScreenAd(bool preferInterstitial)
{
    cLogger::logInternal(eLogSeverity::ImportantInfo, "showFullScreenAd@1");
    if (now() - mAdTimer < TIME_BETWEEN_ADS)
        return;
    cLogger::logInternal(eLogSeverity::ImportantInfo, "showFullScreenAd@2 - %ld - %ld", long(now()), long(mAdTimer));

    if (preferInterstitial || mFullScreenAdCount % VIDEO_TURN != 0 || !isVideoAdAvailable(false))
        return _showFullScreenAd();
    showVideoAd(true);
    countFullScreenAd();
}

void cApplication::_showFullScreenAd()
{
    if (showInterstitial())
        cSingleton<cAudioEngine>::mSingleton->mute();
    else
        showOurGamesOffline();
    countFullScreenAd();
}

void cApplication::countFullScreenAd()
{
    resetAdTimer();
    mFullScreenAdCount++;
}

void cApplication::resetAdTimer()
{
    mAdTimer = now();
}

bool cApplication::isVideoAdAvailable(bool nonRewarded) const
{
    if (nonRewarded)
        return unityAds().hasCachedVideoAd(cUnityAds::PLAIN_VIDEO);
    return chartboost().hasCachedRewardedVideoAd(cChartboost::DEFAULT_LOCATION) ||
           unityAds().hasCachedVideoAd(cUnityAds::REWARDED_VIDEO);
}

void cApplication::showVideoAd(bool nonRewarded)
{
    if (nonRewarded ? showPlainVideo() : showRewardedVideo())
        cSingleton<cAudioEngine>::mSingleton->mute();
}

void cApplication::onFullscreeAdFinished()
{
    cSingleton<cAudioEngine>::mSingleton->unMute();
}

void cApplication::onVideoAdFinished(bool rewarded)
{
    onFullscreeAdFinished();
    if (!rewarded)
        return;
    resetAdTimer();
    mRewardedVideoEvent.raiseNow();
}

// --- our other games ------------------------------------------------------------------------------------------------

void cApplication::showOurGames()
{
    int64_t lastDownload = 0;
    const void* data;
    uint32_t size;
    if (config().getBlob(PROMOTION_DATE, &data, &size) && size >= sizeof lastDownload)
        std::memcpy(&lastDownload, data, sizeof lastDownload);

    cInHouseAds& ads = *cSingleton<cInHouseAds>::mSingleton;
    const int64_t today = cSingleton<cTimer>::mSingleton->getUnixDate();
    const bool stale = lastDownload <= today - DAY;
    if (stale)
    {
        ads.start(PROMOTION_BASE_URL);
        config().setBlob(PROMOTION_DATE, &today, sizeof today);
        saveConfig();
    }
    else
    {
        ads.loadCachedOrDefault();
    }
    if (!ads.getGames().empty())
        new cInHouseAdsWindow(&ads, stale);
}

void cApplication::showOurGamesOffline()
{
    new cOurGamesWindow;
}

// --- waiting --------------------------------------------------------------------------------------------------------

static void onProgressCancelled(cButton* button)
{
    guiRoot()->removeChildByTag(button->getTag());
}

void cApplication::showProgressIndicator(int tag, float cancelDelay)
{
    auto* layer = new cDockLayout(eDockLayout::FitCenter, INDICATOR_BASE_SIZE, true);
    guiRoot()->addChild(layer, eLayer::Popup, tag);
    makeModal(layer);
    addDimmer(layer);
    addSprite(layer, "images/progress_indicator.png", {.at = INDICATOR_BASE_SIZE * 0.5f, .z = 1001, .scale = 0.7f})
        ->runAction(new cGuiRepeatForever(new cGuiLinearBy(INDICATOR_HALF_TURN, cWidget::getPropertyRotation(), PI)));
    if (cancelDelay < 0.0f)
        return;

    cButton* cancel = addWidget(layer, new cButtonNormal("CANCEL"), {.at = {240, 100}, .tag = tag, .scale = 0.375f});
    cancel->mOnPressed.addHandler(onProgressCancelled, layer);
    cancel->setVisible(false);
    cancel->runAction(after(cancelDelay, new cGuiSet(cWidget::getPropertyVisible(), true)));
}

void cApplication::hideProgressIndicator(int tag)
{
    guiRoot()->removeChildByTag(tag);
}

void cApplication::storePageWaitingURL(bool waiting)
{
    if (waiting)
        showProgressIndicator(STORE_PAGE_TAG, NO_CANCEL);
    else
        hideProgressIndicator(STORE_PAGE_TAG);
}

// --- the cloud ------------------------------------------------------------------------------------------------------

bool cApplication::isCloudSaveEnabled() const
{
    const cUserData* saveGame = cSingleton<cUserData>::mSingleton;
    return saveGame && saveGame->mCloudSaveEnabled && !(mDebugFeatures & CloudSyncDisabled);
}

void cApplication::startSync()
{
    cSocialGaming* service = cSingleton<cSocialGaming>::mSingleton;
    const bool reachable = service && *service->getLoggedInPlayerID() && mDevice->isConnectedToNetwork();
    if (reachable && isCloudSaveEnabled() && userData().mCloudState == eCloudState::Idle)
        userData().loadFromCloud();
}
