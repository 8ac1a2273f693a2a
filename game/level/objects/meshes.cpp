/*
 * Finds a model's meshes by name, hides them and reads their matrices, working on plain integer
 * handles of which 0 stands for no mesh.
 */
#include "game/level/objects/meshes.h"

#include "engine/render/cRenderNodeModel.h"

#include <strings.h>

using namespace Zelk;

std::vector<int> findMeshesNamed(const cRenderNodeModel& model, const std::string& name)
{
    std::vector<int> meshes = cRenderNodeModel::getSubMeshIDs(model.getHandle(), false);
    // The whole name must match, so "Lamp" is found as "LAMP" but not as "lamp2".
    std::erase_if(meshes, [&](int mesh) { return strcasecmp(cRenderNodeModel::getMeshName(mesh), name.c_str()) != 0; });
    return meshes;
}

int findLastMesh(const cRenderNodeModel& model, const char* part)
{
    const std::vector<int> meshes = model.findMeshes(part);
    return meshes.empty() ? 0 : meshes.back();
}

int hideMeshes(const cRenderNodeModel& model, const char* part)
{
    const std::vector<int> meshes = model.findMeshes(part);
    for (const int mesh : meshes)
        cRenderNodeModel::showMesh(mesh, false);
    return meshes.empty() ? 0 : meshes.back();
}

matrix4 getMeshMatrix(int mesh)
{
    const float* relative = nullptr;
    cRenderNodeModel::getMeshTransformMatrices(mesh, &relative, nullptr);
    // The pointer stays null unless the call sets it; a default matrix then stands in, so callers
    // need no check.
    return relative ? matrix4(relative) : matrix4();
}

vec3 getMeshTranslation(int mesh)
{
    // Transforms the mesh's own origin; where that ends up is the translation.
    return getMeshMatrix(mesh) * vec3();
}

matrix4 getWorldMatrix(int node)
{
    const float* absolute = nullptr;
    cRenderNodeModel::getMeshTransformMatrices(node, nullptr, &absolute);
    return absolute ? matrix4(absolute) : matrix4();
}
