/*
 * Turns a tree of blueprints into a live model and keeps its parts, pose, boxes and vertices in
 * step. Most changes only set flags, and the work follows later: recreateNodeList sorts the parts
 * into meshes and joints, onUpdateTransform brings the parts up to date and widens the boxes, and
 * updateGeometry recomputes vertices after a change of pose or morph weight. Vertices are
 * rewritten only in a private copy of the geometry, starting each time from the shared one in
 * _baseGeometry.
 */
#include "h3d-bgfx/hbModel.h"

#include "h3d-bgfx/hbMesh.h"
#include "h3d-bgfx/hbModules.h"

#include <algorithm>
#include <cstring>

namespace h3dBgfx
{

namespace
{

// Morph weights up to and including this one have no effect, and neither have negative ones.
constexpr float NEGLIGIBLE_WEIGHT = 1e-6f;
constexpr float THINNEST_BOX = 1e-6f; // a flat mesh must not count as an empty box

void normalize(Vec3f& vector)
{
    if (vector != Vec3f()) // the geometry has none
        vector = normalized(vector);
}

} // namespace

ModelNode::ModelNode(const ModelNodeTpl& tpl)
    : SceneNode(SceneNodeTypes::Model), _softwareSkinning(tpl.softwareSkinning), _lodDists(tpl.lodDists)
{
    // Reads _softwareSkinning, which is therefore set before. There are no meshes yet, so their
    // boxes wait for the first recreateNodeList.
    if (tpl.geometry)
        setGeometryRes(*tpl.geometry);
}

ModelNode::~ModelNode() = default;

int ModelNode::addNodes(const ModelResource& resource)
{
    // A resource without a root still gives a model, but one with no geometry and no parts.
    const ModelNodeTpl empty("");
    const ModelNodeTpl& tpl = resource.getRoot() ? *resource.getRoot() : empty;
    // The parts made below keep a reference to the model. Moving the pointer into the scene
    // manager leaves the object where it is, so these references stay valid.
    auto model = std::make_unique<ModelNode>(tpl);
    model->_parts.reserve(tpl.children.size());
    model->addParts(tpl, nullptr, model->_children);
    return Modules::_sceneManager->addNode(std::move(model), true);
}

// Goes depth first and lists each part ahead of its own children, which gives _parts the
// parents-first order that onUpdateTransform relies on. A joint "hip" with a child "knee",
// followed by a mesh "body", makes _parts hip, knee, body, while the model's own children are hip
// and body.
void ModelNode::addParts(const ModelNodeBaseTpl& tpl, ModelPart* parent, std::vector<ModelPart*>& children)
{
    children.reserve(tpl.children.size());
    for (const auto& childTpl : tpl.children)
    {
        std::unique_ptr<ModelPart> part;
        // Blueprints below the root must be meshes or joints: the casts are unchecked, and
        // whatever is not a mesh is taken for a joint.
        if (childTpl->type == SceneNodeTypes::Mesh)
            part = std::make_unique<MeshNode>(static_cast<const MeshNodeTpl&>(*childTpl), *this, parent);
        else
            part = std::make_unique<JointNode>(static_cast<const JointNodeTpl&>(*childTpl), *this, parent);
        // Taken before the move below empties the owning pointer. The part itself stays at its
        // address.
        ModelPart* const added = part.get();
        _parts.push_back(added);
        children.push_back(added);
        Modules::_sceneManager->addNode(std::move(part), false);
        addParts(*childTpl, added, added->_children);
    }
}

// Does nothing until a part has come or gone, so adding many parts costs one pass. Code that
// relies on _meshes, _joints or the animation's nodes being current has to call this first.
void ModelNode::recreateNodeList()
{
    if (!_partsDirty)
        return;
    _partsDirty = false;
    _meshes.clear();
    _meshes.reserve(_parts.size());
    _joints.clear();
    // These nodes would no longer match _parts. setupAnimStage registers them again when it finds
    // the list empty.
    _animation.clearNodeList();
    for (ModelPart* part : _parts)
    {
        // A joint with index 0 moves no vertices and must not widen the boxes in growMeshAABBs, so
        // it is left out of _joints. It stays in _parts and is still transformed and animated.
        if (part->getType() == SceneNodeTypes::Mesh)
            _meshes.push_back(static_cast<MeshNode*>(part));
        else if (static_cast<JointNode*>(part)->getJointIndex() != 0)
            _joints.push_back(static_cast<JointNode*>(part));
    }
    updateLocalMeshAABBs();
}

// ---------------------------------------------------------------------------------------------------------------------

bool ModelNode::setupAnimStage(int stage, AnimationResource* animation, int layer, const char* startNode, bool additive)
{
    // Has to come before the nodes are registered, because it may empty the animation's list.
    recreateNodeList();
    if (!_animation.hasNodes()) // most models are never animated
        for (ModelPart* part : _parts)
            _animation.registerNode(part);
    if (!_animation.setupAnimStage(stage, animation, layer, startNode, additive))
        return false;
    markDirty();
    return true;
}

bool ModelNode::setAnimParams(int stage, float time, float weight)
{
    if (!_animation.setAnimParams(stage, time, weight))
        return false;
    markDirty();
    return true;
}

bool ModelNode::setMorphParam(const char* target, float weight)
{
    if (_morphers.empty())
        return false;
    bool found = false;
    for (Morpher& morpher : _morphers)
    {
        if (!*target || morpher.name == target)
        {
            morpher.weight = weight;
            found = true;
        }
    }
    // A name that matches nothing must not cancel an earlier change that still waits for
    // updateGeometry.
    _morphDirty |= found;
    markDirty();
    return found;
}

// Keeps its own copy, so the caller's array is not needed afterwards. Three instances with a
// stride of 64 take 192 bytes. Neither number may be negative, as both are converted to unsigned.
void ModelNode::setHardwareInstanceData(const float* data, int count, int stride)
{
    const auto* bytes = reinterpret_cast<const uint8_t*>(data);
    _instances.assign(bytes, bytes + size_t(count) * size_t(stride));
    _instanceCount = uint32_t(count);
    _instanceStride = uint32_t(stride);
}

void ModelNode::update(int flags)
{
    if ((flags & ModelUpdateFlags::Animation) && _animation.animate(flags & ModelUpdateFlags::Interpolation))
    {
        _poseDirty = true;
        markDirty();
    }
    if (flags & ModelUpdateFlags::Geometry)
    {
        // Joints hand in their skinning matrices as they are transformed. Skinning ahead of this
        // would use the previous pose.
        updateTransform(); // of the joints
        updateGeometry();
    }
    if (flags & ModelUpdateFlags::BoundingBoxes)
    {
        // Comes last, so that the boxes are asked for after the vertices may have moved.
        updateLocalMeshAABBs();
        markDirty();
    }
}

void ModelNode::setFlags(uint16_t flags, bool recursive)
{
    // Must be worked out before _flags is overwritten. Boxes are infinite with SkipCulling and
    // measured without it, so they need renewing only when this one bit flips.
    const bool cullingChanges = (flags ^ _flags) & SceneNodeFlags::SkipCulling;
    _flags = flags;
    for (ModelPart* child : _children)
        if (recursive)
            child->setFlags(flags, true);
    if (cullingChanges)
    {
        updateLocalMeshAABBs();
        markDirty();
    }
}

void ModelNode::setWorld(uint16_t world)
{
    _world = world;
    for (ModelPart* child : _children)
        child->setWorld(world);
}

int ModelNode::getParamI(int param)
{
    switch (param)
    {
    // For a model with vertices of its own this is the handle of the copy, not of the shared
    // geometry.
    case H3DModel::GeoResI: return _geometry.getHandle();
    case H3DModel::SWSkinningI: return _softwareSkinning;
    case H3DModel::OverrideMatResI: return _overrideMaterial.getHandle();
    case H3DModel::DynamicBatchingI: return _dynamicBatching;
    default: return SceneNode::getParamI(param);
    }
}

void ModelNode::setParamI(int param, int value)
{
    // Looked up for every parameter, but used only by those two that take a handle. For the others
    // the value is a plain number.
    Resource* const resource = Modules::_resourceManager->resolveHandle(value);
    switch (param)
    {
    case H3DModel::GeoResI:
        if (!resource || resource->getType() != ResourceTypes::Geometry)
        {
            Modules::setError("Invalid handle in h3dSetNodeParamI for H3DModel::GeoResI");
            return;
        }
        setGeometryRes(static_cast<GeometryResource&>(*resource));
        return;
    case H3DModel::SWSkinningI: setSoftwareSkinning(value != 0); return;
    case H3DModel::OverrideMatResI:
        // Unlike the geometry, the material may be missing: a handle that resolves to nothing
        // clears the override.
        if (resource && resource->getType() != ResourceTypes::Material)
        {
            Modules::setError("Invalid handle in h3dSetNodeParamI for H3DMesh::MatResI");
            return;
        }
        _overrideMaterial = static_cast<MaterialResource*>(resource);
        return;
    case H3DModel::DynamicBatchingI: setDynamicBatching(value != 0); return;
    default: SceneNode::setParamI(param, value);
    }
}

// Serves both the getter and the setter. Null means that the base class has to deal with the
// parameter.
float* ModelNode::findFloat(int param, int component)
{
    // The four constants must be consecutive: LodDist3F gives index 2.
    if (param >= H3DModel::LodDist1F && param <= H3DModel::LodDist4F)
        return &_lodDists[param - H3DModel::LodDist1F];
    // The cast turns a negative component into a huge number, so -1 fails this check just as 4
    // does.
    if (param == H3DModel::InstanceDataF4 && size_t(component) < _instanceData.size())
        return &_instanceData[component];
    return param == H3DModel::SortOffsetF ? &_sortOffset : nullptr;
}

float ModelNode::getParamF(int param, int component)
{
    const float* value = findFloat(param, component);
    return value ? *value : SceneNode::getParamF(param, component);
}

void ModelNode::setParamF(int param, int component, float value)
{
    if (float* old = findFloat(param, component))
    {
        *old = value;
        return;
    }
    SceneNode::setParamF(param, component, value);
}

BoundingBox ModelNode::getBBox()
{
    if (_flags & SceneNodeFlags::SkipCulling)
        return BoundingBox::infinite();
    BoundingBox box;
    for (MeshNode* mesh : _meshes)
        box.makeUnion(mesh->getBBox());
    return box;
}

bool ModelNode::checkIntersection(const Vec3f& origin, const Vec3f& direction, Vec3f& intersection)
{
    // Also stands for "no hit", as it changes only when a mesh is struck. The strict comparison
    // below keeps the first of two equally near hits.
    float nearest = FLT_MAX;
    intersection = {FLT_MAX, FLT_MAX, FLT_MAX};
    for (MeshNode* mesh : _meshes)
    {
        if (mesh->getFlags() & SceneNodeFlags::SkipRayQuery)
            continue;
        Vec3f hit;
        if (mesh->checkIntersection(origin, direction, hit) && length(hit - origin) < nearest)
        {
            nearest = length(hit - origin);
            intersection = hit;
        }
    }
    return nearest != FLT_MAX;
}

// ---------------------------------------------------------------------------------------------------------------------

void ModelNode::markDirty()
{
    SceneNode::markDirty();
    _allPartsMoved = true;
}

void ModelNode::onUpdateTransform()
{
    // _geometryRevision belongs to the shared geometry, so a model with a copy must compare
    // against the source of that copy.
    GeometryResource* const geometry = _baseGeometry ? _baseGeometry.get() : _geometry.get();
    if (geometry && geometry->getRevision() != _geometryRevision)
    {
        setGeometryRes(*geometry); // it has been loaded since
        // The earlier answer was given for the old content, so the geometry is asked again. With
        // batching off this changes nothing.
        setDynamicBatching(_dynamicBatching);
    }
    recreateNodeList();
    // Read only now, because setGeometryRes above may have marked the model dirty. The parts then
    // follow in this same pass.
    const bool allMoved = std::exchange(_allPartsMoved, false);
    for (ModelPart* part : _parts)
    {
        // A part may be dirty on its own account, which must survive when the model as a whole has
        // not moved. As parents come first, each part finds its parent already updated.
        part->_transformDirty |= allMoved;
        part->_transformChanged |= allMoved;
        part->updateTransform();
    }
    // Uses the new joint positions and mesh matrices, so it can't run before the loop is done.
    if (!_joints.empty())
        growMeshAABBs();
}

void ModelNode::prefetchParts() const
{
    for (const ModelPart* part : _parts)
        prefetch(part, sizeof(MeshNode));
}

void ModelNode::onDetach()
{
    for (ModelPart* part : _parts)
        Modules::_sceneManager->removeNode(*part, false);
    _parts.clear();
    _children.clear();
    // _meshes and _joints are derived from _parts, and the next recreateNodeList empties them too.
    _partsDirty = true;
}

// Draws the given geometry directly or, where vertices move on the CPU, a clone of it with the
// original kept in _baseGeometry. Morph weights start again at 0.
void ModelNode::setGeometryRes(GeometryResource& geometry)
{
    const GeometryData& data = geometry.getData();
    _geometryRevision = geometry.getRevision();
    // Entry 0 keeps this default, since setSkinningMatrix refuses joint 0, and skin falls back on
    // it for joints out of range.
    _skinMatrices.assign(data.joints.size(), Matrix4f());
    _morphers.clear();
    for (const MorphTarget& target : data.morphTargets)
        _morphers.push_back({target.name});

    // Vertices that move on the CPU can't be shared. While there are none, a copy would only wait for a file.
    GeometryResource* copy = nullptr;
    // Once the file is loaded, the changed revision makes onUpdateTransform call this again, and
    // the copy is made then.
    if (geometry.isLoaded() && (_softwareSkinning || !_morphers.empty()))
    {
        ResourceManager& manager = *Modules::_resourceManager;
        copy = manager.resolveHandle<GeometryResource>(manager.cloneResource(geometry, ""), ResourceTypes::Geometry);
    }
    _baseGeometry = copy ? &geometry : nullptr;
    _geometry = copy ? copy : &geometry;
    // Comes after _geometry has taken its reference, which keeps the copy from here on.
    if (copy)
        Modules::_resourceManager->removeResource(*copy, true); // lives as long as this node
    _poseDirty = true;
    updateLocalMeshAABBs();
    markDirty(); // joints tell their skinning matrices again
}

// Switching on needs a private copy. Switching off gives it up only without morph targets, because
// those still move vertices on the CPU. The flag is set first, as setGeometryRes decides by it.
void ModelNode::setSoftwareSkinning(bool on)
{
    _softwareSkinning = on;
    _poseDirty = true;
    // With software skinning off, updateGeometry takes no notice of _poseDirty, so this flag alone
    // makes it restore the base vertices.
    _morphDirty = true; // or the vertices would stay in the pose of the CPU
    if (on && _geometry && !_baseGeometry)
        setGeometryRes(*_geometry);
    else if (!on && _baseGeometry && _morphers.empty())
        setGeometryRes(*_baseGeometry);
}

void ModelNode::setDynamicBatching(bool on)
{
    // Stays off after an early return and when the geometry refuses.
    _dynamicBatching = false;
    if (!on || !_geometry)
        return;
    recreateNodeList();
    std::vector<MeshInfo> ranges;
    if (_geometry->getBatchCount() < MAX_BATCH_COPIES) // only the first model of its kind is asked for them
        for (const MeshNode* mesh : _meshes)
            ranges.push_back(mesh->getRange());
    _dynamicBatching = _geometry->enableDynamicBatching(MAX_BATCH_COPIES, ranges);
    if (!_dynamicBatching)
    {
        Modules::_engineLog->writeWarning("Cannot set instancing. '%s' vertex count is too large",
                                          _geometry->getName().c_str());
    }
}

// Combines two steps: the inverse bind matrix takes a vertex from the rest pose into the space of
// the joint, and skeletonTrans takes it from there to where the joint is now.
void ModelNode::setSkinningMatrix(int joint, const Matrix4f& skeletonTrans)
{
    if (joint <= 0 || size_t(joint) >= _skinMatrices.size())
        return;
    const std::vector<Joint>& joints = _geometry->getData().joints;
    if (size_t(joint) < joints.size()) // a copy of the model's own may have been unloaded by itself
        Matrix4f::fastMult43(_skinMatrices[joint], skeletonTrans, joints[joint].invBindMat);
}

void ModelNode::updateLocalMeshAABBs()
{
    for (MeshNode* mesh : _meshes)
    {
        mesh->_transformDirty = true; // its box in the world follows
        // A mesh keeps this empty box when its vertex range is reversed or reaches past the end of
        // the geometry.
        mesh->_localBox = {};
        if (_flags & SceneNodeFlags::SkipCulling)
        {
            mesh->_localBox = BoundingBox::infinite();
        }
        else if (_geometry && mesh->_vertRStart <= mesh->_vertREnd &&
                 mesh->_vertREnd < _geometry->getData().vertexCount)
        {
            // _vertREnd is the last vertex itself, while getBox wants the end after it: a mesh
            // from 0 to 79 asks for 0 and 80.
            BoundingBox box = _geometry->getBox(mesh->_vertRStart, mesh->_vertREnd + 1);
            box.max.x += box.max.x == box.min.x ? THINNEST_BOX : 0.0f;
            box.max.y += box.max.y == box.min.y ? THINNEST_BOX : 0.0f;
            box.max.z += box.max.z == box.min.z ? THINNEST_BOX : 0.0f;
            mesh->_localBox = box;
        }
    }
}

// An estimate that doesn't look at vertices: each side of a box moves out as far as the posed
// joints reach beyond the skeleton at rest. If the skeleton ends at y 1.8 and a raised joint is at
// 2.3, a box up to 1.9 grows to 2.4. As posed starts from rest, boxes never shrink here.
void ModelNode::growMeshAABBs()
{
    if (!_geometry || (_flags & SceneNodeFlags::SkipCulling))
        return;
    const BoundingBox& rest = _geometry->getData().skeletonBox;
    BoundingBox posed = rest;
    for (const JointNode* joint : _joints)
        posed = {min(posed.min, joint->getSkeletonPosition()), max(posed.max, joint->getSkeletonPosition())};
    for (MeshNode* mesh : _meshes)
    {
        // The local box stays as it was, or the growth would add up from update to update.
        const BoundingBox& box = mesh->_localBox;
        const BoundingBox grown = {box.min + posed.min - rest.min, box.max + posed.max - rest.max};
        mesh->setBBox(grown.transformed(mesh->getAbsTrans()));
    }
}

// ---------------------------------------------------------------------------------------------------------------------

void ModelNode::updateGeometry()
{
    // Skinning works on morphed vertices, so a new morph weight means skinning again even in an
    // unchanged pose. Without software skinning a new pose needs no work here.
    const bool skins = _softwareSkinning && (_poseDirty || _morphDirty);
    if (!_baseGeometry || !(skins || _morphDirty))
        return;
    const GeometryData& base = _baseGeometry->getData();
    // Both flags are still set at this point, so the work stays pending until the two geometries
    // match.
    if (base.tangentSpaces.empty() || base.vertexCount != _geometry->getData().vertexCount)
        return;
    const TimedScope timer(EngineStats::GeoUpdateTime);
    _poseDirty = false;
    _morphDirty = false;
    // Morphing and skinning change the vertices they find. Without a fresh start each update would
    // add to the last one.
    _geometry->getPositions() = base.positions;
    _geometry->getTangentSpaces() = base.tangentSpaces;
    // Morph differences apply to the rest pose, so they have to be added before joints turn the
    // vertices.
    morph();
    if (skins)
        skin();
    _geometry->updateDynamicVertData();
}

void ModelNode::morph()
{
    std::vector<Vec3f>& positions = _geometry->getPositions();
    std::vector<VertexTangentSpace>& spaces = _geometry->getTangentSpaces();
    bool changed = false;
    for (size_t i = 0; i < _morphers.size(); i++)
    {
        const float weight = _morphers[i].weight;
        if (weight <= NEGLIGIBLE_WEIGHT)
            continue;
        // The index fits both lists, because setGeometryRes makes one morpher for each target in
        // the same order. Targets add up: 0.2 at weight 0.5 and 0.1 at weight 1 move a vertex by
        // 0.2.
        for (const MorphDiff& diff : _baseGeometry->getData().morphTargets[i].diffs)
        {
            positions[diff.vertex] += diff.position * weight;
            spaces[diff.vertex].normal += diff.normal * weight;
            spaces[diff.vertex].tangent += diff.tangent * weight;
        }
        changed = true;
    }
    if (!changed || _softwareSkinning) // skinning takes the directions as they are
        return;
    // Adding differences has changed the lengths of some directions.
    for (VertexTangentSpace& space : spaces)
    {
        normalize(space.normal);
        normalize(space.tangent);
    }
}

// Moves each vertex by a weighted mix of up to four joint matrices. Weights are stored in steps of
// 1/255: 204 and 51 mean 0.8 and 0.2. The four should add up to 255, so that the mix is a full
// transformation.
void ModelNode::skin()
{
    std::vector<Vec3f>& positions = _geometry->getPositions();
    std::vector<VertexTangentSpace>& spaces = _geometry->getTangentSpaces();
    const std::vector<VertexStaticData>& vertices = _geometry->getData().staticData;
    for (size_t i = 0; i < vertices.size(); i++)
    {
        Matrix4f blended = {};
        // The sum has to start from zero in every element, which a default matrix doesn't promise.
        std::fill(std::begin(blended.x), std::end(blended.x), 0.0f);
        for (int slot = 0; slot < 4; slot++)
        {
            const uint32_t joint = vertices[i].joints[slot];
            const float weight = vertices[i].weights[slot] / 255.0f;
            const Matrix4f& matrix = _skinMatrices[joint < _skinMatrices.size() ? joint : 0];
            // A slot without weight adds nothing, so it doesn't matter which joint it names.
            for (int element = 0; element < 16 && weight > 0.0f; element++)
                blended.x[element] += weight * matrix.x[element];
        }
        positions[i] = blended.transformPoint(positions[i]);
        spaces[i].normal = blended.transformDirection(spaces[i].normal);
        spaces[i].tangent = blended.transformDirection(spaces[i].tangent);
    }
}

bool ModelNode::setInstances() const
{
    bgfx::InstanceDataBuffer buffer;
    // All or nothing: with room for only some of the instances, none are set and the caller is
    // told.
    if (bgfx::getAvailInstanceDataBuffer(_instanceCount, uint16_t(_instanceStride)) != _instanceCount)
        return false;
    bgfx::allocInstanceDataBuffer(&buffer, _instanceCount, uint16_t(_instanceStride));
    // The smaller size counts, so neither the buffer nor _instances is overrun if they differ.
    std::memcpy(buffer.data, _instances.data(), std::min<size_t>(buffer.size, _instances.size()));
    bgfx::setInstanceDataBuffer(&buffer);
    return true;
}

// The level is the index of the first limit beyond the distance, so limits should ascend. With 10,
// 30 and two of FLT_MAX, a distance of 20 gives level 1, and so does exactly 10. If no limit is
// greater, the result is 4.
int ModelNode::calcLodLevel(const Vec3f& cameraPosition) const
{
    const float distance = length(cameraPosition - _absTrans.getTranslation());
    return int(std::ranges::find_if(_lodDists, [&](float limit) { return distance < limit; }) - _lodDists.begin());
}

} // namespace h3dBgfx
