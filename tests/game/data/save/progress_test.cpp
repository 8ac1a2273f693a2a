// The save game in the whole application, from one start to the next.

#include "game/worlds/modes/cGameWorldKillemall.h"
#include "tests/game/data/save/SaveFixture.h"
#include "tests/support/GameFixture.h"

namespace
{

// Boots the real application for each test. Restarting it within a test shows what the phone's
// files and the cloud have kept.
class Progress : public GameFixture
{
protected:
    void SetUp() override { restart(); }

    /// Up to where the player is signed in and the cloud has answered.
    void restart()
    {
        boot(320, 180, 0);
        hearServices();
    }
    // The order is fixed: the copy is only requested once the sign-in is answered, and there is
    // nothing to merge before the second answer.
    static void hearServices()
    {
        cPhone::answer(); // the sign-in
        cPhone::answer(); // the copy that this asks for
        userData().mCloud.mergeCopy();
    }

    /// One day, which wins the machine gun and leaves the next mission half done.
    static void playADay()
    {
        cUserData& game = userData();
        // Forcing mission 1 marks mission 0 as finished. The counter starts at 2, so the single
        // step below leaves 1, which hasThatDay looks for. The coins come later because forcing a
        // mission empties the purse.
        game.forceActiveMission(0, 1);
        game.nextDay();
        game.decMissionCounter(1);
        game.unlockVehicle(eVehicleID::Tank);
        game.addCurrency(250);
        cSingleton<cApplication>::mSingleton->saveConfig();
        // Lets the phone's services answer, so that the day reaches the cloud as well as the file.
        cPhone::answer();
    }
    static bool hasThatDay()
    {
        const cUserData& game = userData();
        return game.getCurrency() == 250 && game.isVehicleUnlocked(eVehicleID::Tank) && game.hasFinishedMission(0) &&
               game.isMissionActive(1) && game.getMissionCounter(1) == 1;
    }

    static void wipePhone()
    {
        // The save is kept in two files, and one left behind could bring the day back without the
        // cloud. Removing a file that isn't there returns false, so this also proves that both had
        // been written.
        for (const char* copy : {"config.dat", "config.datB"})
            ASSERT_TRUE(std::filesystem::remove(cPhone::getFolder() / copy));
    }
};

} // namespace

TEST_F(Progress, IsAskedForOnceWhenAPlayerIsSignedInAndOnline)
{
    // Taking the journal empties it, so each call sees only what has happened since the one
    // before.
    const auto asked = [] {
        cPhone::answer();
        return cPhone::takeJournal().find("cloudLoadData") != std::string::npos;
    };
    // Throws away what the boot in SetUp has written, which would otherwise count as the first
    // request.
    cPhone::takeJournal();
    cPhone::set("answers", "inside"); // the player is announced before the boot listens
    boot();
    EXPECT_TRUE(asked());

    cPhone::set("network", "off");
    boot();
    EXPECT_FALSE(asked());
    cPhone::set("network", "on");
    // With nobody signed in there is no request, ann's arrival brings one, and a second startSync
    // for her brings none.
    for (const auto& [player, loads] : {std::pair{"none", false}, {"ann", true}, {"ann", false}})
    {
        cPhone::set("player", player);
        cPhone::answer();
        userData().mCloud.startSync();
        EXPECT_EQ(asked(), loads) << player;
    }
}

TEST_F(Progress, ComesBackFromTheCloudOntoAWipedPhone)
{
    playADay();
    wipePhone();
    // Starting offline first proves that the phone really has forgotten the day, so the later
    // success can only come from the cloud.
    cPhone::set("network", "off");
    restart();
    EXPECT_FALSE(hasThatDay());

    cPhone::set("network", "on");
    restart();
    EXPECT_TRUE(hasThatDay());

    cPhone::set("network", "off"); // and it is on the phone again
    restart();
    EXPECT_TRUE(hasThatDay());
}

