#pragma once

#include "engine/core/cSingleton.h"
#include "engine/core/cSmartPtr.h"
#include "engine/core/vecmath.h"
#include "game/data/records/cVehicleData.h"
#include "game/data/records/cWeaponData.h"
#include "game/data/records/sMission.h"
#include "game/data/save/cCloudSync.h"

#include <array>
#include <cstdint>

namespace Zelk
{
class cChunkReader;
class cChunkWriter;
} // namespace Zelk
class cMapData;

namespace eStatistic
{
enum Enum : int
{
    ZombiesKilled,
    BulletsFired,
    CoinsCollected,
    Wrecked,
    AmmoBoxesCollected,
    CratesSmashed,
    FinishedOnDay, // 0 until the story is finished
    Count,
};
}

namespace eControlScheme
{
enum Enum : int
{
    Buttons, // one for each direction
    Pad,     // in the place of the left button; there is no right one
    Count,
};
}

namespace eControlButtons
{
enum Enum : int
{
    Left,
    Right,
    Forward,
    Backward,
    Count,
};
}

struct sUserVehicleInfo
{
    int id = 0;
    std::array<int, eTuningType::VEHICLE_PARTS> levels{};
};

struct sUserWeaponInfo
{
    int id = 0;
    int level = 0;
};

struct sActorInfo
{
    uint32_t id = 0;
    int value = 0;
};

struct sUserMapKillemallInfo
{
    static constexpr float NO_TIME = -1.0f;

    int id = 0;
    int stars = 0;
    float bestTime = NO_TIME; // seconds
};

struct sUserMapSurvivalInfo
{
    int id = 0;
    int bestWave = -1;
    int bestScore = -1;
};

struct sUserMapFreeroamInfo
{
    int id = 0; // the story map's index
    int bestKills = 0;
};

/// The save game: everything the player has earned and chosen. It lives in the settings store as one blob, and the same
/// bytes go to the cloud. Changes reach the disk with the next `cApplication::saveConfig`. Main thread only.
class cUserData : public Zelk::cWeakPtrBase
{
public:
    static constexpr int MISSION_SLOTS = 3;
    static constexpr int NO_SLOT = -1;
    static constexpr int MAX_CURRENCY = 99999999;

    using tStatistics = std::array<int, eStatistic::Count>;

    /// A set of small IDs in one word. IDs that lie 32 apart share their bit.
    struct sIDSet
    {
        bool has(int id) const { return bits & bit(id); }
        void add(int id) { bits |= bit(id); }
        void remove(int id) { bits &= ~bit(id); }
        static uint32_t bit(int id) { return 1u << (uint32_t(id) % 32); }

        uint32_t bits = 0;
    };

    struct sMissionSlot
    {
        int activeID = sMission::NONE;
        int lastActiveID = sMission::NONE;
        int counter = -1; // what is left to do; a mission at 0 is done, and waits to be retired
    };

    /// The start times of the stories that a reset ended last, the latest first. 0 is none.
    using tResetStories = std::array<uint32_t, 16>;

    /// What a new story begins without. Of two copies of the save game one story is kept whole.
    struct sStoryData
    {
        void init() { *this = {}; }
        void init(const void* blob, uint32_t size); // the story of a save game

        /// Unix seconds at which the cloud first heard of it; 0 before. Copies of one story know each other by it.
        int64_t startTime = 0;
        tResetStories resetStories{}; // the only thing that outlives a reset
        int currentDay = 0;
        int lastUnlockedMap = 0; // the number of maps once the story is complete
        int currentMap = 0;
        sIDSet finishedMissions;                       // of the last unlocked map
        std::array<sMissionSlot, MISSION_SLOTS> slots; // for missions of the last unlocked map
        int currency = 0;
        int convoyUpgradeLevel = 0;
        int currentVehicle = eVehicleID::Buggy;
        std::vector<sUserVehicleInfo> vehicles = {{eVehicleID::Buggy}};
        int currentWeapon = eWeaponID::None;
        std::vector<sUserWeaponInfo> weapons;
        std::vector<uint32_t> actorSet;      // those of the current map that are destroyed for good
        std::vector<sActorInfo> actorValues; // of the current map
        tStatistics statistics{};
    };

    cUserData();
    ~cUserData();

    // --- storage ---

    void loadFromConfig();
    void changePlayer();   // loads, too, but keeps what is about this phone
    void saveToConfig();   // the caller writes the settings store; does nothing when the game data have no maps
    static void saveNow(); // through the application, down to the disk

