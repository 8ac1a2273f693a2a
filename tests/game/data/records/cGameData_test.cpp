#include "game/data/records/cGameData.h"

#include "tests/support/EngineLog.h"
#include "tests/support/sGameContent.h"

#include <fstream>
#include <set>

namespace
{

class cGameDataTest : public testing::Test
{
protected:
    void TearDown() override { EXPECT_EQ(mLog.take(), ""); }

    /// Makes it the content of the file at `mPath`.
    const char* file(const std::string& text) const
    {
        std::ofstream(mPath) << text << "\n";
        return mPath.c_str();
    }

    /// The only mission of a new map.
    const sMission& loadMission(const std::string& members)
    {
        mData.loadMaps(file(R"({npc: {greg: {}}, maps: {map: {missions: {job: {)" + members + "}}}}}"));
        return mData.getMap(mData.getNumMaps() - 1)->mMissions.at(0);
    }

    const std::string mPath = testing::TempDir() + "records.json";
    cEngineLog mLog;
    sGameContent mContent;
    cGameData mData;
};

} // namespace

TEST_F(cGameDataTest, AVehicleKeepsItsDefaultsOnlyWhereAWholeBlockIsMissing)
{
    ASSERT_TRUE(mData.loadVehicles(file(R"({vehicles: {
        full: {id: "12abc", name: "CAR", istank: false, turretpos: [1, 2], enginesound: {maxrpm: 4000.9},
               chassismod: {minlevel: 0, rendername: "a"}, wheelbonedef: {wheelid: 2, name: "arm"},
               chassismod: {minlevel: 3, rendername: "b"},
               springpart: {meshname: "aerial", springk: 1, springd: 2, anglelimit: 3, springkz: 4, anglelimitz: 6},
               enginetuning: {levels: 3, topspeed: [10, 20], display: {"KM/H": [1.9, 5]}},
               chassistuning: {dura: [50, 70], armor: [1, 2]}},
        bare: {id: 2}, truck: {id: 99}, late: {id: 4}}})")));

    const cVehicleData& full = *mData.getVehicleByName("CAR");
    EXPECT_EQ(full.mID, 12);
    EXPECT_TRUE(full.mIsTank);
    EXPECT_EQ(std::tie(full.mTurretPos.y, full.mTurretPos.z), std::tuple(2.0f, 0.0f));
    EXPECT_EQ(std::tie(full.mEngineMinRpm, full.mEngineMaxRpm), std::tuple(0, 4000));
    EXPECT_EQ(full.mChassisMods.at(1).renderName, "b");
    EXPECT_EQ(full.getWheelBoneDefs().at(0)->mWheelIndex, 2);
    EXPECT_EQ(full.mSpringParts.at(0).springKZ, 4.0f);
    EXPECT_EQ(full.mEngineTuning.mTorqueMul.second, 0.0f);
    EXPECT_EQ(full.mEngineTuning.mTopSpeed.at(full.mEngineTuning.getLevelFraction(1)), 15.0f);
    EXPECT_EQ(full.getTuning(eTuningType::Engine)->mDisplayParams.at(0).range.first, 1);
    EXPECT_EQ(full.mChassisTuning.mArmor.second, 2);
    EXPECT_EQ(full.mFuelTuning.mFuelTank.first, 100.0f);

    const cVehicleData& bare = *mData.getVehicleByID(2);
    EXPECT_EQ(std::tie(bare.mName, bare.mIsTank, bare.mEngineMinRpm), std::tuple("", false, 1000));

    EXPECT_EQ(mData.getNumPlayerVehicles(), 2);
    EXPECT_EQ(mData.getVehicleByIndex(3)->mID, 4);
    EXPECT_FALSE(mData.getVehicleByIndex(4) || mData.getVehicleByIndex(-1) || mData.getVehicleByID(5));
}

