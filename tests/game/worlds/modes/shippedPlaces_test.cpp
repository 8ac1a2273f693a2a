/*
 * Starts the first mission of each chapter and then each arena of both arena modes, holds the gas
 * for a while and checks where the car ends up. The place is chosen in the user data before play()
 * starts the mode, and driveOff() comes last because it needs the car and the world.
 */
#include "game/worlds/modes/cGameWorldBaseDefense.h"
#include "game/worlds/modes/cGameWorldKillemall.h"
#include "game/worlds/modes/cGameWorldStoryMode.h"
#include "game/worlds/modes/cGameWorldSurvival.h"
#include "tests/support/GameFixture.h"

/// Every place that the game ships loads without a word in the log, and a car can leave its start.
class ShippedPlaces : public GameFixture
{
protected:
    void SetUp() override
    {
        std::erase(mPackages, "test_records.obb");
        boot();
    }

    void driveOff(const std::string& levelFile)
    {
        const vec3 start = car().GetPosition();
        drive(Gas);
        mGame->wait(3.0f);
        mGame->snapshot(std::filesystem::path(levelFile).stem());

        // The straight distance between both points counts, so a car that circles back to its
        // start fails.
        const vec3 end = car().GetPosition();
        EXPECT_GT(length(end - start), 10.0f) << levelFile;
        EXPECT_GT(end.y, world().getGroundHeight(end.x, end.y, end.z)) << levelFile;
        EXPECT_EQ(mLog.take(), "") << levelFile;
    }
};

TEST_F(ShippedPlaces, EveryChapterCanBeDrivenIn)
{
    for (int chapter = 0; chapter < gameData().getNumMaps(); chapter++)
    {
        userData().forceActiveMission(chapter, 0);
        // Chapters count from zero, so the fifth and the eighth are played as base defence.
        if (chapter == 4 || chapter == 7)
            play<cGameWorldBaseDefense>();
        else
            play<cGameWorldStoryMode>();
        driveOff(map().mLevel);
    }
}

TEST_F(ShippedPlaces, EveryArenaCanBeDrivenIn)
{
    for (const auto& arena : gameData().getKillemallMaps())
    {
        // These arenas are unlocked before they are chosen; the survival arenas below are chosen
        // directly.
        userData().unlockKillemallMap(arena->id);
        userData().setKillemallMap(arena->id);
        play<cGameWorldKillemall>();
        driveOff(arena->level);
    }
    for (const auto& arena : gameData().getSurvivalMaps())
    {
        userData().setSurvivalMap(arena->id);
        play<cGameWorldSurvival>();
        driveOff(arena->level);
    }
}
