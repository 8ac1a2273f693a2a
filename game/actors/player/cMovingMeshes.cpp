/*
 * Finds the meshes of a car's models that swing or spin, and animates them. Each physics step
 * turns changes in the chassis's motion into pushes on damped springs; each frame then writes the
 * resulting angles to the meshes and advances the spinners. Only mesh handles are kept, so the
 * lists must be cleared before a model goes.
 */
#include "game/actors/player/cMovingMeshes.h"

#include "engine/core/scalar.h"
#include "engine/physics/BulletRigidBody.h"
#include "engine/physics/btmath.h"
#include "engine/render/cRenderNodeModel.h"
#include "game/actors/player/vehicleModels.h"
#include "game/data/records/cVehicleData.h"

using namespace Zelk;

/// Turns a mesh about its pivot.
static void turnMesh(int mesh, const quat& rotation)
{
    cRenderNodeModel::setMeshTransformMatrix(mesh, matrix4(rotation, getMeshTranslation(mesh), {1.0f, 1.0f, 1.0f}).m);
}

static vec3 getSpinnerAxis(std::string_view name)
{
    static constexpr std::pair<std::string_view, vec3> AXES[] = {
        {"spinner_x", X_AXIS}, {"spinner_y", Y_AXIS}, {"spinner_z", Z_AXIS}};

    for (const auto& [spinner, axis] : AXES)
        if (name == spinner)
            return axis;
    // A mesh whose name holds "spinner" but matches no entry exactly turns about X.
    return X_AXIS;
}

// One part can yield several springs, one for each mesh of that name in each model.
void cMovingMeshes::findSprings(const std::vector<sSpringPartData>& parts, tModels models)
{
    mSprings.clear();
    for (const sSpringPartData& part : parts)
        for (const cRenderNodeModel* model : models)
            if (model)
                for (const int mesh : findMeshesNamed(*model, part.meshName))
                    mSprings.push_back({mesh,
                                        {part.springK, part.springD, part.angleLimit},
                                        {part.springKZ, part.springDZ, part.angleLimitZ}});
}

void cMovingMeshes::findSpinners(tModels models)
{
    mSpinners.clear();
    for (const cRenderNodeModel* model : models)
        if (model)
            for (const int mesh : model->findMeshes("spinner"))
                mSpinners.push_back({mesh, getSpinnerAxis(cRenderNodeModel::getMeshName(mesh))});
}

void cMovingMeshes::clear()
{
    mSprings.clear();
    mSpinners.clear();
}

/// Only changes of the car's motion move them.
void cMovingMeshes::simulate(const BulletRigidBody& chassis, float dt)
{
    // The velocities are turned into the car's own frame, so that driving in another direction
    // doesn't count as a push.
    const btTransform place = chassis.getMatrix();
    const float yawRate = btTransmul(place, chassis.getAngularVelocity()).y();
    const float backwardSpeed = -btTransmul(place, chassis.getLinearVelocity()).z();
    // The last values are replaced even when dt is zero, or the next real step would see the
    // change of both steps as one jolt.
    const float swerve = yawRate - std::exchange(mYawRate, yawRate);
    const float jolt = backwardSpeed - std::exchange(mBackwardSpeed, backwardSpeed);
    if (dt <= 0.0f)
        return;

    for (sSpring& spring : mSprings)
    {
        spring.sideways.step(swerve, dt);
        spring.lengthways.step(jolt, dt);
    }
}

void cMovingMeshes::sSwing::step(float push, float dt)
{
    constexpr float INVERSE_INERTIA = 0.02f;

    // The mesh lags behind the car. If the yaw rate jumps from 0 to 0.5, a resting spring gets a
    // speed of -0.5 and, in a step of 0.02 seconds, an angle of -0.01, if its limit allows.
    speed -= push;
    angle = std::max(std::min(angle + speed * dt, limit), -limit);
    // Uses the angle just moved and clamped, so the pull back never exceeds what the limit allows.
    speed -= (angle * stiffness + speed * damping) * INVERSE_INERTIA * dt;
}

void cMovingMeshes::update(float dt)
{
    constexpr float SPIN = -5.0f; // radians a second

    for (const sSpring& spring : mSprings)
        turnMesh(spring.mesh, quat(Z_AXIS, -spring.sideways.angle) * quat(X_AXIS, -spring.lengthways.angle));
    for (sSpinner& spinner : mSpinners)
    {
        // Wrapping keeps the angle small, as a float that grew for hours would lose precision and
        // make the spin jerky.
        spinner.angle = wrapAngle(spinner.angle + SPIN * dt);
        turnMesh(spinner.mesh, quat(spinner.axis, spinner.angle));
    }
}
