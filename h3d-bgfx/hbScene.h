#pragma once

#include "h3d-bgfx/hbFrustum.h"
#include "h3d-bgfx/hbMath.h"
#include "h3d-bgfx/hbTypes.h"
#include "platform/memory/prefetch.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

namespace h3dBgfx
{

class CameraNode;
class GeometryResource;
class LightNode;
class ModelNode;
class SceneNode;

/// The blueprint of a node in a model file, with the blueprints of its children.
struct ModelNodeBaseTpl
{
    ModelNodeBaseTpl(int type, const std::string& name) : type(type), name(name) {}
    virtual ~ModelNodeBaseTpl() = default;
    virtual std::unique_ptr<ModelNodeBaseTpl> clone() const; // deep

    int type; // as SceneNodeTypes
    std::string name;
    Vec3f translation;
    Vec3f rotation; // degrees, as SceneNode::setTransform takes them
    Vec3f scale = {1.0f, 1.0f, 1.0f};
    std::vector<std::unique_ptr<ModelNodeBaseTpl>> children;

protected:
    ModelNodeBaseTpl(const ModelNodeBaseTpl& other);
};

/// Anything with a place in the scene. Moving a node only marks it; whoever needs positions has the scene manager bring
/// the marked nodes up to date first.
///
/// Top-level nodes (models, lights, cameras) have one matrix, their world transformation. The meshes and joints inside
/// a model keep a relative one beside it.
class SceneNode
{
public:
    explicit SceneNode(int type) : _type(type) {}
    virtual ~SceneNode() = default;
    SceneNode(const SceneNode&) = delete;
    SceneNode& operator=(const SceneNode&) = delete;

    int getType() const { return _type; }
    int getHandle() const { return _handle; } // 0 until the manager has it
    uint16_t getFlags() const { return _flags; }
    uint16_t getWorld() const { return _world; }
    const Matrix4f& getAbsTrans() const { return _absTrans; } // as of the last update

    /// Rotates about Z first, then X, then Y.
    void setTransform(const Vec3f& translation, const Vec3f& rotationDegrees, const Vec3f& scale);
    virtual void setTransform(const Matrix4f& matrix);
    virtual void getTransMatrices(const Matrix4f** relative, const Matrix4f** absolute); // either may be null

    virtual void setFlags(uint16_t flags, bool recursive);
    virtual void setWorld(uint16_t world);

    virtual int getParamI(int param);
    virtual void setParamI(int param, int value);
    virtual float getParamF(int param, int component);
    virtual void setParamF(int param, int component, float value);
    virtual const char* getParamStr(int param);
    virtual void setParamStr(int param, const char* value);

    virtual BoundingBox getBBox() { return {}; } // in the world

    /// The ray is the segment from the origin to origin + direction.
    virtual bool checkIntersection(const Vec3f& origin, const Vec3f& direction, Vec3f& intersection) { return false; }

    virtual void markDirty();
    virtual void onUpdateTransform() {} // derives what depends on the matrix: children, boxes, the visibility entry
    virtual void onAttach() {}          // enters the scene; the node has no handle yet
    virtual void onDetach() {}          // about to leave it
    virtual void forgetGpuObjects() {}  // the graphics device is about to go away

    /// What moving and updating it touches, be it a model.
    void prefetchPlace() const { prefetch(this, sizeof(SceneNode) + 2 * CACHE_LINE); }
    void updateTransform()
    {
        if (_transformDirty)
        {
            onUpdateTransform();
            _transformDirty = false;
        }
    }
    bool checkTransformFlag(bool reset); // moved since the host last asked with `reset`

protected:
    friend class SceneManager;

    Matrix4f _absTrans;
    const int _type;
    int _handle = 0;
    uint16_t _flags = 0;           // SceneNodeFlags
    uint16_t _world = 0;           // nodes of different worlds never meet in a picture
    bool _transformDirty = true;   // onUpdateTransform has not run since the last change
    bool _transformChanged = true; // for the host, see checkTransformFlag
};

struct CastRayResult
{
    SceneNode* node = nullptr;
    float distance = 0.0f;
    Vec3f intersection;
};

/// Owns all nodes. A handle is an index into its table plus 1. Handle 1 is the root: the parent to name for top-level
/// nodes, but no node itself.
class SceneManager
{
public:
    static constexpr int ROOT_HANDLE = 1;

    SceneManager();
    ~SceneManager();

    /// Takes over a node and returns its handle; 0 for none. A model adds its meshes and joints with `topLevel` false
    /// and brings them up to date itself. Nodes are removed as they were added.
    int addNode(std::unique_ptr<SceneNode> node, bool topLevel);
    void removeNode(SceneNode& node, bool topLevel);
    int removeAllNodes();
    int getNodeCount() const { return int(_updateList.size()); } // top-level nodes

    /// Null for 0, the root, unknown and freed handles.
    SceneNode* resolveHandle(int handle) const
    {
        return uint32_t(handle) - 1 < _nodes.size() ? _nodes[handle - 1].get() : nullptr;
    }
    template <class T>
    T* resolveHandle(int handle, int type) const
    {
        SceneNode* node = resolveHandle(handle);
        return node && node->getType() == type ? static_cast<T*>(node) : nullptr;
    }

