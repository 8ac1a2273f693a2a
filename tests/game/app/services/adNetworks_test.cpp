/*
 * Drives three advertisement networks against the phone and gathers their events in one string, so
 * that a single comparison checks kind, value, number and order. An event may be raised only once
 * the phone's answers are taken on the main thread. The phone's settings decide whether an
 * advertisement is watched or closed and whether there is a network.
 */
#include "game/app/services/cAdmob.h"
#include "game/app/services/cChartboost.h"
#include "game/app/services/cUnityAds.h"

#include "tests/support/Phone.h"

namespace
{

/// The three networks in a real virtual machine, and what their events tell.
class AdNetworksTest : public testing::Test, public Zelk::cWeakPtrBase
{
protected:
    // Fills the caches, then throws away the events and journal lines this caused, so each test
    // starts with advertisements ready and nothing recorded.
    AdNetworksTest()
    {
        mPhone.set("ad-seconds", "0");
        mChartboost.mInterstitialFinishedEvent.addHandler({this, &AdNetworksTest::onClosed}, this);
        mChartboost.mRewardedVideoEvent.addHandler({this, &AdNetworksTest::onReward}, this);
        mUnity.mVideoFinishedEvent.addHandler({this, &AdNetworksTest::onWatched}, this);
        mAdmob.mInterstitialFinishedEvent.addHandler({this, &AdNetworksTest::onClosed}, this);
        mAdmob.mRewardedFinishedEvent.addHandler({this, &AdNetworksTest::onWatched}, this);
        mChartboost.cacheInterstitial("Default");
        mChartboost.cacheRewardedVideoAd("Default");
        mAdmob.cacheInterstitial();
        takeEvents();
        mPhone.takeJournal();
    }

    // Checks that nothing came early, lets the answers in, and empties the string for the next
    // round.
    std::string takeEvents()
    {
        EXPECT_EQ(mEvents, "") << "raised before the main thread took the answers";
        mPhone.answer(); // the advertisement ends,
        mPhone.answer(); // and its network says so
        return std::exchange(mEvents, "");
    }

    void onClosed() { mEvents += "closed "; }
    void onReward(int amount) { mEvents += std::to_string(amount) + " "; }
    void onWatched(bool watched) { mEvents += watched ? "watched " : "left "; }

    cPhone mPhone;
    cChartboost mChartboost{"0", "0"};
    cUnityAds mUnity{"0"};
    cAdmob mAdmob{"0"};
    std::string mEvents;
};

TEST_F(AdNetworksTest, EveryAdvertisementEndsOnceWithItsOwnValue)
{
    // Both ways of answering must give the same events in the order of the calls: two
    // interstitials closed, a reward of 1, two videos watched. The last video was started under
    // "close", so it ends as left.
    for (const char* answers : {"thread", "inside"})
    {
        mPhone.set("answers", answers);
        mPhone.set("ads", "watch");
        EXPECT_TRUE(mChartboost.showInterstitial("Default"));
        EXPECT_TRUE(mAdmob.showInterstitial());
        mChartboost.showRewardedVideoAd("Default");
        mAdmob.showRewardedAd();
        mUnity.showVideoAd("rewardedVideo");
        mPhone.set("ads", "close");
        mUnity.showVideoAd("video");
        EXPECT_EQ(takeEvents(), "closed closed 1 watched watched left ") << answers;

        // "close" still holds here, so the reward is 0 and the other video counts as left.
        mChartboost.showRewardedVideoAd("Default");
        mAdmob.showRewardedAd();
        EXPECT_EQ(takeEvents(), "0 left ") << answers;
    }
}

TEST_F(AdNetworksTest, OfflineThereAreNoneAndEachMissAsksForOne)
{
    EXPECT_TRUE(mChartboost.hasCachedRewardedVideoAd("Default"));
    EXPECT_TRUE(mUnity.hasCachedVideoAd("video") && mAdmob.hasCachedRewardedAd());
    mPhone.set("network", "off");
    EXPECT_FALSE(mChartboost.hasCachedRewardedVideoAd("Default"));
    EXPECT_FALSE(mUnity.hasCachedVideoAd("video") || mAdmob.hasCachedRewardedAd());
    // Of the three questions asked offline, only Chartboost's leaves a request in the journal.
    EXPECT_EQ(mPhone.takeJournal(), "ChartBoost.cacheRewardedVideoAd Default\n");

    EXPECT_FALSE(mChartboost.showInterstitial("Default") || mAdmob.showInterstitial());
    mUnity.showVideoAd("video");
    EXPECT_EQ(takeEvents(), "left "); // or the game would stay silent
}

TEST_F(AdNetworksTest, TheBannerIsJavasMatter)
{
    mAdmob.setBannerKey("unused", eAdPosition::Bottom);
    mAdmob.setBannerVisible(true);
    EXPECT_TRUE(mAdmob.isBannerVisible());
    // The position arrives as a number, 1 for Bottom, and the key does not appear.
    EXPECT_EQ(mPhone.takeJournal(), "Admob.SetBannerPosition 1\nAdmob.SetBannerVisible true\n");
}

} // namespace
