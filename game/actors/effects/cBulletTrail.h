#pragma once

#include "engine/core/vecmath.h"

#include <memory>

namespace Zelk
{
class cGameWorld;
class cRenderNodeModel;
} // namespace Zelk

/// All that is seen of a gun's bullet: a short bright streak that flies from the muzzle through the target.
class cBulletTrail
{
public:
    cBulletTrail();
    ~cBulletTrail();

    /// Answers the seconds until it arrives.
    float create(Zelk::cGameWorld* world, const Zelk::vec3& start, const Zelk::vec3& end, const Zelk::vec3& color);
    void update(float dt);
    bool isFinished() const { return mElapsed >= mTravelTime; }

private:
    void place();

    std::unique_ptr<Zelk::cRenderNodeModel> mNode;
    Zelk::vec3 mStart, mEnd;
    float mTravelTime = 1.0f; // seconds
    float mElapsed = 0.0f;    // seconds
};
