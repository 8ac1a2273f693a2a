#include "game/actors/player/cCarCamera2.h"

#include "engine/core/scalar.h"
#include "engine/physics/btmath.h"
#include "engine/physics/vehicle/BulletVehicle.h"
#include "engine/world/cGameWorld.h"
#include "game/actors/player/cActorVehicle.h"

using namespace Zelk;

static constexpr float SWING_RATE = 0.5f;     // of the direction blend, a second
static constexpr float SETTINGS_RATE = 20.0f; // metres a second
static constexpr float CATCH_UP = 0.25f;      // share of the way, for each metre that the car drives
static constexpr float JUMP_SPEED = 100.0f;   // metres a second
static constexpr float LEAST_SPEED = 1.0f;    // it creeps behind a standing car, too

/// Null when the car is gone, or has left its world.
static const BulletVehicle* physicsOf(const weak_ptr<cActorVehicle>& car)
{
    return car ? car->getPhysicsVehicle() : nullptr;
}

void cCarCamera2::setTarget(cActorVehicle* vehicle)
{
    mTarget = vehicle;
}

void cCarCamera2::cameraToBasePos()
{
    const BulletVehicle* car = physicsOf(mTarget);
    if (!car)
        return;
    const btTransform chassis = car->getMatrixNow();
    mDistance = mSettings.distance;
    mEyeHeight = mSettings.eyeHeight; // from near the ground, the whole map would be in view
    mPosition = toEngine(chassis * btVector3(0.0f, mHeight, -mDistance));
    mVelocity = {};
}

void cCarCamera2::update(float dt)
{
    const BulletVehicle* car = physicsOf(mTarget);
    if (!car)
        return;

    const bool reversing = car->getSignedVehicleSpeed() < 0.0f;
    if (!reversing || mSettings.reverseView)
        mDirectionBlend = moveTowards(mDirectionBlend, reversing ? -1.0f : 1.0f, SWING_RATE * dt);
    mDistance = moveTowards(mDistance, mSettings.distance, SETTINGS_RATE * dt);
    mHeight = moveTowards(mHeight, mSettings.height, SETTINGS_RATE * dt);
    mEyeHeight = moveTowards(mEyeHeight, mSettings.eyeHeight, SETTINGS_RATE * dt);

    const btTransform chassis = car->getMatrix();
    const vec3 before = mPosition;
    const vec3 base = flat(toEngine(chassis.getOrigin()));
    const vec3 side = toEngine(chassis.getBasis().getColumn(0));
    const vec3 up = toEngine(chassis.getBasis().getColumn(1));
    const vec3 ahead = toEngine(chassis.getBasis().getColumn(2)) * mDirectionBlend;

    const vec3 way = base + Y_AXIS * mHeight - ahead * mDistance - mPosition;
    const vec3 weighted = side * (mSettings.sideWeight * dot(side, way)) + up * (mSettings.upWeight * dot(up, way)) +
                          ahead * (mSettings.forwardWeight * dot(ahead, way));
    const vec3 step = weighted * (CATCH_UP * std::max(car->getVehicleSpeed(), LEAST_SPEED) * dt);
    mPosition += length(way) > length(step) ? step : way;

    // However fast the car is, it drags the camera along on a leash.
    if (const float distance = length(mPosition - base); distance > mDistance)
        mPosition = mix(base, mPosition, mDistance / distance);

    // A jump, as when the car is put elsewhere, is no motion that would go on.
    const vec3 moved = mPosition - before;
    mVelocity = length(moved) < JUMP_SPEED * dt ? moved / dt : vec3();
}

void cCarCamera2::getParams(vec3& eye, vec3& target) const
{
    if (!physicsOf(mTarget))
        return;
    target = flat(mTarget->getPosition());
    eye = flat(mPosition + mVelocity * mTarget->getWorld()->mPhysicsWorld->getTimeAhead()) + Y_AXIS * mEyeHeight;
}
