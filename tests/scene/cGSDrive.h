#pragma once

#include "engine/core/IBaseState.h"
#include "engine/render/cRenderNodeCamera.h"
#include "game/audio/cSoundMgr.h"
#include "tests/scene/cActorBuggy.h"
#include "tests/scene/cDriveHud.h"
#include "tests/scene/cTown.h"

#include <memory>

/// A drive through a small town, to see that the whole engine works together. The car follows the road by itself until
/// somebody takes the wheel.
class cGSDrive : public Zelk::IBaseState
{
public:
    void onEnter(const char* previousState, const char* parameter) override;
    void update(float dt) override;
    void onExit(const char* nextState) override;

private:
    void createCamera();
    cActorBuggy::sControls getPlayer() const;  // what the player does
    cActorBuggy::sControls getPilot(float dt); // what it takes to stay on the road
    void moveCamera(float dt);
    void updateHud();
    void report(float dt);

    std::unique_ptr<cSoundMgr> mSounds;
    Zelk::shared_ptr<cTown> mTown;
    Zelk::shared_ptr<cActorBuggy> mBuggy;
    std::unique_ptr<Zelk::cRenderNodeCamera> mCamera;
    Zelk::shared_ptr<Zelk::cWidget> mViewport;
    Zelk::shared_ptr<cDriveHud> mHud;

    Zelk::vec3 mEye;         // the camera's place
    Zelk::vec3 mLead;        // how far ahead of the car it looks
    float mTopSpeed = 0;     // metres per second
    float mWay = 0.0f;       // metres driven
    float mTime = 0.0f;      // seconds
    float mStuckTime = 0.0f; // seconds
    bool mPlayerDrives = false;
};
