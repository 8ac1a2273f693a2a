#include "game/actors/player/vehicleModels.h"

#include "engine/render/cRenderNodeModel.h"
#include "game/data/records/cVehicleData.h"

#include <strings.h>

using namespace Zelk;

std::vector<int> findMeshesNamed(const cRenderNodeModel& model, const std::string& name)
{
    std::vector<int> meshes = cRenderNodeModel::getSubMeshIDs(model.getHandle(), false);
    std::erase_if(meshes, [&](int mesh) { return strcasecmp(cRenderNodeModel::getMeshName(mesh), name.c_str()) != 0; });
    return meshes;
}

int hideMeshes(const cRenderNodeModel& model, const char* part)
{
    int last = 0;
    for (const int mesh : model.findMeshes(part))
        cRenderNodeModel::showMesh(last = mesh, false);
    return last;
}

matrix4 getMeshMatrix(int mesh)
{
    const float* relative = nullptr;
    cRenderNodeModel::getMeshTransformMatrices(mesh, &relative, nullptr);
    return relative ? matrix4(relative) : matrix4();
}

vec3 getMeshTranslation(int mesh)
{
    return getMeshMatrix(mesh) * vec3();
}

matrix4 getWorldMatrix(int node)
{
    const float* absolute = nullptr;
    cRenderNodeModel::getMeshTransformMatrices(node, nullptr, &absolute);
    return absolute ? matrix4(absolute) : matrix4();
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
