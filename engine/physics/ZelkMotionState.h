#pragma once

#include <LinearMath/btMotionState.h>

/// Where a body appears to be: Bullet writes its interpolated pose here after each step.
class ZelkMotionState : public btMotionState
{
public:
    explicit ZelkMotionState(const btTransform& transform) : mTransform(transform) {}

    void getWorldTransform(btTransform& transform) const override { transform = mTransform; }
    void setWorldTransform(const btTransform& transform) override { mTransform = transform; }

private:
    btTransform mTransform;
};
