/*
 * Plays short runs with taps and keys and checks what the screen shows, how the car moves and what
 * the balance holds afterwards. The coin tests start from playToResults(), which ends a day with
 * COINS collected and the results open; they then leave the results in different ways and compare
 * the balance with sums of COINS, BONUS and VIDEO. The layout test passes popups and results pages
 * to expectTidy(), which measures the texts as they are placed. The waits between steps matter,
 * because several checks fall in the middle of a count, a banner or a slow motion.
 */
#include "engine/audio/cAudioEngine.h"
#include "game/app/hud/cFuelAmmoComponent.h"
#include "game/app/windows/cMessageBox.h"
#include "tests/support/ModeFixture.h"

namespace
{

class Hud : public ModeFixture
{
protected:
    static constexpr int COINS = 100, BONUS = 50, VIDEO = 75;

    /// A day without kills, on which `COINS` are picked up.
    void playToResults()
    {
        // Tests that come here twice still expect exactly COINS + BONUS at the end, so these steps
        // have to bring the balance back to zero on each call.
        userData().forceActiveMission(0, 0);
        userData().nextDay();
        map().mLevel = testLevel("bend");
        enter();
        // A tap starts the run without holding the gas, so the money can be dropped right on the
        // car.
        mGame->tap(gasPedal());
        run().dropMoney(run().getPlayerPos() + Y_AXIS, COINS, 1.0f);
        // The wreck has to wait for this: the later sums take the full 100 coins as collected. A
        // failed ASSERT leaves just this helper, and the calling test goes on.
        ASSERT_TRUE(mGame->waitUntil([] { return run().getCollectedCoins() == COINS; }, 10.0f));
        wreckCar();
        ASSERT_TRUE(waitFor("BACK TO CAMP", RESULTS_WAIT));
    }

