/*
 * Throws two spinning one-metre crates at a ramp in a height field and expects both to end asleep
 * on a face, whether the crate or the terrain is the older body of the pair.
 */
#include "engine/physics/cornerCollision.h"

#include "tests/engine/physics/sSmallWorld.h"

#include <btBulletDynamicsCommon.h>
#include <gtest/gtest.h>

using namespace Zelk;

TEST(CornerCollision, AThrownCrateComesToLieFlatOnASlope)
{
    constexpr float RISE = 0.2f; // a metre, along x
    const btVector3 normal = btVector3(-RISE, 1.0f, 0.0f).normalized();

    sSmallWorld small;
    // Columns are 10 units apart, so each is 0.2 * 10 = 2 higher than the last. The clamp leaves a
    // ramp from x = -10 to 10 that passes through the origin.
    for (size_t i = 0; i < small.heights.size(); i++)
        small.heights[i] = std::clamp(RISE * 10.0f * float(int(i) % small.SIDE - small.SIDE / 2), -2.0f, 2.0f);
    small.terrain.reset();
    small.ground.setData(small.heights.data(), small.SIDE, small.SIDE, -2.0f, 2.0f, 10.0f);
    const auto before = small.addCrate({0.0f, 3.0f, 0.0f}); // the physics names the older of two bodies first
    small.terrain = small.world.createRigidBody(&small.ground, btTransform::getIdentity());
    const auto after = small.addCrate({0.0f, 3.0f, 20.0f});

    for (BulletRigidBody* crate : {before.get(), after.get()})
    {
        meetTerrainWithCorners(*crate);
        crate->setFriction(1.0f);
        crate->setLinearVelocity({2.0f, -8.0f, 1.0f});
        crate->setAngularVelocity({3.0f, 1.0f, 2.0f});
    }
    small.run(7.0f);

    for (const BulletRigidBody* crate : {before.get(), after.get()})
    {
        // The slope's plane contains the origin, so the dot product is the centre's distance from
        // it: half an edge on a face, more on an edge or a corner.
        EXPECT_NEAR(normal.dot(crate->getMatrix().getOrigin()), 0.5f, 0.02f);
        EXPECT_TRUE(crate->isSleeping());
    }
}
