#pragma once

#include "engine/core/vecmath.h"

#include <vector>

namespace Zelk
{
class BulletRigidBody;
class cRenderNodeModel;
} // namespace Zelk
struct sSpringPartData;

/// The meshes of a car that move by themselves: some swing as it turns and brakes, others spin all the time.
class cMovingMeshes
{
public:
    using tModels = std::initializer_list<const Zelk::cRenderNodeModel*>; // some may be null

    void findSprings(const std::vector<sSpringPartData>& parts, tModels models);
    void findSpinners(tModels models);
    void clear(); // before the models go

    /// After every step of the physics, on its thread.
    void simulate(const Zelk::BulletRigidBody& chassis, float dt);
    /// The car was brought to rest from outside: nothing swings for that.
    void forgetMotion() { mYawRate = mBackwardSpeed = 0.0f; }
    /// Once a frame.
    void update(float dt);

private:
    struct sSwing
    {
        void step(float push, float dt);

        float stiffness, damping;
        float limit;        // radians
        float angle = 0.0f; // radians
        float speed = 0.0f; // radians a second
    };
    struct sSpring
    {
        int mesh;
        sSwing sideways;
        sSwing lengthways;
    };
    struct sSpinner
    {
        int mesh;
        Zelk::vec3 axis;
        float angle = 0.0f; // radians
    };

    std::vector<sSpring> mSprings;
    std::vector<sSpinner> mSpinners;
    float mYawRate = 0.0f;       // radians a second, in the last step of the physics
    float mBackwardSpeed = 0.0f; // metres a second, in the last step of the physics
};
