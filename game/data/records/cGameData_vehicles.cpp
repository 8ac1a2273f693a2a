// Reading the vehicles and the weapons.

#include "game/data/records/cGameData.h"

#include "engine/io/cJsonFile.h"

#include <string_view>

using namespace Zelk;

// Compared to the letter by `toWeaponType`. A weapon of type "tankturret" is left out of the
// garage's list and count.
static constexpr std::pair<std::string_view, eWeaponType::Enum> WEAPON_TYPES[] = {
    {"machinegun", eWeaponType::MachineGun}, {"rocketlauncher", eWeaponType::RocketLauncher},
    {"electric", eWeaponType::Electric},     {"shotgun", eWeaponType::Shotgun},
    {"tankturret", eWeaponType::TankTurret},
};

// Takes the first two elements by position. A missing pair gives 0 and 0, which replaces the
// default of the field it is assigned to.
static sTuningRange<int> toIntRange(json_node pair)
{
    return {pair.child(0).toInt(), pair.child(1).toInt()};
}

static sTuningRange<float> toFloatRange(json_node pair)
{
    return {pair.child(0).toFloat(), pair.child(1).toFloat()};
}

// Works on the base that vehicle parts and weapon upgrades share, so both describe prices with the
// same keys.
static void parsePrices(json_node block, cVehicleTuning& tuning)
{
    tuning.mPrice = block.child("price").toInt();
    tuning.mPriceFactors = toFloatRange(block.child("pricemod"));
}

// --- vehicles -------------------------------------------------------------------------------------------------------

static void parseModels(json_node node, cVehicleData& vehicle)
{
    vehicle.mChassisMesh = node.child("chassismesh").text();
    vehicle.mMenuChassisMesh = node.child("menuchassismesh").text();
    vehicle.mWheelMesh = node.child("wheelmesh").text();
    vehicle.mSoftShadow = node.child("softshadow").text();

    // Read by position as x, y and z; without the key the turret sits at 0, 0, 0.
    const json_node turret = node.child("turretpos");
    vehicle.mTurretPos = {turret.child(0).toFloat(), turret.child(1).toFloat(), turret.child(2).toFloat()};
    vehicle.mTurretParentMesh = node.child("turretparentmesh").text();
}

/// Each of these keys may stand any number of times.
static void parseParts(json_node node, cVehicleData& vehicle)
{
    // Asking for a child by its key gives a single node, so keys that repeat need a walk over all
    // children. Names that match none of the three pass by without a message, as they belong to
    // the other parse functions.
    for (const json_node part : node)
    {
        const std::string_view key = part.name();
        if (key == "chassismod")
        {
            vehicle.mChassisMods.push_back({part.child("minlevel").toInt(), part.child("rendername").text()});
        }
        else if (key == "springpart")
        {
            vehicle.mSpringParts.push_back({
                .meshName = part.child("meshname").text(),
                .springK = part.child("springk").toFloat(),
                .springD = part.child("springd").toFloat(),
                .angleLimit = part.child("anglelimit").toFloat(),
                .springKZ = part.child("springkz").toFloat(),
                .springDZ = part.child("springdz").toFloat(),
                .angleLimitZ = part.child("anglelimitz").toFloat(),
            });
        }
        else if (key == "wheelbonedef")
        {
            // The vehicle takes over ownership of the definition.
            vehicle.addWheelBoneDef(
                std::make_unique<cWheelBoneDef>(part.child("wheelid").toInt(), part.child("name").text()));
        }
    }
}

static void parseDriving(json_node node, cVehicleData& vehicle)
{
    vehicle.mPhysics = node.child("physics").text();
    vehicle.mWheelPhysics = node.child("wheelphysics").text();
    vehicle.mSteerHelp = node.child("steerhelp").toFloat();
    vehicle.mWheelWidth = node.child("wheelwidth").toFloat();
    vehicle.mSpawnHeight = node.child("spawnheight").toFloat();

    // Without this block the file name and both engine speeds keep their defaults.
    if (const json_node sound = node.child("enginesound"))
    {
        vehicle.mEngineSoundFile = sound.child("file").text();
        vehicle.mEngineMinRpm = sound.child("minrpm").toInt();
        vehicle.mEngineMaxRpm = sound.child("maxrpm").toInt();
    }
}

bool cGameData::loadVehicles(const char* path)
{
    const cJsonFile file(path);
    // The vehicles are one level deeper than the weapons or arenas: they are the children of the
    // root's first child, whatever that is called.
    for (const json_node node : file.root().first_child())
    {
        auto vehicle = std::make_unique<cVehicleData>();
        vehicle->mID = node.child("id").toInt();
        vehicle->mName = node.child("name").text();
        vehicle->mIsTank = bool(node.child("istank")); // whatever its value
        parseModels(node, *vehicle);
        parseParts(node, *vehicle);
        parseDriving(node, *vehicle);
        parseVehicleTuning(node, vehicle.get());
        // Appended only when complete, since the list holds const records. The order of the file
        // is kept, and `getNumPlayerVehicles` relies on it: vehicles for sale must come before the
        // others.
        mVehicles.push_back(std::move(vehicle));
    }
    return bool(file);
}

