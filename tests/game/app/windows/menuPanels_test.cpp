/*
 * Walks through the main menu and the panels behind it in a running game, by captions, tags,
 * touches or controller, and checks the texts, the saved data and the calls made to the phone.
 * Each test starts in the menu with the story on day 1. mPhone plays the outside world: set()
 * decides who is signed in or whether answers are held, answer() lets a reply arrive, and
 * playOnOtherPhone() puts another game into the cloud. Several tests restart the game or come back
 * to the menu to see what lasts.
 */
#include "engine/audio/cAudioEngine.h"
#include "engine/gui/widgets/cScrollArea.h"
#include "engine/render/cRenderRoot.h"
#include "game/app/services/addresses.h"
#include "game/app/windows/cConsentWindow.h"
#include "game/app/windows/cCreditsWindow.h"
#include "game/app/windows/cCustomizeControlsWindow.h"
#include "game/app/windows/cLoadingWindow.h"
#include "game/app/windows/cMainMenuWindow.h"
#include "game/app/windows/cSettingsWindow.h"
#include "game/app/windows/cStatisticsWindow.h"
#include "game/app/windows/cTopInfoPanel.h"
#include "tests/game/app/windows/WindowsFixture.h"

namespace
{

class MenuPanelsTest : public WindowsFixture
{
protected:
    void SetUp() override
    {
        WindowsFixture::SetUp();
        userData().nextDay();
        userData().findNewMission(); // past the first comic
        openMenu();
    }

    bool asked(const std::string& call) { return mPhone.takeJournal().find(call) != std::string::npos; }
    void playStory()
    {
        press("PLAY");
        mGame->tapButton("PLAY STORY");
    }
    // Play counts as begun once a cLoadingWindow exists. One left over from earlier would satisfy
    // this at once, so it has to be gone before this is asked again.
    bool playBegins(float withinSeconds)
    {
        return mGame->waitUntil([] { return find<cLoadingWindow>(); }, withinSeconds);
    }

    static cButton* setting(cSettingsWindow::eTag tag) { return button<cSettingsWindow>(tag); }
    static cSlider* slider(cSettingsWindow::eTag tag)
    {
        return dynamic_cast<cSlider*>(find<cSettingsWindow>()->getChildByTag(tag));
    }
    static sGuiVec2 gasPosition()
    {
        const vec2 saved = userData().getControlButtonPosition(eControlScheme::Buttons, eControlButtons::Forward);
        return {saved.x, saved.y};
    }
    static cWidget* control(cCustomizeControlsWindow::eTag tag)
    {
        return find<cCustomizeControlsWindow>()->getChildByTagRec(tag);
    }

