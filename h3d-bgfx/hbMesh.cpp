/*
 * Keeps the tree of meshes and joints inside a model. Setting a transform only stores the relative
 * matrix and marks the node, its descendants and the model; onUpdateTransform works out the
 * absolute matrix later and needs the parent's to be current by then. From there a mesh passes its
 * world box to the visibility manager, where it holds an entry from onAttach on, and a joint
 * passes its matrix to the model for skinning. Meshes also answer picking, against the box first
 * and then triangle by triangle.
 */
#include "h3d-bgfx/hbMesh.h"

#include "h3d-bgfx/hbModules.h"

#include <algorithm>

namespace h3dBgfx
{

namespace
{

constexpr float PARALLEL_RAY = 1e-6f;

/// Where along the segment, from 0 to 1, it meets the triangle; FLT_MAX when it doesn't.
float rayTriangleIntersection(const Vec3f& origin, const Vec3f& direction, const Vec3f& a, const Vec3f& b,
                              const Vec3f& c)
{
    // Solves for the weights u of b and v of c and the way t along the direction. From (0.25,
    // 0.25, 1) along (0, 0, -2) to the triangle (0, 0, 0), (1, 0, 0), (0, 1, 0), the determinant
    // is 2, u = v = 0.25 and t = 0.5.
    const Vec3f ab = b - a, ac = c - a;
    const Vec3f p = cross(direction, ac);
    const float determinant = dot(ab, p);
    // The absolute value lets both sides of a triangle be hit.
    if (std::fabs(determinant) < PARALLEL_RAY)
        return FLT_MAX;
    const Vec3f q = cross(origin - a, ab);
    const float u = dot(origin - a, p) / determinant;
    const float v = dot(direction, q) / determinant;
    const float t = dot(ac, q) / determinant;
    return u >= 0.0f && v >= 0.0f && u + v <= 1.0f && t >= 0.0f && t <= 1.0f ? t : FLT_MAX;
}

bool meetsBox(const Vec3f& origin, const Vec3f& direction, const BoundingBox& box)
{
    const float o[] = {origin.x, origin.y, origin.z}, d[] = {direction.x, direction.y, direction.z};
    const float low[] = {box.min.x, box.min.y, box.min.z}, high[] = {box.max.x, box.max.y, box.max.z};
    // Narrows the segment to the part inside all three pairs of planes. From x = -1 with direction
    // 4, a box from 0 to 1 leaves 0.25 to 0.5; if nothing is left, entry exceeds exit.
    float entry = 0.0f, exit = 1.0f;
    for (int axis = 0; axis < 3; axis++)
    {
        // Dividing by 0 could give NaN for an origin on a face, so here the origin itself must lie
        // between the planes.
        if (d[axis] == 0.0f)
        {
            if (o[axis] < low[axis] || o[axis] > high[axis])
                return false;
            continue;
        }
        const float a = (low[axis] - o[axis]) / d[axis], b = (high[axis] - o[axis]) / d[axis];
        entry = std::max(entry, std::min(a, b));
        exit = std::min(exit, std::max(a, b));
    }
    return entry <= exit;
}

} // namespace

ModelPart::ModelPart(const ModelNodeBaseTpl& tpl, ModelNode& model, ModelPart* parent)
    : SceneNode(tpl.type), _model(model), _parent(parent), _name(tpl.name),
      _relTrans(Matrix4f::compose(tpl.translation, tpl.rotation, tpl.scale))
{}

SceneNode& ModelPart::getParent() const
{
    return _parent ? static_cast<SceneNode&>(*_parent) : _model;
}

void ModelPart::setTransform(const Matrix4f& matrix)
{
    _relTrans = matrix;
    markDirty();
}

void ModelPart::getTransMatrices(const Matrix4f** relative, const Matrix4f** absolute)
{
    if (relative)
        *relative = &_relTrans;
    if (absolute)
    {
        // The absolute matrix may be out of date until the model has updated its parts. Callers
        // get pointers into the node, not copies.
        _model.updateTransform();
        *absolute = &_absTrans;
    }
}

void ModelPart::setFlags(uint16_t flags, bool recursive)
{
    _flags = flags;
    for (ModelPart* child : _children)
        if (recursive)
            child->setFlags(flags, true);
}

void ModelPart::setWorld(uint16_t world)
{
    _world = world;
    for (ModelPart* child : _children)
        child->setWorld(world);
}

const char* ModelPart::getParamStr(int param)
{
    return param == H3DNodeParams::NameStr ? _name.c_str() : SceneNode::getParamStr(param);
}

void ModelPart::markDirty()
{
    SceneNode::markDirty();
    _model.setPartMoved();
    markChildrenDirty();
}

// Sets the flags directly instead of calling markDirty on each child, which would tell the model
// again for every descendant.
void ModelPart::markChildrenDirty()
{
    for (ModelPart* child : _children)
    {
        child->_transformDirty = true;
        child->_transformChanged = true;
        child->markChildrenDirty();
    }
}

void ModelPart::onUpdateTransform()
{
    Matrix4f::fastMult43(_absTrans, getParent().getAbsTrans(), _relTrans);
}

void ModelPart::onAttach()
{
    _model.setPartsDirty();
}

// ---------------------------------------------------------------------------------------------------------------------

MeshNode::MeshNode(const MeshNodeTpl& tpl, ModelNode& model, ModelPart* parent)
    : ModelPart(tpl, model, parent), _material(tpl.material), _primitiveState(tpl.primitiveState),
      _batchStart(tpl.batchStart), _batchCount(tpl.batchCount), _vertRStart(tpl.vertRStart), _vertREnd(tpl.vertREnd),
      _lodLevel(tpl.lodLevel)
{}

void MeshNode::setFlags(uint16_t flags, bool recursive)
{
    ModelPart::setFlags(flags, recursive);
    // Comes after the base call, because the visibility manager is given the stored members.
    Modules::_visManager->updateRenderableNode(_entry, _world, _flags);
}

void MeshNode::setWorld(uint16_t world)
{
    ModelPart::setWorld(world);
    Modules::_visManager->updateRenderableNode(_entry, _world, _flags);
}

int MeshNode::getParamI(int param)
{
    switch (param)
    {
    case H3DMesh::MatResI: return _material.getHandle();
    case H3DMesh::BatchStartI: return int(_batchStart);
    case H3DMesh::BatchCountI: return int(_batchCount);
    case H3DMesh::VertRStartI: return int(_vertRStart);
    case H3DMesh::VertREndI: return int(_vertREnd);
    case H3DMesh::LodLevelI: return _lodLevel;
    case H3DMesh::BatchableI: return _batchable;
    default: return SceneNode::getParamI(param);
    }
}

void MeshNode::setParamI(int param, int value)
{
    switch (param)
    {
    case H3DMesh::MatResI:
        if (auto* material = Modules::_resourceManager->resolveHandle<MaterialResource>(value, ResourceTypes::Material))
            _material = material;
        else
            Modules::setError("Invalid handle in h3dSetNodeParamI for H3DMesh::MatResI");
        break;
    // The range is stored unchecked. A negative value becomes a huge one, and picking and
    // isDrawable compare the range with the index count before they use it.
    case H3DMesh::BatchStartI: _batchStart = uint32_t(value); break;
    case H3DMesh::BatchCountI: _batchCount = uint32_t(value); break;
    case H3DMesh::VertRStartI: _vertRStart = uint32_t(value); break;
    case H3DMesh::VertREndI: _vertREnd = uint32_t(value); break;
    case H3DMesh::LodLevelI: _lodLevel = value; break;
    case H3DMesh::BatchableI: _batchable = value != 0; break;
    default: SceneNode::setParamI(param, value);
    }
}

bool MeshNode::checkIntersection(const Vec3f& origin, const Vec3f& direction, Vec3f& intersection)
{
    const GeometryResource* geometry = _model.getGeometry();
    // The loop below reads the indices as separate triangles, so a mesh with another primitive
    // state can't be hit.
    if (_lodLevel != 0 || _primitiveState != 0 || !geometry || !meetsBox(origin, direction, _box))
        return false;
    const GeometryData& data = geometry->getData();
    if (data.indices.empty() || uint64_t(_batchStart) + _batchCount > data.indexCount)
        return false;
    // Moving the segment into the mesh's space is cheaper than moving every vertex out of it.
    // Fractions along the segment stay the same, so the nearest one can be applied to the
    // world-space segment below.
    const Matrix4f toLocal = _absTrans.inverted();
    const Vec3f localOrigin = toLocal.transformPoint(origin), localDirection = toLocal.transformDirection(direction);
    float nearest = FLT_MAX;
    // One or two indices left over at the end are ignored: 7 indices make 2 triangles.
    for (uint32_t i = _batchStart; i + 2 < _batchStart + _batchCount; i += 3)
    {
        const uint32_t a = data.indices[i], b = data.indices[i + 1], c = data.indices[i + 2];
        if (std::max({a, b, c}) < data.vertexCount)
        {
            nearest = std::min(nearest, rayTriangleIntersection(localOrigin, localDirection, data.positions[a],
                                                                data.positions[b], data.positions[c]));
        }
    }
    // Written on a miss as well, so it means something only when the result is true.
    intersection = origin + direction * nearest;
    return nearest != FLT_MAX;
}

void MeshNode::onUpdateTransform()
{
    ModelPart::onUpdateTransform();
    setBBox(_localBox.transformed(_absTrans));
}

void MeshNode::setBBox(const BoundingBox& box)
{
    _box = box;
    Modules::_visManager->updateRenderableNode(_entry, box);
}

void MeshNode::onAttach()
{
    ModelPart::onAttach();
    _entry = Modules::_visManager->addRenderableNode(this, &_model, _world, _flags);
}

void MeshNode::onDetach()
{
    Modules::_visManager->removeRenderableNode(_entry);
}

// ---------------------------------------------------------------------------------------------------------------------

JointNode::JointNode(const JointNodeTpl& tpl, ModelNode& model, ModelPart* parent)
    : ModelPart(tpl, model, parent), _jointIndex(tpl.jointIndex)
{}

int JointNode::getParamI(int param)
{
    return param == H3DJoint::JointIndexI ? _jointIndex : SceneNode::getParamI(param);
}

void JointNode::setTransform(const Matrix4f& matrix)
{
    _model.setPoseDirty();
    ModelPart::setTransform(matrix);
}

void JointNode::onUpdateTransform()
{
    ModelPart::onUpdateTransform();
    // The chain starts anew below anything but a joint, which keeps the model's own transform out.
    // It must stay out, since drawing multiplies the skinning matrices by the mesh's absolute
    // matrix.
    if (_parent && _parent->getType() == SceneNodeTypes::Joint)
        Matrix4f::fastMult43(_skeletonTrans, static_cast<JointNode*>(_parent)->_skeletonTrans, _relTrans);
    else
        _skeletonTrans = _relTrans;
    _model.setSkinningMatrix(_jointIndex, _skeletonTrans);
}

} // namespace h3dBgfx
