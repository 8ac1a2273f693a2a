#pragma once

#include "game/data/records/sMission.h"

#include <array>
#include <vector>

/// One chapter of the story, from "levels/missions.json": its level, its camp, its missions and how hard it is.
class cMapData
{
public:
    explicit cMapData(const char* name) : mName(name) {}

    const sMission* getMissionByID(int id) const; // or null
    float getZombieCoinsWorthMul() const { return 1.0f; }

    std::string mName;
    std::string mLevel;
    std::string mIcon;
    std::vector<sMission> mMissions; // in the order in which they are handed out

    std::string mBaseLevel;               // the camp
    float mBaseShadowMapDistance = 70.0f; // metres
    float mBaseAoDistance = 45.0f;

    float mZombieHpMod = 1.0f; // factors
    float mZombieDamageMod = 1.0f;
    float mFuelLossMul = 1.0f;
    float mZombieCoinsAdd = 1.0f; // no rule uses it
    int mConvoyHp = 600;
    bool mVirtualization = true; // actors sleep until they are seen
};

/// An arena of "levels/killmaps.json", to be cleared against the clock.
struct sKillemallMapData
{
    int id = 0;
    std::string name;
    std::string level;
    std::string icon;
    std::string iconInactive;     // while it is locked
    std::array<float, 3> times{}; // seconds for one, two and three stars
};

/// An arena of "levels/survivalmaps.json".
struct sSurvivalMapData
{
    int id = 0;
    std::string name;
    std::string level;
    std::string icon;
    std::string waves; // the file that lists them
};
