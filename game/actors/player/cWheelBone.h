#pragma once

#include "engine/physics/btmath.h"
#include "engine/physics/vehicle/BulletWheel.h"
#include "engine/render/cRenderNode.h"

/// A piece of the chassis' model that goes up and down with a wheel, such as the arm that holds it.
class cWheelBone
{
public:
    cWheelBone(Zelk::cRenderNode* node, const btVector3& offset) : mNode(node), mOffset(offset) {}

    void follow(const Zelk::BulletWheel& wheel) const
    {
        mNode->setTransformMatrix(toModelMatrix(wheel.getBoneTransform(mOffset)).m);
    }

private:
    Zelk::cRenderNode* mNode; // the model's
    btVector3 mOffset;        // where the model has it
};
