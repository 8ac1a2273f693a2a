/*
 * Owns the records that the loaders append and answers lookups with plain pointers into them. The
 * constructor makes the object the singleton, listens for changed files if there is an engine, and
 * fills the item table, which the mission loader later compares its collect targets with. The
 * searches by id or name run in file order, so of two records with the same key the first one
 * wins. Hint lines and text in a label's colour codes come from static helpers that need no loaded
 * data.
 */
#include "game/data/records/cGameData.h"

#include "engine/core/random.h"
#include "engine/frame/cGameEngine.h"

#include <algorithm>
#include <cstring>
#include <functional>
#include <span>

using namespace Zelk;

static constexpr int USELESS_HINT_PERCENT = 16;
static constexpr char EMPHASIS_COLOR[] = "ff8336";

const char* const cGameData::mUsefulHints[] = {
    "DON'T FORGET TO UPGRADE YOUR VEHICLE",
    "SLOW DOWN FOR A MOMENT TO SEE DIRECTIONS",
    "TAP THE RIGGED CAR TO ACTIVATE IT AND ATTRACT ZOMBIES",
    "TAP RED BARRELS TO MAKE THEM GO BOOM",
    "UPGRADE YOUR WEAPON FOR MAXIMUM DAMAGE",
    "YOU CAN'T RUN OVER BOSSES AND CHAMPIONS",
    "UPGRADE YOUR CHASSIS TO LAST LONGER IN A FIGHT",
    "UPGRADE YOUR FUEL TANK TO GET FARTHER",
    "PICK UP GREEN AMMO BOXES TO REFILL AMMO",
    "SMASH THE WOODEN BOXES FOR COINS AND RESOURCES",
    "YOU CAN CUSTOMIZE THE BUTTON LAYOUT IN THE SETTINGS",
};

const char* const cGameData::mUselessHints[] = {
    "QUILLON GAMES LOVES YOU",
    "ALWAYS STAY IN YOUR CAR!",
    "IF WINNING ISN'T EVERYTHING WHY DO THEY KEEP SCORE?",
    "SANITY IS OVER RATED. IT LACKS COLOR.",
    "PRESENT A UNITED FRONT: YOU AGAINST THE ZOMBIES!",
    "ALIVE OR DEAD, THE TRUTH WON'T REST. RISE UP WHILE YOU CAN.",
    "AT LEAST WITH ZOMBIES I KNOW WHAT TO DO: AIM AND SHOOT.",
    "ZOMBIES WEREN'T THE TRUE PLAGUE OF THE WORLD, LAZINESS WAS.",
};

/// Null when there is no engine, or no more.
static cFileWatcher* getFileWatcher()
{
    const cGameEngine* engine = cSingleton<cGameEngine>::mSingleton;
    return engine ? engine->mFileWatcher.get() : nullptr;
}

// The field comes as a pointer to member, so one search serves the ids of vehicles, weapons and
// arenas as well as the names of vehicles.
template <class T, class Key, class Field>
static const T* findRecord(const cGameData::tRecords<T>& records, Field T::*field, const Key& key)
{
    const auto found = std::ranges::find_if(records, [&](const auto& record) { return (*record).*field == key; });
    return found != records.end() ? found->get() : nullptr;
}

template <class T>
static const T* recordAt(const cGameData::tRecords<T>& records, int index)
{
    return index >= 0 && index < std::ssize(records) ? records[index].get() : nullptr;
}

static bool isInGarage(const std::unique_ptr<const cWeaponData>& weapon)
{
    return weapon->mType != eWeaponType::TankTurret;
}

cGameData::cGameData()
{
    cSingleton<cGameData>::mSingleton = this;
    if (cFileWatcher* watcher = getFileWatcher())
        watcher->addChangedFileDelegate({this, &cGameData::reloadResource});
    setupCollactableItems();
}

cGameData::~cGameData()
{
    // The delegate is bound to this object. Left in the watcher, it would be called on a destroyed
    // object at the next file change.
    if (cFileWatcher* watcher = getFileWatcher())
        watcher->removeChangedFileDelegate({this, &cGameData::reloadResource});
    cSingleton<cGameData>::mSingleton = nullptr;
}

void cGameData::loadAll()
{
    loadVehicles(VEHICLES_FILE);
    loadMaps("levels/missions.json");
    loadWeapons("vehicles/weapons.json");
    loadKillemallMaps("levels/killmaps.json");
    loadSurvivalMaps("levels/survivalmaps.json");
}

void cGameData::reloadResource(const char* path)
{
    if (std::strcmp(path, VEHICLES_FILE) != 0)
        return;
    // Loading appends, so without this every vehicle would be in the list twice and the searches
    // would go on finding the old record.
    mVehicles.clear();
    loadVehicles(path);
}

void cGameData::cleanupData()
{
    mVehicles.clear();
    mWeapons.clear();
    mMaps.clear();
}

const cVehicleData* cGameData::getVehicleByID(int id) const
{
    return findRecord(mVehicles, &cVehicleData::mID, id);
}

const cVehicleData* cGameData::getVehicleOrBuggy(int id) const
{
    const cVehicleData* vehicle = getVehicleByID(id);
    // Still null when the buggy itself isn't loaded, as before `loadAll`.
    return vehicle ? vehicle : getVehicleByID(eVehicleID::Buggy);
}

