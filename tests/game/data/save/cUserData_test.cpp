/*
 * Checks the player's progress, choices and records in memory and as the blob they are saved in.
 * Every test works on the one object that userData() returns: load() fills it from bytes, save()
 * gives its bytes back, and getters and setters are tried in between. The first tests feed it
 * blobs from elsewhere, damaged ones included; the later ones start from a new game and follow its
 * rules for missions, equipment, ruins and best results. Their calls build on each other, so the
 * order within a test matters.
 */
#include "tests/game/data/save/SaveFixture.h"

using cUserDataTest = SaveFixture;
using std::tuple;

// The getters are compared first, so a misread field is named by its own line. The byte comparison
// at the end also covers the fields that have no getter call here.
TEST_F(cUserDataTest, AnotherProgramsBlobLoadsAndSavesBackByteForByte)
{
    const std::string blob = readBlob("veteran");
    load(blob);

    cUserData& game = userData();
    EXPECT_TRUE(game.mCloudSaveEnabled && game.mAdConsent);
    EXPECT_EQ(tuple(game.getCurrency(), game.getCurrentDay(), game.getCurrentMap(), game.getConvoyUpgradeLevel()),
              tuple(4321, 17, 3, 2));
    // Mission 1 is still active in slot 0 with 7 to go, yet the higher ID 2 is finished, so one
    // can't be concluded from the other.
    EXPECT_TRUE(game.hasFinishedMission(2) && !game.hasFinishedMission(1));
    EXPECT_EQ(tuple(game.getActiveMissionID(0), game.getLastActiveMissionID(0), game.getMissionCounter(1)),
              tuple(1, 4, 7));
    int value = 0;
    EXPECT_TRUE(game.isActorInSet(12) && game.getActorValue(22, &value));
    EXPECT_EQ(value, -3);
    EXPECT_EQ(tuple(game.getCurrentVehicle(), game.getVehicleUpgradeLevel(0, eTuningType::AmmoBox)), tuple(1, 2));
    EXPECT_EQ(tuple(game.getCurrentWeapon(0), game.getWeaponUpgradeLevel(0)), tuple(6, 4));
    // Both calls return text, so the plus joins two strings and "10458" is not a sum.
    EXPECT_EQ(game.getStatisticValue(eStatistic::Wrecked, false) + game.getStatisticValue(6, true), "10458");
    EXPECT_EQ(game.getStatisticValue(eStatistic::FinishedOnDay, false), "-");
    EXPECT_EQ(tuple(game.getKillemallVehicle(), game.getKillemallMap(), game.getKillemallStars(0)), tuple(1, 2, 3));
    EXPECT_EQ(game.getKillemallBestTime(0), 27.5f);
    EXPECT_TRUE(game.isKillemallWeaponUnlocked(6) && game.isSurvivalVehicleUnlocked(3));
    EXPECT_EQ(tuple(game.getSurvivalVehicle(), game.getSurvivalBestWave(1), game.getSurvivalBestScore(1)),
              tuple(3, 12, 3400));
    EXPECT_EQ(tuple(game.getFreeroamMap(), game.getFreeroamKillCount(2)), tuple(2, 31));
    EXPECT_EQ(game.getCurrentControlScheme(), eControlScheme::Pad);
    EXPECT_EQ(game.getControlButtonPosition(eControlScheme::Pad, eControlButtons::Right).x, 110.0f);

    EXPECT_EQ(save(), blob);
}

TEST_F(cUserDataTest, OtherVersionsBlobsGiveWhatMakesSense)
{
    const std::string fresh = save();
    // The length is given because a plain literal would end at its first zero byte. Such a blob
    // must leave the state of a new game, which the equal saves prove.
    load(std::string(4, '\0'));
    EXPECT_EQ(save(), fresh);

    load(readBlob("foreign"));
    cUserData& game = userData();
    EXPECT_EQ(tuple(game.getCurrency(), game.getCurrentMap(), game.getLastUnlockedMap()), tuple(60, 1, 6));
    EXPECT_EQ(game.getWeaponUpgradeLevel(0), 3);
    EXPECT_TRUE(game.isVehicleUnlocked(eVehicleID::Buggy));
    EXPECT_EQ(game.getCurrentControlScheme(), eControlScheme::Buttons);
    EXPECT_EQ(game.getControlButtonPosition(eControlScheme::Buttons, eControlButtons::Forward).x, 700.0f);
    EXPECT_EQ(game.getControlButtonPosition(eControlScheme::Pad, eControlButtons::Left).x, 174.0f);
    // Exactly one error is expected from this blob, and the values checked above must come through
    // in spite of it.
    EXPECT_EQ(mLog.take(), "cConfigChunkReader error: buffer overrun\n"); // half a weapon of two thousand million
}

