/*
 * Walks whole ways through the game, from the menu over camp, garage and run back again, and
 * checks what survives a kill, a controller, an advertisement or many days in a row. The tests
 * steer by captions and compare the name of the state reached after each step. start() boots the
 * game anew with what was saved. The phone's settings decide country, network and when
 * advertisements answer, and the clock is pushed forward where something must fall due.
 */
#include "engine/audio/cAudioEngine.h"
#include "engine/core/cTimer.h"
#include "game/app/services/cAdvertising.h"
#include "game/app/states/cGSGame.h"
#include "game/app/widgets/cCursor.h"
#include "game/app/windows/cConsentWindow.h"
#include "game/app/windows/cGarageWindow.h"
#include "game/app/windows/cOurGamesWindow.h"
#include "game/app/windows/cRateWindow.h"
#include "game/app/windows/cSettingsWindow.h"
#include "platform/director/cGameControllers.h"
#include "tests/game/app/states/StatesFixture.h"
#include "tests/support/sCensus.h"

namespace
{

constexpr int UP = 19, DOWN = 20, LEFT = 21, RIGHT = 22; // on a controller

/// The ways that lead across several screens.
class JourneyTest : public StatesFixture
{
protected:
    static constexpr sGuiVec2 ANYWHERE = {400, 300};

    static cApplication& app() { return *cSingleton<cApplication>::mSingleton; }
    // Valid only while a run is the current state: the cast gives null in any other, and it is
    // used unchecked.
    static cGameWorldZoduzoruzi& run() { return *dynamic_cast<cGSGame*>(states().getCurrentStateClass())->getWorld(); }

