#include "engine/world/cGameWorld.h"

#include "engine/core/cClassManager.h"
#include "engine/core/cFrameSchedule.h"
#include "engine/physics/cPhysicsMeshManager.h"
#include "engine/world/cActorMesh.h"
#include "engine/world/cActorMesh2.h"
#include "engine/world/cActorParticle.h"
#include "platform/memory/prefetch.h"

namespace Zelk
{

constexpr float MAX_FRAME_TIME = 0.1f; // seconds; after a hitch the game goes on where it was
constexpr vec3 GRAVITY = {0.0f, -9.81f, 0.0f};
constexpr int SOLVER_ITERATIONS = 10;
constexpr size_t USUAL_ACTOR_SIZE = 1024; // bytes, of those that come in crowds
constexpr int MAX_SUB_STEPS = 5;          // of a frame that is one step

// A frame that usually has a certain number of steps gets it even if its last step isn't quite due: things would seem
// to stutter otherwise. This much of the step's time must have passed.
constexpr float EARLY_STEP = 0.8f;

void cGameWorld::registerClasses()
{
    if (mClassInfo)
        return;
    mClassInfo = cClassManager::addClass("cGameWorld", "cObject", cObject::newInstance);
    cActor::registerClass();
    cActorMesh::registerClass();
    cActorMesh2::registerClass();
    cActorParticle::registerClass();
}

cGameWorld::cGameWorld(bool continuousCollision, bool softBodies, bool withPhysics) : mRenderWorld(new cRenderWorld)
{
    if (!withPhysics)
        return;
    mPhysicsWorld = new PhysicsWorld;
    mPhysicsWorld->init(GRAVITY, SOLVER_ITERATIONS, continuousCollision, softBodies);
}

cGameWorld::~cGameWorld()
{
    destroyActors();
    if (cPhysicsMeshManager* meshes = cSingleton<cPhysicsMeshManager>::mSingleton; meshes && mPhysicsWorld)
        meshes->flush(); // the next level needs other shapes
}

void cGameWorld::destroyActors()
{
    while (!mActors.empty()) // one that goes may leave others behind, such as its debris
    {
        for (const shared_ptr<cActor>& actor : mActors)
            releaseActor(actor.get());
        purgeActors();
    }
}

void cGameWorld::addActor(cActor* actor)
{
    if (actor->mState != eActorState::New && actor->mState != eActorState::Removed)
        return cLogger::logInternal(eLogSeverity::CodeError, "Invalid actor state in addActor");
    if (actor->mWorld)
        return cLogger::logInternal(eLogSeverity::CodeError, "Actor is already in a gameworld");

    mActors.push_back(actor);
    actor->create(this);
    actor->mState = eActorState::InWorld;
}

void cGameWorld::releaseActor(cActor* actor)
{
    if (!actor || actor->mState == eActorState::Released)
        return;
    if (actor->mState != eActorState::InWorld)
        cLogger::logInternal(eLogSeverity::CodeError, "Invalid state");
    actor->mState = eActorState::Released;
    mReleasedActors.push_back(actor);
}

void cGameWorld::reviveActor(cActor* actor)
{
    if (actor->mState != eActorState::Released)
        cLogger::logInternal(eLogSeverity::CodeError, "Invalid actor state in reviveActor");
    if (actor->mWorld != this)
        cLogger::logInternal(eLogSeverity::CodeError, "Actor is already in a gameworld");

    const auto found = std::find(mReleasedActors.begin(), mReleasedActors.end(), actor);
    if (found == mReleasedActors.end())
        return cLogger::logInternal(eLogSeverity::CodeError, "couldn't find object in destroying actor list");
    mReleasedActors.erase(found);
    actor->mState = eActorState::InWorld;
}

cActor* cGameWorld::getActorByUID(int uid) const
{
    for (const shared_ptr<cActor>& actor : mActors)
        if (actor->getUID() == uid)
            return actor.get();
    return nullptr;
}

void cGameWorld::update(float dt)
{
    purgeActors();
    mFrameTime = std::min(dt, MAX_FRAME_TIME);
    mPhysicsTime += mFrameTime;

    cFrameSchedule* frame = cSingleton<cFrameSchedule>::mSingleton;
    const bool threaded = frame && frame->mFlags & cFrameSchedule::ThreadedTasks;
    if (mPhysicsWorld && !threaded)
        physicsTask();

    // Actors added meanwhile begin with the next frame. Starting the level anew also takes some away.
    const size_t count = mActors.size();
    for (size_t i = 0; i < std::min(count, mActors.size()); i++)
    {
        if (i + 1 < mActors.size())
            prefetch(mActors[i + 1].get(), USUAL_ACTOR_SIZE);
        mActors[i]->update(mFrameTime * mTimeScale);
    }
    mQueue.process(mFrameTime);

    if (mPhysicsWorld && threaded)
        frame->registerTask(eGameEngineTask::Physics, this, {this, &cGameWorld::physicsTask});
}

void cGameWorld::purgeActors()
{
    if (mReleasedActors.empty())
        return;
    for (size_t i = 0; i < mReleasedActors.size(); i++) // one may release others
        mReleasedActors[i]->destroy();

    const std::vector<shared_ptr<cActor>> gone = std::exchange(mReleasedActors, {}); // their destructors, too
    for (const shared_ptr<cActor>& actor : gone)
    {
        actor->mState = eActorState::Removed;
        actor->mWorld = nullptr;
    }
    std::erase_if(mActors, [](const shared_ptr<cActor>& actor) { return actor->mState == eActorState::Removed; });
}

void cGameWorld::physicsTask()
{
    mSteps = 0;
    if (mFixedStepping)
    {
        const int usualSteps = int(std::lround(mAverageSteps));
        while (mPhysicsTime > mFixedStep || (mPhysicsTime > EARLY_STEP * mFixedStep && mSteps < usualSteps))
        {
            stepPhysics(mFixedStep * mTimeScale, 1);
            mPhysicsTime -= mFixedStep;
        }
        // Frames of the same length get one step or two: by the steps alone everything would move in jerks.
        mPhysicsWorld->showAhead(mPhysicsTime * mTimeScale);
    }
    else
    {
        stepPhysics(mPhysicsTime, MAX_SUB_STEPS);
        mPhysicsTime = 0.0f;
    }
    mAverageSteps += (mSteps - mAverageSteps) * 0.1f;
}

void cGameWorld::stepPhysics(float dt, int maxSubSteps)
{
    mSteps++;
    mPhysicsWorld->step(dt, maxSubSteps);
    for (const shared_ptr<cActor>& actor : mActors)
        actor->physicsUpdate(dt);
    physicsUpdate(dt);
}

} // namespace Zelk
