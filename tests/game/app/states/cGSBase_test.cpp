/*
 * Plays the camp between two days: leaving it by GO, the garage, its double taps, the convoy's
 * armour and the payment of rewards. A test puts the story at a chapter and day with reach(),
 * enters through play(), then taps by caption and compares the state reached with what is on
 * screen. listen() clears the conversation before the next tap. The last test restarts the game at
 * different points of the payment and compares the final balance.
 */
#include "game/app/windows/cGarageWindow.h"
#include "game/app/windows/cInHouseAdsWindow.h"
#include "tests/game/app/states/StatesFixture.h"

namespace
{

class CampTest : public StatesFixture
{
protected:
    bool isInGarage() const { return mGame->findWidget<cGarageWindow>(); }
};

TEST_F(CampTest, GoOpensTheGarageButOnTheFirstDayAndBeforeAConvoy)
{
    // Where the garage opens, the state stays "base" and the day is not counted yet. Where it is
    // skipped, GO begins the day at once, so day 3 becomes 4.
    for (const auto& [chapter, day, garage] : {std::tuple{0, 0, false}, {1, 2, true}, {2, 3, false}})
    {
        reach(chapter, day);
        play(PLAY_CAREER);
        EXPECT_EQ(follow("GO"), garage ? "base" : "game") << chapter;
        EXPECT_EQ(isInGarage(), garage);
        EXPECT_EQ(userData().getCurrentDay(), garage ? day : day + 1);
        listen();
    }
}

TEST_F(CampTest, TheGarageIsExplainedOnceAndNoDayBeginsInALockedCar)
{
    reach(0, 1);
    play(PLAY_CAREER);
    follow("GO");
    EXPECT_TRUE(mGame->shows("YOU NEED TO"));
    listen();
    pressKey(eGuiKey::Back);
    EXPECT_FALSE(isInGarage());
    EXPECT_TRUE(mGame->shows("ONE - DAY 1"));
    EXPECT_EQ(countInRoot<cMissionWindow>(), 1);

    follow("GO");
    EXPECT_FALSE(mGame->shows("YOU NEED TO"));
    mGame->wait(1.5f);
    // The pick-up is still locked here. GO then stays in the camp and puts the buggy back, and it
    // takes a second GO to drive off.
    follow(button(eWidgetID::NextVehicle));
    EXPECT_TRUE(mGame->shows("PICK-UP"));
    EXPECT_EQ(follow("GO"), "base");
    EXPECT_TRUE(mGame->shows("BUGGY"));
    EXPECT_EQ(follow("GO"), "game");
}

TEST_F(CampTest, TheSecondTapOfADoubleTapIsNone)
{
    // The point is worked out before the first tap, because the button may be gone when the second
    // lands 0.1 s later.
    const auto tapTwice = [&](const sGuiVec2& point) {
        mGame->tap(point);
        mGame->wait(0.1f);
        return follow(point);
    };
    reach(1, 2);
    goTo("menu");
    settle();
    EXPECT_EQ(tapTwice(mGame->middleOf(*mGame->findButton("PLAY"))), "menu");
    ASSERT_EQ(follow("PLAY STORY"), "base");
    listen();

    // The first tap opens the garage, whose own GO would begin the day if the second tap counted.
    EXPECT_EQ(tapTwice(mGame->middleOf(*mGame->findButton("GO"))), "base");
    EXPECT_TRUE(isInGarage());
    listen();
    constexpr sGuiVec2 BACK = {56, 504};
    EXPECT_EQ(tapTwice(BACK), "base");
    EXPECT_FALSE(isInGarage());
    EXPECT_EQ(tapTwice(BACK), "menu");
    EXPECT_FALSE(mGame->findWidget<cInHouseAdsWindow>()) << "its button lies in the same corner";
}

TEST_F(CampTest, ALostConvoyIsArmouredThreeTimes)
{
    reach(2, 9);
    // The second row loses nothing and is told nothing, which shows that the first visit used up
    // the flag. The last row loses again, but level 3 is the highest, so nothing is said or added.
    for (const auto& [lost, told, level] :
         {std::tuple{1, true, 1}, {0, false, 1}, {1, true, 2}, {1, true, 3}, {1, false, 3}})
    {
        if (lost)
            config().setInt("ConvoyDestroyed", 1);
        play(PLAY_CAREER);
        EXPECT_EQ(mGame->shows("ADDITIONAL ARMOR PLATES"), told);
        EXPECT_EQ(userData().getConvoyUpgradeLevel(), level);
        listen();
    }
}

TEST_F(CampTest, WithoutMapsTheSaveGameIsLeftAlone)
{
    reach(3, 9);
    gameData().cleanupData();
    play(PLAY_CAREER);
    EXPECT_EQ(mGame->getState(), "menu");
    EXPECT_EQ(userData().getCurrentMap(), 3);
    EXPECT_EQ(mLog.take(), "There is no map to play\n");
}

// The phone is put away, which saves, or not; then the game is killed.
TEST_F(CampTest, WheneverTheGameIsKilledEveryRewardIsPaidOnce)
{
    const auto payCoinsForTheSecond = [] {
        map().mMissions[1].reward.type = eRewardType::Coins;
        map().mMissions[1].reward.value = 200; // and 100 for the third
    };
    for (const auto& [taps, putAway] :
         {std::pair{1, true}, {2, true}, {2, false}, {3, true}, {4, true}, {4, false}, {6, false}})
    {
        SCOPED_TRACE(testing::Message() << taps << " taps, put away: " << putAway);
        // Each row starts from an empty slot, or the coins of the row before would count too.
        userData().restartActiveSlot();
        reach(0, 1);
        doMissions();
        reach(0, 2); // two more, which both pay
        doMissions();
        payCoinsForTheSecond();
        cSingleton<cApplication>::mSingleton->saveConfig(); // as the end of a day does

        play(PLAY_CAREER);
        for (int tap = 0; tap < taps; tap++)
            mGame->tapButton("OK");
        if (putAway)
        {
            mGame->leave();
            mGame->comeBack();
        }
        start();

        // The reward was changed in the running game's map data, so the restarted game needs the
        // change again before it pays.
        payCoinsForTheSecond();
        play(PLAY_CAREER);
        listen();
        mGame->wait(3.0f);
        // 200 for the second mission and 100 for the third, wherever the kill fell: less means a
        // lost reward, more one paid twice.
        EXPECT_EQ(userData().getCurrency(), 300);
        // Split in two because a hex escape swallows all hex digits that follow: the 300 would
        // become part of the character.
        EXPECT_TRUE(mGame->shows("\x01"
                                 "300"));
        EXPECT_TRUE(userData().isMissionActive(3));
    }
}

} // namespace