TEST_F(cUserDataTest, ADamagedBlobLoadsAndStaysSmall)
{
    const std::string whole = readBlob("veteran");
    // With an empty blob the loop below would not run once, and no damage would have been tried.
    ASSERT_FALSE(whole.empty());
    // The calls after the load have no expectations of their own: with whatever IDs the damage
    // left behind, they only have to return. After that one more round of save and load must
    // change nothing.
    const auto survive = [&](const std::string& damaged) {
        load(damaged);
        userData().findNewMission();
        userData().hasFinishedAllMission();
        userData().getVehicleUpgradeLevel(userData().getCurrentVehicle(), eTuningType::Fuel);
        userData().resetControlScheme(userData().getCurrentControlScheme());
        load(save()); // a button that lay off the screen is back in its place
        const std::string saved = save();
        // A damaged count must not blow up the save. With a whole blob of 500 bytes, 1500 would
        // already be too many.
        EXPECT_LT(saved.size(), 3 * whole.size());
        load(saved);
        EXPECT_EQ(save(), saved);
    };
    for (size_t at = 0; at < whole.size(); at++)
    {
        SCOPED_TRACE(at);
        // Cuts the blob before this byte, so the lengths run from nothing to one byte short of the
        // whole.
        survive(whole.substr(0, at));
        // The masks turn the lowest bit, the bit worth 64 and all eight: 0x05 becomes 0x04, 0x45
        // and 0xfa. The length stays the same, and each variant starts from an intact copy.
        for (const char flipped : {'\x01', '\x40', '\xff'})
            survive(std::string(whole).replace(at, 1, 1, char(whole[at] ^ flipped)));
    }
    // Four variants were tried for each byte, one cut and three flipped, so this allows 1000
    // characters of log for each variant on average.
    EXPECT_LT(mLog.take().size(), 1000 * 4 * whole.size()); // a few lines each
}

TEST_F(cUserDataTest, AButtonOffTheScreenReturnsToItsPlace)
{
    // Here x lies left of the screen. The test looks at y, which must go from 300 back to 173: the
    // whole position is replaced, not just x pushed to the edge.
    userData().setControlButtonPosition(eControlScheme::Buttons, eControlButtons::Left, {-5.0f, 300.0f});
    load(save());
    EXPECT_EQ(userData().getControlButtonPosition(eControlScheme::Buttons, eControlButtons::Left).y, 173.0f);
    EXPECT_LT(userData().getControlButtonPosition(eControlScheme::Pad, eControlButtons::Right).x, 0.0f);
}

