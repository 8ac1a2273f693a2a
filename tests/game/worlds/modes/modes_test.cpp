/*
 * Plays the game modes as a player would, by touches, buttons and waits, and checks what the
 * screen, the running world and the user data say. A test first prepares the user data or the map,
 * because enter() and enterMission() start the run from them; a touch then sets it going. Results
 * are awaited by their text, and what has to outlast the run is read again after reboot(). Where
 * timing matters, a wait that must fail just before the moment and a short one that must succeed
 * after it pin the event down.
 */
#include "game/actors/pickups/cActorAmmoCrate.h"
#include "game/actors/pickups/cActorHpCrate.h"
#include "game/actors/pickups/cActorWeaponPickup.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/level/objects/cActorBaseGate.h"
#include "game/level/objects/cActorDestroyableContainer.h"
#include "game/worlds/modes/cGameWorldBaseDefense.h"
#include "game/worlds/modes/cGameWorldBlitz.h"
#include "game/worlds/modes/cGameWorldConvoy.h"
#include "game/worlds/modes/cGameWorldFreeRoam.h"
#include "game/worlds/modes/cGameWorldKillemall.h"
#include "game/worlds/modes/cGameWorldStoryMode.h"
#include "game/worlds/modes/cGameWorldSurvival.h"
#include "tests/support/ModeFixture.h"