    /// A short drive that ends well, up to the results.
    void playDay()
    {
        // A first run may open with a help window, which has to go before the car can be driven.
        if (mGame->findButton("GOT IT"))
            pressKey(eGuiKey::Back);
        drive(Gas);
        mGame->wait(1.0f);
        drive(Coast);
        run().missionSuccess();
        // A failed ASSERT leaves this helper alone, not the test that called it.
        ASSERT_TRUE(mGame->waitUntil([&] { return mGame->findButton("BACK TO CAMP"); }, 20.0f));
        mGame->wait(1.0f);
    }
};

TEST_F(JourneyTest, TwoDaysWithAPurchaseBetweenThem)
{
    goTo("menu");
    settle();
    mGame->snapshot("menu");
    follow("PLAY");
    mGame->snapshot("menu_modes");
    ASSERT_EQ(follow("PLAY STORY"), "cartoon");
    follow(ANYWHERE);
    mGame->snapshot("comic");
    ASSERT_EQ(follow(ANYWHERE), "base");
    mGame->snapshot("camp_conversation");
    listen();
    mGame->snapshot("camp");

    ASSERT_EQ(follow("GO"), "game");
    mGame->snapshot("day");
    doMissions();
    playDay();
    mGame->snapshot("results");
    ASSERT_EQ(follow("BACK TO CAMP"), "base");
    EXPECT_TRUE(mGame->shows("MISSION COMPLETED"));
    listen();
    // Makes sure that the engine upgrade below can be paid.
    userData().addCurrency(1000);

    follow("GO");
    listen();
    mGame->wait(1.0f);
    mGame->snapshot("garage");
    const int before = userData().getCurrency();
    follow(button(eWidgetID::Engine));
    mGame->snapshot("garage_engine");
    follow(button(eWidgetID::Upgrade));
    const int coins = userData().getCurrency();
    EXPECT_LT(coins, before);

    start(); // killed in the garage
    // The purchase must be saved when it is made, with price and upgrade together: nothing else
    // happens between the tap and the restart.
    EXPECT_EQ(userData().getCurrency(), coins);
    EXPECT_EQ(userData().getVehicleUpgradeLevel(eVehicleID::Buggy, eTuningType::Engine), 1);
    EXPECT_TRUE(userData().isWeaponUnlocked(0));
    play(PLAY_CAREER);
    EXPECT_FALSE(mGame->findButton("OK")) << "all was said and paid";

    follow("GO");
    listen();
    ASSERT_EQ(follow("GO"), "game");
    playDay();
    ASSERT_EQ(follow("BACK TO CAMP"), "base");
    EXPECT_TRUE(mGame->shows("ONE - DAY 2"));
    EXPECT_EQ(pressKey(eGuiKey::Back), "menu");
}

TEST_F(JourneyTest, AKillInTheMiddleOfADayCostsThatDayAlone)
{
    reach(0, 0);
    userData().addCurrency(70);
    play(PLAY_CAREER);
    ASSERT_EQ(follow("GO"), "game");
    // Done during the run, so they are lost with it. The day itself was counted when the run began
    // and stays counted: 0 became 1.
    doMissions();

    start();
    EXPECT_EQ(userData().getCurrentDay(), 1);
    EXPECT_EQ(userData().getCurrency(), 70);
    EXPECT_EQ(userData().getMissionCounter(0), 3);
}

TEST_F(JourneyTest, SettingsOutliveTheGame)
{
    goTo("menu");
    settle();
    follow("SETTINGS");
    // Looks the window up anew for each tag and so holds no pointer across taps.
    const auto control = [&](int tag) { return mGame->findWidget<cSettingsWindow>()->getChildByTag(tag); };
    for (const int tag : {cSettingsWindow::SoundVolume, cSettingsWindow::MusicVolume, cSettingsWindow::Detail,
                          cSettingsWindow::PowerSave, cSettingsWindow::CloudSync})
        follow(control(tag));
    mGame->snapshot("settings");
    pressKey(eGuiKey::Back);
    EXPECT_TRUE(mGame->findButton("PLAY"));

    start();
    // One tap has taken each volume to half, and the other controls have moved on by one choice.
    EXPECT_NEAR(cSingleton<cAudioEngine>::mSingleton->getSoundSourceVolume(), 0.5f, 0.02f);
    EXPECT_NEAR(config().getFloat("MusicVolume", 0.0f), 0.5f, 0.02f);
    EXPECT_EQ(config().getInt("PowerSaveMode", 0), 1);
    EXPECT_FALSE(userData().mCloudSaveEnabled);
    EXPECT_NE(mBootLog.find("load Detail : 0"), std::string::npos) << "after ULTRA comes LOW";
}

TEST_F(JourneyTest, AControllerFindsItsWayAlsoAfterARun)
{
    constexpr int ID = 1, KIND = 0, A = 96, B = 97;
    cGameControllers& controllers = cGameControllers::get();
    // Held for one frame so that the game sees the press, then released before the screen settles.
    const auto press = [&](int key) {
        controllers.setButton(ID, KIND, key, true);
        mGame->frame();
        controllers.setButton(ID, KIND, key, false);
        settle();
    };
    // Moves the focus by turns across and along, at most ten presses, until it rests on the
    // caption, then presses A. With the defaults that is right, up, right, up. Callers name other
    // directions for buttons in another corner.
    const auto choose = [&](const char* caption, int across = RIGHT, int along = UP) {
        const auto isFocused = [&] {
            const cWidget* focused = mGame->findWidget<cCursor>()->getFocusedWidget();
            return focused && mGame->textOf(*focused) == caption;
        };
        for (int step = 0; step < 10 && !isFocused(); step++) // towards its corner
            press(step % 2 ? along : across);
        EXPECT_TRUE(isFocused()) << caption;
        press(A);
        return mGame->getState();
    };

    reach(0, 2);
    controllers.connect(ID, KIND);
    goTo("menu");
    settle();
    choose("PLAY");
    EXPECT_EQ(choose("PLAY STORY"), "base");
    for (int day = 0; day < 2; day++)
    {
        // The first GO opens the garage, the second begins the day.
        choose("GO");
        EXPECT_EQ(choose("GO"), "game");
        // choose() only notes a failure and goes on. Without this stop, playDay() would look for a
        // run that was never reached.
        if (HasFailure())
            break;
        playDay();
        press(B);
        EXPECT_EQ(mGame->getState(), "base");
    }

    // It cannot drive, but it can leave a run.
    goTo("game");
    settle();
    // The first B pauses the run, the second resumes it.
    press(B);
    press(B);
    EXPECT_FALSE(run().isPaused());
    press(B);
    EXPECT_EQ(choose("HELP", LEFT, DOWN), "game");
    choose("GOT IT");
    // Closing the help leads back into the run, so the pause has to be called up again.
    press(B);
    mGame->snapshot("pause_by_controller");
    EXPECT_EQ(choose("TO CAMP", LEFT, DOWN), "base");

    goTo("game", "survival");
    settle();
    drive(Gas);
    mGame->wait(1.0f);
    run().missionFailed();
    ASSERT_TRUE(mGame->waitUntil([&] { return mGame->findButton("BACK TO CAMP"); }, 5.0f));
    settle();
    EXPECT_EQ(choose("BACK TO CAMP", LEFT, DOWN), "survivalbase");
    // The controllers are shared by the whole process, and this one would still be connected in
    // the next test.
    controllers.disconnect(ID, KIND);
}

TEST_F(JourneyTest, ConsentBarsTheMenuOnceAndOnlyWhereTheLawAsks)
{
    // The second visit from DE asks nothing, because the consent given in the row before was saved
    // and outlived the restart.
    for (const auto& [country, asked] : {std::pair{"US", false}, {"DE", true}, {"DE", false}})
    {
        mPhone.set("country", country);
        start();
        goTo("menu");
        settle();
        ASSERT_EQ(mGame->findWidget<cConsentWindow>() != nullptr, asked) << country;
        if (!asked)
            continue;

        follow("PLAY");
        EXPECT_FALSE(mGame->findButton("PLAY STORY")) << "no way to a screen with advertisements";
        follow(button(cConsentWindow::Accept));
        follow(button(cConsentWindow::Ok));
    }
}

TEST_F(JourneyTest, CampAndHubsBringASilentAdvertisementWhenItIsDue)
{
    const auto volume = [] { return cSingleton<cAudioEngine>::mSingleton->getSoundSourceVolume(); };
    mPhone.set("network", "on");
    mPhone.set("ad-seconds", "0");
    start();
    mPhone.answer();
    reach(0, 1);

    for (const char* mode : {PLAY_CAREER + 0, PLAY_SURVIVAL + 0, PLAY_KILLEMALL + 0})
    {
        // Held answers keep the advertisement open, so that the silence can be measured before it
        // closes. This first visit brings none, as none is due yet.
        mPhone.set("answers", "held");
        play(mode);
        EXPECT_EQ(volume(), 1.0f) << mode;

        // 90 seconds are enough to make the next one due.
        cTimer::advanceClock(90.0);
        play(mode);
        EXPECT_EQ(volume(), 0.0f) << mode;
        mPhone.set("answers", "thread");
        // Answers are delivered one call at a time here, and the volume is back after the second.
        mPhone.answer();
        mPhone.answer();
        EXPECT_EQ(volume(), 1.0f) << mode;
    }
}

TEST_F(JourneyTest, AnAdvertisementThatOpensLateLeavesTheVolumeToThePlayer)
{
    const auto volume = [] { return cSingleton<cAudioEngine>::mSingleton->getSoundSourceVolume(); };
    mPhone.set("network", "on");
    mPhone.set("ad-seconds", "0");
    start();
    mPhone.answer();
    mPhone.set("answers", "held");
    cTimer::advanceClock(90.0);
    // Its answer is held back until the player is in a run and has paused it by leaving. When it
    // closes at last it must not turn the sound up: that is left to RESUME.
    play(PLAY_SURVIVAL); // an advertisement is on its way
    goTo("game", "survival");
    settle();

    mGame->leave();
    mGame->comeBack(); // it came and went
    mPhone.set("answers", "thread");
    mPhone.answer();
    mGame->frame();
    EXPECT_EQ(volume(), 0.0f) << "the pause is silent";
    follow("RESUME");
    EXPECT_EQ(volume(), 1.0f);
}

TEST_F(JourneyTest, WithoutANetworkOurOwnGamesTakeItsPlace)
{
    // No network is switched on here, so the advertisement that is due cannot come.
    cTimer::advanceClock(90.0);
    play(PLAY_SURVIVAL);
    EXPECT_TRUE(mGame->findWidget<cOurGamesWindow>());
}

TEST_F(JourneyTest, OnlyWhoCanPlayTheTimeTrialIsAskedForARatingThere)
{
    cTimer::advanceClock(2 * 86400.0);
    // Two days on, an advertisement would be due as well and could take the place of the question.
    advertising().resetAdTimer();
    play(PLAY_KILLEMALL);
    EXPECT_FALSE(mGame->findWidget<cRateWindow>());

    // Opening the first map makes the time trial playable. The survival hub still does not ask, so
    // the question belongs to the other hub alone.
    userData().unlockKillemallMap(0);
    play(PLAY_SURVIVAL);
    EXPECT_FALSE(mGame->findWidget<cRateWindow>());
    play(PLAY_KILLEMALL);
    EXPECT_TRUE(mGame->findWidget<cRateWindow>());
}

TEST_F(JourneyTest, DaysLeaveNothingBehind)
{
    // One round from the camp through the garage into a run, out again by the pause, then a count
    // of what is alive. The timer is reset each time so that no advertisement adds to the count.
    const auto passDay = [&] {
        advertising().resetAdTimer();
        follow("GO");
        follow("GO");
        pressKey(eGuiKey::Back);
        EXPECT_EQ(follow("TO CAMP"), "base");
        return sCensus::take();
    };
    reach(0, 10);
    play(PLAY_CAREER);
    // The first day is the measure, since it may load things that stay for good. From then on each
    // day must end with exactly the same count.
    const sCensus first = passDay();
    for (int day = 2; day <= 30; day++)
        ASSERT_EQ(passDay(), first) << "day " << day;
}

} // namespace
