#pragma once

#include "game/actors/player/cBoundingBox.h"

#include <memory>
#include <span>
#include <string>

namespace Zelk
{
class BulletRigidBody;
class BulletShapeBox;
class PhysicsWorld;
} // namespace Zelk
class cFlap;

/// Blows that a vehicle has taken at about one place.
struct sImpulseGroup
{
    btVector3 position; // in the world
};

/// One mesh of a vehicle's chassis. Some come off when it is wrecked, and tumble away as boxes of their own.
class cPart
{
public:
    enum eState
    {
        Attached = 0,
        Detached = 1,
    };

    cPart(int mesh, bool detachable, bool deformable, std::string name);
    ~cPart();

    int getID() const { return mMesh; }
    eState getState() const { return mBody ? Detached : Attached; }
    bool detachable() const { return mDetachable; }
    bool deformable() const { return mDeformable; }

    // Its box in its own frame, and then its place in the chassis.
    void setAABB(const Zelk::vec3& low, const Zelk::vec3& high) { mLocalBox = {low, high}; }
    void getLocalAABB(Zelk::vec3& low, Zelk::vec3& high) const { mLocalBox.getCorners(low, high); }
    void setLocalMatrix(const float* matrix);
    const btTransform& getLocalMatrix() const { return mLocalMatrix; }
    void getTransformedAABB(Zelk::vec3& low, Zelk::vec3& high) const { mChassisBox.getCorners(low, high); }

    /// Whether one of the blows could take it off.
    bool handleHit(const btTransform& chassis, std::span<const sImpulseGroup* const> blows) const;
    void detach(Zelk::PhysicsWorld* world, const btTransform& chassis); // nothing unless it can be
    void repair();
    void update(float dt) {} // the physics moves it

    // Of a part that is off.
    void setVel(const Zelk::vec3& linear, const Zelk::vec3& angular);
    btTransform getBoneMatrix() const; // the identity while it is attached

private:
    int mMesh;
    bool mDetachable;
    bool mDeformable;
    std::string mName;

    cBoundingBox mLocalBox = {{-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}};
    cBoundingBox mChassisBox = {{}, {}};
    btTransform mLocalMatrix = btTransform::getIdentity();

    // Each outlives the next.
    std::unique_ptr<Zelk::BulletShapeBox> mShape;
    std::unique_ptr<Zelk::BulletRigidBody> mBody;
    std::unique_ptr<cFlap> mFlap;
};
