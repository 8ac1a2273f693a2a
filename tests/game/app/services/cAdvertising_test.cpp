/*
 * Checks when the game shows advertisements, which kind it picks, what they pay and that the sound
 * is off while they run. The clock is moved by hand, and the kind is read from the phone's
 * journal. An advertisement takes two answers to finish, so a test has to see each one out before
 * it asks for the next.
 */
#include "game/app/services/cAdvertising.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/core/cTimer.h"
#include "game/app/services/addresses.h"
#include "game/app/windows/cOurGamesWindow.h"
#include "tests/support/GameFixture.h"

namespace
{

class cAdvertisingTest : public GameFixture
{
protected:
    // The start has answers and journal lines of its own; they are cleared here so that watch()
    // sees only advertisements.
    void SetUp() override
    {
        mPhone.set("ad-seconds", "0");
        GameFixture::SetUp();
        mPhone.answer();
        mPhone.takeJournal();
    }

    static bool isSilent() { return cSingleton<cAudioEngine>::mSingleton->getSoundSourceVolume() == 0.0f; }
    bool asked(const std::string& call) { return mPhone.takeJournal().find(call) != std::string::npos; }

    /// What kind of advertisement has begun, if any. It is seen to its end.
    std::string watch()
    {
        const std::string journal = mPhone.takeJournal();
        // Leaving out the first letter matches the call with a small or a capital S. The word
        // after "VideoAd" tells a plain video from a rewarded one.
        const std::string kind = journal.find("howInterstitial") != journal.npos ? "interstitial"
                                 : journal.find("VideoAd video") != journal.npos ? "video"
                                 : journal.find("showRewarded") != journal.npos  ? "rewarded"
                                                                                 : "none";
        EXPECT_EQ(isSilent(), kind != "none");
        mPhone.answer();
        mPhone.answer();
        EXPECT_FALSE(isSilent());
        return kind;
    }
};

TEST_F(cAdvertisingTest, ConsentIsNeededInTheListedCountries)
{
    // The country is set before each boot, because the device keeps the first one it finds for the
    // whole run.
    for (const auto& [country, needed] : {std::pair{"US", false}, {"GB", true}, {"unknown", false}, {"DE", true}})
    {
        mPhone.set("country", country);
        boot();
        EXPECT_EQ(advertising().needsAdConsent(), needed) << country;
    }
}

TEST_F(cAdvertisingTest, AdvertisementsComeNinetySecondsApartAndEveryThirdMayBeAVideo)
{
    // 85 seconds are too few and 5 more make 90. The third advertisement shown is a video; the
    // sixth would be one too, but an interstitial is preferred there. A clock set back by 5000
    // seconds does not block the next one.
    const std::tuple<double, bool, const char*> turns[] = {
        {85, false, "none"},         {5, false, "interstitial"}, {89, false, "none"},
        {1, false, "interstitial"},  {90, false, "video"},       {90, false, "interstitial"},
        {90, false, "interstitial"}, {90, true, "interstitial"}, {-5000, false, "interstitial"}, // the clock was wrong
    };
    for (const auto& [seconds, preferInterstitial, kind] : turns)
    {
        cTimer::advanceClock(seconds);
        advertising().showFullScreenAd(preferInterstitial);
        EXPECT_EQ(watch(), kind);
    }
    mLog.take();
}

TEST_F(cAdvertisingTest, OnlyARewardedVideoWatchedToItsEndPays)
{
    // Coins carry over between rows: eight watched videos at 10 make 80, and eight closed ones add
    // nothing.
    for (const auto& [ads, kind, coins] :
         {std::tuple{"none", "none", 0}, {"watch", "rewarded", 80}, {"close", "rewarded", 80}})
    {
        mPhone.set("ads", ads);
        for (int i = 0; i < 8; i++) // both networks get their turn
        {
            advertising().showVideoAd(false, 10);
            EXPECT_EQ(watch(), kind);
        }
        EXPECT_EQ(userData().getCurrency(), coins) << ads;
    }

    mPhone.set("ads", "watch");
    advertising().showVideoAd(true);
    EXPECT_EQ(watch(), "video");
    EXPECT_EQ(userData().getCurrency(), 80) << "what was promised for a video ends with it";
}

TEST_F(cAdvertisingTest, WhoIsBackInTheGameHearsItThoughNoNetworkReportsTheEnd)
{
    // The end is never reported here, so only coming back to the game can restore the sound.
    mPhone.set("answers", "held");
    advertising().showVideoAd(false);
    EXPECT_TRUE(isSilent());
    mGame->leave();
    mGame->comeBack();
    EXPECT_FALSE(isSilent());
}

TEST_F(cAdvertisingTest, WithoutAdvertisementsOurGamesAreShown)
{
    mPhone.set("ads", "none");
    cTimer::advanceClock(90);
    advertising().showFullScreenAd(true);
    mLog.take();
    EXPECT_FALSE(isSilent());
    mGame->wait(3.5f);
    mGame->snapshot("ourgames");
    // The button closes the window without opening a page.
    mGame->tap(mGame->findWidget<cButton>());
    mGame->wait(0.3f);
    EXPECT_FALSE(mGame->findWidget<cOurGamesWindow>());
    EXPECT_FALSE(asked("OpenURL"));

    cTimer::setClock(cSingleton<cTimer>::mSingleton->getUnixTime()); // a second begins
    advertising().showOurGamesOffline();
    // The first tap comes too early and does nothing. The second, a second later, opens the
    // maker's page and closes the window.
    for (const bool taken : {false, true})
    {
        mGame->tap(sGuiVec2{100, 100});
        mGame->wait(1.0f);
        EXPECT_EQ(asked(MAKER_PAGE_URL), taken);
        EXPECT_EQ(!mGame->findWidget<cOurGamesWindow>(), taken);
    }
}

} // namespace
