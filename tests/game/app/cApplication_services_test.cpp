#include "engine/audio/cAudioEngine.h"
#include "engine/core/cTimer.h"
#include "game/app/services/addresses.h"
#include "game/app/windows/cConsentWindow.h"
#include "game/app/windows/cOurGamesWindow.h"
#include "game/app/windows/cRateWindow.h"
#include "tests/support/GameFixture.h"

namespace
{

constexpr double DAY = 86400.0; // seconds

class ServicesTest : public GameFixture, public cWeakPtrBase
{
public:
    void onReward() { mRewards++; }

protected:
    void SetUp() override
    {
        mPhone.set("ad-seconds", "0");
        GameFixture::SetUp();
        app().mRewardedVideoEvent.addHandler({this, &ServicesTest::onReward}, this);
        mPhone.answer();
        mPhone.takeJournal();
    }

    static cApplication& app() { return *cSingleton<cApplication>::mSingleton; }
    static bool isSilent() { return cSingleton<cAudioEngine>::mSingleton->getSoundSourceVolume() == 0.0f; }
    bool asked(const std::string& call) { return mPhone.takeJournal().find(call) != std::string::npos; }

    /// What kind of advertisement has begun, if any. It is seen to its end.
    std::string watch()
    {
        const std::string journal = mPhone.takeJournal();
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

    /// False when no rating prompt is up.
    bool answerPrompt(const char* caption)
    {
        mGame->wait(0.3f);
        const bool found = mGame->tapButton(caption);
        mGame->wait(0.3f);
        EXPECT_FALSE(mGame->findWidget<cRateWindow>());
        return found;
    }

    template <class Window>
    void tapTag(int tag)
    {
        ASSERT_TRUE(mGame->findWidget<Window>());
        mGame->tap(mGame->findWidget<Window>()->getChildByTagRec(tag));
        mGame->wait(0.4f);
    }

    int mRewards = 0;
};

TEST_F(ServicesTest, ConsentIsNeededInTheListedCountries)
{
    for (const auto& [country, needed] : {std::pair{"US", false}, {"GB", true}, {"unknown", false}, {"DE", true}})
    {
        mPhone.set("country", country);
        boot();
        EXPECT_EQ(app().needsAdConsent(), needed) << country;
    }
}

TEST_F(ServicesTest, ConsentTakesTheTickAndOk)
{
    (new cConsentWindow)->show();
    mGame->wait(0.4f);
    mGame->snapshot("consent");
    for (const int tag : {cConsentWindow::Ok, cConsentWindow::Accept, cConsentWindow::Accept, cConsentWindow::Ok,
                          cConsentWindow::Accept, cConsentWindow::Policy})
        tapTag<cConsentWindow>(tag);
    EXPECT_TRUE(asked(PRIVACY_POLICY_URL));
    EXPECT_FALSE(userData().mAdConsent);

    mGame->snapshot("consent_ticked");
    tapTag<cConsentWindow>(cConsentWindow::Ok);
    EXPECT_FALSE(mGame->findWidget<cConsentWindow>());
    boot();
    EXPECT_TRUE(userData().mAdConsent);
}

TEST_F(ServicesTest, ThreeLevelsAskForARatingOnceEach)
{
    std::vector<int> askedAfter;
    for (const int level : {-1, 0, 1, 1, 2, 3, 4, 5, 3, 6, 33})
    {
        app().showRateAfterLevelComplete(level);
        if (answerPrompt("LATER"))
            askedAfter.push_back(level);
    }
    EXPECT_EQ(askedAfter, (std::vector{1, 3, 5}));
    EXPECT_FALSE(asked("OpenURL"));
}

TEST_F(ServicesTest, RampageAsksAfterADayThenEveryThreeUntilTheGameIsRated)
{
    config().setInt("FirstLaunch", 1);
    for (const auto& [days, asks] : {std::pair{0.9, false}, {0.2, true}, {2.9, false}, {0.2, true}})
    {
        cTimer::advanceClock(days * DAY);
        app().showRateInRampageMode();
        EXPECT_EQ(answerPrompt("LATER"), asks) << days;
    }

    app().showRateAfterLevelComplete(1);
    mGame->wait(0.3f);
    mGame->snapshot("rate");
    EXPECT_TRUE(answerPrompt("RATE"));
    EXPECT_TRUE(asked(STORE_PAGE_URL));

    boot();
    cTimer::advanceClock(100 * DAY);
    app().showRateInRampageMode();
    app().showRateAfterLevelComplete(3);
    EXPECT_FALSE(mGame->findWidget<cRateWindow>());
}

TEST_F(ServicesTest, AdvertisementsComeNinetySecondsApartAndEveryThirdMayBeAVideo)
{
    const std::tuple<double, bool, const char*> turns[] = {
        {85, false, "none"},  {5, false, "interstitial"},  {89, false, "none"},         {1, false, "interstitial"},
        {90, false, "video"}, {90, false, "interstitial"}, {90, false, "interstitial"}, {90, true, "interstitial"},
    };
    for (const auto& [seconds, preferInterstitial, kind] : turns)
    {
        cTimer::advanceClock(seconds);
        app().showFullScreenAd(preferInterstitial);
        EXPECT_EQ(watch(), kind);
    }
    mLog.take();
}

TEST_F(ServicesTest, OnlyAVideoWatchedToItsEndPays)
{
    for (const auto& [ads, kind, rewards] :
         {std::tuple{"none", "none", 0}, {"close", "rewarded", 0}, {"watch", "rewarded", 8}})
    {
        mPhone.set("ads", ads);
        for (int i = 0; i < 8; i++) // both networks get their turn
        {
            app().showVideoAd(false);
            EXPECT_EQ(watch(), kind);
        }
        EXPECT_EQ(mRewards, rewards) << ads;
    }
}

TEST_F(ServicesTest, WithoutAdvertisementsOurGamesAreShown)
{
    mPhone.set("ads", "none");
    cTimer::advanceClock(90);
    app().showFullScreenAd(true);
    mLog.take();
    EXPECT_FALSE(isSilent());
    mGame->wait(3.5f);
    mGame->snapshot("ourgames");
    mGame->tap(mGame->findWidget<cButton>());
    mGame->wait(0.3f);
    EXPECT_FALSE(mGame->findWidget<cOurGamesWindow>());
    EXPECT_FALSE(asked("OpenURL"));

    cTimer::setClock(cSingleton<cTimer>::mSingleton->getUnixTime()); // a second begins
    app().showOurGamesOffline();
    for (const bool taken : {false, true})
    {
        mGame->tap(sGuiVec2{100, 100});
        mGame->wait(1.0f);
        EXPECT_EQ(asked(MAKER_PAGE_URL), taken);
        EXPECT_EQ(!mGame->findWidget<cOurGamesWindow>(), taken);
    }
}

TEST_F(ServicesTest, AWaitCanBeCancelledAfterItsDelay)
{
    cWidget* root = cSingleton<cGuiManager>::mSingleton->getRootWidget();
    const size_t widgets = root->getChildCount();
    app().showProgressIndicator(7, 2.0f);
    mGame->wait(1.9f);
    EXPECT_FALSE(mGame->findButton("CANCEL"));
    mGame->wait(0.2f);
    mGame->snapshot("progress");
    EXPECT_TRUE(mGame->tapButton("CANCEL"));
    EXPECT_EQ(root->getChildCount(), widgets);

    app().storePageWaitingURL(true);
    mGame->wait(3.0f);
    EXPECT_FALSE(mGame->findButton("CANCEL"));
    EXPECT_EQ(root->getChildCount(), widgets + 1);
    app().storePageWaitingURL(false);
    EXPECT_EQ(root->getChildCount(), widgets);
}

TEST_F(ServicesTest, TheCloudIsAskedOnceWhenAPlayerIsSignedInAndOnline)
{
    mPhone.set("answers", "inside"); // the player is announced before the boot listens
    boot();
    mPhone.answer();
    EXPECT_TRUE(asked("cloudLoadData local"));

    mPhone.set("network", "off");
    boot();
    mPhone.answer();
    EXPECT_FALSE(asked("cloudLoadData"));
    mPhone.set("network", "on");
    for (const auto& [player, loads] : {std::pair{"none", false}, {"ann", true}, {"ann", false}})
    {
        mPhone.set("player", player);
        mPhone.answer();
        app().startSync();
        EXPECT_EQ(asked("cloudLoadData"), loads) << player;
    }
    mLog.take();
}

} // namespace
