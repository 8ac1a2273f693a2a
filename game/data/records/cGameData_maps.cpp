// Reading the story's maps with their missions, and the arenas.

#include "game/data/records/cGameData.h"

#include "engine/core/cLogger.h"
#include "engine/io/cJsonFile.h"

#include <string_view>
#include <strings.h>

using namespace Zelk;

namespace
{

// Compared to the letter, so "Kill" is not a known type.
constexpr std::pair<std::string_view, eMissionType::Enum> MISSION_TYPES[] = {
    {"collect", eMissionType::Collect},
    {"kill", eMissionType::Kill},
    {"script", eMissionType::Script},
    {"convoy", eMissionType::Convoy},
};

// Each kind of reward keeps its value under a key of its own, which `valueKey` names.
struct sRewardKind
{
    std::string_view name;
    eRewardType::Enum type;
    const char* valueKey;
};

constexpr sRewardKind REWARD_KINDS[] = {
    {"coin", eRewardType::Coins, "num"},
    {"vehicle", eRewardType::Vehicle, "vhcID"},
    {"weapon", eRewardType::Weapon, "id"},
};

} // namespace

// These leave the value alone when its key is missing.

static void readOptional(json_node node, float& value)
{
    // A missing key would read as 0, so without the test it would wipe out the default that the
    // field already has.
    if (node)
        value = node.toFloat();
}

static void readOptional(json_node node, int& value)
{
    if (node)
        value = node.toInt();
}

static void readOptional(json_node node, bool& value)
{
    if (node)
        value = node.toBool();
}

// --- the story ------------------------------------------------------------------------------------------------------

bool cGameData::loadMaps(const char* path)
{
    const cJsonFile file(path, "Mission file: %s");
    // The speakers must be read before the maps, as `parseMission` looks up the speaker of every
    // message and would report them all as invalid.
    for (const json_node npc : file.root().child("npc"))
    {
        const bool male = std::string_view(npc.child("gender").text()) == "male";
        mNpcs.push_back({npc.name(), npc.child("name").text(), npc.child("image").text(), male});
    }
    // A map is appended only after it has been parsed in full, because its missions take the
    // number of maps so far as their map index. Those of the third map see two maps and get index
    // 2.
    for (const json_node map : file.root().child("maps"))
        mMaps.push_back(parseMap(map, path));
    return bool(file);
}

std::unique_ptr<cMapData> cGameData::parseMap(json_node node, const char* path) const
{
    auto map = std::make_unique<cMapData>(node.name());
    map->mLevel = node.child("level").text();
    map->mIcon = node.child("icon").text();
    readOptional(node.child("convoyhp"), map->mConvoyHp);
    readOptional(node.child("zombiehpmod"), map->mZombieHpMod);
    readOptional(node.child("zombiedamagemod"), map->mZombieDamageMod);
    readOptional(node.child("zombiecoinsadd"), map->mZombieCoinsAdd);
    readOptional(node.child("fuellossmul"), map->mFuelLossMul);
    readOptional(node.child("virtualization"), map->mVirtualization);

    // Without a base block the level is the empty text and both distances keep their defaults.
    const json_node base = node.child("base");
    map->mBaseLevel = base.child("level").text();
    readOptional(base.child("shadowmapdistance"), map->mBaseShadowMapDistance);
    readOptional(base.child("aodistance"), map->mBaseAoDistance);

    for (const json_node mission : node.child("missions"))
        map->mMissions.push_back(parseMission(mission, path));
    return map;
}

static eMissionType::Enum parseMissionType(json_node node)
{
    for (const auto& [name, type] : MISSION_TYPES)
        if (name == node.text())
            return type;
    // A mission of unknown type goes on as a script mission, so `parseMissionTarget` may then
    // report its target or count as well.
    cLogger::logInternal(eLogSeverity::AssetError, "invalid mission type:%s", node.text());
    return eMissionType::Script;
}

static sMission::sMessage parseMessage(json_node node)
{
    // The emphasis is turned into label codes here, once, so the stored text already has them and
    // must not be passed through `colorizeMessage` again.
    return {node.child("npc").text(), cGameData::colorizeMessage(node.child("text").text()),
            node.child("mainMissionID").toInt()};
}

static sMission::sReward parseReward(json_node node)
{
    sMission::sReward reward = {.preName = node.child("preName").text(), .postName = node.child("postName").text()};
    const char* type = node.child("type").text();
    // The type decides which key is read: a reward of type "vehicle" with "vhcID" 3 gets the value
    // 3, and a "num" beside it is ignored. An unknown type is logged, and the reward keeps its
    // default type and value along with its texts.
    for (const sRewardKind& kind : REWARD_KINDS)
    {
        if (kind.name == type)
        {
            reward.type = kind.type;
            reward.value = node.child(kind.valueKey).toInt();
            return reward;
        }
    }
    cLogger::logInternal(eLogSeverity::AssetError, "invalid reward type:%s", type);
    return reward;
}