TEST_F(Progress, ASaveThatIsCutOffLeavesTheOneBefore)
{
    // Keeps the cloud from bringing the day back, so only the phone's files can.
    cPhone::set("network", "off");
    playADay();
    const std::string before = cPhone::read("config.dat");
    // Leaves 150 coins, so the save that is about to be cut can be told from the one before, with
    // its 250.
    userData().spendCurrency(100);
    mGame->leave();
    // Leaving the game writes one of the two files. If config.dat is unchanged, it was the other.
    const auto written = cPhone::getFolder() / (cPhone::read("config.dat") != before ? "config.dat" : "config.datB");
    std::filesystem::resize_file(written, std::filesystem::file_size(written) / 2);
    mGame->comeBack();

    restart();
    EXPECT_TRUE(hasThatDay());
}

TEST_F(Progress, OutlivesABrokenMissionFile)
{
    playADay();
    const std::string saved = getStoredBlob();
    const std::string inCloud = cPhone::read("cloud/local/UserData");

    // From here on the boot meets a mission file that can't be parsed.
    mPackages.insert(mPackages.begin(), "broken_records.obb");
    restart();
    EXPECT_NE(mBootLog.find("Parse error in levels/missions.json at line 3: "), std::string::npos) << mBootLog;
    ASSERT_TRUE(userData().hasFinishedAllMission()); // so it seems, and the game goes on to the next chapter
    userData().setLastUnlockedMap(1);
    userData().setCurrentMap(1);
    cSingleton<cApplication>::mSingleton->saveConfig();
    cPhone::answer();
    // The progress made without missions must not reach the cloud, and the blob compared at the
    // end shows that it didn't replace the day on the phone either.
    EXPECT_EQ(cPhone::read("cloud/local/UserData"), inCloud);

    mPackages.erase(mPackages.begin());
    restart();
    EXPECT_EQ(getStoredBlob(), saved);
    EXPECT_TRUE(hasThatDay());
}

TEST_F(Progress, ACarOfANewerVersionIsDrivenAsTheBuggy)
{
    constexpr int UNKNOWN = 42;
    cUserData& game = userData();
    // Has to come before the setters, which refuse a locked vehicle. Without it the Buggy would
    // simply have stayed selected, and the fallback would not be tested.
    game.unlockVehicle(UNKNOWN);
    game.setCurrentVehicle(UNKNOWN);
    game.setKillemallVehicle(UNKNOWN);
    game.setSurvivalVehicle(UNKNOWN);
    game.unlockWeapon(eWeaponID::MachineGun);
    game.unlockWeapon(UNKNOWN);
    game.setCurrentWeapon(UNKNOWN, UNKNOWN);

    // Else garage and hubs would find no way from it to the others.
    for (const int vehicle : {game.getCurrentVehicle(), game.getKillemallVehicle(), game.getSurvivalVehicle()})
        EXPECT_EQ(vehicle, eVehicleID::Buggy);
    EXPECT_EQ(game.getCurrentWeapon(eVehicleID::Buggy), eWeaponID::MachineGun);
    play("lane");
    EXPECT_EQ(car().getVehicleData()->mID, eVehicleID::Buggy);
    play<cGameWorldKillemall>();
    EXPECT_EQ(car().getVehicleData()->mID, eVehicleID::Buggy);
}

TEST_F(Progress, ButtonsBeginWhereTheScreensWidthWantsThem)
{
    // The same 1200 pixels are about 5.02 inches wide at 239 dots an inch and exactly 5 at 240.
    // The button's place changes between these two.
    for (const auto& [dotsAnInch, x] : {std::pair{239, 232.0f}, {240, 290.0f}})
    {
        cSingleton<cGuiManager>::mSingleton->setWindow({1200.0f, 800.0f}, {}, dotsAnInch);
        // The places are worked out anew here, so the window has to be set first.
        userData().resetControlScheme(eControlScheme::Buttons);
        EXPECT_EQ(userData().getControlButtonPosition(eControlScheme::Buttons, eControlButtons::Right).x, x);
    }
}
