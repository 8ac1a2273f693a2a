/*
 * Puts a model node under the scene root and passes changes on to the render library by handle.
 * When a constructor succeeds, it ends in registerNode, directly or through addModel, and later
 * calls reach the node through getHandle. Getters and searches test that handle first and give an
 * empty result when it is 0. The functions for a single mesh take the mesh's own handle instead,
 * as findMeshes or getSubMeshIDs return it.
 */
#include "engine/render/cRenderNodeModel.h"

#include "engine/core/cLogger.h"
#include "engine/core/cSingleton.h"
#include "engine/render/cRenderRoot.h"
#include "engine/render/cRenderWorld.h"

namespace Zelk
{

cRenderNodeModel::cRenderNodeModel(cRenderWorld* world, const cRenderResModel& model) : cRenderNode(world)
{
    if (model.isLoaded())
        addModel(model);
}

cRenderNodeModel::cRenderNodeModel(cRenderWorld* world, const std::string& file, int flags) : cRenderNode(world)
{
    cRenderResModel model(file, flags);
    model.loadWithGeometry();
    addModel(model);
}

cRenderNodeModel::cRenderNodeModel(cRenderWorld* world, const cRenderResGeometry& geometry) : cRenderNode(world)
{
    registerNode(h3dAddModelNode(cRenderWorld::SCENE_ROOT, "", geometry.getHandle()));
}

// A handle of 0 means that no node was made. Then nothing is registered and only the log tells of
// it, so a constructed object is no proof of a node.
void cRenderNodeModel::addModel(const cRenderResModel& model)
{
    if (const int node = h3dAddModel(cRenderWorld::SCENE_ROOT, model.getHandle()))
        registerNode(node);
    else
        cLogger::logInternal(eLogSeverity::CodeError, "Invalid Model resource");
}

void cRenderNodeModel::setGeometry(const cRenderResGeometry& geometry)
{
    h3dSetNodeParamI(getHandle(), H3DModel::GeoResI, geometry.getHandle());
    // A new geometry alone leaves the boxes as they were, so the node's relative matrix is read
    // and written back unchanged. It starts as null so that the write is skipped if no matrix was
    // handed out.
    const float* relative = nullptr;
    getTransformMatrices(&relative, nullptr);
    if (relative)
        setTransformMatrix(relative); // has the boxes of the meshes calculated anew
}

cRenderResGeometry cRenderNodeModel::getGeometry() const
{
    return cRenderResGeometry(getHandle() ? h3dGetNodeParamI(getHandle(), H3DModel::GeoResI) : 0);
}

void cRenderNodeModel::setMaterial(const cRenderResMaterial& material)
{
    h3dSetNodeParamI(getHandle(), H3DModel::OverrideMatResI, material.getHandle());
}

cRenderResMaterial cRenderNodeModel::getMaterial() const
{
    return cRenderResMaterial(getHandle() ? h3dGetNodeParamI(getHandle(), H3DModel::OverrideMatResI) : 0);
}

void cRenderNodeModel::setInstanceParam(float a, float b, float c, float d)
{
    const float values[] = {a, b, c, d};
    for (int component = 0; component < 4; component++)
        h3dSetNodeParamF(getHandle(), H3DModel::InstanceDataF4, component, values[component]);
}

void cRenderNodeModel::setTransparentZOrderOffset(float offset)
{
    h3dSetNodeParamF(getHandle(), H3DModel::SortOffsetF, 0, offset);
}

void cRenderNodeModel::setSoftwareSkinning(bool on)
{
    h3dSetNodeParamI(getHandle(), H3DModel::SWSkinningI, on);
}

void cRenderNodeModel::setDynamicBatching(bool on)
{
    h3dSetNodeParamI(getHandle(), H3DModel::DynamicBatchingI, on);
}

void cRenderNodeModel::setupAnimStage(int stage, cRenderResAnimation animation, int layer, const std::string& startNode,
                                      bool additive)
{
    // Loaded first, so that the stage gets an animation with its data. The parameter is a copy but
    // shares the handle, so the load counts for everyone who uses this resource.
    animation.loadFromFile();
    h3dSetupModelAnimStage(getHandle(), stage, animation.getHandle(), layer, startNode.c_str(), additive);
}

bool cRenderNodeModel::setModelMorpher(const std::string& target, float weight)
{
    return h3dSetModelMorpher(getHandle(), target.c_str(), weight);
}

bool cRenderNodeModel::checkIntersection(const vec3& origin, const vec3& direction) const
{
    return getHandle() &&
           h3dCheckIntersection(getHandle(), origin.x, origin.y, origin.z, direction.x, direction.y, direction.z);
}

// --- meshes ---------------------------------------------------------------------------------------------------------

std::vector<int> cRenderNodeModel::getSubMeshIDs(int node, bool recursive)
{
    std::vector<int> meshes;
    cSingleton<cRenderRoot>::mSingleton->getSubMeshes(meshes, node, recursive);
    return meshes;
}

int cRenderNodeModel::findMesh(std::string_view part) const
{
    const std::vector<int> meshes = findMeshes(part);
    return meshes.empty() ? 0 : meshes.front();
}

// Asks for children by rising index until a handle of 0 ends the list. Only direct children count;
// for a mesh below another mesh use getSubMeshIDs with `recursive`. With "wheel", children named
// wheel_l and big_wheel are found, but Wheel_r is not.
std::vector<int> cRenderNodeModel::findMeshes(std::string_view part) const
{
    std::vector<int> meshes;
    if (!getHandle())
        return meshes;
    for (int i = 0; const int child = h3dGetNodeChild(getHandle(), i); i++)
        if (h3dGetNodeType(child) == h3dBgfx::SceneNodeTypes::Mesh &&
            std::string_view(getMeshName(child)).find(part) != part.npos)
            meshes.push_back(child);
    return meshes;
}

void cRenderNodeModel::setMeshMaterial(int mesh, const cRenderResMaterial& material)
{
    h3dSetNodeParamI(mesh, H3DMesh::MatResI, material.getHandle());
}

void cRenderNodeModel::getMeshTransformMatrices(int mesh, const float** relative, const float** absolute)
{
    h3dGetNodeTransMats(mesh, relative, absolute);
}

void cRenderNodeModel::setMeshTransform(int mesh, const vec3& translation, const ypr& rotation, const vec3& scale)
{
    // All three parts go into one matrix that replaces the old one, so a call that should only
    // move the mesh must repeat its rotation and scale.
    setMeshTransformMatrix(mesh, matrix4(quat(rotation), translation, scale).m);
}

bbox2 cRenderNodeModel::getMeshLocalAABB(int mesh)
{
    return cSingleton<cRenderRoot>::mSingleton->getLocalAABB(mesh);
}

} // namespace Zelk
