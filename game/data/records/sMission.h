#pragma once

#include "game/data/records/eCollactableItem.h"
#include "game/data/records/eZombieType.h"

#include <string>

namespace eMissionType
{
enum Enum
{
    Collect,
    Kill,
    Script, // the level's logic counts it down
    Convoy,
};
}

namespace eRewardType
{
enum Enum
{
    None,
    Coins,
    Vehicle,
    Weapon,
};
}

/// Somebody who speaks to the player.
struct sNpc
{
    std::string id;
    std::string name;
    std::string image; // the portrait
    bool male = false;
};

/// One task of a story map. How far the player has come with it is the save game's business.
struct sMission
{
    static constexpr int NONE = -1;       // as a mission's ID
    static constexpr int ALL_OTHERS = -2; // as the required mission

    struct sMessage
    {
        std::string npc;  // the speaker's ID
        std::string text; // with a label's colour codes
        int mainMissionID = 0;
    };

    struct sReward
    {
        eRewardType::Enum type = eRewardType::None;
        int value = 0;        // coins, or the ID of the vehicle or weapon
        std::string preName;  // what it is called while the mission runs
        std::string postName; // and once it is won
    };

    /// The objective in one line, such as "KILL 3 ZOMBIES". With `remaining` 0 it tells the whole count.
    std::string getInfo(int remaining) const;

    std::string name;
    int mapIndex = 0;
    int id = 0; // 0 to 31, once in each map
    eMissionType::Enum type = eMissionType::Script;
    int count = 1;
    int target = -1; // an `eZombieType` to kill or an `eCollactableItem` to collect
    int requiredMission = NONE;
    std::string info;     // the objective of a script or convoy mission
    sMessage preMessage;  // when it begins
    sMessage postMessage; // when it is done
    sReward reward;
};
