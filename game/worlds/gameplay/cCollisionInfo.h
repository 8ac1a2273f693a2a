#pragma once

#include <BulletCollision/NarrowPhaseCollision/btManifoldPoint.h>

/// One point at which two bodies touch, as both their actors hear of it in `handleHit`: after every step of the
/// physics, on its thread, and once more in the frame.
struct cCollisionInfo
{
    /// Newton seconds, of the last step.
    float getImpulse() const { return point ? point->getAppliedImpulse() : 0.0f; }

    const btManifoldPoint* point = nullptr;
    float force = 0.0f; // the impulse over the time of the step or frame
};
