/*
 * Walks the booted game through consent and through the cloud load. Taps go to widgets by tag, and
 * calls to the phone are read back from its journal. Both tests boot again midway, so what they
 * then see has come through a fresh start.
 */
#include "game/app/services/addresses.h"
#include "game/app/windows/cConsentWindow.h"
#include "tests/support/GameFixture.h"

namespace
{

class ServicesTest : public GameFixture
{
protected:
    static cApplication& app() { return *cSingleton<cApplication>::mSingleton; }
    // Looking takes the journal, so a second look finds only calls made since.
    bool asked(const std::string& call) { return mPhone.takeJournal().find(call) != std::string::npos; }

    template <class Window>
    void tapTag(int tag)
    {
        ASSERT_TRUE(mGame->findWidget<Window>());
        mGame->tap(mGame->findWidget<Window>()->getChildByTagRec(tag));
        mGame->wait(0.4f);
    }
};

TEST_F(ServicesTest, ConsentTakesTheTickAndOk)
{
    (new cConsentWindow)->show();
    mGame->wait(0.4f);
    mGame->snapshot("consent");
    // Ok without a tick is refused, two Accepts cancel out and Ok is refused again, then Accept
    // ticks and Policy opens its page. Each tap first needs the window, which proves that the tap
    // before left it open.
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
    // Nobody signed in loads nothing, ann's first sync loads, and her second does not.
    for (const auto& [player, loads] : {std::pair{"none", false}, {"ann", true}, {"ann", false}})
    {
        mPhone.set("player", player);
        mPhone.answer();
        userData().mCloud.startSync();
        EXPECT_EQ(asked("cloudLoadData"), loads) << player;
    }
    mLog.take();
}

} // namespace
