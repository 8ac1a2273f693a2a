#pragma once

#include "h3d-bgfx/hbAnimation.h"
#include "h3d-bgfx/hbGeometry.h"
#include "h3d-bgfx/hbMaterial.h"
#include "h3d-bgfx/hbScene.h"

#include <cfloat>

namespace h3dBgfx
{

class JointNode;
class MeshNode;
class ModelPart;
class Tokenizer;

// Blueprints of the nodes in a model file.

struct ModelNodeTpl final : ModelNodeBaseTpl
{
    explicit ModelNodeTpl(const std::string& name) : ModelNodeBaseTpl(SceneNodeTypes::Model, name) {}
    std::unique_ptr<ModelNodeBaseTpl> clone() const override { return std::make_unique<ModelNodeTpl>(*this); }

    SmartResPtr<GeometryResource> geometry;
    std::array<float, 4> lodDists = {FLT_MAX, FLT_MAX, FLT_MAX, FLT_MAX}; // where the next coarser level begins
    bool softwareSkinning = false;
};

struct MeshNodeTpl final : ModelNodeBaseTpl
{
    explicit MeshNodeTpl(const std::string& name) : ModelNodeBaseTpl(SceneNodeTypes::Mesh, name) {}
    std::unique_ptr<ModelNodeBaseTpl> clone() const override { return std::make_unique<MeshNodeTpl>(*this); }

    SmartResPtr<MaterialResource> material;
    uint64_t primitiveState = 0; // bgfx state: triangles, or BGFX_STATE_PT_LINES
    uint32_t batchStart = 0;     // first index
    uint32_t batchCount = 0;     // number of indices
    uint32_t vertRStart = 0;     // first vertex
    uint32_t vertREnd = 0;       // last vertex
    int lodLevel = 0;            // 0 is the finest
};

struct JointNodeTpl final : ModelNodeBaseTpl
{
    explicit JointNodeTpl(const std::string& name) : ModelNodeBaseTpl(SceneNodeTypes::Joint, name) {}
    std::unique_ptr<ModelNodeBaseTpl> clone() const override { return std::make_unique<JointNodeTpl>(*this); }

    int jointIndex = 0; // into the geometry's joints; joint 0 never moves
};

/// A tree of blueprints from which models are placed in the scene, read from a text:
///
///     Model "rig"
///     {
///         geometry="models/rig.geo"
///         Joint "hip" { jointIndex=1 ty=1.2 }
///         Mesh "body" { material="#skin" batchStart=0 batchCount=96 vertRStart=0 vertREnd=79 }
///     }
///     Materials { Material skin { Shader="model.shader" } }
///
/// A material of the file itself is registered under the name of the model, "#" and its own name.
class ModelResource final : public Resource
{
public:
    ModelResource(const std::string& name, uint32_t flags) : Resource(ResourceTypes::Model, name, flags) {}

    std::unique_ptr<Resource> clone() override;
    void release() override { _root.reset(); }
    bool load(const char* data, int size) override; // true whatever is wrong with the text; faulty nodes are left out

    int getElemCount(int elem) override;
    int getParamI(int param, int index) override;
    void setParamI(int param, int index, int value) override;

    /// Lets the shaders of all materials prepare for drawing with these flags.
    void preloadShaderCombination(uint64_t flagsToAdd, uint64_t flagsToRemove) const;

    const ModelNodeTpl* getRoot() const { return _root.get(); } // null without a geometry

private:
    void parseMaterials(Tokenizer& tokens);

    std::vector<MeshNodeTpl*> getMeshes() const;          // a node before its children
    uint32_t* findMeshNumber(int param, int index) const; // null for what is no range of a mesh

    std::unique_ptr<ModelNodeTpl> _root;
};

/// A model in the scene. It owns what its meshes share: the geometry, the pose, and how they are drawn.
///
/// Nothing animates by itself: `update` makes the pose that the stages ask for. Geometries are shared between models,
/// except where a model morphs or skins on the CPU and needs vertices of its own.
class ModelNode final : public SceneNode
{
public:
    static constexpr uint32_t MAX_BATCH_COPIES = 15; // models drawn at once with dynamic batching

    explicit ModelNode(const ModelNodeTpl& tpl);
    ~ModelNode() override;

    static int addNodes(const ModelResource& resource); // the new model's handle

    bool setupAnimStage(int stage, AnimationResource* animation, int layer, const char* startNode, bool additive);
    bool setAnimParams(int stage, float time, float weight); // time in frames
    bool setMorphParam(const char* target, float weight);    // an empty name sets all; false when there is none
    void setHardwareInstanceData(const float* data, int count, int stride); // stride in bytes
    void update(int flags);                                                 // ModelUpdateFlags

