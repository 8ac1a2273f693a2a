#pragma once

#include "engine/core/scalar.h"
#include "engine/gui/widgets/cDockLayout.h"
#include "engine/physics/btmath.h"
#include "engine/physics/vehicle/BulletVehicle.h"
#include "tests/support/GameFixture.h"

/// A run on an empty plain, with a car that can be put anywhere.
class ProvingGround : public GameFixture
{
protected:
    static constexpr int PICKUP = 1;
    static constexpr vec3 PLAIN = {0.0f, 0.0f, -150.0f}, ROAD = {100.0f, 0.0f, -150.0f}; // free ahead
    static constexpr vec3 RAMP = {140.0f, 0.0f, -100.0f}, ROCK = {170.0f, 0.0f, -100.0f};
    static constexpr vec3 HEDGE = {200.0f, 0.0f, -100.0f};
    static constexpr vec3 WALL = {-140.0f, 0.0f, -100.0f}, LAKE = {-190.0f, 0.0f, 0.0f};

    /// A new run in which this car has settled on its springs.
    void takeOut(int vehicle, int engineLevel = 0)
    {
        userData().unlockVehicle(vehicle);
        userData().setCurrentVehicle(vehicle);
        userData().setVehicleUpgradeLevel(vehicle, eTuningType::Engine, engineLevel);
        drive(Coast);
        if (mRun->world)
            world().restart();
        else
            play("proving_ground");
        start();
        park(PLAIN);
    }
    /// The same with this weapon, on a car that can carry it.
    void arm(int weapon)
    {
        userData().unlockWeapon(weapon);
        userData().setCurrentWeapon(eVehicleID::Buggy, weapon);
        takeOut(weapon == eWeaponID::TankTurret ? eVehicleID::Tank : eVehicleID::Buggy);
    }
    void park(const vec3& place, float heading = 0.0f)
    {
        drive(Coast);
        drop(place + Y_AXIS * 0.9f, quat(Y_AXIS, heading));
        mGame->wait(0.7f);
    }
    void drop(const vec3& position, const quat& orientation)
    {
        car().reset();
        car().setMatrix(position, orientation);
        mGame->frame();
    }

    BulletVehicle& physics() const { return *car().getPhysicsVehicle(); }
    vec3 axis(int index) const { return toEngine(physics().getMatrix().getBasis().getColumn(index)); }
    float uprightness() const { return axis(1).y; }
    float heading() const { return headingOf(axis(2)); }
    float yawRate() const { return car().getBone()->getAngularVelocity().y(); }

    /// Calls `watch` before every frame of that time.
    template <class Watch>
    void during(float seconds, Watch watch)
    {
        mGame->waitUntil([&] { return watch(), false; }, seconds);
    }
};
