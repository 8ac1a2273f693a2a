#include "game/actors/pickups/cActorPickable.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/scalar.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr int HEALTH = 1000000;
static constexpr float ARC_HEIGHT = 3.0f;  // metres
static constexpr float ROOF_HEIGHT = 1.5f; // metres; above the car's middle
static constexpr float FINAL_SCALE = 0.2f;

void cActorPickable::registerClass()
{
    addClass().action("startMoving", &cActorPickable::startMoving);
}

cActorPickable::cActorPickable()
{
    mHealth = HEALTH;
}

void cActorPickable::update(float dt)
{
    cActorDestroyable::update(dt);
    if (mMoving)
        moveToCar(dt);
}

void cActorPickable::startMoving()
{
    if (std::exchange(mMoving, true))
        return;
    mVirtualization.wake(this);
    removePhysics();
    mStartPosition = mPosition;
}

void cActorPickable::checkVirtuality()
{
    if (!mMoving) // the script may be waiting for it to arrive
        cActorDestroyable::checkVirtuality();
}

void cActorPickable::moveToCar(float dt)
{
    const cGameWorldZoduzoruzi* world = getGameplayWorld();
    const cActorVehicle* car = world ? world->getPlayerVehicle(0) : nullptr;
    if (!car)
        return;

    const vec3 roof = car->GetPosition() + Y_AXIS * ROOF_HEIGHT;
    setPosition(mix(mStartPosition, roof, mProgress) + Y_AXIS * (ARC_HEIGHT * std::sin(PI * mProgress)));
    setScale(mix(1.0f, FINAL_SCALE, square(mProgress)));

    mProgress += mSpeed * dt;
    if (mProgress < 1.0f)
        return;
    mMoving = false;
    mHealth = 0;
}
