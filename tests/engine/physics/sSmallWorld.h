/*
 * Sets up a flat physics world for tests, adds crates to it and advances the time in fixed steps.
 * It owns the shapes, while addCrate hands the body to the caller, who has to destroy it before
 * this struct goes.
 */
#pragma once

#include "engine/physics/BulletRigidBody.h"
#include "engine/physics/BulletShape.h"
#include "engine/physics/PhysicsWorld.h"

/// A physics world on a plain, and the things that a test puts into it.
struct sSmallWorld
{
    explicit sSmallWorld(bool softBodies = false, float gravity = -10.0f)
    {
        world.init({0.0f, gravity, 0.0f}, 10, false, softBodies);
        ground.init(btTransform::getIdentity(), nullptr, 0.0f);
        // Bullet puts a height field's origin midway between its two limits. Limits of equal size
        // keep height 0 at y = 0, and heights written later have to stay within them.
        ground.setData(heights.data(), SIDE, SIDE, -1.0f, 1.0f, 10.0f);
        terrain = world.createRigidBody(&ground, btTransform::getIdentity());
        terrain->setCollisionFiltering(Zelk::eCollisionGroup::Scenery, Zelk::eCollisionGroup::Everything);
    }

    std::unique_ptr<Zelk::BulletRigidBody> addCrate(const btVector3& position, float mass = 10.0f)
    {
        const float edges[] = {1.0f, 1.0f, 1.0f};
        crates.push_back(std::make_unique<Zelk::BulletShapeBox>());
        crates.back()->init(btTransform::getIdentity(), edges, mass);
        return world.createRigidBody(crates.back().get(), btTransform(btQuaternion::getIdentity(), position));
    }

    void run(float seconds)
    {
        for (int i = 0; i < seconds * 60.0f; i++)
            world.step(1.0f / 60.0f, 1);
    }

    /// Lets a vehicle drive on, stepped as a game world does it.
    template <class Vehicle>
    void drive(Vehicle& car, float seconds)
    {
        // Rounding keeps a product slightly above a whole number from adding a step; 0.1 s are 10
        // steps.
        for (int i = 0; i < std::lround(seconds * 100.0f); i++)
        {
            // The world steps first, so the forces that the car applies in update act in the next
            // step.
            world.step(0.01f, 1);
            car.update(0.01f);
        }
    }

    static constexpr int SIDE = 65; // samples; 640 units
    // Members are destroyed from the last to the first: the terrain body goes before its shape and
    // the world, and the samples go last.
    std::vector<float> heights = std::vector<float>(SIDE * SIDE, 0.0f);
    Zelk::PhysicsWorld world;
    Zelk::BulletShapeHeightField ground;
    std::vector<std::unique_ptr<Zelk::BulletShape>> crates;
    std::unique_ptr<Zelk::BulletRigidBody> terrain;
};
