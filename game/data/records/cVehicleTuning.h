#pragma once

#include <string>
#include <vector>

namespace eTuningType
{
enum Enum
{
    Engine,
    Chassis,
    AmmoBox,
    Fuel,
    Weapon, // belongs to a weapon; those before it are the parts of a vehicle
};
constexpr int VEHICLE_PARTS = Weapon;
} // namespace eTuningType

/// A value that upgrades change: what it is before any purchase, and at the top level.
template <class T>
struct sTuningRange
{
    T first;
    T second;

    /// `fraction` comes from `cVehicleTuning::getLevelFraction`.
    float at(float fraction) const { return float(first) + (float(second) - float(first)) * fraction; }
};

/// One thing that the garage can upgrade: how many levels it has, what they cost and what the garage tells about it.
/// Level 0 is the state before any purchase. The classes below add what the upgrade changes.
class cVehicleTuning
{
public:
    struct sDisplayParam
    {
        std::string name;
        sTuningRange<int> range;
    };

    explicit cVehicleTuning(eTuningType::Enum type) : mType(type) {}

    /// Of the purchase that leads from `level` to the next one. Always a multiple of five.
    int getPrice(int level) const;
    int getTopLevel() const { return mLevels - 1; }
    /// 0 at level 0 and 1 at the top level; it goes on rising above that.
    float getLevelFraction(int level) const { return mLevels < 2 ? 0.0f : float(level) / float(getTopLevel()); }

    void addDisplayParam(const char* name, int first, int second) { mDisplayParams.push_back({name, {first, second}}); }

    int mLevels = 5;
    int mPrice = 10;                                  // of the first purchase
    sTuningRange<float> mPriceFactors = {2.0f, 2.0f}; // by which the second and the last purchase cost more
    std::vector<sDisplayParam> mDisplayParams;
    eTuningType::Enum mType;
};

class cVehicleEngineTuning : public cVehicleTuning
{
public:
    cVehicleEngineTuning() : cVehicleTuning(eTuningType::Engine) {}

    sTuningRange<float> mTorqueMul = {1.0f, 1.0f};
    sTuningRange<float> mTopSpeed = {99.0f, 99.0f}; // m/s
};

class cVehicleChassisTuning : public cVehicleTuning
{
public:
    cVehicleChassisTuning() : cVehicleTuning(eTuningType::Chassis) {}

    sTuningRange<int> mDurability = {100, 100}; // health
    sTuningRange<int> mArmor = {0, 0};
};

/// How much the box holds depends on the weapon: see `cWeaponUpgradeData::mAmmo`.
class cVehicleAmmoBoxTuning : public cVehicleTuning
{
public:
    cVehicleAmmoBoxTuning() : cVehicleTuning(eTuningType::AmmoBox) {}
};

class cVehicleFuelTuning : public cVehicleTuning
{
public:
    cVehicleFuelTuning() : cVehicleTuning(eTuningType::Fuel) {}

    sTuningRange<float> mFuelTank = {100.0f, 100.0f};
};

class cWeaponUpgradeData : public cVehicleTuning
{
public:
    cWeaponUpgradeData() : cVehicleTuning(eTuningType::Weapon) {}

    sTuningRange<int> mAmmo = {0, 0};     // over the levels of the vehicle's ammo box, not the weapon's own
    sTuningRange<int> mRpm = {20, 20};    // shots a minute
    sTuningRange<int> mZapChain = {6, 6}; // targets that an electric hit jumps to
};
