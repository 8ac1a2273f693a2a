#pragma once

#include "engine/physics/PhysicsWorld.h"

#include <memory>
#include <string>

class btHingeConstraint;

/// Where a part of a vehicle, such as a door, is hinged.
class cFlapDef
{
public:
    void setPivot(const btVector3& pivot) { mPivot = pivot; }
    void setAxis(const btVector3& axis) { mAxis = axis; }
    void setLimit(const btVector3& limit) { mLimit = limit; }
    void setName(const std::string& name) { mName = name; }
    void setDetachable(bool detachable) { mDetachable = detachable; }

    btVector3 mPivot = {0.0f, 0.0f, 0.0f};
    btVector3 mAxis = {1.0f, 0.0f, 0.0f};
    btVector3 mLimit = {-SIMD_PI, SIMD_PI, 0.0f}; // the lowest and the highest angle
    std::string mName = "cucumalac";
    bool mDetachable = false;
};

/// The hinge that such a part swings on.
class cFlap
{
public:
    /// Takes over a hinge that is in that world. It may be null.
    cFlap(Zelk::PhysicsWorld* world, btHingeConstraint* hinge);
    ~cFlap();

    void setDetachable(bool detachable) { mDetachable = detachable; }
    float getAppliedImpulse() const;

private:
    std::unique_ptr<btHingeConstraint> mHinge;
    Zelk::weak_ptr<Zelk::PhysicsWorld> mWorld;
    bool mDetachable = false;
};