    void setFlags(uint16_t flags, bool recursive) override;
    void setWorld(uint16_t world) override;
    int getParamI(int param) override;
    void setParamI(int param, int value) override;
    float getParamF(int param, int component) override;
    void setParamF(int param, int component, float value) override;
    BoundingBox getBBox() override;
    bool checkIntersection(const Vec3f& origin, const Vec3f& direction, Vec3f& intersection) override;

    void markDirty() override;
    void onUpdateTransform() override;
    void onDetach() override;

    GeometryResource* getGeometry() const { return _geometry.get(); }
    bool isMadeOf(const GeometryResource& geometry) const // even when it draws a copy of its own
    {
        return _geometry.get() == &geometry || _baseGeometry.get() == &geometry;
    }
    const std::vector<ModelPart*>& getChildren() const { return _children; }

    // For the parts
    void setPartsDirty() { _partsDirty = true; } // one has come
    void setPartMoved() { _transformDirty = true; }
    void setPoseDirty() { _poseDirty = true; } // a joint has moved
    void setSkinningMatrix(int joint, const Matrix4f& skeletonTrans);

    // For the scene manager, ahead of an update
    void prefetchPartList() const { prefetch(_parts.data(), _parts.size() * sizeof(ModelPart*)); }
    void prefetchParts() const;

    // For drawing
    void prefetchForDrawing() const { prefetchFields(_geometry, _instanceCount); }
    bool isBatched() const { return _dynamicBatching; }
    bool isSkinnedOnGpu() const { return !_softwareSkinning && _skinMatrices.size() > 1; }
    uint32_t getJointCount() const { return uint32_t(_skinMatrices.size()); }
    const std::vector<Matrix4f>& getSkinningMatrices() const { return _skinMatrices; }
    MaterialResource* getOverrideMaterial() const { return _overrideMaterial.get(); }
    const std::array<float, 4>& getInstanceData() const { return _instanceData; }
    uint32_t getInstanceCount() const { return _instanceCount; }
    bool setInstances() const; // for the next draw; false when there is no room left in this frame
    float getSortOffset() const { return _sortOffset; }
    bool hasLod() const { return _lodDists[0] != FLT_MAX; }
    int calcLodLevel(const Vec3f& cameraPosition) const;

private:
    struct Morpher
    {
        std::string name;
        float weight = 0.0f;
    };

    void addParts(const ModelNodeBaseTpl& tpl, ModelPart* parent, std::vector<ModelPart*>& children);
    void recreateNodeList(); // what follows from the parts, when they have changed
    void setGeometryRes(GeometryResource& geometry);
    void setSoftwareSkinning(bool on);
    void setDynamicBatching(bool on);
    void updateLocalMeshAABBs();
    void growMeshAABBs(); // to hold vertices that joints have carried away
    void updateGeometry();
    void morph();
    void skin();
    float* findFloat(int param, int component);

    // What every update needs comes first (see `prefetchPlace`), then what drawing needs for every mesh in sight.
    std::vector<ModelPart*> _parts;              // all meshes and joints, parents first; the scene manager owns them
    std::vector<JointNode*> _joints;             // those that move vertices
    SmartResPtr<GeometryResource> _baseGeometry; // the shared one, when `_geometry` is the model's own copy
    SmartResPtr<GeometryResource> _geometry;
    uint32_t _geometryRevision = 0; // of the shared one
    bool _partsDirty = true;
    bool _allPartsMoved = false; // they learn it with the next update: a model is marked many times a frame
    bool _softwareSkinning = false;
    bool _dynamicBatching = false;
    std::array<float, 4> _instanceData = {}; // free for the shader
    std::array<float, 4> _lodDists;

    SmartResPtr<MaterialResource> _overrideMaterial;
    std::vector<Matrix4f> _skinMatrices; // one for each joint of the geometry
    uint32_t _instanceCount = 1;         // from 2 on, every mesh is drawn that often with the data of `_instances`
    uint32_t _instanceStride = 0;        // bytes
    std::vector<uint8_t> _instances;
    float _sortOffset = 0.0f; // added to the distance by which blended meshes are ordered
    bool _poseDirty = false;  // since the vertices were last skinned here
    bool _morphDirty = false; // since they were last morphed

    std::vector<ModelPart*> _children; // those right below the model
    std::vector<MeshNode*> _meshes;
    std::vector<Morpher> _morphers; // one for each morph target
    AnimationController _animation;
};

} // namespace h3dBgfx
