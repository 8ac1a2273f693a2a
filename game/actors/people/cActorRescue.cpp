/*
 * Runs a rescue from frame to frame. Each update looks for zombies in the circle and for the
 * player's car, tints the circle, and then either calls the survivor out or sends him home. Only
 * after that does it check whether he has arrived at either end. A rescue sets `mDone`, after
 * which updates do nothing; a mere return does not, so the place stays in use.
 */
#include "game/actors/people/cActorRescue.h"

#include "engine/core/cClassInfo.h"
#include "game/actors/people/cActorRescueNpc.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/level/objects/reach.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr float RADIUS = 15.0f;              // metres
static constexpr float LIGHT_UP = 4.0f, DIM = 2.0f; // of a colour, a second: the change goes through yellow

void cActorRescue::registerClass()
{
    cClassInfo& info = addClass();
    info.property("NpcTemplate", &cActorRescue::mNpcTemplate).editorTemplateSelector("Npc");
    info.property("CircleOffset", &cActorRescue::mCircleOffset);
    info.event("Rescued", &cActorRescue::mRescuedEvent);
}

void cActorRescue::create(cGameWorld* world)
{
    cActor::create(world);
    mAreaNode = std::make_unique<cRenderNodeModel>(world->mRenderWorld.get(), "models/gameobjects/rescue_area.h3d", 0);
    mAreaMaterial = cRenderResMaterial("");
    mAreaNode->setMaterial(mAreaMaterial);
    // Earlier calls of `setPosition` and `setScale` found no node to move, so the circle is placed
    // here.
    placeCircle();
    tintCircle(/*danger*/ true, 0.0f);
}

void cActorRescue::destroy()
{
    mAreaNode.reset();
    mAreaMaterial = cRenderResMaterial();
}

void cActorRescue::update(float dt)
{
    auto* run = mDone ? nullptr : dynamic_cast<cGameWorldZoduzoruzi*>(mWorld);
    cActorVehicle* car = run ? run->getPlayerVehicle(0) : nullptr;
    if (!car)
        return;

    const bool danger = areZombiesNear(*run);
    const bool carInside =
        lengthSquared(car->getPosition() - getCircleCenter()) < reachSquared(car->getBoundingRadius(), RADIUS);
    // A wrecked car leaves the colour as it is, but still sends the survivor home below.
    if (car->isAlive())
        tintCircle(danger, dt);
    if (car->isAlive() && carInside && !danger)
        callOut(*run, car);
    else
        sendHome();
    checkArrival();
}

// --- the circle -----------------------------------------------------------------------------------------------------

void cActorRescue::setPosition(const vec3& position)
{
    mPosition = position;
    placeCircle();
}

void cActorRescue::setScale(float scale)
{
    mScale = scale;
    placeCircle();
}

void cActorRescue::placeCircle()
{
    if (mAreaNode)
        mAreaNode->place(getCircleCenter(), mOrientation, mScale);
}

// Both colours move at once and stop at 0 and 1. From full red, a clear circle has full green
// after 0.25 seconds, when red is still at 0.5, and is pure green after 0.5. With a `dt` of 0 this
// only hands the colour to the material.
void cActorRescue::tintCircle(bool danger, float dt)
{
    mRed = saturate(mRed + (danger ? LIGHT_UP : -DIM) * dt);
    mGreen = saturate(mGreen + (danger ? -DIM : LIGHT_UP) * dt);
    mAreaMaterial.setUniform("diffuseColor", mRed, mGreen, 0.0f, 1.0f, /*create*/ true);
}

// --- the survivor ---------------------------------------------------------------------------------------------------

bool cActorRescue::areZombiesNear(const cGameWorldZoduzoruzi& run) const
{
    return std::ranges::any_of(run.mHostileDestroyables, [this](const cActorDestroyable* actor) {
        return actor->getKind() == eActorKind::Zombie &&
               lengthSquared(actor->getPosition() - getCircleCenter()) < square(RADIUS);
    });
}

// Called in every frame in which the car waits in a clear circle, so a survivor who already has a
// target is left alone. One who is on his way home has none: he gets the car again and turns round
// at his own pace. Only a newly spawned one faces it at once.
void cActorRescue::callOut(cGameWorldZoduzoruzi& run, cActorVehicle* car)
{
    const bool hidden = !mNpc;
    if (hidden)
        mNpc = dynamic_cast<cActorRescueNpc*>(run.spawnActorByTemplate(mNpcTemplate.c_str(), mPosition));
    // Also null when the template yields no `cActorRescueNpc`.
    if (!mNpc || mNpc->hasTarget())
        return;

    mNpc->setTarget(car);
    if (hidden)
        mNpc->turnToTarget();
}

void cActorRescue::sendHome()
{
    if (!mNpc)
        return;
    mNpc->clearTarget();
    mNpc->setHome(mPosition);
}

void cActorRescue::checkArrival()
{
    // Both ends remove him, but only a rescue goes on to take away the circle and raise the event.
    if (!mNpc || !(mNpc->isRescued() || mNpc->hasReturned()))
        return;
    mNpc->removeFromWorld();
    if (!mNpc->isRescued())
        return;

    mDone = true;
    mAreaNode.reset();
    mRescuedEvent.raise(mWorld);
}
