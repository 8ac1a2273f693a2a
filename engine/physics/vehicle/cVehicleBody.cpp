/*
 * Derives a vehicle's size and speeds from its chassis body, which must exist by then.
 */
#include "engine/physics/vehicle/cVehicleBody.h"

#include <btBulletDynamicsCommon.h>

namespace Zelk
{

// The bounds follow the world's axes, so the size changes as the vehicle turns.
btVector3 cVehicleBody::getSize() const
{
    btVector3 low, high;
    mChassis->getBody()->getAabb(low, high);
    return high - low;
}

float cVehicleBody::getVehicleSpeedXZ() const
{
    const btVector3 velocity = getLinearVelocity();
    return std::hypot(velocity.x(), velocity.z());
}

float cVehicleBody::getSignedVehicleSpeed() const
{
    return getLinearVelocity().dot(getMatrix().getBasis().getColumn(2));
}

} // namespace Zelk
