#include "engine/physics/PhysicsWorld.h"

#include "engine/physics/BulletConstraint.h"
#include "engine/physics/BulletSoftBody.h"
#include "tests/engine/physics/sSmallWorld.h"

#include <BulletSoftBody/btSoftBody.h>
#include <btBulletDynamicsCommon.h>
#include <gtest/gtest.h>

using namespace Zelk;

TEST(PhysicsWorld, ACrateFallsOnTheTerrainAndARayFindsItsOwner)
{
    sSmallWorld small;
    int owner = 0;
    auto crate = small.addCrate({3.0f, 0.7f, 0.0f});
    crate->setUserData(&owner);
    small.run(4.0f);
    EXPECT_NEAR(crate->getMatrix().getOrigin().y(), 0.5f, 0.05f);
    EXPECT_TRUE(crate->isSleeping());

    const sPhysicsRayHit hit = small.world.castRay({3.0f, 10.0f, 0.0f}, {3.0f, 0.0f, 0.0f}, eCollisionGroup::Default);
    ASSERT_TRUE(hit.hit);
    EXPECT_EQ(hit.object->getUserPointer(), &owner);
    EXPECT_NEAR(hit.point.y, 1.0f, 0.05f);
    EXPECT_NEAR(hit.normal.y, 1.0f, 0.01f);
    EXPECT_FALSE(small.world.castRay({3.0f, 10.0f, 0.0f}, {3.0f, 0.0f, 0.0f}, eCollisionGroup::Debris).hit);

    // Moved in its sleep, it is found at its new place at once.
    crate->setMatrix(btTransform(btQuaternion::getIdentity(), {20.0f, 7.0f, 0.0f}));
    EXPECT_NEAR(small.world.castRay({20.0f, 10.0f, 0.0f}, {20.0f, 0.0f, 0.0f}, eCollisionGroup::Default).point.y, 7.5f,
                0.05f);
}

TEST(PhysicsWorld, MasksDecideWhoMeetsEvenForBodiesBornInsideEachOther)
{
    const struct
    {
        uint16_t groupA, maskA, groupB, maskB;
        bool meet;
    } cases[] = {
        {eCollisionGroup::Default, 0xffff, eCollisionGroup::Default, 0xffff, true},
        {eCollisionGroup::Debris, 17, eCollisionGroup::Vehicle, 255, false},
        {eCollisionGroup::Vehicle, 255, eCollisionGroup::Scenery, 223, true},
        {eCollisionGroup::Trigger, 2, eCollisionGroup::Debris, 0xffff, false},
    };
    for (const auto& c : cases)
    {
        sSmallWorld small(false, 0.0f);
        auto a = small.addCrate({0.0f, 50.0f, 0.0f});
        auto b = small.addCrate({0.4f, 50.0f, 0.0f});
        a->setCollisionFiltering(c.groupA, c.maskA);
        b->setCollisionFiltering(c.groupB, c.maskB);
        small.run(0.5f);
        const float apart = a->getMatrix().getOrigin().distance(b->getMatrix().getOrigin());
        EXPECT_EQ(apart > 0.5f, c.meet) << "groups " << c.groupA << " and " << c.groupB << ", " << apart << " apart";
    }
}

TEST(PhysicsWorld, ThingsSlideOverTrianglesAsOverOneSurface)
{
    constexpr int SIDE = 101; // corners of a floor of triangles, one metre apart
    std::vector<btVector3> corners;
    std::vector<int> triangles;
    for (int i = 0; i < SIDE * SIDE; i++)
    {
        corners.emplace_back(float(i % SIDE) - 50.0f, 10.0f, float(i / SIDE) - 50.0f);
        if (i % SIDE + 1 < SIDE && i / SIDE + 1 < SIDE)
            triangles.insert(triangles.end(), {i, i + SIDE, i + 1, i + 1, i + SIDE, i + SIDE + 1});
    }
    BulletShapeStaticConcave shape;
    shape.setData(corners, triangles);
    sSmallWorld small;
    auto floor = small.world.createRigidBody(&shape, btTransform::getIdentity());

    for (const float height : {0.0f, 10.0f}) // on the terrain, and on the floor above it
    {
        auto crate = small.addCrate({-45.0f, height + 0.6f, 3.0f});
        crate->setFriction(0.0f);
        crate->setLinearVelocity({20.0f, 0.0f, 1.0f});
        small.run(4.0f);
        EXPECT_NEAR(crate->getLinearVelocity().x(), 20.0f, 0.1f);
        EXPECT_NEAR(crate->getMatrix().getOrigin().y(), height + 0.5f, 0.1f);
    }
}

TEST(PhysicsWorld, ShortCallsAddUpToInternalStepsWithPosesInBetween)
{
    sSmallWorld small;
    auto crate = small.addCrate({0.0f, 50.0f, 0.0f});
    small.world.step(0.01f, 1);
    EXPECT_EQ(crate->getLinearVelocity().y(), 0.0f);
    small.world.step(0.01f, 1);
    EXPECT_NEAR(crate->getLinearVelocity().y(), -10.0f / 60.0f, 1e-4f);
    for (int i = 2; i < 101; i++)
        small.world.step(0.01f, 1);
    EXPECT_NEAR(crate->getLinearVelocity().y(), -10.0f, 0.2f);
    EXPECT_NE(crate->getMatrix().getOrigin().y(), crate->getMatrixNow().getOrigin().y());

    small.world.step(0.5f, 5); // what is beyond the five steps is lost
    EXPECT_NEAR(crate->getLinearVelocity().y(), -10.0f * 65.0f / 60.0f, 0.2f);
}

