/*
 * Ties objects to the renderer's integer handles through one table shared by all nodes. A derived
 * constructor makes the renderer's node and registers it, after which its handle leads back to the
 * object; nodes inside a model get their objects on first request. An object that owns its node
 * takes the objects of the parts below and the node itself along when it is destroyed.
 */
#include "engine/render/cRenderNode.h"

#include "engine/core/cLogger.h"
#include "engine/core/cSingleton.h"
#include "engine/render/cRenderNodeCamera.h"
#include "engine/render/cRenderNodeLight.h"
#include "engine/render/cRenderNodeModel.h"
#include "engine/render/cRenderRoot.h"
#include "engine/render/cRenderWorld.h"

namespace Zelk
{

std::vector<cRenderNode*> cRenderNode::mNodeMapping;

cRenderNode::cRenderNode(cRenderWorld* world) : mWorld(world)
{
    if (mWorld)
        mWorld->registerChild(this);
}

cRenderNode::cRenderNode(int node) : mOwnsNode(false)
{
    registerNode(node);
}

void cRenderNode::registerNode(int node)
{
    // After a failed creation mNode stays 0, and the destructor then leaves the table and the
    // renderer alone.
    if (!node)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Invalid h3dNode id: %d", node);
        return;
    }
    mNode = node;
    // Handles start at 1: handle 5 needs a size of 5 and goes into slot 4. Slots added on the way
    // are null.
    if (mNodeMapping.size() < size_t(node))
        mNodeMapping.resize(node);
    mNodeMapping[node - 1] = this;
}

cRenderNode::~cRenderNode()
{
    // Emptied first, so that getNode() no longer finds this object while its parts are being
    // deleted.
    if (mNode)
        mNodeMapping[mNode - 1] = nullptr;
    if (mNode && mOwnsNode)
    {
        // The handles of its parts will name other nodes soon.
        std::vector<int> parts;
        cSingleton<cRenderRoot>::mSingleton->getChildNodes(parts, mNode, true);
        // Parts nobody asked for yield null, which delete ignores. Objects from getOrCreate()
        // don't own their nodes, so deleting them only empties their slots; the nodes go with the
        // removal below.
        for (const int part : parts)
            delete getNode(part);
        h3dRemoveNode(mNode);
    }
    if (mWorld)
        mWorld->unregisterChild(this);
}

cRenderNode* cRenderNode::getNode(int node)
{
    return node > 0 && size_t(node) <= mNodeMapping.size() ? mNodeMapping[node - 1] : nullptr;
}

cRenderNode* cRenderNode::getOrCreate(int node)
{
    if (cRenderNode* known = getNode(node))
        return known;

    using h3dBgfx::SceneNodeTypes;
    // Handle 0 gets no object and isn't passed to the renderer. The others get one that neither
    // owns the node nor has a world.
    switch (node ? h3dGetNodeType(node) : SceneNodeTypes::Undefined)
    {
    case SceneNodeTypes::Model: return new cRenderNodeModel(node);
    case SceneNodeTypes::Mesh: return new cRenderNode(node);
    case SceneNodeTypes::Joint: return new cRenderNodeJoint(node);
    case SceneNodeTypes::Light: return new cRenderNodeLight(node);
    case SceneNodeTypes::Camera: return new cRenderNodeCamera(node);
    default: return nullptr;
    }
}

// --- transformation -------------------------------------------------------------------------------------------------

template <class T>
static void put(T* out, const T& value)
{
    if (out)
        *out = value;
}

void cRenderNode::getTransform(vec3* translation, ypr* rotation, vec3* scale) const
{
    vec3 t, s;
    ypr r;
    h3dGetNodeTransform(mNode, &t.x, &t.y, &t.z, &r.x, &r.y, &r.z, &s.x, &s.y, &s.z);
    put(translation, t);
    put(rotation, {r.x * RADIANS, r.y * RADIANS, r.z * RADIANS});
    put(scale, s);
}

void cRenderNode::setTransform(const vec3& translation, const ypr& rotation, const vec3& scale)
{
    h3dSetNodeTransform(mNode, translation.x, translation.y, translation.z, rotation.x * DEGREES, rotation.y * DEGREES,
                        rotation.z * DEGREES, scale.x, scale.y, scale.z);
}

void cRenderNode::getTransform(vec3* translation, quat* rotation, vec3* scale) const
{
    // Takes the absolute matrix apart, unlike the version with angles, which asks for the relative
    // values. Without a matrix the outputs keep what they held.
    const float* absolute = getWorldMatrix();
    if (!absolute)
        return;
    vec3 t, s;
    quat r;
    matrix4(absolute).decompose(r, t, s);
    put(translation, t);
    put(rotation, r);
    put(scale, s);
}

void cRenderNode::setTransform(const vec3& translation, const quat& rotation, const vec3& scale)
{
    h3dSetNodeTransformQ(mNode, translation.x, translation.y, translation.z, rotation.x, rotation.y, rotation.z,
                         rotation.w, scale.x, scale.y, scale.z);
}

void cRenderNode::getTransformMatrices(const float** relative, const float** absolute) const
{
    // Cleared first, so that callers get null when there is no node. A bare nullptr would leave
    // the template's type ambiguous, hence the casts.
    put(relative, static_cast<const float*>(nullptr));
    put(absolute, static_cast<const float*>(nullptr));
    if (mNode)
        h3dGetNodeTransMats(mNode, relative, absolute);
}

const float* cRenderNode::getWorldMatrix() const
{
    const float* matrix = nullptr;
    getTransformMatrices(nullptr, &matrix);
    return matrix;
}

bbox2 cRenderNode::getLocalAABB() const
{
    return cSingleton<cRenderRoot>::mSingleton->getLocalAABB(mNode);
}

bbox2 cRenderNode::getWorldAABB() const
{
    bbox2 box;
    h3dGetNodeAABB(mNode, &box.min.x, &box.min.y, &box.min.z, &box.max.x, &box.max.y, &box.max.z, false);
    return box;
}

} // namespace Zelk
