/*
 * Keeps the table of scene nodes that handles refer to, brings moved nodes up to date in one pass,
 * and answers the host's ray and visibility questions. Moving a node only sets marks on it and on
 * the manager; updateNodes later visits the marked top-level nodes, and the frustum questions run
 * it first. Ray hits stay in a list of the manager until the next cast or the next removal,
 * whereas frustum tests leave theirs in the visibility manager's shared list. The SceneNode
 * defaults suit a type with a single matrix and no parameters of its own.
 */
#include "h3d-bgfx/hbScene.h"

#include "h3d-bgfx/hbCamera.h"
#include "h3d-bgfx/hbModel.h"
#include "h3d-bgfx/hbModules.h"

#include <algorithm>

namespace h3dBgfx
{

ModelNodeBaseTpl::ModelNodeBaseTpl(const ModelNodeBaseTpl& other)
    : type(other.type), name(other.name), translation(other.translation), rotation(other.rotation), scale(other.scale)
{
    children.reserve(other.children.size());
    // Cloning through the virtual method lets each child keep its real type; copying the base part
    // would lose what a derived blueprint adds.
    for (const auto& child : other.children)
        children.push_back(child->clone());
}

std::unique_ptr<ModelNodeBaseTpl> ModelNodeBaseTpl::clone() const
{
    // The copy constructor is protected, so std::make_unique can't reach it. A derived blueprint
    // has to override this method, or its clones come out as plain base blueprints.
    return std::unique_ptr<ModelNodeBaseTpl>(new ModelNodeBaseTpl(*this));
}

void SceneNode::setTransform(const Vec3f& translation, const Vec3f& rotationDegrees, const Vec3f& scale)
{
    setTransform(Matrix4f::compose(translation, rotationDegrees, scale));
}

void SceneNode::setTransform(const Matrix4f& matrix)
{
    _absTrans = matrix;
    markDirty();
}

void SceneNode::getTransMatrices(const Matrix4f** relative, const Matrix4f** absolute)
{
    // With a single matrix, relative and absolute are the same, so both answers point to it. They
    // point into the node and end with it.
    for (const Matrix4f** out : {relative, absolute})
        if (out)
            *out = &_absTrans;
}

void SceneNode::setFlags(uint16_t flags, bool recursive)
{
    _flags = flags;
}

void SceneNode::setWorld(uint16_t world)
{
    _world = world;
    Modules::setError("Unimplemented setWorld");
}

int SceneNode::getParamI(int param)
{
    Modules::setError("Invalid param in h3dGetNodeParamI");
    return INVALID_INT;
}

void SceneNode::setParamI(int param, int value)
{
    Modules::setError("Invalid param in h3dSetNodeParamI");
}

float SceneNode::getParamF(int param, int component)
{
    Modules::setError("Invalid param in h3dGetNodeParamF");
    return INVALID_FLOAT;
}

void SceneNode::setParamF(int param, int component, float value)
{
    Modules::setError("Invalid param in h3dSetNodeParamF");
}

const char* SceneNode::getParamStr(int param)
{
    Modules::setError("Invalid param in h3dGetNodeParamStr");
    // Empty rather than null, so that the answer can be read as a string even after misuse.
    return "";
}

void SceneNode::setParamStr(int param, const char* value)
{
    Modules::setError("Invalid param in h3dSetNodeParamStr");
}

// The two marks have separate readers: updateTransform clears the first, checkTransformFlag the
// second. Without the mark on the manager, updateNodes would return before looking at any node.
void SceneNode::markDirty()
{
    _transformDirty = true;
    _transformChanged = true;
    Modules::_sceneManager->setNodesDirty();
}

bool SceneNode::checkTransformFlag(bool reset)
{
    const bool changed = _transformChanged;
    // After a move, asking without `reset` answers true and leaves the mark. Asking with it
    // answers true once, then false until the next move.
    _transformChanged = changed && !reset;
    return changed;
}

SceneManager::SceneManager()
{
    _nodes.emplace_back(); // the root handle's slot stays empty
}

SceneManager::~SceneManager() = default;

int SceneManager::addNode(std::unique_ptr<SceneNode> node, bool topLevel)
{
    if (!node)
        return 0;
    if (topLevel)
        _updateList.push_back(node.get());
    node->onAttach();
    node->markDirty();

    // Read only after onAttach, since a node that adds others from there makes the table grow.
    // With the root's slot at index 0, the first node stored gets index 1 and handle 2.
    int index = int(_nodes.size());
    if (_freeIndices.empty())
    {
        _nodes.emplace_back();
        _freeIndices.reserve(_nodes.capacity()); // a frame in which hundreds go must not wait for memory, too
    }
    else
    {
        index = _freeIndices.back();
        _freeIndices.pop_back();
    }
    node->_handle = index + 1;
    _nodes[index] = std::move(node);
    return index + 1;
}

void SceneManager::removeNode(SceneNode& node, bool topLevel)
{
    node.onDetach();
    if (topLevel)
    {
        const auto found = std::find(_updateList.rbegin(), _updateList.rend(), &node); // most have come lately
        // The base of a reverse iterator lies one past its element, hence the step before the
        // conversion. The node must be in the list, so `topLevel` has to be what addNode was
        // given.
        _updateList.erase(std::next(found).base());
    }
    _castRayResults.clear(); // they may name this node

    // The index is read before the slot is emptied: that deletes the node, and the caller's
    // reference is dead from then on.
    const int index = node._handle - 1;
    _nodes[index].reset();
    _freeIndices.push_back(index);
}

int SceneManager::removeAllNodes()
{
    const int count = getNodeCount();
    while (!_updateList.empty())
        removeNode(*_updateList.front(), true);
    return count;
}

void SceneManager::updateNodes()
{
    if (!_nodesDirty)
        return;
    _moved.clear();
    std::ranges::copy_if(_updateList, std::back_inserter(_moved), &SceneNode::_transformDirty);

    for (size_t i = 0; i < _moved.size(); i++)
    {
        // Each of these tells where the next lies.
        if (i + 3 * PREFETCH_STEP < _moved.size())
            _moved[i + 3 * PREFETCH_STEP]->prefetchPlace();
        if (const ModelNode* model = findMovedModel(i + 2 * PREFETCH_STEP))
            model->prefetchPartList();
        if (const ModelNode* model = findMovedModel(i + PREFETCH_STEP))
            model->prefetchParts();
        _moved[i]->updateTransform();
    }
    // Cleared last, so that marks set by the updates themselves don't ask for another pass.
    _nodesDirty = false;
}

const ModelNode* SceneManager::findMovedModel(size_t index) const
{
    const bool isModel = index < _moved.size() && _moved[index]->getType() == SceneNodeTypes::Model;
    return isModel ? static_cast<const ModelNode*>(_moved[index]) : nullptr;
}

void SceneManager::onGeometryLoaded(const GeometryResource& geometry)
{
    for (SceneNode* node : _updateList)
        if (node->getType() == SceneNodeTypes::Model && static_cast<ModelNode*>(node)->isMadeOf(geometry))
            node->markDirty();
}

void SceneManager::forgetGpuObjects()
{
    for (SceneNode* node : _updateList)
        node->forgetGpuObjects();
}

int SceneManager::castRay(const Vec3f& origin, const Vec3f& direction, int maxResults)
{
    _castRayResults.clear();
    for (SceneNode* node : _updateList)
    {
        CastRayResult hit{node, 0.0f, {}};
        if (!checkIntersection(*node, origin, direction, hit.intersection))
            continue;
        hit.distance = length(hit.intersection - origin);
        // Equal distances keep the order of the update list. Inserting first and then dropping the
        // last keeps the nearest: with a maximum of 2, hits at 5, 3 and 4 leave 3 and 4.
        const auto farther =
            std::upper_bound(_castRayResults.begin(), _castRayResults.end(), hit.distance,
                             [](float distance, const CastRayResult& other) { return distance < other.distance; });
        _castRayResults.insert(farther, hit);
        if (maxResults > 0 && int(_castRayResults.size()) > maxResults)
            _castRayResults.pop_back();
    }
    return int(_castRayResults.size());
}

bool SceneManager::getCastRayResult(int index, CastRayResult& result) const
{
    // A negative index becomes a huge one in this conversion and is refused, too.
    if (size_t(index) >= _castRayResults.size())
        return false;
    result = _castRayResults[index];
    return true;
}

bool SceneManager::checkIntersection(SceneNode& node, const Vec3f& origin, const Vec3f& direction, Vec3f& intersection)
{
    return !(node._flags & SceneNodeFlags::SkipRayQuery) && node.checkIntersection(origin, direction, intersection);
}

int SceneManager::frustumTest(CameraNode& camera)
{
    // Must come before the frustum is read, or a camera that has just moved would be tested from
    // its old place.
    updateNodes();
    sFrustumList frustums;
    frustums.add(camera.getFrustum().planes, SceneNodeFlags::SkipDraw);
    Modules::_visManager->collectRenderables(frustums, 0);
    return int(Modules::_visManager->getVisibleRenderables().size());
}

// Reads the list that every collection refills, so the answers belong to frustumTest only until
// something else collects renderables.
SceneNode* SceneManager::getFrustumTestResult(int index) const
{
    const auto& visible = Modules::_visManager->getVisibleRenderables();
    return size_t(index) < visible.size() ? visible[index].node : nullptr;
}

int SceneManager::checkNodeVisibility(SceneNode& node, CameraNode& camera)
{
    updateNodes();
    // Only the box counts here, not the node's flags, its world or what stands in front of it.
    return camera.getFrustum().cullBox(node.getBBox()) ? -1 : 0;
}

} // namespace h3dBgfx