/// A mission with mistakes is kept all the same: those behind it may require it.
sMission cGameData::parseMission(json_node node, const char* path) const
{
    sMission mission;
    mission.name = node.name();
    mission.mapIndex = getNumMaps(); // its map is the next to be added
    mission.id = node.child("id").toInt();
    mission.type = parseMissionType(node.child("type"));
    mission.info = node.child("info").text();
    readOptional(node.child("count"), mission.count);
    readOptional(node.child("req_finish"), mission.requiredMission);
    // Read after "req_finish", so it wins when a mission has both.
    if (node.child("req_finish_all").toBool())
        mission.requiredMission = sMission::ALL_OTHERS;
    // Has to follow the type and the count, as it chooses by the one and checks and may overwrite
    // the other.
    parseMissionTarget(node, mission);

    if (const json_node message = node.child("preMessage"))
    {
        mission.preMessage = parseMessage(message);
        // The check only reports: the message stays, with the unknown id in it. A lookup of its
        // speaker later gives null.
        if (const char* npc = mission.preMessage.npc.c_str(); !getNpcByID(npc))
            cLogger::logInternal(eLogSeverity::AssetError, "invalid npc id:%s in %s", npc, path);
    }
    if (const json_node message = node.child("postMessage"))
    {
        mission.postMessage = parseMessage(message);
        if (const char* npc = mission.postMessage.npc.c_str(); !getNpcByID(npc))
            cLogger::logInternal(eLogSeverity::AssetError, "invalid npc id:'%s' in %s / mission:%s", npc, path,
                                 node.name());
    }
    if (const json_node reward = node.child("reward"))
        mission.reward = parseReward(reward);
    return mission;
}

// What a target means depends on the type: an item for collect missions, a kind of zombie for kill
// missions. Script and convoy missions leave the field at its default. Mistakes are logged and
// don't stop the loading.
void cGameData::parseMissionTarget(json_node node, sMission& mission) const
{
    const json_node target = node.child("target");
    const char* name = node.name();
    switch (mission.type)
    {
    case eMissionType::Collect: mission.target = parseCollectTarget(target, name); break;
    case eMissionType::Kill:
        // No target at all means that any zombie counts. A name that yields `Nothing` is reported
        // but stored all the same.
        mission.target = target ? zombieTypeFromName(target.text()) : eZombieType::Any;
        if (mission.target == eZombieType::Nothing)
            cLogger::logInternal(eLogSeverity::AssetError, "Invalid kill target in mission:%s", name);
        break;
    case eMissionType::Script:
        if (target)
            cLogger::logInternal(eLogSeverity::AssetError, "invalid parameter 'target' for script mission '%s'", name);
        if (mission.count != 1)
            cLogger::logInternal(eLogSeverity::AssetError, "invalid parameter 'count' for script mission '%s'", name);
        // A script mission counts to one whatever the file says; another number is only reported.
        mission.count = 1;
        break;
    case eMissionType::Convoy: break;
    }
}

int cGameData::parseCollectTarget(json_node target, const char* mission) const
{
    for (int item = 0; item <= eCollactableItem::Explosive; item++) // those behind it have no name
    {
        // Case doesn't matter here, unlike in the mission types: "water" matches the second row
        // and gives 1. The number of the row is the number of the item, so the table must stay in
        // the order of the enum.
        if (strcasecmp(mCollactableItems[item].name, target.text()) != 0)
            continue;
        // Money is reported as a mistake, yet still returned as the target.
        if (item == eCollactableItem::Money)
            cLogger::logInternal(eLogSeverity::AssetError, "Invalid collectable item 'money' in mission:%s", mission);
        return item;
    }
    // A missing target ends up here too, since its empty text equals none of the names.
    cLogger::logInternal(eLogSeverity::AssetError, "Invalid collect target in mission:%s", mission);
    return eCollactableItem::None;
}

// --- arenas ---------------------------------------------------------------------------------------------------------

bool cGameData::loadKillemallMaps(const char* path)
{
    const cJsonFile file(path);
    for (const json_node node : file.root())
    {
        // The three times are taken by position, and one that is missing becomes 0.
        const json_node times = node.child("times");
        // The record is spelled out as a temporary because `make_unique` can't take designated
        // initializers itself. They must stay in the order in which the struct declares its
        // fields.
        mKillemallMaps.push_back(std::make_unique<sKillemallMapData>(sKillemallMapData{
            .id = node.child("id").toInt(),
            .name = node.name(),
            .level = node.child("level").text(),
            .icon = node.child("icon").text(),
            .iconInactive = node.child("icon_inactive").text(),
            .times = {times.child(0).toFloat(), times.child(1).toFloat(), times.child(2).toFloat()},
        }));
    }
    return bool(file);
}

bool cGameData::loadSurvivalMaps(const char* path)
{
    const cJsonFile file(path);
    for (const json_node node : file.root())
    {
        // The waves are kept as the text found in the file; nothing is opened or checked at this
        // point.
        mSurvivalMaps.push_back(std::make_unique<sSurvivalMapData>(sSurvivalMapData{
            .id = node.child("id").toInt(),
            .name = node.name(),
            .level = node.child("level").text(),
            .icon = node.child("icon").text(),
            .waves = node.child("waves").text(),
        }));
    }
    return bool(file);
}
