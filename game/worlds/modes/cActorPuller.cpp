/*
 * Leads a vehicle by a joint to a kinematic body that pull() moves ahead in every step. The joint
 * locks the two horizontal axes and the heading, and leaves height, pitch and roll free.
 */
#include "game/worlds/modes/cActorPuller.h"

#include "engine/core/scalar.h"
#include "engine/physics/BulletRigidBody.h"
#include "engine/physics/BulletShape.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/btmath.h"
#include "game/actors/player/cActorVehicle.h"

#include <btBulletDynamicsCommon.h>

using namespace Zelk;

static constexpr float RADIUS = 0.1f, HEIGHT = 50.0f, FREE_TRAVEL = 1000.0f; // metres
static constexpr float STEER_SMOOTHING = 0.3f, MAX_STEER = 0.9f;

quat directionFromVector(const vec3& direction)
{
    return quat(Y_AXIS, headingOf(direction));
}

cActorPuller::cActorPuller(PhysicsWorld* world, cActorVehicle* vehicle)
    : mWorld(world), mVehicle(vehicle), mShape(std::make_unique<BulletShapeSphere>())
{
    const btTransform& identity = btTransform::getIdentity();
    mShape->init(identity, &RADIUS, 0.0f);
    mBody = world->createRigidBody(mShape.get(), vehicle->getBone()->getMatrixNow());
    mBody->setTrigger();
    mBody->setKinematic();
    mBody->setCollisionFiltering(eCollisionGroup::ConvoyPuller, eCollisionGroup::ConvoyPuller);

    // The last argument measures the linear limits in the frame of the puller, which stays
    // upright. The free axis is therefore vertical even when the vehicle tilts.
    mConstraint = std::make_unique<btGeneric6DofConstraint>(*mBody->getBody(), *vehicle->getBone()->getBody(), identity,
                                                            identity, true);
    mConstraint->setLinearLowerLimit({0.0f, -FREE_TRAVEL, 0.0f});
    mConstraint->setLinearUpperLimit({0.0f, FREE_TRAVEL, 0.0f});
    mConstraint->setAngularLowerLimit({1.0f, 0.0f, 1.0f}); // a lower limit above the upper one frees the axis
    mConstraint->setAngularUpperLimit({-1.0f, 0.0f, -1.0f});
    world->addConstraint(mConstraint.get());
}

cActorPuller::~cActorPuller()
{
    // The joint refers to both bodies, so the world must drop it before the members are destroyed.
    mWorld->removeConstraint(mConstraint.get());
}

void cActorPuller::pull(const vec3& position, const vec3& direction)
{
    // Each step takes 30 percent of the new turning rate: at a steady 1.0 the value goes 0, 0.3,
    // 0.51. This keeps the wheels from twitching.
    mSteer = mix(mSteer, mVehicle->getBone()->getAngularVelocity().y(), STEER_SMOOTHING);
    mVehicle->setSteerAngle(std::clamp(mSteer, -MAX_STEER, MAX_STEER));
    mBody->setMatrix(btTransform(toBullet(directionFromVector(direction)), {position.x, HEIGHT, position.z}));
}