    /// Texts and buttons of a popup or of the results lie on the screen, and not on each other.
    void expectTidy(int rootTag, const std::string& picture)
    {
        struct sBox
        {
            std::string text;
            sGuiVec2 min, max;
        };
        // The picture is taken before anything is measured, and its size in pixels is the frame
        // that the boxes must stay in.
        const sPicture frame = mGame->look(picture);
        std::vector<sBox> boxes;
        for (const cWidget* widget : mGame->findWidgets(hudWidget(rootTag)))
            if (!mGame->textOf(*widget).empty() && widget->getScale() > 0.0f)
                boxes.push_back({std::string(mGame->textOf(*widget)), widget->convertToWorldSpace({}),
                                 widget->convertToWorldSpace(widget->getContentSize())});

        // A wrong tag or a popup that did not open would give an empty list, and the loops below
        // would then pass without checking anything.
        ASSERT_GE(boxes.size(), 2u) << picture;
        constexpr float SLACK = 4.0f; // pixels: a line is taller than its letters
        for (const sBox& a : boxes)
        {
            EXPECT_TRUE(a.min.x >= 0 && a.min.y >= 0 && a.max.x <= frame.width && a.max.y <= frame.height)
                << picture << ": " << a.text;
            // Comparing addresses takes each pair once and keeps a box from meeting itself. Two
            // boxes meet if they overlap by more than SLACK in both directions: heights 100 to 130
            // and 127 to 150 are fine, since 127 + 4 is above 130, but 100 to 130 and 120 to 150
            // meet, provided their widths overlap too.
            for (const sBox& b : boxes)
                EXPECT_FALSE(&a < &b && a.min.x + SLACK < b.max.x && b.min.x + SLACK < a.max.x &&
                             a.min.y + SLACK < b.max.y && b.min.y + SLACK < a.max.y)
                    << picture << ": " << a.text << " meets " << b.text;
        }
    }
};

TEST_F(Hud, ThePauseMenuHoldsTheRunAndItsSounds)
{
    const cAudioEngine& audio = *cSingleton<cAudioEngine>::mSingleton;
    // Read before the run starts, as the level that the sounds must come back to after the pause.
    const float volume = audio.getSoundSourceVolume();
    enterMission(0, 0);
    pressGas();
    mGame->wait(1.0f);

    // Two taps in a row stand for an impatient finger. The second must not close the menu again,
    // or HELP could not be tapped below.
    tapPause();
    tapPause();
    const vec3 place = run().getPlayerPos();
    mGame->lift(THUMB);
    ASSERT_TRUE(mGame->tapButton("HELP"));
    mGame->wait(0.5f);
    EXPECT_FALSE(mGame->shows("PAUSED"));
    // Half a second has passed with the help open, so an equal position shows that the run stands
    // still there as well as in the menu itself.
    EXPECT_EQ(run().getPlayerPos().z, place.z);
    EXPECT_EQ(audio.getSoundSourceVolume(), 0.0f);

    ASSERT_TRUE(mGame->tapButton("GOT IT"));
    EXPECT_EQ(audio.getSoundSourceVolume(), volume);
    // GOT IT has led straight back into the run, so the first Back pauses it and the second
    // resumes it. Press and release each get a frame of their own, so that the game sees two
    // separate events.
    for (const bool paused : {true, false})
    {
        mGame->key(eGuiKey::Back, true);
        mGame->frame();
        mGame->key(eGuiKey::Back, false);
        mGame->frame();
        EXPECT_EQ(run().isPaused(), paused);
    }

    mGame->tap(hudWidget(209));
    EXPECT_EQ(config().getInt("CameraMode", 1), 0);
}

TEST_F(Hud, AMissionsRowCountsDownAndItsEndIsAnnouncedOnce)
{
    enterMission(0, 0);
    mGame->frame();
    EXPECT_TRUE(mGame->shows("KILL 3 ZOMBIES"));
    pressGas();
    EXPECT_TRUE(waitFor("KILL 2 ZOMBIES", 5.0f));
    // One kill of three must not announce anything yet; the announcement has to wait for the last
    // one.
    EXPECT_FALSE(hudWidget(777));
    ASSERT_TRUE(mGame->waitUntil([] { return hudWidget(777); }, 5.0f));

    mGame->wait(1.0f);
    mGame->snapshot("mission_done");
    // Taking the banner away by hand makes a second one visible as a new widget. The wait after it
    // is expected to run its full two seconds in vain.
    hudWidget(777)->removeFromParent();
    EXPECT_FALSE(mGame->waitUntil([] { return hudWidget(777); }, 2.0f));
}

TEST_F(Hud, ThePedalsWorkWhileAnotherFingerRestsOnAGauge)
{
    userData().forceActiveMission(0, 0);
    map().mLevel = testLevel("bend");
    enter();
    // This finger stays down to the end of the test, so both pressing and lifting the pedal are
    // tried with it resting there.
    mGame->touch(1, mGame->middleOf(*mGame->findWidget<cFuelAmmoComponent>()->getChild(0)));
    pressGas();
    mGame->wait(1.5f);
    const float speed = ownCar().getSpeed();
    EXPECT_GT(speed, 5.0f);

    // The speed must drop although finger 1 is still on the screen: the pedal has to follow its
    // own finger, not the question whether anything is touched.
    mGame->lift(THUMB, gasPedal());
    mGame->wait(1.5f);
    EXPECT_LT(ownCar().getSpeed(), speed);
}

TEST_F(Hud, AFightGoesOnUnchangedAfterTheBackgroundAndALostContext)
{
    enterMission(0, 0);
    pressGas();
    ASSERT_TRUE(mGame->waitUntil([] { return run().getKillCount() == 2; }, 5.0f));
    mGame->lift(THUMB);
    auto* house = dynamic_cast<cActorDestroyable*>(run().getActorByUID(2));
    // The house is deformed before the context is lost, so the pictures also compare a shape that
    // came about during the run and is not in the level's files.
    ASSERT_TRUE(house->handleDeform(house->getPosition() + vec3{-2.0f, 3.0f, -2.0f}, {}, 3.0f, 3.0f, 4.0f, true));
    mGame->frame();
    mGame->leave();
    mGame->comeBack();
    mGame->wait(4.0f); // for banners to go
    // Coming back must find the run paused. Otherwise the scene would move between the two
    // pictures, and they could not be equal byte for byte.
    ASSERT_TRUE(run().isPaused());
    mGame->look();
    const sPicture before = mGame->look("before_loss");

    // One picture is drawn and dropped before each of the two that are compared, so both are taken
    // after the same steps.
    mGame->loseGraphicsContext();
    mGame->look();
    EXPECT_TRUE(mGame->look("after_loss").rgba == before.rgba);

    const vec3 place = run().getPlayerPos();
    ASSERT_TRUE(mGame->tapButton("RESUME"));
    pressGas();
    EXPECT_TRUE(mGame->waitUntil([&] { return run().getPlayerPos().z > place.z + 5.0f; }, 3.0f));
}

// --- coins ----------------------------------------------------------------------------------------------------------

TEST_F(Hud, TheBonusIsPaidOnceWheneverThePlayerLeaves)
{
    // The three stays fall before the count of the bonus, into it, and well after its start.
    for (const float stay : {0.0f, 3.7f, 7.0f})
    {
        SCOPED_TRACE(stay);
        playToResults();
        mGame->wait(stay);
        const int paid = userData().getCurrency() - COINS;
        // With no stay, paid is 0. At 3.7 seconds the count is under way, so paid may be 20, say,
        // and MAX COMBO must not show before it is the full 50.
        EXPECT_EQ(paid > 0, stay > 3.5f);
        EXPECT_EQ(paid == BONUS, mGame->shows("MAX COMBO"));

        ASSERT_TRUE(mGame->tapButton("BACK TO CAMP"));
        ASSERT_TRUE(waitForLoading());
        reboot(); // killed in the camp
        // Whatever was still uncounted must have been paid and saved on the way to the camp, so
        // all three stays end at 150.
        EXPECT_EQ(userData().getCurrency(), COINS + BONUS);
    }
}

TEST_F(Hud, WhoPutsThePhoneAwayWhileTheBonusIsCountedLosesNothing)
{
    playToResults();
    mGame->wait(3.7f);
    mGame->leave();
    mGame->comeBack();
    // There is no wait before this check: the whole bonus has to be in the balance as soon as the
    // game is back, though the screen may take up to two more seconds to show the end of the
    // count.
    EXPECT_EQ(userData().getCurrency(), COINS + BONUS);
    mGame->wait(2.0f);
    EXPECT_TRUE(mGame->shows("MAX COMBO"));
    mGame->snapshot("results_after_background");

    playToResults();
    // Here the game does not come back, so leaving is the last chance to pay the bonus and save
    // it.
    mGame->leave();
    reboot(); // the system has killed it there
    EXPECT_EQ(userData().getCurrency(), COINS + BONUS);
}

TEST_F(Hud, AVideoPaysOnceWhetherItEndsBeforeDuringOrAfterTheWorldsEnd)
{
    enum eEnd
    {
        OnTheResults,
        WhileLeaving,
        InTheCamp,
    };
    for (const eEnd end : {OnTheResults, WhileLeaving, InTheCamp})
    {
        SCOPED_TRACE(end);
        // Called at each of the three moments, it acts at the one that this pass is about. The
        // extra frame gives the game a chance to take the answer in.
        const auto endVideoAt = [&](eEnd now) {
            if (now != end)
                return;
            cPhone::set("answers", "thread");
            cPhone::answer();
            mGame->frame();
        };
        cPhone::set("ad-seconds", "0");
        playToResults();
        // This tap comes as soon as the results appear and must be ignored. The same tap a second
        // later is accepted.
        mGame->tapButton("GET COINS");
        EXPECT_TRUE(mGame->shows("GET COINS")) << "a finger from the fight takes no offer";
        mGame->wait(1.0f);
        // From here on the video's answer is kept back until endVideoAt() lets it go, which puts
        // its end at a chosen moment.
        cPhone::set("answers", "held");
        ASSERT_TRUE(mGame->tapButton("GET COINS"));
        // The offer goes away with the tap and not with the answer, so the same video cannot be
        // asked for twice while it is out.
        EXPECT_FALSE(mGame->shows("GET COINS"));

        endVideoAt(OnTheResults);
        // An octal escape takes at most three digits, so this is the character 1 followed by
        // "75.", the value of VIDEO.
        EXPECT_EQ(mGame->shows("YOU RECEIVED \00175."), end == OnTheResults);
        mGame->wait(0.5f);
        // The result is not checked, because the message is open here in just one of the three
        // passes.
        mGame->tapButton("OK");
        mGame->wait(0.5f);
        ASSERT_TRUE(mGame->tapButton("BACK TO CAMP"));
        endVideoAt(WhileLeaving);
        ASSERT_TRUE(waitForLoading());
        endVideoAt(InTheCamp);
        mGame->tapButton("OK");
        mGame->wait(0.5f);
        reboot();
        // 100 + 50 + 75 = 225 in each pass: the reward is neither lost with the results screen nor
        // paid a second time.
        EXPECT_EQ(userData().getCurrency(), COINS + BONUS + VIDEO);
    }
}

TEST_F(Hud, AVideoThatHasGoneMeanwhileIsExcusedAndPaysNothing)
{
    playToResults();
    mGame->wait(1.0f);
    // Set after the results have opened, so the offer is already on the screen when the videos run
    // out.
    cPhone::set("ads", "none");
    ASSERT_TRUE(mGame->tapButton("GET COINS"));
    EXPECT_TRUE(mGame->shows("VIDEO AD IS UNAVAILABLE"));
    mGame->wait(0.5f);
    mGame->snapshot("video_unavailable");

    ASSERT_TRUE(mGame->tapButton("OK"));
    mGame->wait(0.5f);
    ASSERT_TRUE(mGame->tapButton("BACK TO CAMP"));
    EXPECT_EQ(userData().getCurrency(), COINS + BONUS);
}

TEST_F(Hud, ThePowerUpChooserEndsSlowMotionWhateverIsTouched)
{
    // The last pair has no button: it stands for a touch beside the choices, on the gas pedal
    // under the chooser.
    constexpr std::pair<const char*, const char*> CHOICES[] = {
        {"ADD HP", "ADD HP ACTIVATED"}, {"POWERUP3", "POWERUP3 ACTIVATED"}, {nullptr, nullptr}};

    enterMission(0, 0);
    for (const auto& [button, answer] : CHOICES)
    {
        // The slow motion is far longer than the pass, so a time scale of 1 can only come from the
        // touch and not from its running out.
        run().bulletTimeStart(60.0f);
        run().showPowerupUI();
        mGame->snapshot("powerup_chooser");
        if (button)
            ASSERT_TRUE(mGame->tapButton(button));
        else
            mGame->tap(gasPedal());

        EXPECT_FALSE(mGame->shows("ACTIVATE POWERUP"));
        EXPECT_EQ(run().mTimeScale, 1.0f);
        EXPECT_EQ(mGame->shows(answer ? answer : "ACTIVATED"), answer != nullptr);
        // A tap on the gas would otherwise start the run, as it does in playToResults().
        EXPECT_FALSE(run().isPlaying()) << "no touch gets through to the pedals";
        if (answer)
            mGame->snapshot("powerup_chosen");
        mGame->wait(1.1f);
        EXPECT_FALSE(mGame->shows("ACTIVATED"));
    }
}

// --- looks ----------------------------------------------------------------------------------------------------------

TEST_F(Hud, EveryScreenFitsEveryPhone)
{
    constexpr int POPUP = 999, RESULTS = 25;
    // Three shapes from nearly square to very wide: 4:3, 16:9 and 20:9. The width alone names the
    // pictures, so it has to differ between them.
    for (const auto& [width, height] : {std::pair{800, 600}, {960, 540}, {1000, 450}})
    {
        const std::string shape = std::to_string(width) + "_";
        reboot(width, height, 0);
        enterMission(0, 0);
        userData().findNewMission();
        enter();
        pressGas();
        // The story picture is taken in mid-fight, with two kills done, and not from the untouched
        // start.
        ASSERT_TRUE(mGame->waitUntil([] { return run().getKillCount() == 2; }, 5.0f));
        mGame->lift(THUMB);
        mGame->snapshot(shape + "story");
        tapPause();
        expectTidy(POPUP, shape + "pause");
        mGame->tapButton("HELP");
        expectTidy(POPUP, shape + "help");

        playToResults();
        mGame->wait(3.0f);
        expectTidy(RESULTS, shape + "results");

        userData().unlockKillemallMap(0);
        enter("killemall");
        pressGas();
        ASSERT_TRUE(mGame->waitUntil([] { return run().getKillCount() == 5; }, 8.0f));
        mGame->snapshot(shape + "killemall");
        ASSERT_TRUE(waitFor("WELL DONE", 8.0f));
        mGame->lift(THUMB);
        expectTidy(RESULTS, shape + "killemall_results");

        enter("survival");
        mGame->wait(4.0f);
        mGame->snapshot(shape + "survival");
        wreckCar();
        // No text is awaited here, so the fixed time must cover both the way to the results and
        // their build-up.
        mGame->wait(RESULTS_WAIT + 4.5f);
        expectTidy(RESULTS, shape + "survival_results");

        for (const auto& [name, mapIndex, mission] : {std::tuple{"convoy", 2, 10}, {"defence", 4, 0}})
        {
            enterMission(mapIndex, mission);
            mGame->wait(4.0f);
            mGame->snapshot(shape + name);
        }
    }
}

} // namespace
