/*
 * Feeds kills to the combo counter and reads back the texts it shows, its records and the
 * achievements it sets off. Calling update() passes a streak's time by hand, while wait() lets the
 * screen run until the closing name has gone.
 */
#include "game/app/hud/cKillCombo.h"

#include "game/data/save/cAchievementData.h"
#include "tests/support/ScreenFixture.h"

class Combo : public ScreenFixture
{
protected:
    Combo() { mCombo->create(); }

    void kill(int zombies)
    {
        for (int i = 0; i < zombies; i++)
            mCombo->addToCounter();
    }
    int countComboAchievements() const
    {
        return int(std::ranges::count_if(mAchievements.getAchievements(), [](const cAchievement& achievement) {
            return achievement.mState != cAchievement::Running;
        }));
    }

    cAchievementData mAchievements;
    cKillCombo* mCombo = guiRoot()->addChild(new cKillCombo);
};

TEST_F(Combo, ShowsFromTheFifthKillAndEachKillKeepsItGoing)
{
    // Gaps of 2.4 seconds keep the streak alive, so the fifth kill shows 5. A gap of 2.5 seconds
    // ends it and leaves only the name.
    for (int i = 0; i < 4; i++)
    {
        kill(1);
        mCombo->update(2.4f);
    }
    EXPECT_EQ(readTexts(mCombo), "");
    kill(1);
    EXPECT_EQ(readTexts(mCombo), "COMBO|5|");
    mCombo->update(2.5f);
    EXPECT_EQ(readTexts(mCombo), "GOOD|");
    wait(2.0f);
    EXPECT_EQ(readTexts(mCombo), "");
}

TEST_F(Combo, LongerStreaksEarnNamesAndAchievements)
{
    mAchievements.setupAchievements();
    // Each row is a streak of its own, but achievements add up over the rows. The kills rise from
    // row to row, so the longest combo is always the latest.
    const std::tuple<int, const char*, int> cases[] = {
        {3, "", 0},          {10, "AWESOME|", 0}, {19, "AMAZING|", 0}, {20, "AMAZING|", 1},
        {100, "MASTER|", 3}, {200, "EPIC|", 4},   {501, "CHEAT?|", 4},
    };
    for (const auto& [kills, name, achieved] : cases)
    {
        kill(kills);
        mCombo->update(3.0f);
        EXPECT_EQ(readTexts(mCombo), name);
        EXPECT_EQ(countComboAchievements(), achieved) << kills;
        EXPECT_EQ(mCombo->getMaxCombo(), kills);
        wait(2.0f);
    }
}

TEST_F(Combo, ANewRunKnowsNothingOfTheLast)
{
    // Leaves both a finished streak of 12 and an open one of 7, so a maximum of 2 proves that
    // reset() cleared both.
    kill(12);
    mCombo->update(3.0f);
    wait(2.0f);
    kill(7);
    mCombo->reset();
    EXPECT_EQ(readTexts(mCombo), "");
    kill(2);
    mCombo->update(3.0f);
    EXPECT_EQ(mCombo->getMaxCombo(), 2);
    EXPECT_EQ(mCombo->getLastTier(), 0);
}
