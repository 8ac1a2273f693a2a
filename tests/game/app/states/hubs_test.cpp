/*
 * Checks the two hubs where a map and a car are chosen for survival and time trial. The first test
 * reads the reasons given for locked maps, the second pages through the cars and starts a run,
 * with the same steps for both hubs. A locked car may be looked at, but the stored choice and the
 * run keep to unlocked ones.
 */
#include "tests/game/app/states/StatesFixture.h"

namespace
{

constexpr int NEXT = 3, PREVIOUS = 4; // tags
constexpr int PICKUP = 1;

using HubTest = StatesFixture;

TEST_F(HubTest, MapsSayWhatKeepsThemShut)
{
    play(PLAY_SURVIVAL);
    EXPECT_EQ(follow(tile("LANE")), "survivalbase");
    EXPECT_TRUE(mGame->shows("FINISH CHAPTER ONE TO UNLOCK SURVIVAL MAPS!"));
    listen();
    EXPECT_EQ(pressKey(eGuiKey::Back), "menu");

    play(PLAY_KILLEMALL);
    follow(tile("SECOND"));
    EXPECT_TRUE(mGame->shows("FINISH CHAPTER ONE TO UNLOCK TIME TRIAL MAPS!"));
    listen();

    // With the first map open, the reason changes from the unfinished chapter to the maps before
    // this one.
    userData().unlockKillemallMap(0);
    EXPECT_EQ(follow(tile("SECOND")), "killemallbase");
    EXPECT_TRUE(mGame->shows("FINISH PREVIOUS MAPS TO UNLOCK!"));
}

TEST_F(HubTest, ALockedCarIsShownButNeitherStoredNorDriven)
{
    userData().unlockKillemallMap(0);
    userData().unlockVehicle(PICKUP);
    userData().setKillemallResults(0, 2, 51.5f, false);
    userData().setSurvivalResults(0, 7, 12345, false);

    // Each row carries the getter of its own stored car, so one body serves both hubs.
    for (const auto& [mode, map, record, stored] :
         {std::tuple{PLAY_KILLEMALL + 0, "FIRST", "TIME:51.50", &cUserData::getKillemallVehicle},
          {PLAY_SURVIVAL, "LANE", "SCORE:12345", &cUserData::getSurvivalVehicle}})
    {
        play(mode);
        const std::string hub = mGame->getState();
        EXPECT_TRUE(mGame->shows(record));
        EXPECT_FALSE(button(PREVIOUS));

        follow(button(NEXT));
        EXPECT_TRUE(mGame->shows("PICK-UP"));
        mGame->snapshot(hub);
        follow(button(NEXT));
        EXPECT_TRUE(mGame->shows("TANK"));
        EXPECT_FALSE(button(NEXT));
        // The tank is on show, but the pick-up before it remains the stored car.
        EXPECT_EQ((userData().*stored)(), PICKUP);
        mGame->snapshot(hub + "_locked");

        // With a locked car on show the first tap starts nothing and goes back to the buggy, the
        // second one drives it.
        EXPECT_EQ(follow(tile(map)), hub);
        EXPECT_TRUE(mGame->shows("BUGGY"));
        EXPECT_EQ(follow(tile(map)), "game");
        EXPECT_EQ((userData().*stored)(), eVehicleID::Buggy);
    }
}

} // namespace
