/*
 * Follows the comic pages that open a chapter, from the first one to the end of the story. The
 * tests finish chapters through reach() and doMissions(), enter the state and check the page,
 * where it leads and what the save game then says. Maps count from 0 while captions count from 1,
 * so map 2 is "CHAPTER 3". Where one test visits several pages, it first goes to a neutral state
 * and restarts the slot, so that the comic is entered afresh.
 */
#include "game/app/states/cGSCartoon.h"

#include "game/app/windows/cCreditsWindow.h"
#include "game/data/save/cAchievementData.h"
#include "tests/game/app/states/StatesFixture.h"

namespace
{

class CartoonTest : public StatesFixture
{
protected:
    static constexpr sGuiVec2 ANYWHERE = {400, 300};

    // Whatever is no longer running counts as achieved. The type must be in the list, since the
    // result of the search is used without a check.
    static bool hasAchieved(eAchievementTypes::Enum type)
    {
        const auto& all = achievements().getAchievements();
        return std::ranges::find(all, type, &cAchievement::mType)->mState != cAchievement::Running;
    }
};

TEST_F(CartoonTest, OneTapCompletesThePageAndHastyOnesLeaveOnlyOnce)
{
    play(PLAY_CAREER);
    EXPECT_TRUE(mGame->shows("CHAPTER 1 - ONE"));
    EXPECT_EQ(follow(ANYWHERE), "cartoon");

    // Bare taps without settling between them, so that they also land while the first is already
    // leading away. A second departure would show as a second loading window.
    for (int tap = 0; tap < 4; tap++)
        mGame->tap(ANYWHERE);
    EXPECT_EQ(countInRoot<cLoadingWindow>(), 1);
    settle();
    EXPECT_EQ(mGame->getState(), "base");
    EXPECT_TRUE(mGame->shows("NEW MISSION"));
    EXPECT_FALSE(cGSCartoon::needToShowCartoon());
}

TEST_F(CartoonTest, AFinishedChapterOpensTheNextAndItsPageCompletesByItself)
{
    reach(1, 5);
    EXPECT_FALSE(cGSCartoon::needToShowCartoon());
    doMissions();
    play(PLAY_CAREER);
    EXPECT_TRUE(mGame->shows("CHAPTER 3 - THREE"));
    EXPECT_EQ(userData().getCurrentMap(), 2);

    // The page has completed itself by now, so a single Back leaves it.
    mGame->wait(9.1f);
    EXPECT_EQ(pressKey(eGuiKey::Back), "base");
    EXPECT_TRUE(mGame->shows("THREE - DAY 5"));
}

TEST_F(CartoonTest, EveryPageHasItsPictures)
{
    for (int finished = 0; finished < 8; finished++)
    {
        goTo("test run");
        userData().restartActiveSlot();
        reach(finished, 1);
        // Finding new missions may take several rounds until the chapter is done. The limit of 20
        // ends the loop if it never is, and the check of the unlocked map then fails.
        for (int round = 0; round < 20 && !userData().hasFinishedAllMission(); round++)
        {
            doMissions();
            userData().findNewMission();
        }
        goTo("cartoon");
        ASSERT_EQ(userData().getLastUnlockedMap(), finished + 1);
        mGame->tap(ANYWHERE);
        mGame->snapshot("page_" + std::to_string(finished + 1));
        EXPECT_EQ(mLog.take(), "") << "after chapter " << finished + 1;
    }
}

TEST_F(CartoonTest, AQuickStoryEarnsMore)
{
    // Both limits include their own day: 100 still earns the first, 101 does not, and 60 earns
    // both.
    for (const auto& [day, in100, in60] : {std::tuple{101, false, false}, {100, true, false}, {60, true, true}})
    {
        goTo("test run");
        userData().restartActiveSlot();
        reach(7, day);
        doMissions();
        goTo("cartoon");
        EXPECT_TRUE(hasAchieved(eAchievementTypes::StoryFinished));
        EXPECT_EQ(hasAchieved(eAchievementTypes::StoryIn100Days), in100) << day;
        EXPECT_EQ(hasAchieved(eAchievementTypes::StoryIn60Days), in60) << day;
        EXPECT_EQ(userData().getStatistic(eStatistic::FinishedOnDay, true), day);
    }
}

TEST_F(CartoonTest, TheEndLeadsThroughTheCreditsToFreeRoam)
{
    reach(7, 45);
    doMissions();
    play(PLAY_CAREER);
    follow(ANYWHERE);
    EXPECT_TRUE(mGame->shows("THE END"));
    mGame->wait(2.5f);
    mGame->snapshot("the_end");

    EXPECT_EQ(follow(ANYWHERE), "menu");
    EXPECT_TRUE(mGame->findWidget<cCreditsWindow>());
    mGame->snapshot("credits");

    EXPECT_EQ(pressKey(eGuiKey::Back), "base");
    EXPECT_TRUE(mGame->shows("FREE ROAM MODE IS UNLOCKED"));
    mGame->snapshot("free_roam_unlocked");
    follow("OK");
    EXPECT_TRUE(mGame->shows("FREE ROAM - DAY 45"));
    // Free roam begins on the first map. A tap on another tile selects that map, a second tap on
    // the same tile goes on to the garage.
    EXPECT_EQ(userData().getCurrentMap(), 0);

    follow(tile("THREE"));
    EXPECT_EQ(userData().getCurrentMap(), 2);
    mGame->snapshot("free_roam");
    follow(tile("THREE"));
    EXPECT_FALSE(tile("THREE")) << "the second tap opens the garage";
    listen();
    pressKey(eGuiKey::Back);
    EXPECT_TRUE(tile("THREE"));

    EXPECT_EQ(pressKey(eGuiKey::Back), "menu");
    EXPECT_TRUE(mGame->findButton("PLAY"));
}

} // namespace
