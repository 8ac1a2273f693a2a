#pragma once

#include "engine/render/cRenderNode.h"
#include "engine/render/cRenderResMaterial.h"
#include "engine/render/cRenderResModel.h"

#include <string_view>

namespace Zelk
{

/// A model that stands in the scene.
class cRenderNodeModel : public cRenderNode
{
public:
    cRenderNodeModel(cRenderWorld* world, const cRenderResModel& model);       // no node unless the model is loaded
    cRenderNodeModel(cRenderWorld* world, const std::string& file, int flags); // loads it first
    cRenderNodeModel(cRenderWorld* world, const cRenderResGeometry& geometry); // without meshes

    void setFlags(int flags, bool recursive) { setNodeFlags(flags, recursive); }

    void setGeometry(const cRenderResGeometry& geometry);
    cRenderResGeometry getGeometry() const;
    /// Its switches replace those of the meshes' materials, its values and textures come first. Empty: none.
    void setMaterial(const cRenderResMaterial& material);
    cRenderResMaterial getMaterial() const;

    void setInstanceParam(float a, float b, float c, float d); // what the shaders know as this one's own values
    void setTransparentZOrderOffset(float offset); // meters by which it counts as farther away among blended things
    void setSoftwareSkinning(bool on);
    void setDynamicBatching(bool on); // drawn together with others of its kind

    // Animation: stages are mixed by layer and weight, then `update` moves the bones.

    void setupAnimStage(int stage, cRenderResAnimation animation, int layer, const std::string& startNode,
                        bool additive);
    void setAnimParams(int stage, float time, float weight) { h3dSetModelAnimParams(getHandle(), stage, time, weight); }
    bool setModelMorpher(const std::string& target, float weight);
    void update(int flags) { h3dUpdateModel(getHandle(), flags); } // h3dBgfx::ModelUpdateFlags

    /// Whether the way from the origin to origin + direction meets a triangle.
    bool checkIntersection(const vec3& origin, const vec3& direction) const;

    // The meshes inside, by their node handles.

    /// Those below the node, each followed by its own when `recursive`.
    static std::vector<int> getSubMeshIDs(int node, bool recursive);

    /// The model's first own mesh with this in its name, case and all; 0 when there is none.
    int findMesh(std::string_view part) const;
    /// All of them, in the model's order.
    std::vector<int> findMeshes(std::string_view part) const;

    static const char* getMeshName(int mesh) { return h3dGetNodeParamStr(mesh, H3DNodeParams::NameStr); }
    static int getMeshMaterialID(int mesh) { return h3dGetNodeParamI(mesh, H3DMesh::MatResI); }
    static void setMeshMaterial(int mesh, const cRenderResMaterial& material);
    static void setMeshFlags(int mesh, int flags, bool recursive) { h3dSetNodeFlags(mesh, flags, recursive); }

    static void showMesh(int mesh, bool shown) { setMeshFlags(mesh, shown ? 0 : HIDDEN, true); }

    static void getMeshTransformMatrices(int mesh, const float** relative, const float** absolute);
    static void setMeshTransformMatrix(int mesh, const float* relative) { h3dSetNodeTransMat(mesh, relative); }
    static void setMeshTransform(int mesh, const vec3& translation, const ypr& rotation, const vec3& scale);
    static bbox2 getMeshLocalAABB(int mesh);

    static int getMeshBatchStart(int mesh) { return h3dGetNodeParamI(mesh, H3DMesh::BatchStartI); } // first index
    static int getMeshBatchCount(int mesh) { return h3dGetNodeParamI(mesh, H3DMesh::BatchCountI); } // indices
    static int getMeshVertRStart(int mesh) { return h3dGetNodeParamI(mesh, H3DMesh::VertRStartI); } // first vertex
    static int getMeshVertREnd(int mesh) { return h3dGetNodeParamI(mesh, H3DMesh::VertREndI); }     // last vertex

private:
    friend cRenderNode;
    explicit cRenderNodeModel(int node) : cRenderNode(node) {}

    void addModel(const cRenderResModel& model);
};

} // namespace Zelk
