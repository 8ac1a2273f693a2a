#pragma once

#include "engine/physics/btmath.h"

/// A box along the axes of some frame.
class cBoundingBox
{
public:
    cBoundingBox(const Zelk::vec3& low, const Zelk::vec3& high) : mMin(low), mMax(high) {}

    void getCorners(Zelk::vec3& low, Zelk::vec3& high) const
    {
        low = mMin;
        high = mMax;
    }

    /// The smallest that holds it, along the axes of the frame that the transform leads to.
    void getTransformed(const btTransform& transform, Zelk::vec3& low, Zelk::vec3& high) const
    {
        const Zelk::vec3 center = toEngine(transform * toBullet((mMin + mMax) * 0.5f));
        const Zelk::vec3 reach = toEngine(transform.getBasis().absolute() * toBullet((mMax - mMin) * 0.5f).absolute());
        low = center - reach;
        high = center + reach;
    }

    /// Its upper faces belong to it, the lower ones don't.
    bool contains(const Zelk::vec3& point) const
    {
        return mMin.x < point.x && point.x <= mMax.x && mMin.y < point.y && point.y <= mMax.y && mMin.z < point.z &&
               point.z <= mMax.z;
    }

    Zelk::vec3 mMin, mMax;
};
