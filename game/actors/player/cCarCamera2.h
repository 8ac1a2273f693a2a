#pragma once

#include "engine/core/cSmartPtr.h"
#include "engine/core/vecmath.h"

class cActorVehicle;

/// Where a camera trails a car from: it lags in bends and catches up the sooner the faster the car goes. It only
/// calculates; the world steps it with the physics and builds the view. Without a car everything does nothing.
class cCarCamera2
{
public:
    struct sSettings
    {
        // Shares of the way to the wanted place, along the car's own axes.
        float sideWeight = 0.05f;
        float forwardWeight = 1.0f;
        float upWeight = 0.0f;

        float distance = 11.0f;  // behind the car
        float height = 4.0f;     // of the chase point
        float eyeHeight = 4.0f;  // above the world's zero
        bool reverseView = true; // swings round while the car backs up
    };

    void setTarget(cActorVehicle* vehicle);
    void cameraToBasePos(); // straight behind the car, at once
    void update(float dt);
    /// The eye is as far beyond the last step as the bodies are shown, or the ground would pass in jerks.
    void getParams(Zelk::vec3& eye, Zelk::vec3& target) const;

    sSettings mSettings;

private:
    Zelk::weak_ptr<cActorVehicle> mTarget;

    // These follow the settings.
    float mDistance = mSettings.distance;
    float mHeight = mSettings.height;
    float mEyeHeight = mSettings.eyeHeight;

    Zelk::vec3 mPosition;         // the chase point; its height counts from the car's
    Zelk::vec3 mVelocity;         // of the chase point, in the last step
    float mDirectionBlend = 1.0f; // 1 behind the car, -1 in front of it
};
