#include "game/actors/player/vehicleModels.h"

#include "engine/render/cRenderNodeModel.h"
#include "game/data/records/cVehicleData.h"

using namespace Zelk;

void showGunAtRest(const cRenderNodeModel& gun)
{
    hideMeshes(gun, MUZZLE_FLASH_MESH);
    hideMeshes(gun, MUZZLE_MESH);
}

float getWheelScale(const cRenderNodeModel& wheel, float radius)
{
    const bbox2 box = wheel.getLocalAABB();
    const float height = box.max.y - box.min.y;
    return height > 0.0f ? 2.0f * radius / height : 1.0f;
}

int findTurretParent(const cRenderNodeModel& chassis, const cVehicleData& record)
{
    return record.mTurretParentMesh.empty() ? 0 : chassis.findMesh(record.mTurretParentMesh);
}

const std::string* findChassisMod(const cVehicleData& record, int level)
{
    const std::string* model = nullptr;
    for (const sChassisMod& mod : record.mChassisMods)
        if (mod.minLevel <= level)
            model = &mod.renderName;
    return model;
}