namespace
{

constexpr float LONG_FRAMES = 0.1f; // seconds, for waiting out minutes

class Modes : public ModeFixture
{
protected:
    // Since typeid looks through the reference at the object itself, this gives the exact class of
    // the running world. A mode derived from the expected one would not compare equal.
    static const std::type_info& getMode()
    {
        const cGameWorldZoduzoruzi& world = run();
        return typeid(world);
    }
    // Setting the last unlocked map to the number of maps puts it one past the highest index,
    // which is the state after the story. The map to play is chosen separately, so a test can
    // visit an earlier one.
    static void finishStory(int mapIndex = 0)
    {
        userData().setLastUnlockedMap(gameData().getNumMaps());
        userData().setCurrentMap(mapIndex);
    }
    // Goes through remove(), which counts as a kill for the player, as the record and combo tests
    // rely on. Zombies that arrive later are not affected.
    static void killAll()
    {
        for (cActorZombie* zombie : everyone<cActorZombie>())
            zombie->remove();
    }
};

TEST_F(Modes, TheParameterAndTheStoryChooseTheModeAndTheWayBack)
{
    struct sCase
    {
        const char* parameter;
        int map, mission; // no mission: after the story
        const std::type_info& world;
        const char* back;
    };
    // The second and third cases share map 2 and mission 10, so only the parameter can turn the
    // convoy into a kill-all race. In the same way, map 4 with mission 0 is a survival arena or a
    // base defence. Without a parameter, the map and the state of the story decide.
    const sCase cases[] = {
        {"", 0, 0, typeid(cGameWorldStoryMode), "base"},
        {"", 2, 10, typeid(cGameWorldConvoy), "base"},
        {"killemall", 2, 10, typeid(cGameWorldKillemall), "killemallbase"},
        {"survival", 4, 0, typeid(cGameWorldSurvival), "survivalbase"},
        {"", 4, 0, typeid(cGameWorldBaseDefense), "base"},
        {"", 7, sMission::NONE, typeid(cGameWorldBaseDefense), "base"},
        {"", 1, sMission::NONE, typeid(cGameWorldFreeRoam), "base"},
    };
    for (const sCase& each : cases)
    {
        SCOPED_TRACE(each.world.name());
        if (each.mission == sMission::NONE)
            finishStory(each.map);
        else
            userData().forceActiveMission(each.map, each.mission);
        userData().nextDay();
        enter(each.parameter);
        EXPECT_EQ(getMode(), each.world);

        tapPause();
        ASSERT_TRUE(mGame->tapButton("TO CAMP"));
        ASSERT_TRUE(waitForLoading());
        EXPECT_EQ(mGame->getState(), each.back);
        EXPECT_EQ(state().getWorld(), nullptr);
    }
}

TEST_F(Modes, AnEditorsLevelIsPlayedOnceWithoutAnyMode)
{
    // An active story mission and the survival parameter are both set up on purpose: the editor's
    // flag has to win over them and give the plain world without a mode.
    userData().forceActiveMission(0, 0);
    userData().nextDay();
    config().setInt("PlayFromEditor", 1);
    enter("survival");
    EXPECT_EQ(getMode(), typeid(cGameWorldZoduzoruzi));
    EXPECT_EQ(everyone<cActorZombie>().size(), 3u);

    pressGas();
    ASSERT_TRUE(mGame->waitUntil([] { return run().getKillCount() == 1; }, 5.0f));
    mGame->snapshot("editor_level");
    mGame->lift(THUMB);
    tapPause();
    ASSERT_TRUE(mGame->tapButton("TO CAMP"));
    ASSERT_TRUE(waitForLoading());
    EXPECT_EQ(mGame->getState(), "base") << "this application has no editor to go back to";

    // Nothing here clears PlayFromEditor, so the first run must have used it up. More than three
    // zombies show that another level than the editor's was loaded.
    enter();
    EXPECT_EQ(getMode(), typeid(cGameWorldStoryMode));
    EXPECT_GT(everyone<cActorZombie>().size(), 3u);
}

// --- story ----------------------------------------------------------------------------------------------------------

TEST_F(Modes, AStoryDayLastsAsLongAsTheFuel)
{
    // A tenfold loss of fuel lets a whole day pass within seconds. It must be set before the run
    // is entered.
    map().mFuelLossMul = 10.0f;
    enterMission(0, 0);
    // Kept from before the first touch, so that both the standstill and the loss while idling are
    // measured against the same full amount.
    const float tank = ownCar().getFuel();
    mGame->wait(1.0f);
    EXPECT_EQ(ownCar().getFuel(), tank) << "the day begins with the first touch";

    mGame->tap(gasPedal());
    mGame->wait(1.0f);
    EXPECT_NEAR(tank - ownCar().getFuel(), 2.0f, 0.4f) << "idling";

    pressGas();
    // After five seconds of gas the day must still go on, and within another 1.5 the fuel must be
    // gone. Together the two checks keep the length of the day between 5 and 6.5 seconds from the
    // moment the pedal is held.
    mGame->wait(5.0f);
    EXPECT_TRUE(run().isPlaying());
    ASSERT_TRUE(waitFor("OUT OF FUEL", 1.5f));
    ASSERT_TRUE(waitFor("COMPLETE", RESULTS_WAIT));
    EXPECT_GE(run().getKillCount(), 3);

    reboot();
    EXPECT_TRUE(userData().isMissionActiveWithZeroCounter(0));
    EXPECT_GT(userData().getCurrency(), 0);
}

TEST_F(Modes, TheNavigationHintStopsTheCarOnceFromTheSecondDayOn)
{
    // The mission is fixed first, and then only the day moves on, so the hint depends on the day
    // and not on progress in the story.
    userData().forceActiveMission(0, 0);
    while (userData().getCurrentDay() < 2)
        userData().nextDay();
    enter();
    pressGas();
    ASSERT_TRUE(waitFor("NAVIGATION HINT", 5.5f));
    mGame->lift(THUMB);
    EXPECT_GT(mGame->middleOf(*mGame->findButton("GOT IT")).y, 540.0f) << "it is to be read first";

    mGame->wait(2.6f);
    mGame->snapshot("hint");
    mGame->tapButton("GOT IT");
    mGame->wait(0.5f);
    // The thumb was lifted before the hint was closed, so the low speed shows that the car really
    // was stopped and does not race on when the pause ends.
    EXPECT_FALSE(run().isPaused());
    EXPECT_LT(ownCar().getSpeed(), 3.0f);

    // The second run gets the same 5.5 seconds under the same gas, which was enough for the hint
    // to appear the first time. Its absence therefore means that it has been remembered as seen.
    enter();
    pressGas();
    EXPECT_FALSE(waitFor("NAVIGATION HINT", 5.5f));
}

TEST_F(Modes, TheRadioTellsOnceThatTheListIsDoneButNotWhenTheChapterIs)
{
    constexpr char NEWS[] = "THAT'S THE LIST DONE";
    // Runs a mission and finishes it by zeroing its counter, without playing it. The news must be
    // missing for a second before that, so a later sighting can only come from the counter.
    const auto isToldAfter = [&](int mission) {
        enterMission(0, mission);
        mGame->tap(gasPedal());
        EXPECT_FALSE(waitFor(NEWS, 1.0f));
        userData().setMissionCounter(mission, 0);
        return waitFor(NEWS, 1.0f);
    };
    EXPECT_TRUE(isToldAfter(0));
    // Eight seconds on, the news must have left the screen. Mission 3 then takes the same path,
    // but there the lambda has to return false.
    mGame->wait(8.0f);
    EXPECT_FALSE(mGame->shows(NEWS));
    EXPECT_FALSE(isToldAfter(3)) << "the script is about to end the run";
}

// --- free roam ------------------------------------------------------------------------------------------------------

TEST_F(Modes, FreeRoamRemembersTheMostKills)
{
    // The first run is wrecked at once to leave a low count on record. Only the second can then be
    // a new best, because a first result has nothing to be compared with.
    finishStory();
    enter();
    mGame->tap(gasPedal());
    wreckCar();
    ASSERT_TRUE(waitFor("BACK TO CAMP", RESULTS_WAIT));
    EXPECT_FALSE(mGame->shows("NEW BEST!")) << "there was nothing to beat";

    enter();
    // The car keeps driving until it is under water, running over zombies on the way. That gives
    // the run its kills as well as its end.
    pressGas();
    ASSERT_TRUE(mGame->waitUntil([] { return ownCar().isUnderWater(); }, 20.0f));
    mGame->lift(THUMB);
    ASSERT_TRUE(waitFor("OUT OF OXYGEN", 10.0f));
    ASSERT_TRUE(waitFor("NEW BEST!", RESULTS_WAIT));
    const int kills = run().getKillCount();
    EXPECT_GE(kills, 6);
    mGame->wait(3.0f);
    mGame->snapshot("freeroam_results");

    reboot();
    EXPECT_EQ(userData().getFreeroamKillCount(0), kills);
}

TEST_F(Modes, ARecordCountsHoweverThePlayerLeaves)
{
    constexpr const char* PUT_AWAY = nullptr; // the phone
    // Leaves the run in the given way and reboots, so that the caller sees only what was kept. The
    // null pointer marks the way without a button. A failed ASSERT in here returns from the lambda
    // alone, and the caller goes on to its own check.
    const auto leaveBy = [&](const char* way) {
        if (way == PUT_AWAY)
        {
            mGame->leave();
            mGame->comeBack();
        }
        else
        {
            tapPause();
            ASSERT_TRUE(mGame->tapButton(way));
        }
        reboot();
    };

    finishStory();
    int kills = 0;
    for (const char* way : {"TO CAMP", PUT_AWAY})
    {
        enter();
        mGame->tap(gasPedal());
        // Each way has to beat the one before it, with one kill and then two. An equal count could
        // be left over from the earlier pass and would prove nothing.
        kills++;
        for (int i = 0; i < kills; i++)
            static_cast<cActorZombie*>(run().spawnActorByTemplate("zombie_basic", {0.0f, 0.0f, -80.0f}))->remove();
        mGame->frame();
        leaveBy(way);
        EXPECT_EQ(userData().getFreeroamKillCount(0), kills);
    }

    int score = 0;
    for (const char* way : {"TO CAMP", "RESTART", PUT_AWAY})
    {
        enter("survival");
        // The sum grows inside the call, so the passes drop 35, 70 and 105. Waiting for the number
        // on the screen makes sure the money was collected before the run is left.
        run().dropMoney(run().getPlayerPos() + Y_AXIS, score += 35, 1.0f);
        ASSERT_TRUE(waitFor(std::to_string(score), 6.0f));
        leaveBy(way);
        EXPECT_GE(userData().getSurvivalBestScore(0), score);
    }
}

TEST_F(Modes, InFreeRoamTheDeadReturnToTheirPlaceAgainAndAgain)
{
    finishStory(3);
    enter();
    mGame->tap(gasPedal());
    mGame->setFrameTime(LONG_FRAMES);
    // Looks a zombie up by its home and not by where it stands, so one that has wandered off is
    // still found. It is asked again each time because the zombie that returns need not be the
    // same object.
    const auto findFirstInRow = []() -> cActorZombie* {
        for (cActorZombie* zombie : everyone<cActorZombie>())
            if (length(flat(zombie->getHomePosition()) - vec3{0, 0, -88}) < 1.0f)
                return zombie;
        return nullptr;
    };
    // The car stands among zombies for about 250 seconds, and a wreck would end the run before the
    // second return.
    ownCar().makeInvulnerable();
    mGame->wait(1.0f);
    ASSERT_TRUE(findFirstInRow());
    const vec3 place = findFirstInRow()->getPosition();
    const int health = findFirstInRow()->getHealth(), damage = findFirstInRow()->getAttackDamage();

    // Absent after 119 seconds and back by 124. The second round compares with the values of the
    // very first zombie, so health or damage that grew with each return would show up there.
    for (int round = 0; round < 2; round++)
    {
        findFirstInRow()->remove();
        mGame->wait(119.0f);
        EXPECT_FALSE(findFirstInRow());
        mGame->wait(5.0f);
        ASSERT_TRUE(findFirstInRow());
        EXPECT_NEAR(findFirstInRow()->getPosition().y, place.y, 0.05f);
        EXPECT_EQ(findFirstInRow()->getHealth(), health);
        EXPECT_EQ(findFirstInRow()->getAttackDamage(), damage);
    }
}

TEST_F(Modes, InFreeRoamAnAmmunitionCrateComesBack)
{
    finishStory();
    userData().unlockWeapon(eWeaponID::MachineGun);
    userData().setCurrentWeapon(eVehicleID::Buggy, eWeaponID::MachineGun);
    enter();
    ownCar().makeInvulnerable();
    // Emptied first, so that any ammunition found later must come from the crate. The car is then
    // put where driving straight ahead meets it.
    ownCar().dropAmmo();
    ownCar().setMatrix({6.0f, 1.0f, -30.0f}, {});
    const weak_ptr<cActorAmmoCrate> crate = everyone<cActorAmmoCrate>().at(0);

    pressGas();
    ASSERT_TRUE(mGame->waitUntil([&] { return crate->isHidden(); }, 5.0f));
    mGame->lift(THUMB);
    EXPECT_GT(ownCar().getAmmo(), 0);

    mGame->setFrameTime(LONG_FRAMES);
    // The crate is held weakly, so it is tested before it is used; one that no longer exists
    // counts as not back. It has to reappear between 119 and 121 seconds after it was taken.
    const auto isBack = [&] { return crate && !crate->isHidden(); };
    EXPECT_FALSE(mGame->waitUntil(isBack, 119.0f));
    EXPECT_TRUE(mGame->waitUntil(isBack, 2.0f));
    EXPECT_TRUE(crate->getFloats());
}

// --- arenas ---------------------------------------------------------------------------------------------------------

TEST_F(Modes, InAnArenaTheCarTakesTheWeaponThatItRunsOverButATankOnlyReloads)
{
    struct sCase
    {
        const char *mode, *pickup;
        eWeaponType::Enum type;
        int vehicle, weapon;
    };
    // The tank meets a shotgun crate and a rocket launcher but must keep its turret both times,
    // while the buggy ends up with the weapon of the pickup.
    constexpr sCase CASES[] = {
        {"killemall", "weaponCrate", eWeaponType::MachineGun, eVehicleID::Buggy, eWeaponID::MachineGun},
        {"killemall", "weaponCrate", eWeaponType::Shotgun, eVehicleID::Buggy, eWeaponID::Shotgun},
        {"killemall", "weaponCrate", eWeaponType::Shotgun, eVehicleID::Tank, eWeaponID::TankTurret},
        {"survival", "weaponCrate", eWeaponType::Electric, eVehicleID::Buggy, eWeaponID::Electric},
        {"survival", "survivalWeapon", eWeaponType::RocketLauncher, eVehicleID::Buggy, eWeaponID::RocketLauncher},
        {"survival", "survivalWeapon", eWeaponType::RocketLauncher, eVehicleID::Tank, eWeaponID::TankTurret},
    };
    userData().unlockKillemallMap(0);
    userData().unlockVehicle(eVehicleID::Tank);
    // The rocket launcher is not among these, yet its survival pickup has to hand it over all the
    // same.
    for (const auto weapon : {eWeaponID::MachineGun, eWeaponID::Shotgun, eWeaponID::Electric})
        userData().setKillemallWeaponUnlocked(weapon, true);

    for (const sCase& each : CASES)
    {
        // Mode and weapon together differ in all six cases, so no snapshot takes the name of
        // another. The weapon alone would not do, as the tank's turret appears in both modes.
        const std::string name = std::string(each.mode) + "_weapon_" + std::to_string(each.weapon);
        SCOPED_TRACE(name);
        userData().setKillemallVehicle(each.vehicle);
        userData().setSurvivalVehicle(each.vehicle);
        enter(each.mode);
        ownCar().dropAmmo();
        auto* pickup = static_cast<cActorWeaponPickup*>(run().spawnActorByTemplate(each.pickup, {0.0f, 1.0f, -93.0f}));
        pickup->setWeaponType(each.type);
        // The pickup starts as a ghost, so the gas is held back until it is solid. The ammunition
        // was dropped before, which makes any count above zero the sign that the pickup was taken.
        ASSERT_TRUE(mGame->waitUntil([&] { return !pickup->isGhost(); }, 3.5f));

        pressGas();
        ASSERT_TRUE(mGame->waitUntil([] { return ownCar().getAmmo() > 0; }, 3.0f));
        EXPECT_EQ(ownCar().getWeaponID(), each.weapon);
        EXPECT_GT(ownCar().getAmmoNormalized(), 0.9f);
        mGame->lift(THUMB);
        mGame->wait(0.3f);
        mGame->snapshot(name);
    }
}

// --- kill-all -------------------------------------------------------------------------------------------------------

TEST_F(Modes, AKillAllRaceEarnsStarsAndOpensTheNextMap)
{
    userData().unlockKillemallMap(0);
    enter("killemall");
    EXPECT_TRUE(mGame->shows("KILL#FF6C47 6 "));
    pressGas();
    mGame->wait(2.0f);
    // Damage of this size must not end a race: the car still has to reach WELL DONE afterwards.
    ownCar().addDamage(2000, {}, nullptr, 0);
    ASSERT_TRUE(waitFor("WELL DONE", 15.0f));
    mGame->lift(THUMB);
    EXPECT_TRUE(mGame->shows("NEW BEST"));
    EXPECT_EQ(userData().getCurrency(), 0);

    ASSERT_TRUE(mGame->tapButton("NEXT"));
    ASSERT_TRUE(waitForLoading());
    EXPECT_EQ(userData().getKillemallMap(), 1);
    pressGas();
    // Two kills and some time on the clock give the restart something to clear. Without them, the
    // checks for zero would also pass if nothing were reset.
    ASSERT_TRUE(mGame->waitUntil([] { return run().getKillCount() == 2; }, 5.0f));
    mGame->lift(THUMB);
    tapPause();
    ASSERT_TRUE(mGame->tapButton("RESTART"));
    EXPECT_EQ(run().getKillCount(), 0);
    EXPECT_TRUE(mGame->shows("00:00.000"));

    pressGas();
    ASSERT_TRUE(waitFor("WELL DONE", 15.0f));
    mGame->tapButton("NEXT");
    EXPECT_FALSE(mGame->findWidget<cLoadingWindow>()) << "this was the last map";

    reboot();
    // Both maps are read after the reboot: the first was won before the restart and the second
    // after it. The tolerance accepts times from 3 to 9 seconds.
    for (const int id : {0, 1})
    {
        EXPECT_EQ(userData().getKillemallStars(id), 3);
        EXPECT_NEAR(userData().getKillemallBestTime(id), 6.0f, 3.0f);
    }
}

TEST_F(Modes, ASlowKillAllRaceLosesItsStarsOneByOne)
{
    // Short limits replace those of the map before it is entered, slowest first, so that all three
    // stars can be lost within a few seconds.
    const_cast<sKillemallMapData*>(gameData().getKillemallMapByID(0))->times = {3.0f, 2.0f, 1.0f};
    userData().unlockKillemallMap(0);
    enter("killemall");
    mGame->tap(gasPedal());
    // A pass lasts one second and looks in the middle of it, away from the limits themselves. At
    // 0.5 seconds the time to beat is 1 second, at 1.5 it is 2, at 2.5 it is 3, and at 3.5 there
    // is none left.
    for (const char* toBeat : {"00:01.000", "00:02.000", "00:03.000", "--:--"})
    {
        mGame->wait(0.5f);
        EXPECT_TRUE(mGame->shows(toBeat)) << toBeat;
        mGame->wait(0.5f);
    }

    // Finishing without a star is still WELL DONE, but it sets no best and leaves the next map
    // locked.
    pressGas();
    ASSERT_TRUE(waitFor("WELL DONE", 15.0f));
    EXPECT_FALSE(mGame->shows("NEW BEST"));
    EXPECT_FALSE(userData().isKillemallMapUnlocked(1));
}

TEST_F(Modes, AnArrowLeadsToTheLastZombiesWhileNoneIsInView)
{
    userData().unlockKillemallMap(0);
    enter("killemall");
    // Takes any sprite in the view port for the arrow. The check that none is there at first is
    // what makes this enough.
    const auto findArrow = [&] {
        return mGame->findWidget<cSprite>([](const cSprite&) { return true; }, run().mView.getViewPort());
    };
    mGame->tap(gasPedal());
    mGame->wait(1.0f);
    EXPECT_FALSE(findArrow());

    ownCar().setMatrix({0.0f, 1.0f, 30.0f}, {});
    mGame->wait(4.0f);
    ASSERT_TRUE(findArrow());
    // The sine ignores full turns. Below -0.9 the arrow lies within about 26 degrees of pointing
    // straight down.
    EXPECT_LT(std::sin(-findArrow()->getRotation()), -0.9f) << "they are behind the car";
}

// --- survival -------------------------------------------------------------------------------------------------------

TEST_F(Modes, SurvivalEndsInAWreckAndCanBeBegunAnew)
{
    enter("survival");
    ASSERT_TRUE(waitFor("WAVE 1", 3.5f));
    EXPECT_TRUE(mGame->shows("SUPPLY DROP"));
    // The dropped money is the whole score of this run. It gives the first wreck a best of 35,
    // which the second run, collecting nothing, cannot beat.
    run().dropMoney(run().getPlayerPos() + Y_AXIS, 35, 1.0f);
    EXPECT_TRUE(waitFor("35", 6.0f));

    wreckCar();
    ASSERT_TRUE(waitFor("WAVES COMPLETED:", RESULTS_WAIT));
    EXPECT_TRUE(mGame->shows("NEW BEST"));
    ASSERT_TRUE(mGame->tapButton("RESTART"));
    EXPECT_TRUE(mGame->shows("BEST SCORE: 35"));
    ASSERT_TRUE(waitFor("WAVE 1", 3.5f));
    wreckCar();
    ASSERT_TRUE(waitFor("WAVES COMPLETED:", RESULTS_WAIT));
    EXPECT_FALSE(mGame->shows("NEW BEST"));
    mGame->key(eGuiKey::Back, true);
    mGame->frame();
    ASSERT_TRUE(waitForLoading());
    EXPECT_EQ(mGame->getState(), "survivalbase");

    reboot();
    EXPECT_EQ(userData().getSurvivalBestScore(0), 35);
    EXPECT_EQ(userData().getSurvivalBestWave(0), 1);
    // In survival, money counts as score and not as currency, so the player's purse stays empty.
    EXPECT_EQ(userData().getCurrency(), 0);
}

TEST_F(Modes, ALookIntoAnArenaIsNoRecord)
{
    enter("survival");
    tapPause();
    ASSERT_TRUE(mGame->tapButton("TO CAMP"));
    // A score of -1 means that there is no record at all, which is not the same as a record of
    // zero.
    EXPECT_EQ(userData().getSurvivalBestScore(0), -1);
}

TEST_F(Modes, WavesKeepTheirScheduleAndRepeatFromTheMark)
{
    enter("survival");
    ownCar().makeInvulnerable();
    mGame->setFrameTime(LONG_FRAMES);

    // Each count is checked a second before its wave and a second after. The first wave is due at
    // 3, so the looks come at 2 and 4; for the next, 20 - 1 - 1 = 18 seconds are waited, as one
    // has already passed. After 2, 3 and 4 zombies, the counts go back to 3 and 4.
    constexpr std::pair<float, size_t> WAVES[] = {{3, 2}, {20, 3}, {25, 4}, {30, 3}, {30, 4}}; // wait, zombies
    float waited = 0.0f;
    for (const auto& [wait, zombies] : WAVES)
    {
        killAll();
        mGame->wait(wait - waited - 1.0f);
        EXPECT_EQ(everyone<cActorZombie>().size(), 0u);
        mGame->wait(2.0f);
        waited = 1.0f;
        EXPECT_EQ(everyone<cActorZombie>().size(), zombies);
    }
}

TEST_F(Modes, AWaveWaitsUntilItHasRoom)
{
    enter("survival");
    ownCar().makeInvulnerable();
    // Every spawn adds an actor, so the growing count gives each zombie a place of its own along
    // the line.
    while (everyone<cActorZombie>().size() < 99)
        run().spawnActorByTemplate("zombie_basic", {40.0f, 0.0f, -100.0f + float(run().mActors.size())});
    mGame->setFrameTime(LONG_FRAMES);
    EXPECT_FALSE(waitFor("WAVE 1", 4.0f));
    EXPECT_TRUE(mGame->shows("WAITING..."));

    // The first wave brings two zombies, as the test of the schedule shows. With 99 there is no
    // room for them, but 98 + 2 = 100 fits.
    everyone<cActorZombie>().back()->remove();
    EXPECT_TRUE(waitFor("WAVE 1", 1.0f));
}

TEST_F(Modes, LateWavesStrikeHarderAndBringNoRepairs)
{
    // One wave that repeats makes the zombies comparable, so any difference between two waves
    // comes from the number of the wave. The path has to be in place before the run is entered.
    const_cast<sSurvivalMapData*>(gameData().getSurvivalMapByID(0))->waves = "levels/test/one_wave.json";
    enter("survival");
    ownCar().makeInvulnerable();
    killAll();

    std::map<int, int> blow, worth; // by wave
    std::map<int, bool> repairs;
    for (int wave = 1; wave <= 31; wave++)
    {
        mGame->setFrameTime(1.0f); // the waves' clock takes all of it, the physics only a tenth
        ASSERT_TRUE(waitFor("WAVE " + std::to_string(wave), 32.0f));
        mGame->setFrameTime(LONG_FRAMES);
        mGame->wait(0.3f);

        // The first zombie found must belong to this wave, which is why the level's own were
        // killed before the loop and each wave is killed at the end of its pass.
        const cActorZombie* zombie = everyone<cActorZombie>().at(0);
        blow[wave] = zombie->getAttackDamage();
        worth[wave] = zombie->getCoinsWorth();
        repairs[wave] = !everyone<cActorHpCrate>().empty();
        killAll();
        // Crates left lying would make the next wave look as if it had brought repairs too.
        for (cActorHpCrate* crate : everyone<cActorHpCrate>())
            run().releaseActor(crate);
    }
    // Blows are unchanged up to wave 14 and half as strong again by wave 24, so 10 would become
    // 15. The worth of a zombie stops growing by wave 20, and repairs stop after wave 30.
    EXPECT_EQ(blow[14], blow[1]);
    EXPECT_NEAR(blow[24], 1.5f * blow[1], 1.0f);
    EXPECT_NEAR(worth[20], 7.0f / 4.0f * worth[10], 2.0f);
    EXPECT_EQ(worth[31], worth[20]);
    EXPECT_TRUE(repairs[30]);
    EXPECT_FALSE(repairs[31]);
}

TEST_F(Modes, AComboOfMoreThanTenDropsABoxOfScore)
{
    enter("survival");
    ownCar().makeInvulnerable();
    ASSERT_TRUE(waitFor("WAVE 1", 3.5f));
    const auto killFarAway = [&](int count) { // their own score stays out of reach
        for (int i = 0; i < count; i++)
            static_cast<cActorZombie*>(run().spawnActorByTemplate("zombie_basic", {60.0f, 0.0f, float(i)}))->remove();
    };

    // Ten kills are the most that must earn nothing, and eleven the fewest that must earn the box.
    killFarAway(10);
    EXPECT_FALSE(waitFor("COMBO REWARD", 3.0f));
    killFarAway(11);
    ASSERT_TRUE(waitFor("COMBO REWARD", 3.0f));
    mGame->wait(1.7f);
    mGame->snapshot("combo_reward");
    mGame->wait(1.5f);

    ASSERT_EQ(everyone<cActorDestroyableContainer>().size(), 1u);
    cActorDestroyableContainer* box = everyone<cActorDestroyableContainer>()[0];
    EXPECT_LT(box->getPosition().y, 3.0f) << "it has landed";
    EXPECT_LT(length(box->getPosition() - run().getPlayerPos()), 18.0f);
    run().addDamage(box, nullptr, 1000, {});
    mGame->wait(0.7f);
    mGame->snapshot("combo_reward_broken");
    // The number on the screen is the total score, so 38 also confirms that nothing was picked up
    // from the zombies killed far away.
    EXPECT_TRUE(waitFor("38", 6.0f)) << "32 inside, and the 6 of any small box";
}

// --- convoy ---------------------------------------------------------------------------------------------------------

TEST_F(Modes, AConvoyThatGetsThroughPaysItsReward)
{
    enterMission(2, 10);
    mGame->wait(2.0f);
    // Vehicle 1 drives at the head of the convoy, so its place tells whether the convoy has set
    // off. There is no gas to hold here: a single tap starts the drive.
    const vec3 start = run().getPlayerVehicle(1)->GetPosition();
    EXPECT_NEAR(start.z, -100.0f, 0.5f) << "it waits for the first touch";

    mGame->tap(sGuiVec2{100.0f, 300.0f});
    ASSERT_TRUE(waitFor("MISSION COMPLETE", 20.0f));
    ASSERT_TRUE(waitFor("BACK TO CAMP", RESULTS_WAIT));
    EXPECT_FALSE(mGame->shows("MISSION FAILED"));

    reboot();
    EXPECT_TRUE(userData().isMissionActiveWithZeroCounter(10));
    EXPECT_EQ(userData().getCurrency(), 500);
}

TEST_F(Modes, AConvoySharesOneHealthThatGrowsWithItsLevel)
{
    userData().forceActiveMission(2, 10);
    userData().setConvoyUpgradeLevel(2);
    map().mLevel = testLevel("bend");
    enter();
    mGame->tap(sGuiVec2{100.0f, 300.0f});
    // The damage is split between two vehicles to show that they draw on one health. After 1092
    // the run goes on and one more point ends it, so at upgrade level 2 the convoy has 1093.
    run().getPlayerVehicle(2)->addDamage(1092, {}, nullptr, 0);
    mGame->wait(0.2f);
    EXPECT_TRUE(run().isPlaying());

    ownCar().addDamage(1, {}, nullptr, 0);
    ASSERT_TRUE(waitFor("MISSION FAILED", RESULTS_WAIT));
    reboot();
    EXPECT_EQ(config().getInt("ConvoyDestroyed", 0), 1);
    // A lost convoy leaves the mission's counter at 1, so the mission is still to be done.
    EXPECT_EQ(userData().getMissionCounter(10), 1);
}

TEST_F(Modes, AConvoyTakesABendInFormationAtAnyFrameRate)
{
    for (const float rate : {30.0f, 120.0f})
    {
        SCOPED_TRACE(rate);
        mGame->setFrameTime(1.0f / rate);
        userData().forceActiveMission(2, 10);
        map().mLevel = testLevel("bend");
        enter();
        const auto place = [](int index) { return run().getPlayerVehicle(index)->GetPosition(); };
        // The order on the road is 1, 0, 2. The gaps are taken while the convoy still stands, and
        // the moving vehicles must keep them to within 2.5.
        const float gaps[] = {length(place(1) - place(0)), length(place(0) - place(2))};

        mGame->tap(sGuiVec2{100.0f, 300.0f});
        mGame->wait(8.0f);
        // Runs until the leader is past the bend. The limit of 40 seconds turns a convoy that gets
        // stuck into a failure instead of an endless loop.
        for (int second = 0; place(1).x < 50.0f; second++)
        {
            ASSERT_LT(second, 40);
            const vec3 before = place(1);
            mGame->wait(1.0f);
            EXPECT_NEAR(length(place(1) - before), 4.0f, 1.0f);
            EXPECT_NEAR(length(place(1) - place(0)), gaps[0], 2.5f);
            EXPECT_NEAR(length(place(0) - place(2)), gaps[1], 2.5f);
        }
        EXPECT_NEAR(place(1).z, 0.0f, 4.0f);
        EXPECT_TRUE(run().isPlaying());
    }
}

TEST_F(Modes, AConvoyThatIsLostCanFormUpAgain)
{
    enterMission(2, 10);
    mGame->tap(sGuiVec2{100.0f, 300.0f});
    mGame->wait(3.0f);
    wreckCar();
    ASSERT_TRUE(waitFor("MISSION FAILED", RESULTS_WAIT));

    run().restart();
    // The restart must replace the wrecked convoy and not add to it, so exactly three vehicles may
    // exist. The new run waits for its own first tap.
    EXPECT_EQ(everyone<cActorVehicle>().size(), 3u);
    mGame->tap(sGuiVec2{100.0f, 300.0f});
    EXPECT_TRUE(waitFor("MISSION COMPLETE", 20.0f));
}

// --- base defence ---------------------------------------------------------------------------------------------------

TEST_F(Modes, AGateThatOutlastsTheCountdownWinsTheDay)
{
    enterMission(4, 0);
    mGame->tap(gasPedal());
    // With the attackers gone, the gate holds, and only the countdown can end the run. It must do
    // so between 119 and 121 seconds.
    killAll();
    mGame->setFrameTime(LONG_FRAMES);
    EXPECT_FALSE(waitFor("MISSION COMPLETE", 119.0f));
    ASSERT_TRUE(waitFor("MISSION COMPLETE", 2.0f));
    ASSERT_TRUE(waitFor("BACK TO CAMP", RESULTS_WAIT));

    reboot();
    EXPECT_TRUE(userData().isMissionActiveWithZeroCounter(0));
}

TEST_F(Modes, AGateThatNobodyDefendsFalls)
{
    enterMission(7, 0);
    mGame->tap(gasPedal());
    mGame->setFrameTime(LONG_FRAMES);
    // The zombies are left alive and the car stays idle. As the car is alive at the end, the loss
    // can only come from the gate.
    ASSERT_TRUE(waitFor("BACK TO CAMP", 120.0f));
    EXPECT_TRUE(mGame->shows("MISSION FAILED"));
    EXPECT_TRUE(ownCar().isAlive());
    EXPECT_EQ(userData().getMissionCounter(0), 1);
}

TEST_F(Modes, AWreckInTheLastFrameWinsNothing)
{
    enterMission(4, 0);
    mGame->tap(gasPedal());
    killAll();
    mGame->setFrameTime(LONG_FRAMES);
    // The wreck comes as soon as the clock shows zero, before the win is announced. The wreck has
    // to decide the result, and the mission stays open.
    ASSERT_TRUE(waitFor("00:00.000", 121.0f));
    wreckCar();
    ASSERT_TRUE(waitFor("MISSION FAILED", RESULTS_WAIT));
    EXPECT_EQ(userData().getMissionCounter(0), 1);
}

TEST_F(Modes, OnlyTheSiegeThatEndsTheStoryHasNoResults)
{
    userData().forceActiveMission(7, 0);
    // Two missions make up the whole story here. The last one requires all others, so it can only
    // be found once the first siege has been won.
    sMission first, last;
    last.id = 1;
    last.requiredMission = sMission::ALL_OTHERS;
    useMissions({first, last});
    // The same siege is held twice by the same steps, so the different endings can only come from
    // which mission was active.
    const auto holdTheGate = [this] {
        enter();
        mGame->tap(gasPedal());
        killAll();
        mGame->setFrameTime(LONG_FRAMES);
        return waitFor("MISSION COMPLETE", 241.0f);
    };
    ASSERT_TRUE(holdTheGate());
    ASSERT_TRUE(waitFor("COIN BONUS", RESULTS_WAIT));

    userData().findNewMission();
    ASSERT_TRUE(holdTheGate());
    // For the last mission the results must stay away, and the run goes straight on to loading the
    // cartoon.
    EXPECT_FALSE(waitFor("BACK TO CAMP", 3.2f));
    ASSERT_TRUE(waitForLoading());
    EXPECT_EQ(mGame->getState(), "cartoon");
}

TEST_F(Modes, AfterTheStoryASiegeThatIsHeldPaysLikeAnyDay)
{
    // The same map as the siege that ends the story, but with the story already over, so the
    // results and the bonus must appear again.
    finishStory(7);
    enter();
    mGame->tap(gasPedal());
    killAll();
    mGame->setFrameTime(LONG_FRAMES);
    ASSERT_TRUE(waitFor("MISSION COMPLETE", 241.0f));
    ASSERT_TRUE(waitFor("COIN BONUS", RESULTS_WAIT));
    mGame->snapshot("siege_held_in_free_roam");
}

// --- blitz ----------------------------------------------------------------------------------------------------------

TEST_F(Modes, OnlyTheClockEndsABlitz)
{
    play<cGameWorldBlitz>("lane");
    mGame->setFrameTime(LONG_FRAMES);
    mGame->wait(1.0f);
    // The clock still shows 60 after a second, as nothing has been touched yet.
    EXPECT_TRUE(mGame->shows("60"));

    drive(Gas);
    mGame->wait(4.0f);
    car().addDamage(2000, {}, nullptr, 0);
    // Four seconds of driving and these 55 make 59, so the run must still be going in spite of the
    // heavy damage. The end has to follow within the last second, plus the time the results need.
    mGame->wait(55.0f);
    EXPECT_TRUE(world().isPlaying());
    EXPECT_TRUE(waitFor("BACK TO CAMP", 1.0f + RESULTS_WAIT));
    EXPECT_GT(world().getKillCount(), 0);
}

} // namespace
