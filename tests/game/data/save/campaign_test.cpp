// The game's own data files, whatever their numbers are tuned to.

#include "engine/io/cJsonFile.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "tests/support/EngineLog.h"
#include "tests/support/sGameContent.h"

#include <regex>

namespace
{

// Loads the real game data for each test and fails the test if anything at all was logged by its
// end.
class Campaign : public testing::Test
{
protected:
    // The members are built in the order of their declaration before this body runs, so the
    // content is in place when the data is read, and the save exists before there are any records.
    Campaign() { mData.loadAll(); }
    void TearDown() override { EXPECT_EQ(mLog.take(), ""); }

    void expectFile(const std::string& path) { EXPECT_TRUE(mContent.files.load(path.c_str())->isLoaded()) << path; }

    cEngineLog mLog;
    sGameContent mContent;
    cGameData mData;
    cUserData mSave;
};

} // namespace

// Plays all chapters on one save, in the order of the data. A mission that waits for a later one,
// or a vehicle or weapon that nobody hands out, shows up here.
TEST_F(Campaign, EveryMissionComesUpAndWinsTheWholeGarage)
{
    ASSERT_EQ(mData.getNumMaps(), 8);
    for (int chapter = 0; chapter < mData.getNumMaps(); chapter++)
    {
        mSave.setLastUnlockedMap(chapter);
        mSave.setCurrentMap(chapter);
        const cMapData& map = *mData.getMap(chapter);
        for (const sMission& mission : map.mMissions)
        {
            SCOPED_TRACE(map.mName + ": " + mission.name);
            EXPECT_FALSE(mSave.hasFinishedAllMission());
            // Stops at the first mission out of turn, since those after it depend on it being
            // finished.
            ASSERT_EQ(mSave.getActiveMissionID(mSave.findNewMission()), mission.id);
            mSave.setMissionCounter(mission.id, 0);

            // Comparing addresses works because the loop variable is a reference into the list; a
            // copy would never match. The last mission of a chapter may carry a reward only if it
            // is a convoy, and then exactly so. It is not handed out here, so equipment offered
            // nowhere else is reported below.
            if (&mission == &map.mMissions.back()) // the camp never pays for it
                EXPECT_EQ(mission.reward.type != eRewardType::None, mission.type == eMissionType::Convoy);
            else if (mission.reward.type == eRewardType::Vehicle)
                mSave.unlockVehicle(mission.reward.value);
            else if (mission.reward.type == eRewardType::Weapon)
                mSave.unlockWeapon(mission.reward.value);
        }
        EXPECT_TRUE(mSave.hasFinishedAllMission());
    }
    // The index is not the ID, so the ID is taken from the record. The vehicles that the player
    // can't own are left out.
    for (int i = 0; i < mData.getNumPlayerVehicles(); i++)
        EXPECT_TRUE(mSave.isVehicleUnlocked(mData.getVehicleByIndex(i)->mID)) << i;
    for (int i = 0; i < mData.getNumWeapons(); i++)
        EXPECT_TRUE(mSave.isWeaponUnlocked(mData.getWeaponByIndex(i)->mID)) << i;
}

TEST_F(Campaign, EveryLineFitsItsPanel)
{
    const std::regex colourCode("#(ff8336|BASE)");
    for (int chapter = 0; chapter < mData.getNumMaps(); chapter++)
    {
        for (const sMission& mission : mData.getMap(chapter)->mMissions)
        {
            SCOPED_TRACE(mission.name);
            EXPECT_TRUE(!mission.getInfo(0).empty() && mission.getInfo(0).size() <= 30);
            for (const sMission::sMessage& message : {mission.preMessage, mission.postMessage})
            {
                // Colour codes take no room on the panel: "#ff8336GO#BASE!" counts as the three
                // characters "GO!". They must go before the check for small letters, which their
                // own "ff" would fail.
                const std::string shown = std::regex_replace(message.text, colourCode, "");
                EXPECT_TRUE(!shown.empty() && shown.size() <= 170 && std::ranges::none_of(shown, islower)) << shown;
                expectFile(mData.getNpcByID(message.npc.c_str())->image);
            }
        }
    }
}

TEST_F(Campaign, VehiclesAndWeaponsHaveTheirFiles)
{
    // Unlike the garage check above, this counts all vehicles, not just the player's.
    for (int i = 0; i < mData.getNumVehicles(); i++)
    {
        const cVehicleData& car = *mData.getVehicleByIndex(i);
        for (const auto& path :
             {car.mChassisMesh, car.mWheelMesh, car.mPhysics, car.mWheelPhysics, car.mEngineSoundFile})
            expectFile(path);
        for (const sChassisMod& mod : car.mChassisMods)
            expectFile(mod.renderName);
    }
    using namespace eWeaponID;
    // The list is written by hand, so a weapon added to the data is not checked until its ID
    // stands here.
    for (const int id : {MachineGun, RocketLauncher, Shotgun, Electric, TankTurret})
        for (const cWeaponData::sMk& mk : mData.getWeaponByID(id)->mMks)
            expectFile(mk.meshName);
}

TEST_F(Campaign, EveryWaveCanBegin)
{
    constexpr int MOST_ALIVE = 100;
    // Without any maps the loop would pass having checked nothing.
    ASSERT_FALSE(mData.getSurvivalMaps().empty());
    for (const auto& map : mData.getSurvivalMaps())
    {
        const Zelk::cJsonFile waves(map->waves.c_str());
        for (const json_node wave : waves.root())
        {
            // Adds up the packs of one wave. Two packs of 60 and 50 make 110 and fail, though each
            // alone would fit, and a wave with nobody in it fails too.
            int total = 0;
            for (const json_node pack : wave.child("zombies"))
                total += pack.child(1).toInt();
            EXPECT_TRUE(total > 0 && total <= MOST_ALIVE) << map->name << ": " << wave.name();
        }
    }
}
