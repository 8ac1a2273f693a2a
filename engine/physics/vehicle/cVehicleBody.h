#pragma once

#include "engine/physics/BulletRigidBody.h"
#include "engine/physics/BulletShape.h"

#include <memory>

namespace Zelk
{

/// The chassis of a vehicle, and how it moves. +Z is forwards, +Y up, +X the vehicle's left.
class cVehicleBody
{
public:
    BulletRigidBody* getChassis() const { return mChassis.get(); } // null until the vehicle is built
    btTransform getMatrix() const { return mChassis->getMatrix(); }
    btTransform getMatrixNow() const { return mChassis->getMatrixNow(); }
    void setMatrix(const btTransform& transform) { mChassis->setMatrixNow(transform); }
    btVector3 getSize() const; // of the chassis' bounds in the world

    btVector3 getLinearVelocity() const { return mChassis->getLinearVelocity(); }
    float getVehicleSpeed() const { return getLinearVelocity().length(); }
    float getVehicleSpeedXZ() const;     // over the ground
    float getSignedVehicleSpeed() const; // below 0 when it rolls backwards

protected:
    PhysicsWorld* mWorld = nullptr;
    std::unique_ptr<BulletShape> mChassisShape; // outlives the chassis
    std::unique_ptr<BulletRigidBody> mChassis;
};

} // namespace Zelk
