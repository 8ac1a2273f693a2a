/*
 * Keeps the unseen actors in a list outside the world and puts them back when they are needed.
 * virtualizeActor() stores an actor's position and radius and has the world release it;
 * updateVirtualActors() tests these stored spheres against the view and wakes what has come into
 * it. Entries are emptied and reused, not erased, so every loop has to skip those without an
 * actor. virtualizeActor() doesn't look at the non-virtual areas: its caller has to ask
 * isInNonVirtualArea() first.
 */
#include "game/worlds/gameplay/cSleepers.h"

#include "engine/core/scalar.h"
#include "game/level/objects/cComponentVirtualization.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr size_t USUAL_SLEEPERS = 1000;
static constexpr int MOST_A_FRAME = 60;      // fall asleep: a run's first view loses the horizon all at once
static constexpr float WAKING_MARGIN = 1.0f; // metres; less than that of falling asleep, so that nobody flickers

// Without a radius the actor sleeps as a point, and wakes only when its centre is within the
// waking margin of the view.
static float getSleepingRadius(cActor& actor)
{
    const cComponentVirtualization* component = cComponentVirtualization::of(actor);
    if (component && component->mRadius > 0.0f)
        return component->mRadius;

    if (!component)
        cLogger::logInternal(eLogSeverity::CodeError, "no virtualize component!");
    cLogger::logInternal(eLogSeverity::CodeError, "Virtual radius should be set");
    cLogger::logInternal(eLogSeverity::CodeError, "virtual actor radius were not set");
    return 0.0f;
}

static void setBed(cActor& actor, cGameWorldZoduzoruzi* run)
{
    if (cComponentVirtualization* component = cComponentVirtualization::of(actor))
        component->mSleepsIn = run;
}

cSleepers::cSleepers(cGameWorldZoduzoruzi& world) : mWorld(world)
{
    clear();
}

void cSleepers::clear()
{
    mNonVirtualAreas.clear();
    mVirtualActors.clear();
    mVirtualActors.reserve(USUAL_SLEEPERS);
}

cActor* cSleepers::getActorByUID(int uid) const
{
    for (const sVirtualActor& sleeper : mVirtualActors)
        if (sleeper.actor && sleeper.actor->getUID() == uid)
            return sleeper.actor.get();
    return nullptr;
}

// --- falling asleep and waking --------------------------------------------------------------------------------------

void cSleepers::virtualizeActor(cActor* actor)
{
    // A refusal is silent. A released actor is refused because it may already have an entry here,
    // and a second one would wake it twice.
    if (!mVirtualizationEnabled || actor->getState() == eActorState::Released || mFallenAsleep == MOST_A_FRAME)
        return;
    mFallenAsleep++;

    const auto free = std::ranges::find_if(mVirtualActors, [](const sVirtualActor& entry) { return !entry.actor; });
    sVirtualActor& entry = free != mVirtualActors.end() ? *free : mVirtualActors.emplace_back();
    // The entry takes its share in the actor before the world releases it, so the actor can't be
    // destroyed in between.
    entry = {actor->getPosition(), getSleepingRadius(*actor), actor};
    setBed(*actor, &mWorld);
    mWorld.releaseActor(actor);
}

void cSleepers::addActorAsVirtual(cActor* actor, float radius)
{
    mVirtualActors.push_back({actor->getPosition(), radius, actor});
    setBed(*actor, &mWorld);
    mWorld.tuneActorForDifficulty(actor);
}

void cSleepers::updateVirtualActors()
{
    // The limit of virtualizeActor() therefore counts from one call of this method to the next.
    mFallenAsleep = 0;
    for (size_t i = 0; i < mVirtualActors.size(); i++) // a spawner that wakes adds entries
    {
        // A reference into the vector, which wake() may cause to grow. Nothing may read it after
        // that call.
        const sVirtualActor& sleeper = mVirtualActors[i];
        if (!sleeper.actor || !mWorld.mView.isInCameraFrustum(sleeper.position, sleeper.radius, WAKING_MARGIN))
            continue;

        // It fell asleep so recently that the world hasn't finished releasing it. It keeps its
        // entry and is tried again at the next call.
        if (sleeper.actor->getState() == eActorState::Released)
            cLogger::logInternal(eLogSeverity::CodeWarning,
                                 "recreating node in the same frame when it was virtualized");
        else
            wake(i);
    }
}

void cSleepers::wakeActor(const cActor* actor)
{
    for (size_t i = 0; i < mVirtualActors.size(); i++)
        if (mVirtualActors[i].actor.get() == actor)
            return wake(i);
}

void cSleepers::wake(size_t entry)
{
    // The entry is emptied first and the actor held by this copy, because adding it to the world
    // may add entries and move the vector. The entry must not be free.
    const sVirtualActor sleeper = std::exchange(mVirtualActors[entry], {});
    setBed(*sleeper.actor, nullptr);
    if (sleeper.actor->getState() == eActorState::Released)
        mWorld.reviveActor(sleeper.actor.get());
    else
        mWorld.addActor(sleeper.actor.get());

    // A radius that came through addActorAsVirtual() is handed to the component, where
    // getSleepingRadius() finds it the next time.
    cComponentVirtualization* component = cComponentVirtualization::of(*sleeper.actor);
    if (component && component->mRadius <= 0.0f)
        component->mRadius = sleeper.radius;
}

// --- where nobody sleeps --------------------------------------------------------------------------------------------

bool cSleepers::sNonVirtualArea::touches(const vec3& position, float otherRadius) const
{
    // Height plays no part. An area of radius 10 touches a sleeper of radius 2 at a distance of
    // 11, since 121 < 144, but not at exactly 12.
    return square(position.x - x) + square(position.z - z) < square(radius + otherRadius);
}

void cSleepers::addNonVirtualArea(cActor* owner, float x, float z, float radius)
{
    const sNonVirtualArea area = {x, z, radius, owner};
    // Entered before anyone wakes, so that isInNonVirtualArea() already holds for those who do.
    mNonVirtualAreas.push_back(area);
    for (size_t i = 0; i < mVirtualActors.size(); i++)
        if (mVirtualActors[i].actor && area.touches(mVirtualActors[i].position, mVirtualActors[i].radius))
            wake(i);
}

void cSleepers::removeNonVirtualArea(cActor* owner)
{
    // Takes the first match only. An owner with two areas needs two calls.
    const auto area = std::ranges::find(mNonVirtualAreas, owner, [](const auto& each) { return each.owner.get(); });
    if (area != mNonVirtualAreas.end())
        mNonVirtualAreas.erase(area);
}

bool cSleepers::isInNonVirtualArea(const vec3& position, float radius) const
{
    return std::ranges::any_of(mNonVirtualAreas, [&](const auto& area) { return area.touches(position, radius); });
}

void cSleepers::updateNonVirtualAreas()
{
    // An expired owner reads as null and so matches. One such area goes in each call, and further
    // ones in the calls after it.
    removeNonVirtualArea(nullptr); // one whose owner is gone
}
