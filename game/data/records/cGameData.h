#pragma once

#include "engine/core/cSingleton.h"
#include "engine/io/json.h"
#include "game/data/records/cMapData.h"
#include "game/data/records/cVehicleData.h"
#include "game/data/records/cWeaponData.h"

/// Everything about the game that is the same for every player: vehicles, weapons, maps, missions and speakers, read
/// once from the data files. Records never change or move, so plain pointers to them hold for the whole run. A lookup
/// of what isn't there answers null.
class cGameData
{
public:
    template <class T>
    using tRecords = std::vector<std::unique_ptr<const T>>; // in file order

    static constexpr int RANDOM_HINT = -1;

    cGameData();
    ~cGameData();

    void loadAll(); // the game's five data files

    // Each appends a file's records. A missing or broken file is one line in the log, no records and false; a missing
    // value is 0 or the empty text.
    bool loadVehicles(const char* path);
    bool loadWeapons(const char* path);
    bool loadMaps(const char* path); // with their missions and the speakers
    bool loadKillemallMaps(const char* path);
    bool loadSurvivalMaps(const char* path);

    void reloadResource(const char* path); // a file has changed
    void cleanupData();                    // forgets vehicles, weapons and story maps

    const cVehicleData* getVehicleByID(int id) const;
    /// To drive: a save game may name one that this version lacks, and gets the buggy.
    const cVehicleData* getVehicleOrBuggy(int id) const;
    const cVehicleData* getVehicleByName(const char* name) const;
    const cVehicleData* getVehicleByIndex(int index) const;
    int getNumVehicles() const { return int(mVehicles.size()); }
    int getNumPlayerVehicles() const; // they stand first

    const cWeaponData* getWeaponByID(int id) const;
    // The weapons of the garage: all but the tank's.
    const cWeaponData* getWeaponByIndex(int index) const;
    int getNumWeapons() const;

    const cMapData* getMap(int index) const;
    int getNumMaps() const { return int(mMaps.size()); }
    const sNpc* getNpcByID(const char* id) const;

    const sKillemallMapData* getKillemallMapByID(int id) const;
    const sSurvivalMapData* getSurvivalMapByID(int id) const;
    const tRecords<sKillemallMapData>& getKillemallMaps() const { return mKillemallMaps; }
    const tRecords<sSurvivalMapData>& getSurvivalMaps() const { return mSurvivalMaps; }

    const sCollactableItem* getCollactableItem(int item) const;

    /// A line for the loading screen: mostly from the useful ones, now and then from the others.
    static const char* getHintStr(int index = RANDOM_HINT);
    /// Gives every word that begins with "#" the colour of emphasis, in the codes of a label.
    static std::string colorizeMessage(const std::string& text);

private:
    static constexpr char VEHICLES_FILE[] = "vehicles/vehicles.json";

    static void parseVehicleTuning(json_node node, cVehicleData* vehicle);
    static void parseVehicleTuningDisplay(cVehicleTuning* tuning, json_node display);

    void setupCollactableItems();
    std::unique_ptr<cMapData> parseMap(json_node node, const char* path) const;
    sMission parseMission(json_node node, const char* path) const;
    void parseMissionTarget(json_node node, sMission& mission) const;
    int parseCollectTarget(json_node target, const char* mission) const;

    static const char* const mUsefulHints[];
    static const char* const mUselessHints[];

    tRecords<cVehicleData> mVehicles;
    tRecords<cWeaponData> mWeapons;
    tRecords<cMapData> mMaps;
    tRecords<sKillemallMapData> mKillemallMaps;
    tRecords<sSurvivalMapData> mSurvivalMaps;
    std::vector<sNpc> mNpcs;
    std::array<sCollactableItem, eCollactableItem::SLOTS> mCollactableItems;
};

/// There from the boot on.
inline cGameData& gameData()
{
    return *cSingleton<cGameData>::mSingleton;
}

/// Whether a point lies strictly inside a rectangle on the ground.
bool inArea(const Zelk::vec3& point, const Zelk::vec3& min, const Zelk::vec3& max);
