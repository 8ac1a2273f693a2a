#pragma once

#include "engine/core/cObject.h"
#include "engine/core/vecmath.h"

struct cCollisionInfo; // the game's: one contact of two bodies

namespace Zelk
{

class cGameWorld;
class cRenderNode;

/// Where an actor is in its life. Its world moves it on.
namespace eActorState
{
enum Enum
{
    New = 0,
    InWorld = 1,
    Released = 2, // leaves when the world's next update begins; until then it is found and updated as before
    Removed = 3,  // may enter a world again
};
}

/// Base of everything that lives in a game world: scenery, vehicles, zombies, effects, the invisible parts of a level's
/// script. Levels create actors by the name of their class and set them up through properties, before the actor enters
/// its world.
class cActor : public cObject
{
    CLASS_DECL2(cActor, "cObject")

public:
    // Life. An actor makes what it shows and what others bump into when it enters a world, and deletes it when it
    // leaves. It may do so several times.
    virtual void create(cGameWorld* world) { mWorld = world; }
    virtual void destroy() {}
    void removeFromWorld(); // nothing without a world
    cGameWorld* getWorld() const { return mWorld; }
    eActorState::Enum getState() const { return mState; }

    // Time, in seconds.
    virtual void update(float dt) {}
    /// Each time the world has moved its physics on, 100 times a second, on the thread that does it: no references,
    /// events, queues or actor lists here.
    virtual void physicsUpdate(float dt) {}

    // Place.
    virtual vec3 getPosition() const { return mPosition; }
    virtual void setPosition(const vec3& position) { mPosition = position; }
    quat getOrientation() const { return mOrientation; }
    virtual void setOrientation(const quat& orientation) { mOrientation = orientation; }
    float getScale() const { return mScale; }
    virtual void setScale(float scale) { mScale = scale; }

    /// By which levels and scripts refer to the actor. Those made while playing all have 0.
    int getUID() const { return mUID; }
    void setUID(int uid) { mUID = uid; }

    /// Its body touches another actor's, or the land, which is null. This comes for every point of contact after each
    /// step of the physics, on its thread, and once more in the frame. So only take note here, and act in `update`. As
    /// in `physicsUpdate`, but weak references are allowed.
    virtual void handleHit(cCollisionInfo& info, cActor* other) {}

    /// What the actor has of this class beside itself, or null.
    virtual cObject* getComponent_(const cClassInfo* type) { return nullptr; }

    // For an editor and for games to come: the game calls none of these.
    virtual void reset() {}                 // as it was created
    virtual void virtualUpdate(float dt) {} // in place of `update`, while it has neither body nor picture
    virtual void updateUI(float dt) {}      // what belongs to the actor on the screen
    virtual void setParent(cActor* parent) { mParent = parent; }
    virtual void handleRayHit(float damage) {}
    virtual void handleTriggerHit(cActor* other) {}
    virtual cObject* getComponent_(const cClassInfo* type, int index) { return nullptr; }
    // Whose picture has a ray found in the scene?
    virtual cRenderNode* getEditorRenderNode() const { return nullptr; }
    virtual bool hasRenderNode(const cRenderNode* node) const { return false; }
    virtual bool hasH3dNode(int node) const { return false; }

protected:
    vec3 mPosition;
    quat mOrientation;
    float mScale = 1.0f;
    cGameWorld* mWorld = nullptr;
    weak_ptr<cActor> mParent;

private:
    friend cGameWorld;

    int mUID = 0;
    eActorState::Enum mState = eActorState::New;
};

} // namespace Zelk