// Each part is read in two steps: `open` fills in the levels, prices and display values, then the
// block it returns is asked for what only that part has. A missing part gives an empty node, which
// skips the second step.
void cGameData::parseVehicleTuning(json_node node, cVehicleData* vehicle)
{
    // Reads what all blocks have. A part without a block keeps its defaults.
    const auto open = [node](const char* key, cVehicleTuning& tuning) {
        const json_node block = node.child(key);
        if (block)
        {
            tuning.mLevels = block.child("levels").toInt();
            parsePrices(block, tuning);
            parseVehicleTuningDisplay(&tuning, block.child("display"));
        }
        return block;
    };

    // Defaults hold only when the whole block is missing. A block with "levels" 5 and "topspeed"
    // [100, 140] but no "torquemul" sets 5 levels, a top speed from 100 to 140 and a torque range
    // of 0 to 0.
    if (const json_node engine = open("enginetuning", vehicle->mEngineTuning))
    {
        vehicle->mEngineTuning.mTorqueMul = toFloatRange(engine.child("torquemul"));
        vehicle->mEngineTuning.mTopSpeed = toFloatRange(engine.child("topspeed"));
    }
    if (const json_node chassis = open("chassistuning", vehicle->mChassisTuning))
    {
        vehicle->mChassisTuning.mDurability = toIntRange(chassis.child("dura"));
        vehicle->mChassisTuning.mArmor = toIntRange(chassis.child("armor"));
    }
    // Ammo has nothing beyond the common values, so the returned block isn't needed.
    open("ammotuning", vehicle->mAmmoBoxTuning);
    if (const json_node fuel = open("fueltuning", vehicle->mFuelTuning))
        vehicle->mFuelTuning.mFuelTank = toFloatRange(fuel.child("fueltank"));
}

void cGameData::parseVehicleTuningDisplay(cVehicleTuning* tuning, json_node display)
{
    // The keys are free: each one is the name of a value to display, with its pair of numbers.
    // "SPEED": [40, 90] is added as "SPEED", 40 and 90. A missing display block adds nothing.
    for (const json_node parameter : display)
    {
        const auto [first, second] = toIntRange(parameter);
        tuning->addDisplayParam(parameter.name(), first, second);
    }
}

// --- weapons --------------------------------------------------------------------------------------------------------

static eWeaponType::Enum toWeaponType(json_node node)
{
    for (const auto& [name, type] : WEAPON_TYPES)
        if (name == node.text())
            return type;
    // An unknown or missing type makes the weapon a machine gun, without a message in the log.
    return eWeaponType::MachineGun;
}

static void parseWeaponTuning(json_node block, cWeaponUpgradeData& upgrade)
{
    // The key is "maxlevels" here, but "levels" for the parts of a vehicle. There is no test for a
    // missing block either: a weapon without one gets 0 levels, a price of 0 and ranges of 0 to 0.
    upgrade.mLevels = block.child("maxlevels").toInt();
    parsePrices(block, upgrade);
    upgrade.mRpm = toIntRange(block.child("rpm"));
    upgrade.mAmmo = toIntRange(block.child("ammo"));
    upgrade.mZapChain = toIntRange(block.child("zapchain"));
}

static cWeaponData::sMk parseMk(json_node node)
{
    return {
        .startLevel = node.child("startlevel").toInt(),
        .damage = node.child("damage").toInt(),
        .meshName = node.child("meshname").text(),
        .iconIndex = node.child("iconIndex").toInt(),
    };
}

bool cGameData::loadWeapons(const char* path)
{
    const cJsonFile file(path);
    for (const json_node node : file.root())
    {
        auto weapon = std::make_unique<cWeaponData>();
        weapon->mID = node.child("id").toInt();
        weapon->mName = node.child("name").text();
        weapon->mDescription = node.child("desc").text();
        weapon->mRange = node.child("range").toFloat();
        weapon->mType = toWeaponType(node.child("type"));
        parseWeaponTuning(node.child("weapontuning"), weapon->mUpgrade);
        // The record sets the number of entries, not the file. Further ones in the file are
        // ignored, and those it lacks are filled with 0 and empty texts.
        for (int i = 0; i < std::ssize(weapon->mMks); i++)
            weapon->mMks[i] = parseMk(node.child("mks").child(i));
        mWeapons.push_back(std::move(weapon));
    }
    return bool(file);
}