TEST_F(cUserDataTest, MissionsComeInOrderAndWaitForWhatTheyRequire)
{
    cUserData& game = userData();
    // The result is the slot that was filled, not the mission's ID. Here both happen to be 0.
    EXPECT_EQ(game.findNewMission(), 0);
    EXPECT_EQ(game.findNewMission(), cUserData::NO_SLOT); // 1 waits for 0, and holds up 2
    EXPECT_FALSE(game.decMissionCounter(0));
    EXPECT_FALSE(game.decMissionCounter(0));
    // The counter starts at 3, and only the call that brings it to zero returns true. The mission
    // then still holds its slot and doesn't count as finished.
    EXPECT_TRUE(game.decMissionCounter(0));
    EXPECT_TRUE(game.isMissionActiveWithZeroCounter(0) && !game.hasFinishedMission(0));

    // This call clears mission 0 out of slot 0 and puts 1 there. With 0 finished, 2 is no longer
    // held up and takes slot 1.
    EXPECT_EQ(game.findNewMission(), 0);
    EXPECT_EQ(game.findNewMission(), 1);
    EXPECT_EQ(tuple(game.getActiveMissionID(0), game.getActiveMissionID(1)), tuple(1, 2));
    game.setMissionCounter(2, 0);
    EXPECT_EQ(game.findNewMission(), cUserData::NO_SLOT); // the last waits for all
    // Although no new mission was found, the call has emptied slot 1. The slot still remembers
    // that 2 was the last one in it.
    EXPECT_EQ(tuple(game.getActiveMissionID(1), game.getLastActiveMissionID(1)), tuple(sMission::NONE, 2));

    game.setMissionCounter(1, 0);
    EXPECT_EQ(game.findNewMission(), 0);
    EXPECT_FALSE(game.hasFinishedAllMission());
    game.setMissionCounter(3, 0);
    // A zero counter is enough here; no findNewMission has to clear the slot first.
    EXPECT_TRUE(game.hasFinishedAllMission());

    game.setLastUnlockedMap(1); // the old map is still the current one
    // In a chapter before the last unlocked one every mission counts as finished, even 20, which
    // was never active here.
    EXPECT_TRUE(game.hasFinishedMission(20) && game.hasFinishedAllMission());
    EXPECT_EQ(game.findNewMission(), cUserData::NO_SLOT);
    game.setCurrentMap(1);
    EXPECT_FALSE(game.hasFinishedMission(0) || game.decMissionCounter(0));
    EXPECT_EQ(mLog.take(), "Invalid missionID\n");
    // The last unlocked chapter can't be lowered: it stays at 1.
    game.setLastUnlockedMap(0);
    EXPECT_EQ(tuple(game.getLastUnlockedMap(), game.getFreeroamMap()), tuple(1, 0));
}

TEST_F(cUserDataTest, AForcedMissionBringsTheEquipmentOfThoseBeforeIt)
{
    cUserData& game = userData();
    game.addCurrency(50);
    // Puts the player into chapter 0 at mission 1, as if mission 0 had been played: it is
    // finished, and the weapon slot, which is -1 in a new game, holds weapon 0.
    game.forceActiveMission(0, 1);
    EXPECT_EQ(tuple(game.getCurrentWeapon(0), game.getCurrentVehicle(), game.getMissionCounter(1)), tuple(0, 0, 2));
    EXPECT_TRUE(game.hasFinishedMission(0));

    game.forceActiveMission(2, 10);
    // The 50 coins from above are gone, so a caller who wants the player to have money must add it
    // after forcing the mission.
    EXPECT_EQ(tuple(game.getCurrentMap(), game.getCurrentVehicle(), game.getCurrency()), tuple(2, 1, 0));
    EXPECT_TRUE(game.isMissionActive(10) && !game.hasFinishedMission(0));
}

TEST_F(cUserDataTest, OnlyWhatIsOwnedCanBeChosenOrSpent)
{
    cUserData& game = userData();
    game.setCurrentVehicle(eVehicleID::Tank);
    game.setCurrentWeapon(0, eWeaponID::Shotgun);
    game.setSurvivalVehicle(eVehicleID::Tank);
    EXPECT_EQ(game.getVehicleUpgradeLevel(0, eTuningType::Weapon), -1);
    // Four calls were refused but only three lines appear: setSurvivalVehicle ignores a locked
    // vehicle without a message.
    EXPECT_EQ(mLog.take(), "cannot select a locked vehicle\ncannot select a locked weapon\ninvalid upgradeID\n");
    EXPECT_EQ(tuple(game.getCurrentVehicle(), game.getCurrentWeapon(0), game.getSurvivalVehicle()), tuple(0, -1, 0));

    game.unlockVehicle(eVehicleID::Tank);
    game.setVehicleUpgradeLevel(eVehicleID::Tank, eTuningType::Fuel, 2);
    // Unlocking what is already owned must not reset its upgrades, so the level of 2 stays.
    game.unlockVehicle(eVehicleID::Tank);
    EXPECT_EQ(game.getVehicleUpgradeLevel(eVehicleID::Tank, eTuningType::Fuel), 2);
    EXPECT_EQ(game.getCurrentWeapon(eVehicleID::Tank), eWeaponID::TankTurret);
    EXPECT_TRUE(game.isKillemallVehicleUnlocked(eVehicleID::Tank) && game.isKillemallWeaponUnlocked(12));

    game.addCurrency(10);
    // The largest unsigned number would be -1 if read as signed, and so would seem affordable.
    // Neither attempt may take a coin, or the 10 couldn't be spent below.
    EXPECT_FALSE(game.spendCurrency(11) || game.spendCurrency(~0u));
    EXPECT_TRUE(game.spendCurrency(10));
    game.addCurrency(5);
    // In 32 bits, 5 plus this number would wrap round to 4. The sum must stop at the maximum
    // instead.
    game.addCurrency(~0u);
    EXPECT_EQ(game.getCurrency(), cUserData::MAX_CURRENCY);
}