    void setNodesDirty() { _nodesDirty = true; } // some node has changed
    void updateNodes();
    void onGeometryLoaded(const GeometryResource& geometry); // its models take their new shape with the next update
    void forgetGpuObjects();

    /// Hits are ordered by distance; a maximum of 0 keeps all.
    int castRay(const Vec3f& origin, const Vec3f& direction, int maxResults);
    bool getCastRayResult(int index, CastRayResult& result) const;
    bool checkIntersection(SceneNode& node, const Vec3f& origin, const Vec3f& direction, Vec3f& intersection);

    int frustumTest(CameraNode& camera); // the number of drawables of world 0 that it sees
    SceneNode* getFrustumTestResult(int index) const;
    int checkNodeVisibility(SceneNode& node, CameraNode& camera); // -1 culled, 0 visible

private:
    const ModelNode* findMovedModel(size_t index) const; // null beyond the list, and for other nodes

    std::vector<std::unique_ptr<SceneNode>> _nodes;
    std::vector<int> _freeIndices; // the last one is used first
    std::vector<SceneNode*> _updateList;
    std::vector<SceneNode*> _moved; // of those, during an update
    std::vector<CastRayResult> _castRayResults;
    bool _nodesDirty = false;
};

/// Frustums that are tested together: one bit of a drawable's visibility each.
struct sFrustumList
{
    int add(const std::array<Plane, 6>& sides, uint16_t exclusionMask, bool refines = false); // its index
    void clear();
    int size() const { return int(refining.size()); }

    std::vector<Plane> planes;            // six a frustum
    std::vector<uint16_t> exclusionMasks; // nodes that share a flag with it are skipped
    std::vector<bool> refining;           // only what an earlier frustum has seen can be in such a one
};

struct VisibleRenderable
{
    int type = 0;            // node type
    uint32_t visibility = 0; // bit j modulo 32: seen by frustum j of the list
    SceneNode* node = nullptr;
};

struct VisibleLight
{
    LightNode* light = nullptr;
    int frustum = -1;       // of its volume, in the render's frustum list
    int shadowFrustum = -1; // of what throws shadows in it, in the same list
};

using NodeSet = std::unordered_set<const SceneNode*>;

/// The visibility list: a bounding volume for everything that can be drawn or shines, laid out for testing thousands of
/// boxes against several frustums at once. Entries have handles; 0 is none.
class Scene
{
public:
    /// The owner is what a render can be restricted to: a mesh's model.
    int addRenderableNode(SceneNode* node, const SceneNode* owner, uint16_t world, uint16_t flags);
    void updateRenderableNode(int entry, const BoundingBox& box);
    void updateRenderableNode(int entry, uint16_t world, uint16_t flags);
    void removeRenderableNode(int entry);

    int addLightNode(LightNode* light, uint16_t world, uint16_t flags);
    void updateLightNode(int entry, const Frustum& volume);
    void updateLightNode(int entry, uint16_t world, uint16_t flags);
    void removeLightNode(int entry);

    /// Fill the visible lists, which stay valid until the next collection, addition or removal. Without owners
    /// everything in the world counts.
    void collectRenderables(const sFrustumList& frustums, uint16_t world, const NodeSet* owners = nullptr);
    void collectLights(const Frustum& frustum, uint16_t world, uint16_t exclusionMask, const NodeSet* owners = nullptr);

    /// The height of the lowest mesh in the frustum on which a shadow could fall; FLT_MAX when there is none.
    float findLowestLitMesh(const Frustum& frustum, uint16_t world) const;

    const std::vector<VisibleRenderable>& getVisibleRenderables() const { return _visibleRenderables; }
    std::vector<VisibleLight>& getVisibleLights() { return _visibleLights; }

private:
    static constexpr int BLOCK_SIZE = 4;
    static constexpr size_t BLOCKS_AT_ONCE = 128; // what the nearest cache holds
    using FloatBlock = float __attribute__((vector_size(4 * BLOCK_SIZE)));
    using IntBlock = int32_t __attribute__((vector_size(4 * BLOCK_SIZE)));

    static constexpr int32_t NO_WORLD = -1; // of free entries

    /// The volumes of neighbouring entries, side by side for the vector unit.
    struct RenderableBlock
    {
        FloatBlock bounds[6] = {}; // minimum x, y, z, then maximum x, y, z
        IntBlock flags = {};
        IntBlock worlds = IntBlock{} + NO_WORLD;
    };
    struct RenderableEntry
    {
        SceneNode* node = nullptr;
        const SceneNode* owner = nullptr;
        int type = 0;
    };
    struct LightEntry
    {
        LightNode* light = nullptr; // null: free
        uint16_t world = 0;
        uint16_t flags = 0;
        std::array<Vec3f, 8> corners;
    };
    struct PlaneBlock;
    static bool isAnySet(IntBlock lanes);

    std::vector<RenderableEntry> _renderables; // as many as the blocks hold
    std::vector<RenderableBlock> _blocks;
    std::vector<int> _freeRenderables;
    std::vector<LightEntry> _lights;
    std::vector<int> _freeLights;
    std::vector<VisibleRenderable> _visibleRenderables;
    std::vector<VisibleLight> _visibleLights;
};

} // namespace h3dBgfx
