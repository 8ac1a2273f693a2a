#pragma once

#include "engine/core/cEventQueue.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/cRenderWorld.h"
#include "engine/world/cActor.h"

#include <vector>

namespace Zelk
{

/// A world of actors, with the scene that shows them, the physics that moves them and a queue for what happens later.
/// The game's state updates it once a frame. Main thread only, but for the physics: that may run on a worker while the
/// frame is drawn, and has ended before the next update.
class cGameWorld : public cObject
{
public:
    static inline cClassInfo* mClassInfo = nullptr;
    cClassInfo* getClass() const override { return mClassInfo; } // all worlds are of this class
    static void registerClasses();                               // of the whole room, once a run

    cGameWorld(bool continuousCollision, bool softBodies, bool withPhysics);
    ~cGameWorld() override;

    /// Empties the world. Actors may use the whole world while they are destroyed: a derived world calls this first
    /// thing in its destructor, as long as its members live.
    void destroyActors();

    /// The actor is created here and belongs to the world from now on.
    void addActor(cActor* actor);
    /// Null is ignored.
    void releaseActor(cActor* actor);
    /// Keeps an actor that was released since the last update began.
    void reviveActor(cActor* actor);
    /// The first of that id, or null.
    virtual cActor* getActorByUID(int uid) const;

    virtual void update(float dt);
    /// After that of the actors, and under the same rules: see `cActor`.
    virtual void physicsUpdate(float dt) {}
    /// Every update begins with this: released actors are destroyed and leave.
    virtual void purgeActors();

    // For the game's worlds.
    virtual void onTriggerHit(cActor* trigger, cActor* other) {}
    virtual void onActorHit(cActor* actor, cActor* other, float*, float*) {}
    virtual void setupMaterials() {}
    virtual void updateMaterials(float dt) {}

    cEventQueue mQueue;                      // not slowed by the time scale
    shared_ptr<cRenderWorld> mRenderWorld;   // always there
    shared_ptr<PhysicsWorld> mPhysicsWorld;  // null in a world without physics
    std::vector<shared_ptr<cActor>> mActors; // in the order added, which is that of their updates

    bbox2 mBounds = {{-5000.0f, -5000.0f, -5000.0f}, {5000.0f, 5000.0f, 5000.0f}};
    float mTimeScale = 1.0f; // of the actors and the physics
    float mFrameTime = 0.0f; // seconds; of the last update, not scaled

    bool mFixedStepping = true; // otherwise a frame is one step, however long
    /// Seconds. With 1/60 everything moves more evenly at 60 frames a second, but cars also pull harder.
    float mFixedStep = 0.01f;

    bool mEditMode = false;  // the level is being edited: no game logic, but handles to grab
    bool mShowLogic = false; // areas, triggers and waypoints are visible
    bool mTestLevel = false; // the level was started from the editor

private:
    void physicsTask(); // catches up with the time that has passed
    void stepPhysics(float dt, int maxSubSteps);

    std::vector<shared_ptr<cActor>> mReleasedActors;
    float mPhysicsTime = 0.0f;  // seconds not simulated yet; below 0 after a step that came early
    int mSteps = 0;             // made by the last physics task
    float mAverageSteps = 1.0f; // in a frame
};

} // namespace Zelk
