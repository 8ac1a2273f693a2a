#pragma once

#include "game/data/records/cVehicleTuning.h"

#include <array>

/// How a weapon shoots.
namespace eWeaponType
{
enum Enum : int
{
    MachineGun,
    RocketLauncher,
    Electric,
    Shotgun,
    TankTurret, // the garage doesn't list it
};
}

/// The weapons that the rules know by their number.
namespace eWeaponID
{
enum Enum
{
    None = -1,
    MachineGun = 0,
    RocketLauncher = 3,
    Shotgun = 6,
    Electric = 9,
    TankTurret = 12,
};
}

/// One weapon of "vehicles/weapons.json". As it is upgraded it goes through three marks, each with a look and a damage
/// of its own.
class cWeaponData
{
public:
    struct sMk
    {
        int startLevel = 0;
        int damage = 0;
        std::string meshName;
        int iconIndex = 0;
    };

    // Below the first mark's start level there is no mesh and no damage.
    const std::string& getMeshName(int level) const;
    int getDamage(int level) const;
    int getIconIndex(int level) const { return mMks[getMkIndex(level)].iconIndex; }
    int getMkIndex(int level) const;

    int mID = -1;
    std::string mName = "BFG";
    std::string mDescription;
    eWeaponType::Enum mType = eWeaponType::MachineGun;
    float mRange = 15.0f; // metres
    cWeaponUpgradeData mUpgrade;
    std::array<sMk, 3> mMks;

private:
    const sMk& getReachedMk(int level) const;
};
