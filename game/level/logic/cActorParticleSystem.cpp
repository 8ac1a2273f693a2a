/*
 * Adds a visibility check to a particle effect by means of a virtualization component that the
 * actor owns. Each update runs the effect first and then the check.
 */
#include "game/level/logic/cActorParticleSystem.h"

#include "engine/core/cClassInfo.h"

using namespace Zelk;

static constexpr float REACH = 10.0f; // metres that particles are taken to fly

void cActorParticleSystem::registerClass()
{
    cClassInfo& info = addClass();
    info.action("enableEmitting", &cActorParticleSystem::enableEmitting);
    info.action("disableEmitting", &cActorParticleSystem::disableEmitting);
}

void cActorParticleSystem::create(cGameWorld* world)
{
    cActorParticle::create(world);
    mVirtualization.mRadius = REACH;
}

void cActorParticleSystem::update(float dt)
{
    cActorParticle::update(dt);
    checkVirtuality();
}

cObject* cActorParticleSystem::getComponent_(const cClassInfo* type)
{
    // Only this exact class is answered; other types get null. The pointer is to a member, so it
    // is valid only as long as the actor.
    return type == cComponentVirtualization::mClassInfo ? &mVirtualization : nullptr;
}

void cActorParticleSystem::checkVirtuality()
{
    mVirtualization.checkVirtuality(this, mWorld, nullptr, mPosition);
}
