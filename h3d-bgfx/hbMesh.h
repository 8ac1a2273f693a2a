#pragma once

#include "h3d-bgfx/hbModel.h"
#include "h3d-bgfx/hbRenderer.h"

namespace h3dBgfx
{

/// A node inside a model: a mesh or a joint. It moves with its parent, and animations move it by its name.
class ModelPart : public SceneNode, public IAnimatableNode
{
public:
    ModelPart(const ModelNodeBaseTpl& tpl, ModelNode& model, ModelPart* parent);

    SceneNode& getParent() const; // the model or another part
    const std::vector<ModelPart*>& getChildren() const { return _children; }

    using SceneNode::setTransform;
    void setTransform(const Matrix4f& matrix) override; // relative to the parent
    void getTransMatrices(const Matrix4f** relative, const Matrix4f** absolute) override;
    void setFlags(uint16_t flags, bool recursive) override;
    void setWorld(uint16_t world) override;
    const char* getParamStr(int param) override;

    void markDirty() override;
    void onUpdateTransform() override;
    void onAttach() override;

    const std::string& getANName() const override { return _name; }
    IAnimatableNode* getANParent() const override { return _parent; }
    Matrix4f& getANRelTransRef() override { return _relTrans; }

protected:
    friend class ModelNode;

    void markChildrenDirty();

    ModelNode& _model;
    ModelPart* const _parent; // null right below the model
    const std::string _name;
    std::vector<ModelPart*> _children;
    Matrix4f _relTrans;
};

/// Draws a range of its model's geometry with one material.
class MeshNode final : public ModelPart
{
public:
    MeshNode(const MeshNodeTpl& tpl, ModelNode& model, ModelPart* parent);

    void setFlags(uint16_t flags, bool recursive) override;
    void setWorld(uint16_t world) override;
    int getParamI(int param) override;
    void setParamI(int param, int value) override;
    BoundingBox getBBox() override { return _box; }
    bool checkIntersection(const Vec3f& origin, const Vec3f& direction, Vec3f& intersection) override;

    void onUpdateTransform() override;
    void onAttach() override;
    void onDetach() override;

    const BoundingBox& getLocalBBox() const { return _localBox; }
    void setBBox(const BoundingBox& box); // in the world

    // The render function of meshes, see `Renderer::registerRenderFunc`.
    static void rendererInit();
    static void rendererRelease();
    static void rendererDraw(const Vec3f& cameraPosition, const RenderableCommand* commands, int count);

private:
    friend class ModelNode;
    struct Batch;
    struct Look;
    class Pass;

    MeshInfo getRange() const { return {_batchStart, _batchCount}; }
    void prefetchForDrawing() const;
    bool isDrawable(const Vec3f& cameraPosition) const;
    bool fillVertices(bgfx::TransientVertexBuffer& vertices) const; // for geometry that changes all the time
    uint32_t getSortKey(const Vec3f& cameraPosition) const;         // where it is blended

    SmartResPtr<MaterialResource> _material;
    uint64_t _primitiveState;
    uint32_t _batchStart, _batchCount; // indices
    uint32_t _vertRStart, _vertREnd;   // first and last vertex
    int _lodLevel;
    bool _batchable = true; // may be drawn together with equal meshes of other models
    int _entry = 0;         // in the visibility list
    BoundingBox _localBox;
    BoundingBox _box; // in the world

    static inline bgfx::UniformHandle _uniInstanceParam = BGFX_INVALID_HANDLE; // instance data of a batch's models
};

/// A bone: moves the vertices that follow it.
class JointNode final : public ModelPart
{
public:
    JointNode(const JointNodeTpl& tpl, ModelNode& model, ModelPart* parent);

    int getParamI(int param) override;
    using ModelPart::setTransform;
    void setTransform(const Matrix4f& matrix) override;
    void onUpdateTransform() override;

    int getJointIndex() const { return _jointIndex; }
    Vec3f getSkeletonPosition() const { return _skeletonTrans.getTranslation(); }

private:
    const int _jointIndex;   // into the geometry's joints; 0 moves nothing
    Matrix4f _skeletonTrans; // relative to the model, through joints only
};

} // namespace h3dBgfx
