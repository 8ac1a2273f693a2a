/*
 * Walks through the consent window and checks that the choice outlives a new boot.
 */
#include "game/app/windows/cConsentWindow.h"

#include "game/app/services/addresses.h"
#include "tests/game/app/windows/WindowsFixture.h"

using cConsentWindowTest = WindowsFixture;

TEST_F(cConsentWindowTest, TakesTheTickAndOk)
{
    (new cConsentWindow)->show();
    mGame->wait(SETTLE_TIME);
    mGame->snapshot("consent");
    // Ok without the tick must leave the window open. Accept toggles: on, off, so the second Ok is
    // refused too, then on again.
    for (const int tag : {cConsentWindow::Ok, cConsentWindow::Accept, cConsentWindow::Accept, cConsentWindow::Ok,
                          cConsentWindow::Accept, cConsentWindow::Policy})
        press(button<cConsentWindow>(tag));
    EXPECT_NE(mPhone.takeJournal().find(PRIVACY_POLICY_URL), std::string::npos);
    // The tick alone stores nothing; Ok does.
    EXPECT_FALSE(userData().mAdConsent);

    mGame->snapshot("consent_ticked");
    press(button<cConsentWindow>(cConsentWindow::Ok));
    EXPECT_FALSE(find<cConsentWindow>());
    boot();
    EXPECT_TRUE(userData().mAdConsent);
}