    /// Adds up the records and unlocks of both save games, and keeps one of the two stories. Nothing changes when the
    /// blob is empty.
    void mergeCloudCopy(const std::string& blob);
    bool keepsStory(const std::string& blob) const; // whether the story would then be as it is

    // --- vehicles, weapons and coins. The level of what the player doesn't own is -1. ---

    void unlockVehicle(int id); // for kill-all and survival too
    bool isVehicleUnlocked(int id) const;
    int getCurrentVehicle() const { return orBuggy(mStory.currentVehicle); }
    void setCurrentVehicle(int id);
    /// `type` is an `eTuningType`. After the story the fuel tank is one level above its top.
    int getVehicleUpgradeLevel(int id, int type) const;
    void setVehicleUpgradeLevel(int id, int type, int level);

    void unlockWeapon(int id); // for kill-all too
    bool isWeaponUnlocked(int id) const;
    /// All vehicles share one choice, but for the tank, whose gun the player owns from this call on.
    int getCurrentWeapon(int vehicleID);
    void setCurrentWeapon(int vehicleID, int weaponID);
    int getWeaponUpgradeLevel(int id) const;
    void setWeaponUpgradeLevel(int id, int level);

    int getCurrency() const { return mStory.currency; }
    void addCurrency(unsigned coins);
    bool spendCurrency(unsigned coins); // false, and nothing is spent, when there are too few

    // --- the story ---

    int getCurrentMap() const { return mStory.currentMap; }
    const cMapData* getCurrentMapData() const; // null when there is no such map
    void setCurrentMap(int map);               // another map forgets the actors; any resets the convoy
    int getLastUnlockedMap() const { return mStory.lastUnlockedMap; }
    void setLastUnlockedMap(int map); // only ever forwards; empties the mission slots
    bool isOnLastUnlockedMap() const { return mStory.currentMap == mStory.lastUnlockedMap; }
    bool isStoryComplete() const;

    int getCurrentDay() const { return mStory.currentDay; }
    void nextDay();

    int getConvoyUpgradeLevel() const { return mStory.convoyUpgradeLevel; }
    void setConvoyUpgradeLevel(int level) { mStory.convoyUpgradeLevel = level; }

    void restartActiveSlot(); // begins a new story
    /// Begins a new story at this mission, with the vehicles and weapons that were to be won before it.
    void forceActiveMission(int map, int missionID);

    // --- missions. Only the last unlocked map has any: on earlier ones all are finished and none is active. ---

    /// Retires what is done and starts the map's next mission, if it may begin. Answers its slot, or `NO_SLOT`.
    int findNewMission();
    void retireMission(int id);             // it is done and paid, and frees its slot
    int getActiveMissionID(int slot) const; // or `sMission::NONE`
    int getLastActiveMissionID(int slot) const;
    int findSlot(int missionID) const; // or `NO_SLOT`; a free slot holds `sMission::NONE`
    bool isMissionActive(int id) const;
    bool isMissionActiveWithZeroCounter(int id) const;
    int getMissionCounter(int id) const; // -1 when it isn't active
    void setMissionCounter(int id, int counter);
    bool decMissionCounter(int id);        // true when nothing is left to do
    bool hasFinishedMission(int id) const; // done and retired
    bool hasFinishedAllMission() const;    // retired or not

    // --- what actors of the current map remember from day to day, by their ID above 0. Not after the story. ---

    void addActorToSet(int id); // it is destroyed for good
    bool isActorInSet(int id) const;
    void setActorValue(int id, int value);
    bool getActorValue(int id, int* value) const;

    // --- kill-all. What is locked can't be selected; without a record stars and time are -1. ---

    int getKillemallVehicle() const { return orBuggy(mKillemall.vehicle); }
    void setKillemallVehicle(int id);
    bool isKillemallVehicleUnlocked(int id) const { return mKillemall.vehicles.has(id); }
    bool isKillemallWeaponUnlocked(int id) const { return mKillemall.weapons.has(id); }
    void setKillemallWeaponUnlocked(int id, bool unlocked);
    void unlockKillemallMap(int mapID);
    bool isKillemallMapUnlocked(int mapID) const;
    int getKillemallMap() const { return mKillemall.map; }
    void setKillemallMap(int mapID);
    int getKillemallStars(int mapID) const;
    float getKillemallBestTime(int mapID) const;
    /// True for more stars or a better time, which is then submitted and, unless it came from the cloud, saved.
    bool setKillemallResults(int mapID, int stars, float time, bool fromCloud);

    // --- survival. Without a record wave and score are -1. ---

