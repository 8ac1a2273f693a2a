/*
 * Passes what the script does to a mission goal on to the gameplay world and keeps the goal's
 * ground mark in place. `decCounter` is the path to completion: it lowers the counter, reports
 * each step to the world and raises the finished event at 0. Activation is a separate switch that
 * the countdown doesn't look at. The mark exists from `create` until the goal is completed or
 * destroyed, so code that moves it has to allow for its absence.
 */
#include "game/level/logic/cActorMission.h"

#include "engine/core/cClassInfo.h"
#include "game/level/logic/surroundings.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

void cActorMission::registerClass()
{
    using T = cActorMission;
    cClassInfo& info = addClass();
    info.property("MissionId", &T::getMissionId, &T::setMissionId);
    info.property("EventCounter", &T::getEventCounter, &T::setEventCounter);
    info.property("Name", &T::getName, &T::setName);
    info.property("Active", &T::isActive, &T::setActive);
    info.property("FinishPositionIndicator", &T::getFinishPositionIndicator, &T::setFinishPositionIndicator);
    info.property("ShowIndicator", &T::getShowIndicator, &T::setShowIndicator).setGroup("Indicator");
    info.property("ShowIndicatorDistance", &T::getShowIndicatorDistance, &T::setShowIndicatorDistance)
        .setGroup("Indicator");
    info.property("ShowGroundMark", &T::getShowGroundMark, &T::setShowGroundMark).setGroup("Indicator");
    info.property("GroundMarkHeightOffset", &T::getGroundMarkHeightOffset, &T::setGroundMarkHeightOffset)
        .setGroup("Indicator");
    info.event("Activated", &T::mActivatedEvent);
    info.event("Finished", &T::mFinishedEvent);
    info.action("decCounter", &T::decCounter);
    info.action("activate", &T::activate);
    info.action("deactivate", &T::deactivate);
    info.action("missionFailed", &T::missionFailed);
    info.action("missionSuccess", &T::missionSuccess);
}

void cActorMission::create(cGameWorld* world)
{
    cActorVirtualObject::create(world);
    if (mShowGroundMark)
        mGroundMark.emplace(*world, "models/gameobjects/cross.h3d");
    // A position or height offset set before the mark existed has not reached it yet.
    placeGroundMark();
}

void cActorMission::destroy()
{
    cActorVirtualObject::destroy();
    mGroundMark.reset();
}

void cActorMission::setPosition(const vec3& position)
{
    cActorVirtualObject::setPosition(position);
    placeGroundMark();
}

void cActorMission::decCounter()
{
    cGameWorldZoduzoruzi* world = getGameplayWorld(*this);
    // A counter at 0 or below stays as it is, so a goal completes at most once unless
    // `setEventCounter` raises the counter again.
    if (!world || mEventCounter <= 0)
        return;
    // From 2, the first call leaves 1 and reports a step; the second leaves 0 and goes on to the
    // completion below.
    if (--mEventCounter > 0)
    {
        world->onScriptCounterDecremented(mMissionId);
        return;
    }
    world->onScriptCompleted(mMissionId);
    mFinishedEvent.raise(world);
    mGroundMark.reset();
}

void cActorMission::missionFailed()
{
    if (cGameWorldZoduzoruzi* world = getGameplayWorld(*this))
        world->missionFailed();
}

void cActorMission::missionSuccess()
{
    if (cGameWorldZoduzoruzi* world = getGameplayWorld(*this))
        world->missionSuccess();
}

void cActorMission::setActive(bool active)
{
    // The new state is stored before the event goes out, so a handler that asks `isActive` gets
    // true. Only a change from off to on raises it; setting an active goal active again is silent.
    const bool wasActive = std::exchange(mActive, active);
    if (active && !wasActive)
        mActivatedEvent.raise(mWorld);
}

void cActorMission::setGroundMarkHeightOffset(float offset)
{
    mGroundMarkHeightOffset = offset;
    placeGroundMark();
}

void cActorMission::placeGroundMark()
{
    if (mGroundMark)
        mGroundMark->place(mPosition, mGroundMarkHeightOffset);
}