const cVehicleData* cGameData::getVehicleByName(const char* name) const
{
    return findRecord(mVehicles, &cVehicleData::mName, name);
}

const cVehicleData* cGameData::getVehicleByIndex(int index) const
{
    return recordAt(mVehicles, index);
}

int cGameData::getNumPlayerVehicles() const
{
    // Counts only up to the first vehicle that isn't for sale, so one for sale that stands behind
    // it is left out. If all are for sale, the search ends at the end of the list and the count is
    // its full length.
    const auto notForSale = [](const auto& vehicle) { return vehicle->mID >= eVehicleID::FirstNotForSale; };
    return int(std::ranges::find_if(mVehicles, notForSale) - mVehicles.begin());
}

const cWeaponData* cGameData::getWeaponByID(int id) const
{
    return findRecord(mWeapons, &cWeaponData::mID, id);
}

const cWeaponData* cGameData::getWeaponByIndex(int index) const
{
    // The index goes down only at weapons of the garage, as `&&` stops before it at the others.
    // With a machine gun, a tank turret and a shotgun in the list, index 1 passes the gun, skips
    // the turret and returns the shotgun. A negative index runs through to null.
    for (const auto& weapon : mWeapons)
        if (isInGarage(weapon) && index-- == 0)
            return weapon.get();
    return nullptr;
}

int cGameData::getNumWeapons() const
{
    return int(std::ranges::count_if(mWeapons, isInGarage));
}

const cMapData* cGameData::getMap(int index) const
{
    return recordAt(mMaps, index);
}

const sNpc* cGameData::getNpcByID(const char* id) const
{
    // Speakers are held by value, not by pointer like the records, so the result is good only
    // until `loadMaps` adds more of them.
    const auto found = std::ranges::find(mNpcs, id, &sNpc::id);
    return found != mNpcs.end() ? &*found : nullptr;
}

const sKillemallMapData* cGameData::getKillemallMapByID(int id) const
{
    return findRecord(mKillemallMaps, &sKillemallMapData::id, id);
}

const sSurvivalMapData* cGameData::getSurvivalMapByID(int id) const
{
    return findRecord(mSurvivalMaps, &sSurvivalMapData::id, id);
}

const sCollactableItem* cGameData::getCollactableItem(int item) const
{
    return item >= 0 && item < eCollactableItem::SLOTS ? &mCollactableItems[item] : nullptr;
}

const char* cGameData::getHintStr(int index)
{
    using tHints = std::span<const char* const>;
    // The list is drawn before the index is looked at, even for a fixed index. The lists differ in
    // length: index 9 is a line among the 11 useful hints, but gives the empty text when the 8
    // others are drawn.
    const tHints hints = randomPercent(USELESS_HINT_PERCENT) ? tHints(mUselessHints) : tHints(mUsefulHints);
    if (index == RANDOM_HINT)
        index = randomInt(int(hints.size()));
    return index >= 0 && index < std::ssize(hints) ? hints[index] : "";
}

std::string cGameData::colorizeMessage(const std::string& text)
{
    std::string result;
    size_t copied = 0;
    // "GET #WATER NOW" becomes "GET #ff8336WATER#BASE NOW": the text before the mark is copied,
    // the word is wrapped in codes, and the search goes on at the space behind it. Only a space
    // ends a word, so punctuation that touches it is coloured too.
    for (size_t mark = text.find('#'); mark != text.npos; mark = text.find('#', copied))
    {
        // Without a space behind the mark `find` gives npos, the largest value, and the minimum
        // makes that the end of the text.
        const size_t wordEnd = std::min(text.find(' ', mark), text.size());
        result.append(text, copied, mark - copied);
        const std::string word = text.substr(mark + 1, wordEnd - mark - 1);
        result += "#" + (EMPHASIS_COLOR + word) + "#BASE";
        copied = wordEnd;
    }
    return result.append(text, copied);
}

// A row's position is the item's number: `getCollactableItem` indexes by it and
// `parseCollectTarget` returns it. A new item needs its row at the same place as in the enum.
void cGameData::setupCollactableItems()
{
    // In the order of `eCollactableItem`.
    mCollactableItems = {{
        {"MONEY", "MONEY", "MONEY"},
        {"WATER", "WATER", "WATER"},
        {"FOOD", "PORTION OF FOOD", "PORTIONS OF FOOD"},
        {"MEDICINE", "MEDICINE", "MEDICINES"},
        {"CLOTH", "CLOTH", "CLOTHES"},
        {"METAL", "PIECE OF METAL", "PIECES OF METAL"},
        {"WOOD", "WOOD", "WOOD"},
        {"TOOL", "TOOL", "TOOLS"},
        {"WIRE", "WIRE", "WIRES"},
        {"EXPLOSIVE", "EXPLOSIVE", "EXPLOSIVES"},
    }};
}

// The height isn't looked at. `min` must be the lower corner on both axes; with the corners
// swapped no point is inside.
bool inArea(const vec3& point, const vec3& min, const vec3& max)
{
    return point.x > min.x && point.x < max.x && point.z > min.z && point.z < max.z;
}
