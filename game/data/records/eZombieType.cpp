#include "game/data/records/eZombieType.h"

#include <string_view>

namespace
{

struct sZombieName
{
    eZombieType::Enum type;
    std::string_view inFile;
    const char* shown;
};

constexpr sZombieName ZOMBIE_NAMES[] = {
    {eZombieType::Any, "any", ""},
    {eZombieType::Basic, "basic", "BASIC"},
    {eZombieType::Armored, "armored", "ARMORED"},
    {eZombieType::Charger, "charger", "CHARGER"},
    {eZombieType::Exploding, "exploding", "EXPLODING"},
    {eZombieType::Corrosive, "corrosive", "SPITTER"},
    {eZombieType::Boss, "boss", "BOSS"},
    {eZombieType::Thrower, "thrower", "THROWER"},
    {eZombieType::Grenadier, "grenadier", "GRENADIER"},
};

} // namespace

const char* toString(eZombieType::Enum type)
{
    for (const sZombieName& name : ZOMBIE_NAMES)
        if (name.type == type)
            return name.shown;
    return "";
}

eZombieType::Enum zombieTypeFromName(const char* name)
{
    for (const sZombieName& known : ZOMBIE_NAMES)
        if (known.inFile == name)
            return known.type;
    return eZombieType::Nothing;
}
