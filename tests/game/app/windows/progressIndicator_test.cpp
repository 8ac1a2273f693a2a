/*
 * Checks two waiting overlays by counting the root's children, which must be as before once each
 * is gone. showProgressIndicator() offers CANCEL after its 2 s, absent at 1.9 and there at 2.1;
 * the one for a URL has none after 3 s.
 */
#include "game/app/windows/progressIndicator.h"

#include "tests/support/GameFixture.h"

using ProgressIndicator = GameFixture;

TEST_F(ProgressIndicator, AWaitCanBeCancelledAfterItsDelay)
{
    cWidget* root = cSingleton<cGuiManager>::mSingleton->getRootWidget();
    const size_t widgets = root->getChildCount();
    showProgressIndicator(7, 2.0f);
    mGame->wait(1.9f);
    EXPECT_FALSE(mGame->findButton("CANCEL"));
    mGame->wait(0.2f);
    mGame->snapshot("progress");
    EXPECT_TRUE(mGame->tapButton("CANCEL"));
    EXPECT_EQ(root->getChildCount(), widgets);

    storePageWaitingURL(true);
    mGame->wait(3.0f);
    EXPECT_FALSE(mGame->findButton("CANCEL"));
    EXPECT_EQ(root->getChildCount(), widgets + 1);
    storePageWaitingURL(false);
    EXPECT_EQ(root->getChildCount(), widgets);
}
