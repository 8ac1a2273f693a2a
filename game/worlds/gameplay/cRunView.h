#pragma once

#include "engine/core/cSmartPtr.h"
#include "engine/gui/guimath.h"
#include "game/actors/player/cCarCamera2.h"

#include <array>
#include <memory>

namespace Zelk
{
class cRenderNodeCamera;
class cWidget;
} // namespace Zelk

class cActorVehicle;
class cGameWorldZoduzoruzi;

/// How the player sees a run, and from where he hears it: a camera that follows a car and shakes with the blasts around
/// it, the widget that shows its picture, and the answer to what is in view.
class cRunView
{
public:
    /// The player's choice is kept in the settings under these numbers.
    enum eMode
    {
        StrategicCamera = 0, // from high up, never turning
        ActionCamera = 1,    // behind the car
    };

    struct sRay
    {
        Zelk::vec3 origin;
        Zelk::vec3 direction; // of length 1
    };

    explicit cRunView(cGameWorldZoduzoruzi& world);
    ~cRunView();

    void follow(cActorVehicle& car); // starting close behind it
    void stopFollowing();            // the car drives out of the picture
    void setMode(eMode mode) { mMode = mode; }
    void switchMode(); // by the player, who finds it so on the next day

    void physicsUpdate(float dt) { mChaseCamera.update(dt); }
    void updateCamera(float dt);

    /// In view is also what throws its shadow into it.
    bool isInCameraFrustum(const Zelk::vec3& position, float radius, float margin) const;
    Zelk::cRenderNodeCamera& getCamera() const { return *mCamera; }
    Zelk::cWidget* getViewPort() const { return mViewport.get(); } // its units are the window's pixels
    sRay getRayThrough(const Zelk::sGuiVec2& point) const;         // of the window

    /// Replaces the running shake, if the point is in view. The decay is amplitude a second.
    void cameraShake(float amplitude, float decay, const Zelk::vec3& point);
    void explosion(int size); // shakes wherever it was; 1 to 4, and any other is like 1
    void stopShaking() { mShakeAmplitude = 0.0f; }

private:
    /// A side of the view. Its normal points outwards.
    struct sPlane
    {
        Zelk::vec3 normal;
        float distance = 0.0f;
    };

    Zelk::vec3 advanceShake(float dt);
    void updateCameraAction(const Zelk::vec3& shake);
    void updateCameraStrategic(const Zelk::vec3& shake);
    void updateFrustumPlanes();
    void updateListener() const;

    cGameWorldZoduzoruzi& mWorld;
    std::unique_ptr<Zelk::cRenderNodeCamera> mCamera;
    Zelk::shared_ptr<Zelk::cWidget> mViewport;
    eMode mMode;

    Zelk::weak_ptr<cActorVehicle> mCar; // that is followed
    bool mFollows = true;
    cCarCamera2 mChaseCamera;
    Zelk::vec3 mCameraPoint; // the eye, or the strategic camera's anchor; the player hears from here
    std::array<sPlane, 4> mFrustumPlanes;

    float mShakeAmplitude = 0.0f; // metres
    float mShakeDecay = 0.0f;     // metres a second
};
