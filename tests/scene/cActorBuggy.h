#pragma once

#include "engine/physics/vehicle/BulletVehicle.h"
#include "engine/render/cRenderNodeModel.h"
#include "engine/render/cRenderNodePyro.h"
#include "engine/world/cActor.h"
#include "game/audio/cEngineSoundSim.h"

#include <memory>
#include <vector>

/// The car: a raycast vehicle that one sees, hears and can follow by its dust.
class cActorBuggy : public Zelk::cActor
{
public:
    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;
    void physicsUpdate(float dt) override { mVehicle->update(dt); }

    /// What the driver does: pedals from 0 to 1, the wheel from -1 (right) to 1 (left). It holds until the next call.
    struct sControls
    {
        float throttle = 0.0f, brake = 0.0f, steering = 0.0f;
    };
    void drive(const sControls& controls) { mControls = controls; }

    Zelk::vec3 getPosition() const override; // where the picture shows it
    Zelk::vec3 getForward() const;
    float getSpeed() const { return mVehicle->getVehicleSpeedXZ(); } // metres per second
    float getRpm() const { return mVehicle->mEngine->mRpm; }

private:
    struct sWheel
    {
        std::unique_ptr<Zelk::cRenderNodeModel> model;
        std::unique_ptr<Zelk::cRenderNodePyro> smoke, dust; // on tar and on sand; only of driven wheels
        int arm = 0;                                        // the mesh of its suspension
    };
    void steer(float dt);
    void showWheel(size_t index);

    sControls mControls;
    float mSteering = 0.0f; // follows the controls
    std::unique_ptr<Zelk::BulletVehicle> mVehicle;
    std::unique_ptr<Zelk::cRenderNodeModel> mModel, mGun;
    int mBrakeLight = 0; // mesh
    std::vector<sWheel> mWheels;
    cEngineSoundSim mSound;
};
