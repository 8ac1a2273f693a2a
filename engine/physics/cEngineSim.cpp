/*
 * Puts the simulated engine back to rest, with no torque left.
 */
#include "engine/physics/cEngineSim.h"

void cEngineSim::reset()
{
    mAngularVelocity = 0.0f;
    mNextAngularVelocity = 0.0f;
    mTorque = 0.0f;
    mClutchSyncTorque = 0.0f;
}
