#pragma once

#include "engine/physics/BulletRigidBody.h"
#include "engine/render/cDebugBoxPrimitive.h"
#include "engine/render/cRenderNodeModel.h"
#include "engine/world/cActor.h"

#include <memory>
#include <string>

namespace Zelk
{

struct cPhysicsMeshEntry;

/// An actor with a model and, if there is a physics file, a body. The model follows the body wherever the physics takes
/// it, while the actor's own place is where it was last put; putting it elsewhere moves all three.
///
/// File names and the kinematic flag count when the actor enters its world. The body sleeps until something touches it.
class cActorMesh : public cActor
{
    CLASS_DECL2(cActorMesh, "cActor")

public:
    /// A model of its own name; one in a world changes at once.
    void setRenderModelFilename(const std::string& file);
    const std::string& getRenderModelFilename() const { return mRenderModelFilename; }
    void setPhysicsFilename(const std::string& file) { mPhysicsFilename = file; }
    const std::string& getPhysicsFilename() const { return mPhysicsFilename; }
    void setKinematic(bool kinematic) { mKinematic = kinematic; } // moved by the game alone
    bool getKinematic() const { return mKinematic; }

    void create(cGameWorld* world) override;
    void destroy() override;
    void reset() override; // stands still, asleep and visible
    void update(float dt) override;

    void setPosition(const vec3& position) override;
    void setOrientation(const quat& orientation) override;
    void setScale(float scale) override; // of the model; the body keeps the size it was made with
    /// Turns the model, and the actor with it, but not the body. Radians; nothing without a model.
    void setOrientationYPR(const ypr& angles);
    ypr getOrientationYPR() const;

    // Puts the model and the body where the actor is.
    virtual void setRenderNodeTransform();
    virtual void setBonePosOri();

    // Body; null without one.
    virtual BulletRigidBody* getBone() const { return mBody.get(); }
    void sleepBone();
    void wakeUpBone();
    bool boneSleeping() const { return !mBody || mBody->isSleeping(); }

    /// Shows the boxes of a body's shape where they are now. The first call makes them.
    void updateDebugBoxes(const BulletRigidBody& body);
    void addDebugBoxes(const BulletRigidBody& body);
    void addDebugBox(const vec3& size);

    // Model; sizes are 0 without one.
    cRenderNode* getEditorRenderNode() const override { return mRenderNode.get(); }
    bool hasRenderNode(const cRenderNode* node) const override { return node && node == mRenderNode.get(); }
    void setVisible(bool visible);
    vec3 getLocalBoundingBoxCenter() const { return getCenter(getLocalBoundingBox()); }
    vec3 getLocalBoundingBoxSize() const { return getSize(getLocalBoundingBox()); }
    vec3 getWorldBoundingBoxCenter() const { return getCenter(getWorldBoundingBox()); }
    vec3 getWorldBoundingBoxSize() const { return getSize(getWorldBoundingBox()); }
    int getTriangleCount() const;

protected:
    virtual void createRenderNode();
    std::unique_ptr<cRenderNodeModel> loadModel(const std::string& file) const; // null when there is none
    virtual void createPhysics();
    void createBody(const cPhysicsMeshEntry& mesh); // where the actor is, asleep
    void stopInAbyss(const btTransform& place);     // of the body: what has fallen out of the world falls no further
    static void moveModel(cRenderNode& model, const matrix4& matrix); // free of cost when it is there already

    std::string mRenderModelFilename;
    std::string mPhysicsFilename;
    bool mKinematic = false;
    std::unique_ptr<cRenderNodeModel> mRenderNode;
    std::unique_ptr<BulletRigidBody> mBody;
    std::vector<std::unique_ptr<cDebugBoxPrimitive>> mDebugBoxes; // in the order of the shape's boxes

private:
    btTransform getBodyTransform() const;
    bbox2 getLocalBoundingBox() const { return mRenderNode ? mRenderNode->getLocalAABB() : bbox2(); }
    bbox2 getWorldBoundingBox() const { return mRenderNode ? mRenderNode->getWorldAABB() : bbox2(); }
    static vec3 getCenter(const bbox2& box) { return (box.min + box.max) * 0.5f; }
    static vec3 getSize(const bbox2& box) { return box.max - box.min; }
};

} // namespace Zelk