TEST(PhysicsWorld, ARopeHangsFromItsFixedEnd)
{
    sSmallWorld small(true);
    auto rope = small.world.createSoftBodyRope({0.0f, 20.0f, 0.0f}, {8.0f, 20.0f, 0.0f}, 14, 1, 2.0f);
    small.run(10.0f);
    const auto& nodes = rope->getBulletBody()->m_nodes;
    ASSERT_EQ(nodes.size(), 16);
    EXPECT_NEAR(nodes[0].m_x.y(), 20.0f, 0.01f);
    EXPECT_LT(nodes[15].m_x.y(), 14.0f);
    EXPECT_GT(nodes[15].m_x.y(), 8.0f);

    sSmallWorld rigid;
    auto stiff = rigid.world.createSoftBodyRope({0.0f, 20.0f, 0.0f}, {8.0f, 20.0f, 0.0f}, 14, 1, 2.0f);
    rigid.run(1.0f);
    EXPECT_FLOAT_EQ(stiff->getBulletBody()->m_nodes[15].m_x.y(), 20.0f) << "ropes only move in a world for them";
}

namespace
{

/// Destroys a body as a hit would: between two internal steps of one call.
void destroyBody(btDynamicsWorld* world, btScalar)
{
    static_cast<std::unique_ptr<BulletRigidBody>*>(world->getWorldUserInfo())->reset();
}

} // namespace

TEST(PhysicsWorld, AJointOutlivesItsBody)
{
    sSmallWorld small;
    auto car = small.addCrate({0.0f, 5.0f, 0.0f}, 1000.0f);
    auto door = small.addCrate({1.1f, 5.0f, 0.0f});
    auto hinge = std::make_unique<BulletConstraint>(
        new btHingeConstraint(*car->getBody(), *door->getBody(), btVector3(0.55f, 0.0f, 0.0f),
                              btVector3(-0.55f, 0.0f, 0.0f), btVector3(0.0f, 1.0f, 0.0f), btVector3(0.0f, 1.0f, 0.0f)));
    small.world.addConstraint(hinge->getConstraint());
    small.run(2.0f);
    EXPECT_NEAR(car->getMatrixNow().getOrigin().distance(door->getMatrixNow().getOrigin()), 1.1f, 0.05f);

    small.world.getDynamicsWorld()->setInternalTickCallback(destroyBody, &door);
    small.world.step(0.05f, 3);
    EXPECT_FALSE(door);
    EXPECT_FALSE(hinge->getConstraint()->isEnabled());
    small.run(0.2f);
    small.world.removeConstraint(hinge->getConstraint());
    hinge.reset();
    small.run(0.2f);
    EXPECT_NEAR(car->getMatrix().getOrigin().y(), 0.5f, 0.05f);
}

TEST(BulletRigidBody, AThingHeldByHandFallsWhenLetGo)
{
    sSmallWorld small;
    auto crate = small.addCrate({0.0f, 10.0f, 0.0f});
    crate->setKinematic();
    small.run(0.5f);
    EXPECT_FLOAT_EQ(crate->getMatrix().getOrigin().y(), 10.0f);
    crate->clearKinematic(25.0f);
    crate->wake();
    small.run(0.5f);
    EXPECT_FLOAT_EQ(crate->getMass(), 25.0f);
    EXPECT_LT(crate->getMatrix().getOrigin().y(), 9.5f);
}

TEST(BulletShape, ACompoundWeighsWhatItsPartsWeighAndSharesThem)
{
    const float size[] = {1.0f, 2.0f, 3.0f};
    const btTransform aside(btQuaternion::getIdentity(), {4.0f, 0.0f, 0.0f});
    BulletShapeCompound compound;
    compound.init(btTransform::getIdentity(), nullptr, 0.0f);
    auto* box = new BulletShapeBox;
    box->init(aside, size, 2.0f);
    compound.AddShapeToCompound(box);
    {
        BulletShapeSphere borrowed;
        borrowed.init(btTransform::getIdentity(), size, 3.0f);
        compound.AddShapeToCompound(&borrowed, btTransform::getIdentity(), false);
    }
    EXPECT_FLOAT_EQ(compound.getMass(), 5.0f);
    EXPECT_EQ(compound.getChildTransform(0).getOrigin(), aside.getOrigin());

    sSmallWorld small;
    auto body = small.world.createRigidBody(&compound, btTransform(btQuaternion::getIdentity(), {0.0f, 1.2f, 0.0f}));
    small.run(1.0f);
    EXPECT_NEAR(body->getMatrix().getOrigin().y(), 1.0f, 0.1f);
    body.reset();

    compound.removeShapeFromCompound(box);
    EXPECT_FLOAT_EQ(compound.getMass(), 3.0f);
    delete box; // the caller's again
}

TEST(PhysicsWorld, ABodyMayOutliveIt)
{
    sSmallWorld small;
    const auto crate = small.addCrate({0.0f, 5.0f, 0.0f});
    small.world.createPlane();
    small.run(0.1f);
    small.world.destroy();
    EXPECT_FALSE(crate->getBody()->isInWorld());
}