TEST(cVehicleTuning, PricesGrowFromTheFirstFactorToTheLast)
{
    const struct
    {
        int levels, price;
        sTuningRange<float> factors;
        std::vector<int> prices;
    } cases[] = {
        {5, 100, {2.0f, 3.0f}, {100, 200, 500, 1500}},
        {5, 200, {1.5f, 1.3f}, {200, 300, 420, 545}},
        {4, 100, {2.0f, 3.0f}, {100, 200, 600}},
        {3, 12, {2.0f, 9.0f}, {10, 20, 45}},
    };
    for (const auto& [levels, price, factors, prices] : cases)
    {
        cVehicleFuelTuning tuning;
        tuning.mLevels = levels;
        tuning.mPrice = price;
        tuning.mPriceFactors = factors;
        for (int level = 0; level < std::ssize(prices); level++)
            EXPECT_EQ(tuning.getPrice(level), prices[level]) << levels << " levels, at " << level;
    }
}

TEST_F(cGameDataTest, WeaponsGoThroughTheirMarksAndTheTanksIsNotForSale)
{
    ASSERT_TRUE(mData.loadWeapons(file(R"({
        cannon: {id: 12, type: "tankturret", mks: [{damage: 9, meshname: "alone"}]},
        ray: {id: 5, type: "laser", weapontuning: {maxlevels: 7, rpm: [1, 2], ammo: [3, 4], zapchain: [5, 6]},
              mks: [{startlevel: 0, damage: 10, meshname: "a", iconIndex: 1}, {startlevel: 3, damage: 20},
                    {startlevel: 6, damage: 30, meshname: "c"}, {startlevel: 7, damage: 40}]}})")));

    EXPECT_EQ(mData.getNumWeapons(), 1);
    EXPECT_FALSE(mData.getWeaponByIndex(1) || mData.getWeaponByIndex(-1));
    const cWeaponData& ray = *mData.getWeaponByIndex(0);
    EXPECT_EQ(ray.mType, eWeaponType::MachineGun);
    const cWeaponUpgradeData& upgrade = ray.mUpgrade;
    EXPECT_EQ(std::tie(upgrade.mLevels, upgrade.mRpm.second, upgrade.mAmmo.first, upgrade.mZapChain.second),
              std::tuple(7, 2, 3, 6));
    for (const auto& [level, damage] : {std::pair{-1, 0}, {0, 10}, {2, 10}, {3, 20}, {99, 30}})
        EXPECT_EQ(ray.getDamage(level), damage) << level;
    EXPECT_EQ(ray.getIconIndex(-1), 1);
    EXPECT_EQ(ray.getMeshName(-1) + ray.getMeshName(6), "c");
    EXPECT_EQ(mData.getWeaponByID(12)->getDamage(0), 0); // the empty marks begin at level 0, too
}

TEST_F(cGameDataTest, MissionsTellTheirObjectiveAndTheirMistakes)
{
    const struct
    {
        const char* members;
        const char *whole, *lastOne;
        std::string complaint = "";
    } cases[] = {
        {R"(type: "kill")", "KILL 1 ZOMBIES", "KILL 1 ZOMBIE"},
        {R"(type: "kill", count: 5, target: "corrosive")", "KILL 5 SPITTER ZOMBIES", "KILL 1 SPITTER ZOMBIE"},
        {R"(type: "kill", target: "Boss")", "KILL 1  ZOMBIES", "KILL 1  ZOMBIE", "Invalid kill target in mission:job"},
        {R"(type: "collect", count: 3, target: "Food")", "COLLECT 3 PORTIONS OF FOOD", "COLLECT 1 PORTION OF FOOD"},
        {R"(type: "collect", target: "gold")", "", "", "Invalid collect target in mission:job"},
        {R"(type: "collect")", "", "", "Invalid collect target in mission:job"},
        {R"(type: "collect", target: "money")", "COLLECT 1 MONEY", "COLLECT 1 MONEY", "item 'money' in mission:job"},
        {R"(type: "convoy", info: "100%s")", "100%s", "100%s"},
        {R"(type: "script", count: 5)", "", "", "invalid parameter 'count' for script mission 'job'"},
        {R"(type: "script", target: "any")", "", "", "invalid parameter 'target' for script mission 'job'"},
        {R"(type: "dance")", "", "", "invalid mission type:dance"},
        {R"(type: "script", preMessage: {npc: "bob"})", "", "", "invalid npc id:bob in " + mPath},
        {R"(type: "script", postMessage: {npc: "bob"})", "", "", "invalid npc id:'bob' in " + mPath + " / mission:job"},
        {R"(type: "script", reward: {type: "medal"})", "", "", "invalid reward type:medal"},
    };
    for (const auto& [members, whole, lastOne, complaint] : cases)
    {
        SCOPED_TRACE(members);
        const sMission& mission = loadMission(members);
        EXPECT_EQ(mission.mapIndex, mData.getNumMaps() - 1);
        EXPECT_EQ(mission.getInfo(0), whole);
        EXPECT_EQ(mission.getInfo(1), lastOne);
        const std::string log = mLog.take();
        EXPECT_TRUE(complaint.empty() ? log.empty() : log.find(complaint) != log.npos) << log;
    }
}

TEST_F(cGameDataTest, MissionsHaveConditionsWordsAndRewards)
{
    const sMission& mission = loadMission(R"(type: "kill", req_finish: 3, req_finish_all: false,
        preMessage: {npc: "greg", text: "find #red now #", mainMissionID: 4}, reward: {type: "vehicle", vhcID: 3, id: 1})");
    EXPECT_EQ(mission.requiredMission, 3);
    EXPECT_EQ(mission.preMessage.text, "find #ff8336red#BASE now #ff8336#BASE");
    EXPECT_EQ(mission.preMessage.mainMissionID, 4);
    EXPECT_EQ(std::tie(mission.reward.type, mission.reward.value), std::tuple(eRewardType::Vehicle, 3));
    EXPECT_EQ(loadMission(R"(type: "kill", req_finish: 3, req_finish_all: true)").requiredMission,
              sMission::ALL_OTHERS);
}

TEST_F(cGameDataTest, AMissingOrBrokenFileIsOneLineAndNoRecords)
{
    for (const auto load : {&cGameData::loadVehicles, &cGameData::loadWeapons, &cGameData::loadMaps,
                            &cGameData::loadKillemallMaps, &cGameData::loadSurvivalMaps})
    {
        EXPECT_FALSE((mData.*load)("nowhere.json"));
        std::string log = mLog.take();
        EXPECT_TRUE(log.ends_with("nowhere.json\n") && std::ranges::count(log, '\n') == 1) << log;

        EXPECT_FALSE((mData.*load)(file("{maps: {good: {id: 0},\n\nbad: ]}}")));
        log = mLog.take();
        EXPECT_TRUE(log.find(mPath + " at line 3: ") != log.npos && std::ranges::count(log, '\n') == 1) << log;
    }
    EXPECT_FALSE(mData.getNumVehicles() || mData.getNumWeapons() || mData.getNumMaps() ||
                 mData.getKillemallMapByID(0) || mData.getSurvivalMapByID(0));
}

TEST_F(cGameDataTest, OnlyTheVehiclesAreReadAgain)
{
    mData.loadAll();
    const auto counts = [this] { return std::pair(mData.getNumVehicles(), mData.getNumWeapons()); };
    const auto before = counts();
    mData.reloadResource("vehicles/vehicles.json");
    mData.reloadResource("vehicles/weapons.json");
    EXPECT_EQ(counts(), before);
}

TEST_F(cGameDataTest, EveryHintComesUp)
{
    std::srand(1);
    std::set<std::string> seen;
    for (int i = 0; i < 2000; i++)
        seen.insert(cGameData::getHintStr());
    EXPECT_EQ(seen.size(), 19u);
    EXPECT_FALSE(seen.contains(""));
    EXPECT_STREQ(cGameData::getHintStr(11), "");
}
