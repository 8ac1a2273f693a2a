#pragma once

#include "engine/gui/guimath.h"
#include "game/worlds/cGameWorldBackdrop.h"

class cActorGarageVehicle;
namespace Zelk
{
class cRenderNodeModel;
struct sGuiEvent;
} // namespace Zelk

/// The camp between two runs, and the yard of the hubs: one car on its stand, and a camera that circles it. A finger
/// turns the view, which then coasts.
class cGameWorldBase : public cGameWorldBackdrop
{
public:
    /// How the camera frames the car.
    struct sFraming
    {
        float distance; // metres
        float offsetY;  // of the picture's centre, in halves of the picture: below 0 makes room for a window
    };
    static constexpr sFraming OVERVIEW = {16.0f, -0.1f};
    static constexpr sFraming CLOSE_UP = {10.0f, -0.2f};

    /// Metres from the stand, to which the sun's shadows and the soft ones reach.
    cGameWorldBase(const char* levelFile, float shadowDistance, float aoDistance);
    ~cGameWorldBase() override;

    void createLevel() override;
    void update(float dt) override;
    void reloadResource(const char* file) override;

    /// Puts another car on the stand, as the player has tuned it or with the best of all. For an unknown ID the first.
    void changeCar(int vehicleID, bool fullTuning);
    int getCarId() const { return mCarId; }
    void applyCarTuning(bool animate); // the car catches up with the save game
    void spawnEffect();                // a puff over the car, for something new on it

    /// The camera glides there within half a second.
    void setCameraParams(const sFraming& framing);

private:
    bool eventHandler(Zelk::cWidget* widget, Zelk::sGuiEvent& event);
    void dragTo(const Zelk::sGuiVec2& point);
    void updateTurning(float dt);
    sFraming getFraming() const;
    void placeCamera();

    const float mShadowDistance, mAoDistance;
    std::unique_ptr<Zelk::cRenderNodeModel> mGarageModel; // only while somebody works on that file

    cActorGarageVehicle* mGarageVehicle = nullptr; // null until the first `changeCar`
    int mCarId = 0;
    Zelk::vec3 mStandPosition = {0.0f, 0.5f, 0.0f};
    Zelk::quat mStandOrientation;

    // The orbit, in degrees.
    float mYaw = 0.0f;
    float mPreviousYaw = 0.0f;
    float mYawSpeed = 0.0f; // a second
    float mPitch = 15.0f;
    float mSwayTime = 0.0f; // seconds

    sFraming mBlendFrom = OVERVIEW, mBlendTo = OVERVIEW;
    float mBlendProgress = 1.0f; // 0 to 1

    bool mDragging = false;
    Zelk::sGuiVec2 mLastTouch; // pixels
};
