#pragma once

#include <LinearMath/btVector3.h>

#include <memory>

class btSoftBody;

namespace Zelk
{

class PhysicsWorld;

/// A rope. It moves only in a world with soft bodies, and must go before its world. The game has none so far.
class BulletSoftBody
{
public:
    explicit BulletSoftBody(PhysicsWorld* world);
    ~BulletSoftBody();

    /// As `PhysicsWorld::createSoftBodyRope`.
    void initRope(const btVector3& from, const btVector3& to, int resolution, int fixedEnds, float mass);
    /// Takes over a soft body of this world, unless there is one already.
    void setBulletBody(std::unique_ptr<btSoftBody>& body);

    /// Its nodes and links are the rope's shape.
    btSoftBody* getBulletBody() const { return mBody.get(); }

private:
    std::unique_ptr<btSoftBody> mBody;
    PhysicsWorld* mWorld;
};

} // namespace Zelk
