#pragma once

#include "engine/core/vecmath.h"
#include "h3d-bgfx/h3d.h"

#include <string>
#include <vector>

namespace Zelk
{

class cRenderWorld;

// The renderer counts angles in degrees.
inline constexpr float DEGREES = 57.295784f;   // of a radian
inline constexpr float RADIANS = 0.017453292f; // of a degree

/// A node of the renderer's scene, which lives as long as its object. The object belongs to its maker and must go
/// before its world does: the world deletes whatever is left in it. Angles are in radians. Main thread only.
///
/// The meshes and joints inside a model get objects, too, once somebody asks for them. Those belong to the model and
/// go with it.
class cRenderNode
{
public:
    virtual ~cRenderNode();
    cRenderNode(const cRenderNode&) = delete;
    cRenderNode& operator=(const cRenderNode&) = delete;

    int getHandle() const { return mNode; } // 0: there is no node
    cRenderWorld* getWorld() const { return mWorld; }

    /// The object of a node. `getOrCreate` makes one for a node that has none yet.
    static cRenderNode* getNode(int node);
    static cRenderNode* getOrCreate(int node);
    cRenderNode* getChild(int index) const { return getOrCreate(h3dGetNodeChild(mNode, index)); }

    const char* getName() const { return h3dGetNodeParamStr(mNode, H3DNodeParams::NameStr); } // of meshes and joints
    void setName(const std::string& name) { h3dSetNodeParamStr(mNode, H3DNodeParams::NameStr, name.c_str()); }

    static constexpr int HIDDEN = 15; // no picture, no shadow, no hits by rays, no light
    void setNodeFlags(int flags, bool recursive) { h3dSetNodeFlags(mNode, flags, recursive); } // SceneNodeFlags
    void show(bool shown) { setNodeFlags(shown ? 0 : HIDDEN, true); } // with all that is below it

    /// Against the parent, which for all but meshes and joints is the world. What isn't asked for may be null.
    void getTransform(vec3* translation, ypr* rotation, vec3* scale) const;
    void setTransform(const vec3& translation, const ypr& rotation, const vec3& scale);
    /// The same with a quaternion, but a mesh or joint answers with its place in the world.
    void getTransform(vec3* translation, quat* rotation, vec3* scale) const;
    void setTransform(const vec3& translation, const quat& rotation, const vec3& scale);
    void place(const vec3& position, const quat& rotation = {}, float scale = 1.0f)
    {
        setTransform(position, rotation, {scale, scale, scale});
    }
    /// Against the parent and in the world, until the node moves. Null when there is no node.
    void getTransformMatrices(const float** relative, const float** absolute) const;
    const float* getWorldMatrix() const; // the absolute one alone
    void setTransformMatrix(const float* relative) { h3dSetNodeTransMat(mNode, relative); }
    void prefetch() const { h3dPrefetchNode(mNode); } // for who moves hundreds: this one's turn comes soon
    bool checkTransformFlag(bool reset) { return h3dCheckNodeTransFlag(mNode, reset); } // has moved since the reset

    bbox2 getLocalAABB() const; // before the node's own transformation
    bbox2 getWorldAABB() const;

protected:
    explicit cRenderNode(cRenderWorld* world); // the derived class makes the node and registers it
    explicit cRenderNode(int node);            // for a node that is somebody else's
    void registerNode(int node);

private:
    friend cRenderWorld;

    cRenderWorld* mWorld = nullptr;
    int mNode = 0;
    bool mOwnsNode = true; // the node goes with the object

    static std::vector<cRenderNode*> mNodeMapping; // by handle - 1
};

/// A bone of a model.
class cRenderNodeJoint : public cRenderNode
{
public:
    int getJointIndex() const { return h3dGetNodeParamI(getHandle(), H3DJoint::JointIndexI); }

private:
    friend cRenderNode;
    explicit cRenderNodeJoint(int node) : cRenderNode(node) {}
};

} // namespace Zelk