TEST_F(cUserDataTest, RuinsLastForAChapterAndNotBeyondTheStory)
{
    cUserData& game = userData();
    int health = 0;
    game.setActorValue(7, 80);
    game.addActorToSet(7);
    // This later value has no effect: 80 is still there below. Actor 0 is not taken into the set
    // either.
    game.setActorValue(7, 10);
    game.addActorToSet(0);
    // Setting the chapter that is already current keeps the ruins; only the change to chapter 1
    // clears them.
    game.setCurrentMap(0);
    EXPECT_TRUE(game.isActorInSet(7) && !game.isActorInSet(0) && game.getActorValue(7, &health));
    EXPECT_EQ(health, 80);
    game.setCurrentMap(1);
    EXPECT_FALSE(game.isActorInSet(7) || game.getActorValue(7, &health));

    game.addActorToSet(7);
    game.countStatistic(eStatistic::Wrecked);
    game.setLastUnlockedMap(8);
    game.countStatistic(eStatistic::Wrecked);
    EXPECT_FALSE(game.isActorInSet(7));
    // Again two texts joined, "1" and "2". The wreck counted after the last chapter is missing
    // from the first figure and included in the second.
    EXPECT_EQ(game.getStatisticValue(eStatistic::Wrecked, false) + game.getStatisticValue(eStatistic::Wrecked, true),
              "12");
    game.unlockVehicle(42); // it has no record
    EXPECT_EQ(game.getVehicleUpgradeLevel(0, eTuningType::Fuel), 5);
    EXPECT_EQ(game.getVehicleUpgradeLevel(42, eTuningType::Fuel), 0);
}

TEST_F(cUserDataTest, RecordsOnlyEverImprove)
{
    cUserData& game = userData();
    EXPECT_FALSE(game.setKillemallResults(0, 3, 10.0f, false)); // locked
    game.unlockKillemallMap(0);
    // No stars means no record, however fast the run. After that more stars or a shorter time is
    // enough, but an equal result is not.
    for (const auto& [stars, time, better] :
         {tuple{0, 5.0f, false}, {1, 50.0f, true}, {1, 50.0f, false}, {1, 40.0f, true}, {2, 45.0f, true}})
        EXPECT_EQ(game.setKillemallResults(0, stars, time, false), better) << stars << " " << time;
    // The two bests are kept apart: the 40 seconds come from a run with one star, the two stars
    // from one of 45 seconds.
    EXPECT_EQ(tuple(game.getKillemallStars(0), game.getKillemallBestTime(0)), tuple(2, 40.0f));

    // Only the score decides the result. Wave 6 with 90 points returns false, yet the wave is kept
    // as the best.
    for (const auto& [wave, score, better] : {tuple{1, -5, false}, {2, 100, true}, {6, 90, false}, {3, 100, false}})
        EXPECT_EQ(game.setSurvivalResults(0, wave, score, false), better) << wave << " " << score;
    EXPECT_EQ(tuple(game.getSurvivalBestWave(0), game.getSurvivalBestScore(0)), tuple(6, 100));

    // The very first count returns false as well, although it is kept: 11 has to beat it.
    for (const auto& [kills, better] : {tuple{10, false}, {10, false}, {11, true}, {3, false}})
        EXPECT_EQ(game.setFreeroamResults(0, kills), better) << kills;
    EXPECT_EQ(game.getFreeroamKillCount(0), 11);
}
