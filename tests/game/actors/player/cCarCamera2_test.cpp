/*
 * Drives one car before two chase cameras, one of which may swing to the front while the car
 * reverses, and compares where their eyes end up. Both are updated by hand in step with the
 * frames.
 */
#include "tests/game/actors/player/ProvingGround.h"

using ChaseCamera = ProvingGround;

TEST_F(ChaseCamera, TrailsTheCarAndSwingsRoundWhileItBacksUpIfAllowed)
{
    takeOut(eVehicleID::Buggy);
    cCarCamera2 swinging, steady;
    steady.mSettings.reverseView = false;
    for (cCarCamera2* camera : {&swinging, &steady})
    {
        camera->setTarget(&car());
        camera->mSettings.eyeHeight = 17.0f;
        camera->cameraToBasePos();
    }
    const auto follow = [&](int controls, float seconds) {
        drive(controls);
        during(seconds, [&] { swinging.update(1.0f / 60.0f), steady.update(1.0f / 60.0f); });
    };
    // Positive when the eye is behind the car and negative when it is in front, measured along the
    // car's forward axis.
    const auto behind = [&](const cCarCamera2& camera) {
        vec3 eye, target;
        camera.getParams(eye, target);
        EXPECT_EQ(eye.y, 17.0f);
        return dot(target - flat(eye), axis(2));
    };

    EXPECT_NEAR(behind(steady), 11.0f, 0.1f); // at once, as the height

    follow(Gas, 2.0f);
    EXPECT_NEAR(behind(swinging), 10.3f, 0.7f);
    follow(Brake, 7.0f);
    EXPECT_LT(behind(swinging), -8.0f);
    EXPECT_GT(behind(steady), 5.0f);

    world().restart(); // the car is gone
    mGame->frame();
    // With its target gone the camera must leave the eye as it was handed in, so a recognisable
    // value goes in.
    vec3 eye = X_AXIS, target;
    steady.update(1.0f);
    steady.getParams(eye, target);
    EXPECT_EQ(eye, X_AXIS);
}