    int getSurvivalVehicle() const { return orBuggy(mSurvival.vehicle); }
    void setSurvivalVehicle(int id);
    bool isSurvivalVehicleUnlocked(int id) const { return mSurvival.vehicles.has(id); }
    int getSurvivalMap() const { return mSurvival.map; }
    void setSurvivalMap(int mapID) { mSurvival.map = mapID; }
    int getSurvivalBestWave(int mapID) const;
    int getSurvivalBestScore(int mapID) const;
    /// True for a better score, which is then submitted. Saves, unless the result came from the cloud.
    bool setSurvivalResults(int mapID, int wave, int score, bool fromCloud);

    // --- free roam ---

    int getFreeroamMap() const { return mFreeroamMap; } // the last one that a story has left behind; -1 for none
    int getFreeroamKillCount(int map) const;
    bool setFreeroamResults(int map, int kills); // true when an earlier record is beaten

    // --- statistics: one set for this story, and a global one for all time ---

    /// Adds to the global set, and to the story's until that is complete.
    void countStatistic(eStatistic::Enum statistic, int amount = 1);
    /// Notes today as the day on which the story was finished, and submits it.
    void recordStoryFinished();
    int getStatistic(eStatistic::Enum statistic, bool global) const;
    static const char* getStatisticName(int statistic);
    std::string getStatisticValue(int statistic, bool global) const;

    /// Once for each installation: submits what was reached before anybody signed in.
    void forceUploadLdbs();

    // --- the buttons on the screen, in the units of the HUD. One with a negative coordinate is not used. ---

    eControlScheme::Enum getCurrentControlScheme() const { return mControlScheme; }
    void setCurrentControlScheme(eControlScheme::Enum scheme) { mControlScheme = scheme; }
    Zelk::vec2 getControlButtonPosition(eControlScheme::Enum scheme, eControlButtons::Enum button) const;
    void setControlButtonPosition(eControlScheme::Enum scheme, eControlButtons::Enum button,
                                  const Zelk::vec2& position);
    void resetControlScheme(eControlScheme::Enum scheme);

    cCloudSync mCloud{*this};
    bool mCloudSaveEnabled = true; // `cCloudSync::setEnabled` changes it
    bool mAdConsent = false;

private:
    struct sKillemallData
    {
        void read(Zelk::cChunkReader& chunk);

        int vehicle = eVehicleID::Buggy;
        sIDSet vehicles = {sIDSet::bit(eVehicleID::Buggy)};
        sIDSet weapons;
        int map = 0;
        std::vector<sUserMapKillemallInfo> records; // one for each unlocked map
    };

    struct sSurvivalData
    {
        void read(Zelk::cChunkReader& chunk);

        int vehicle = eVehicleID::Buggy;
        sIDSet vehicles = {sIDSet::bit(eVehicleID::Buggy)};
        int map = 0;
        std::vector<sUserMapSurvivalInfo> records;
    };

    using tControlLayout = std::array<Zelk::vec2, eControlButtons::Count>;

    void readChunk(uint32_t tag, Zelk::cChunkReader& chunk);
    void readControls(Zelk::cChunkReader& chunk);
    void writeBlob(Zelk::cChunkWriter& blob) const;
    void writeControls(Zelk::cChunkWriter& chunk) const;

    void mergeStory(sStoryData&& cloud);
    void mergeChunk(uint32_t tag, Zelk::cChunkReader& chunk);
    void mergeKillemall(Zelk::cChunkReader& chunk);
    void mergeSurvival(Zelk::cChunkReader& chunk);
    void mergeStatistics(const tStatistics& cloud);

    /// The buggy in place of a vehicle that this version lacks. The cloud's copy may come from a newer one.
    static int orBuggy(int vehicleID);
    const sMissionSlot* getSlot(int index) const;
    int requireSlot(int missionID) const;
    void retireDoneMissions();
    void retire(sMissionSlot& slot);
    bool mayBegin(const sMission& mission) const;
    void grantEquipment(const sMission::sReward& reward);
    void keepEarliestFinish(int day);

    sStoryData mStory;
    sKillemallData mKillemall;
    sSurvivalData mSurvival;
    int mFreeroamMap = -1;
    std::vector<sUserMapFreeroamInfo> mFreeroamRecords;
    tStatistics mGlobalStatistics{};
    eControlScheme::Enum mControlScheme = eControlScheme::Buttons;
    std::array<tControlLayout, eControlScheme::Count> mControlLayouts;
};

/// There from the boot on.
inline cUserData& userData()
{
    return *cSingleton<cUserData>::mSingleton;
}
