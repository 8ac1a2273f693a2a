/*
 * Checks when the game asks for a rating, after levels and in rampage mode, and that it stops once
 * the player has rated. Each case calls the prompt, then answerPrompt() presses a button if there
 * is one and makes sure that no window is left for the next case.
 */
#include "game/app/services/cRatePrompt.h"

#include "engine/core/cTimer.h"
#include "game/app/services/addresses.h"
#include "game/app/windows/cRateWindow.h"
#include "tests/support/GameFixture.h"

namespace
{

constexpr double DAY = 86400.0; // seconds

class cRatePromptTest : public GameFixture
{
protected:
    /// False when no rating prompt is up.
    bool answerPrompt(const char* caption)
    {
        mGame->wait(0.3f);
        const bool found = mGame->tapButton(caption);
        mGame->wait(0.3f);
        EXPECT_FALSE(mGame->findWidget<cRateWindow>());
        return found;
    }
};

TEST_F(cRatePromptTest, ThreeLevelsAskForARatingOnceEach)
{
    std::vector<int> askedAfter;
    // Only levels 1, 3 and 5 ask, and the second 1 and 3 stay quiet.
    for (const int level : {-1, 0, 1, 1, 2, 3, 4, 5, 3, 6, 33})
    {
        ratePrompt().showRateAfterLevelComplete(level);
        if (answerPrompt("LATER"))
            askedAfter.push_back(level);
    }
    EXPECT_EQ(askedAfter, (std::vector{1, 3, 5}));
    EXPECT_EQ(mPhone.takeJournal().find("OpenURL"), std::string::npos);
}

TEST_F(cRatePromptTest, RampageAsksAfterADayThenEveryThreeUntilTheGameIsRated)
{
    config().setInt("FirstLaunch", 1);
    // Days add up since the last prompt: 0.9 + 0.2 passes one day, and 2.9 + 0.2 passes three. A
    // clock set back by 50 days asks at once and counts from there.
    for (const auto& [days, asks] :
         {std::pair{0.9, false}, {0.2, true}, {2.9, false}, {0.2, true}, {-50.0, true}, {2.9, false}, {0.2, true}})
    {
        cTimer::advanceClock(days * DAY);
        ratePrompt().showRateInRampageMode();
        EXPECT_EQ(answerPrompt("LATER"), asks) << days;
    }

    ratePrompt().showRateAfterLevelComplete(1);
    mGame->wait(0.3f);
    mGame->snapshot("rate");
    EXPECT_TRUE(answerPrompt("RATE"));
    EXPECT_NE(mPhone.takeJournal().find(STORE_PAGE_URL), std::string::npos);

    // Level 3 has not asked in this test, so its silence comes from the rating, which outlives the
    // boot.
    boot();
    cTimer::advanceClock(100 * DAY);
    ratePrompt().showRateInRampageMode();
    ratePrompt().showRateAfterLevelComplete(3);
    EXPECT_FALSE(mGame->findWidget<cRateWindow>());
}

} // namespace
