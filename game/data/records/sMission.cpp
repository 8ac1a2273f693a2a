#include "game/data/records/sMission.h"

#include "game/data/records/cGameData.h"

#include <cstdio>

std::string sMission::getInfo(int remaining) const
{
    const int number = remaining == 0 ? count : remaining;
    const bool lastOne = remaining == 1;

    char line[128] = "";
    if (type == eMissionType::Collect)
    {
        if (const sCollactableItem* item = gameData().getCollactableItem(target))
            std::snprintf(line, sizeof line, "COLLECT %d %s", number, lastOne ? item->singular : item->plural);
    }
    else if (type == eMissionType::Kill && target == eZombieType::Any)
    {
        std::snprintf(line, sizeof line, lastOne ? "KILL 1 ZOMBIE" : "KILL %d ZOMBIES", number);
    }
    else if (type == eMissionType::Kill)
    {
        const char* kind = toString(eZombieType::Enum(target));
        if (lastOne)
            std::snprintf(line, sizeof line, "KILL 1 %s ZOMBIE", kind);
        else
            std::snprintf(line, sizeof line, "KILL %d %s ZOMBIES", number, kind);
    }
    else
    {
        std::snprintf(line, sizeof line, "%s", info.c_str());
    }
    return line;
}
