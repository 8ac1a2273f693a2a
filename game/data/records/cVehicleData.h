#pragma once

#include "engine/core/vecmath.h"
#include "game/data/records/cVehicleTuning.h"

#include <memory>

/// The vehicles that the rules know by their number. There may be others.
namespace eVehicleID
{
enum Enum
{
    Buggy = 0, // every story begins with it
    Tank = 3,  // always carries its own gun
    ConvoyTruck = 99,
    ConvoyAmbulance = 100,
    ConvoyLeader = 101,

    FirstNotForSale = ConvoyTruck,
};
}

/// Armour that is put on the chassis from some level of its upgrade on.
struct sChassisMod
{
    int minLevel = 0;
    std::string renderName;
};

/// A mesh that swings on a spring, such as an aerial. The values with Z are those about the second axis.
struct sSpringPartData
{
    std::string meshName;
    float springK = 0.0f; // stiffness
    float springD = 0.0f; // damping
    float angleLimit = 0.0f;
    float springKZ = 0.0f;
    float springDZ = 0.0f;
    float angleLimitZ = 0.0f;
};

/// A bone of the chassis model that follows a wheel.
class cWheelBoneDef
{
public:
    int mWheelIndex = 0;
    std::string mBoneName;
};

/// One vehicle of "vehicles/vehicles.json": its models, physics, sound and upgrades.
class cVehicleData
{
public:
    using tWheelBoneDefs = std::vector<std::unique_ptr<cWheelBoneDef>>;

    const std::string& getName() const { return mName; }
    const std::string& getChassisMesh() const { return mChassisMesh; }
    const std::string& getPhysics() const { return mPhysics; }
    const std::string& getWheelMesh() const { return mWheelMesh; }
    const std::string& getWheelPhysics() const { return mWheelPhysics; }

    /// Null for what is no part of a vehicle.
    const cVehicleTuning* getTuning(eTuningType::Enum type) const;

    const tWheelBoneDefs& getWheelBoneDefs() const { return mWheelBoneDefs; }
    void addWheelBoneDef(std::unique_ptr<cWheelBoneDef> def) { mWheelBoneDefs.push_back(std::move(def)); }

    int mID = -1;
    std::string mName = "noname";
    bool mIsTank = false;

    std::string mChassisMesh = "nomesh";
    std::string mMenuChassisMesh; // shown in the garage instead, when there is one
    std::string mWheelMesh = "nomesh";
    std::string mSoftShadow;
    std::vector<sChassisMod> mChassisMods;
    std::vector<sSpringPartData> mSpringParts;
    tWheelBoneDefs mWheelBoneDefs;
    Zelk::vec3 mTurretPos = {0.0f, 0.0f, 0.0f};
    std::string mTurretParentMesh; // the part of the model that carries the turret

    std::string mPhysics = "nophys";
    std::string mWheelPhysics = "nophys";
    float mSteerHelp = 0.0f;
    float mWheelWidth = 0.0f;  // metres
    float mSpawnHeight = 0.0f; // metres above the start point

    std::string mEngineSoundFile;
    int mEngineMinRpm = 1000;
    int mEngineMaxRpm = 6500;

    cVehicleEngineTuning mEngineTuning;
    cVehicleChassisTuning mChassisTuning;
    cVehicleAmmoBoxTuning mAmmoBoxTuning;
    cVehicleFuelTuning mFuelTuning;
};