    void drag(const cWidget* widget, sGuiVec2 to)
    {
        mGame->touch(0, mGame->middleOf(*widget));
        mGame->slide(0, to);
        mGame->lift(0, to);
        mGame->frame();
    }
};

TEST_F(MenuPanelsTest, TheArenasAreLockedUntilChapterOneIsOver)
{
    press("PLAY");
    // The leading spaces belong to the locked caption; once unlocked, the button reads PLAY
    // SURVIVAL instead.
    press("    SURVIVAL");
    EXPECT_TRUE(mGame->shows("TO UNLOCK SURVIVAL MAPS!"));
    press("OK");
    EXPECT_EQ(mGame->getState(), "menu");

    userData().unlockKillemallMap(0);
    for (const auto& [caption, state] :
         {std::pair{"PLAY SURVIVAL", "survivalbase"}, {"PLAY TIME TRIAL", "killemallbase"}})
    {
        goTo("test run");
        openMenu();
        press("PLAY");
        press(caption);
        EXPECT_TRUE(mGame->waitUntil([] { return !find<cLoadingWindow>(); }, 10.0f));
        EXPECT_EQ(mGame->getState(), state);
    }
}

TEST_F(MenuPanelsTest, PlayAsksTheCloudIfTheStartWasOffline)
{
    playOnOtherPhone(&cUserData::nextDay);
    mPhone.set("answers", "held");
    playStory();
    EXPECT_FALSE(playBegins(2.0f));
    // This LOADING comes from the menu's own popup, since playBegins() has just found no
    // cLoadingWindow.
    EXPECT_TRUE(mGame->shows("LOADING"));

    mPhone.set("answers", "thread");
    mPhone.answer();
    EXPECT_TRUE(playBegins(0.1f));
    // The other phone's game was one day ahead, 2 against 1, so day 2 proves that its copy was
    // taken over.
    EXPECT_EQ(userData().getCurrentDay(), 2);
    mGame->wait(1.0f);
    EXPECT_FALSE(guiRoot()->getChildByTag(cMainMenuWindow::SyncPopup));
}

TEST_F(MenuPanelsTest, PlayWaitsForWhoIsStillSigningIn)
{
    playOnOtherPhone(&cUserData::nextDay);
    mPhone.set("player", "none");
    playStory();
    EXPECT_FALSE(playBegins(2.0f));

    mPhone.set("player", "local");
    mPhone.answer(); // the sign-in
    mPhone.answer(); // the copy that this asks for
    EXPECT_TRUE(playBegins(0.1f));
    EXPECT_EQ(userData().getCurrentDay(), 2);
}

TEST_F(MenuPanelsTest, PlayWaitsOnlyOnceForWhoNeverSignsIn)
{
    mPhone.set("network", "on");
    mPhone.set("player", "none");
    playStory();
    // 4.9 s without a loading window and 0.2 s more until there is one put the limit of the wait
    // at about 5 s.
    EXPECT_FALSE(playBegins(4.9f));
    EXPECT_TRUE(playBegins(0.2f));

    ASSERT_TRUE(mGame->waitUntil([] { return !find<cLoadingWindow>(); }, 10.0f));
    openMenu();
    playStory();
    EXPECT_TRUE(playBegins(0.1f));
}

TEST_F(MenuPanelsTest, AfterFiveSecondsTheCloudWaitsForTheMenu)
{
    playOnOtherPhone(&cUserData::nextDay);
    mPhone.set("answers", "held");
    playStory();
    EXPECT_FALSE(playBegins(4.9f));
    EXPECT_TRUE(playBegins(0.2f));

    mPhone.set("answers", "thread");
    mPhone.answer();
    mGame->wait(0.3f); // still in the menu, but the way on is chosen
    // The late copy must not change the day under a story that is already starting; it is applied
    // on the next visit to the menu.
    EXPECT_EQ(userData().getCurrentDay(), 1);
    openCamp();
    EXPECT_EQ(userData().getCurrentDay(), 1);
    openMenu();
    EXPECT_EQ(userData().getCurrentDay(), 2);
}

TEST_F(MenuPanelsTest, TheCornersLeadOutside)
{
    mPhone.set("network", "on");
    mPhone.answer();
    press(button<cMainMenuWindow>(cMainMenuWindow::CommunityPage));
    EXPECT_TRUE(asked(COMMUNITY_PAGE_URL));
    press(button<cMainMenuWindow>(cMainMenuWindow::NewsPage));
    EXPECT_TRUE(asked(NEWS_PAGE_URL));

    press(button<cMainMenuWindow>(cMainMenuWindow::GameServices));
    press(guiRoot()->getChildByTag(cMainMenuWindow::ServicesPopup)->getChildByTagRec(cMainMenuWindow::Achievements));
    // Without its first letter the word matches in either case.
    EXPECT_TRUE(asked("chievements"));
    EXPECT_TRUE(mGame->shows("GAME SERVICES"));
    mGame->tap(sGuiVec2{10, 10});
    EXPECT_FALSE(mGame->shows("GAME SERVICES"));
}

TEST_F(MenuPanelsTest, BackAsksBeforeItQuits)
{
    pressBack();
    pressBack(); // no second question
    // One NO is enough to leave no box, so the second Back has not stacked another.
    press("NO");
    EXPECT_FALSE(find<cMessageBox>());
}

TEST_F(MenuPanelsTest, EverySettingHoldsAtOnceAndAfterARestart)
{
    press("SETTINGS");
    EXPECT_FLOAT_EQ(slider(cSettingsWindow::MusicVolume)->getValue(), 0.45f);
    // A press hits the middle of the slider, hence 0.5. The drag to the screen's corner goes past
    // the end of the other one, which stops at exactly 0.
    press(slider(cSettingsWindow::SoundVolume));
    drag(slider(cSettingsWindow::MusicVolume), {0, 0});
    EXPECT_NEAR(cSingleton<cAudioEngine>::mSingleton->getSoundSourceVolume(), 0.5f, 0.02f);
    // The caption names the present detail and a press moves on to the next, from ULTRA round to
    // LOW and then to MEDIUM, which the restarted game must show.
    press("ULTRA");
    press("LOW");
    press(setting(cSettingsWindow::PowerSave));
    press(setting(cSettingsWindow::CloudSync));
    pressBack();

    // Reset first: assigning alone would build the new game while the old one still lives.
    mGame.reset(); // killed
    mGame = std::make_unique<cRunningGame>(960, 540);
    ASSERT_TRUE(mGame->waitUntil([] { return find<cMainMenuWindow>(); }, 10.0f));
    mGame->wait(2.0f);
    mLog.take(); // what every start tells
    press("SETTINGS");
    EXPECT_NEAR(slider(cSettingsWindow::SoundVolume)->getValue(), 0.5f, 0.02f);
    EXPECT_EQ(slider(cSettingsWindow::MusicVolume)->getValue(), 0.0f);
    EXPECT_EQ(read(setting(cSettingsWindow::Detail)), "MEDIUM|");
    EXPECT_EQ(read(setting(cSettingsWindow::PowerSave)), "ON|");
    EXPECT_EQ(read(setting(cSettingsWindow::CloudSync)), "OFF|");
}

TEST_F(MenuPanelsTest, AnotherDetailIsOnTrialUntilItHasBeenDrawn)
{
    press("SETTINGS");
    ASSERT_TRUE(mGame->tapButton("ULTRA"));
    // The marker must outlast the press and go only with the next frame, so a game that dies while
    // drawing the new detail would leave it behind.
    EXPECT_NE(mPhone.read("safemode"), "") << "the first frame with the new shaders has only been submitted";
    mGame->frame();
    EXPECT_EQ(mPhone.read("safemode"), "");
}

TEST_F(MenuPanelsTest, AnotherDetailIsSeenAtOnce)
{
    press("SETTINGS");
    const auto lookAtCorner = [this](const char* name) {
        // Waits until everything is loaded and lets one picture go by before the one it samples.
        // The pixel lies in a corner, where the vignette of ULTRA darkens or tints the picture and
        // LOW has none.
        EXPECT_TRUE(mGame->waitUntil([] { return !cSingleton<cRenderRoot>::mSingleton->hasUnloadedResource(); }, 5.0f));
        mGame->look();
        return mGame->look(name).at(950, 10);
    };
    const sPicture::sPixel vignetted = lookAtCorner("detail_ultra");
    press("ULTRA");
    const sPicture::sPixel plain = lookAtCorner("detail_low");
    EXPECT_FALSE(plain.isNear(vignetted, 5));

    for (const char* detail : {"LOW", "MEDIUM", "HIGH"})
        press(detail);
    EXPECT_TRUE(lookAtCorner("").isNear(vignetted, 5));
}

TEST_F(MenuPanelsTest, AStoryThatWasResetIsNotBroughtBackByTheCloud)
{
    mPhone.set("network", "on");
    mPhone.answer();
    press("SETTINGS");
    // Turning sync off and on again makes the game ask the cloud anew; the answer must be followed
    // by a save of the present story.
    const auto syncAgain = [this] {
        press(setting(cSettingsWindow::CloudSync));
        press(setting(cSettingsWindow::CloudSync));
        mPhone.answer();
        mGame->frame();
        EXPECT_TRUE(asked("cloudSaveData"));
    };
    syncAgain();
    userData().nextDay();
    userData().addCurrency(500);
    app().saveConfig();
    mPhone.answer();
    // Without a copy of the advanced story in the cloud, the checks after the reset would prove
    // nothing.
    ASSERT_NE(mPhone.read("cloud/local/UserData"), "");

    press("RESET STORY");
    press("CANCEL");
    EXPECT_EQ(userData().getCurrency(), 500);
    press("RESET STORY");
    press("RESET");
    syncAgain();
    EXPECT_EQ(userData().getCurrency(), 0);
    EXPECT_EQ(userData().getCurrentDay(), 0);
}

TEST_F(MenuPanelsTest, AResetEndsOnlyTheStoryOfWhoWasAsked)
{
    playOnOtherPhone(&cUserData::nextDay);
    mPhone.set("player", "none");
    press("SETTINGS");
    press("RESET STORY");
    mPhone.set("player", "local");
    mPhone.answer(); // the sign-in
    mPhone.answer(); // the copy that this asks for
    // The question was put while nobody was signed in. By now the signed-in player's story from
    // the cloud has taken the place of that one, so this RESET must leave it alone, on day 2.
    press("RESET");
    EXPECT_EQ(userData().getCurrentDay(), 2);
}

TEST_F(MenuPanelsTest, ConsentThatIsWithdrawnIsAskedForAgain)
{
    mPhone.set("country", "DE");
    userData().mAdConsent = true;
    restart();
    openMenu();
    EXPECT_FALSE(find<cConsentWindow>());
    press("SETTINGS");
    press("WITHDRAW");
    press("NO");
    EXPECT_TRUE(userData().mAdConsent);
    press("WITHDRAW");
    press("YES");
    EXPECT_TRUE(find<cConsentWindow>());

    // The withdrawal must last as well: a new start asks once more.
    boot();
    openMenu();
    EXPECT_TRUE(find<cConsentWindow>());
}

TEST_F(MenuPanelsTest, StatisticsAreOfThisStoryOrOfAll)
{
    // 70 belong to a story that is then ended and 5 to the present one, so STORY shows 5 and
    // OVERALL 70 + 5 = 75.
    userData().countStatistic(eStatistic::ZombiesKilled, 70);
    userData().restartActiveSlot();
    userData().countStatistic(eStatistic::ZombiesKilled, 5);
    press("STATISTICS");
    const std::string story = read(find<cStatisticsWindow>());
    EXPECT_NE(story.find("ZOMBIES KILLED|5|"), story.npos);
    EXPECT_NE(story.find("FINISHED ON DAY|-|"), story.npos);
    press("OVERALL");
    EXPECT_TRUE(mGame->shows("75"));
    press("STORY");
    EXPECT_EQ(read(find<cStatisticsWindow>()), story);
}

TEST_F(MenuPanelsTest, TheCreditsRollRoundUnlessHeld)
{
    press("SETTINGS");
    press("CREDITS");
    const cScrollArea& roll = *find<cScrollArea>();
    mGame->touch(0, {400, 400});
    mGame->frame();
    const float held = roll.getVirtualPosition().y;
    mGame->wait(1.0f);
    EXPECT_EQ(roll.getVirtualPosition().y, held);

    mGame->lift(0, {400, 400});
    mGame->wait(1.0f);
    EXPECT_NEAR(roll.getVirtualPosition().y, held - 70.0f, 2.0f);
    // The roll runs at 70 units a second towards smaller y, so a y above held means that it has
    // started over. Frames of 0.1 s bring 32 s down to 320 frames.
    mGame->setFrameTime(0.1f);
    EXPECT_TRUE(mGame->waitUntil([&] { return roll.getVirtualPosition().y > held; }, 32.0f));
}

TEST_F(MenuPanelsTest, ATapOnTheVersionWorksOnce)
{
    press("SETTINGS");
    press("CREDITS");
    const cWidget* version = find<cCreditsWindow>()->getChildByTag(cCreditsWindow::Version);
    const auto blinks = [&] {
        mGame->tap(version);
        return mGame->waitUntil([&] { return version->getOpacity() < 0.5f; }, 1.0f);
    };
    EXPECT_TRUE(blinks());
    mGame->wait(2.5f);
    EXPECT_FALSE(blinks());
}

TEST_F(MenuPanelsTest, HastyVisitsMoveNoControl)
{
    const sGuiVec2 before = gasPosition();
    press("SETTINGS");
    // Ten visits, each left after 0.1 s, would add up even a tiny shift, which the exact
    // comparison then shows.
    for (int visit = 0; visit < 10; visit++)
    {
        mGame->tap(setting(cSettingsWindow::Controls));
        mGame->wait(0.1f);
        ASSERT_TRUE(find<cCustomizeControlsWindow>());
        pressBack();
    }
    EXPECT_EQ(gasPosition(), before);
}

TEST_F(MenuPanelsTest, ADraggedPedalStaysUntilReset)
{
    const sGuiVec2 original = gasPosition();
    press("SETTINGS");
    press(setting(cSettingsWindow::Controls));
    drag(control(cCustomizeControlsWindow::Gas), {480, 240});
    pressBack();
    restart();
    // Positions are saved in larger units than those of touches: 480 * 1.25 = 600 and 240 * 1.25 =
    // 300.
    EXPECT_NEAR(gasPosition().x, 600.0f, 2.0f);
    EXPECT_NEAR(gasPosition().y, 300.0f, 2.0f);

    play("empty_yard");
    const vec3 start = car().getPosition();
    // A finger on the new place must drive the car, so the pedal has moved in play too and not
    // just in the save.
    mGame->touch(0, {480, 240});
    EXPECT_TRUE(mGame->waitUntil([&] { return length(car().getPosition() - start) > 5.0f; }, 5.0f));
    mGame->lift(0);

    openMenu();
    press("SETTINGS");
    press(setting(cSettingsWindow::Controls));
    press("RESET");
    pressBack();
    EXPECT_EQ(gasPosition(), original);
}

TEST_F(MenuPanelsTest, AControllerWorksAndLeavesEveryPanel)
{
    pad({PadB});
    EXPECT_TRUE(mGame->shows("QUIT?"));
    pad({PadB, PadDown, PadDown, PadA});
    ASSERT_TRUE(find<cStatisticsWindow>());
    userData().countStatistic(eStatistic::Wrecked, 31);
    pad({PadRight, PadA});
    EXPECT_TRUE(mGame->shows("31"));

    pad({PadB, PadDown, PadA});
    ASSERT_TRUE(find<cSettingsWindow>());
    pad({PadA}); // the nearest to SETTINGS
    EXPECT_FALSE(userData().mCloudSaveEnabled);
    pad({PadUp, PadA});
    EXPECT_TRUE(app().isPowerSaveOn());
    pad({PadUp, PadUp, PadLeft});
    EXPECT_LT(slider(cSettingsWindow::MusicVolume)->getValue(), 0.45f);
    pad({PadDown, PadDown, PadDown, PadDown, PadA});
    ASSERT_TRUE(find<cCreditsWindow>());

    pad({PadB, PadB, PadA, PadA});
    // Loading may be over by the time this is asked, so having left the menu counts too.
    EXPECT_TRUE(find<cLoadingWindow>() || mGame->getState() != "menu");
}

TEST_F(MenuPanelsTest, TheTopPanelFollowsTheCoinsAndSlidesItsButton)
{
    userData().addCurrency(120);
    auto* panel = guiRoot()->addChild(new cTopInfoPanel(nullptr), eLayer::Popup);
    userData().addCurrency(500);
    mGame->wait(0.15f);
    // 120 + 500 = 620 shows early, with the old 120 still on the panel; after SETTLE_TIME only the
    // new sum is left.
    EXPECT_EQ(read(panel), "BUGGY|620|120|");
    panel->setBackVisible(true);
    mGame->wait(SETTLE_TIME);
    EXPECT_EQ(read(panel), "BUGGY|620|");

    const cWidget* back = panel->getChildByTag(cTopInfoPanel::Back);
    // Asking for what is already so must not start the slide again: the button stays at 0.
    panel->setBackVisible(true);
    EXPECT_EQ(back->getPosition().x, 0.0f);
    press(back);
    EXPECT_EQ(panel->getPressedID(), cTopInfoPanel::Back);
    panel->setBackVisible(false);
    mGame->wait(SETTLE_TIME);
    EXPECT_EQ(back->getPosition().x, -130.0f);
}

} // namespace
