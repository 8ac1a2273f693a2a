#pragma once

#include "engine/core/vecmath.h"

#include <memory>

class btGeneric6DofConstraint;
class cActorVehicle;
namespace Zelk
{
class BulletRigidBody;
class BulletShapeSphere;
class PhysicsWorld;
} // namespace Zelk

/// The turn about the vertical that takes +Z to a direction.
Zelk::quat directionFromVector(const Zelk::vec3& direction);

/// The invisible hand that leads a vehicle of the convoy. The vehicle follows its place on the ground and its heading,
/// and pitches, rolls and climbs by itself. It must go before the vehicle does.
///
/// Its body has no mass and is never woken. The joint then passes on only what the solver's error correction takes in a
/// step, about an eighth of the lead, and that is the pace of an escort. An awake one flings the trucks about.
class cActorPuller
{
public:
    cActorPuller(Zelk::PhysicsWorld* world, cActorVehicle* vehicle);
    ~cActorPuller();

    /// In every step of the physics.
    void pull(const Zelk::vec3& position, const Zelk::vec3& direction);

private:
    Zelk::PhysicsWorld* const mWorld;
    cActorVehicle* const mVehicle;
    std::unique_ptr<Zelk::BulletShapeSphere> mShape;
    std::unique_ptr<Zelk::BulletRigidBody> mBody;
    std::unique_ptr<btGeneric6DofConstraint> mConstraint;
    float mSteer = 0.0f; // radians; only for the eye
};
