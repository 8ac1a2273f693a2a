#include "game/data/records/cVehicleData.h"

const cVehicleTuning* cVehicleData::getTuning(eTuningType::Enum type) const
{
    switch (type)
    {
    case eTuningType::Engine: return &mEngineTuning;
    case eTuningType::Chassis: return &mChassisTuning;
    case eTuningType::AmmoBox: return &mAmmoBoxTuning;
    case eTuningType::Fuel: return &mFuelTuning;
    default: return nullptr;
    }
}
