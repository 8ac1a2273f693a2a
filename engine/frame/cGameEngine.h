#pragma once

#include "engine/core/StateManager.h"
#include "engine/core/cEvent.h"
#include "engine/core/cFrameSchedule.h"
#include "engine/io/cFileWatcher.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace Zelk
{

class BgfxCallback;

/// One picture that the renderer read back.
struct sScreenshotData : cSmartPtrBase
{
    const char* filePath = nullptr;
    uint32_t width = 0;
    uint32_t height = 0;
    uint32_t pitch = 0; // bytes
    const void* data = nullptr;
    uint32_t size = 0;    // bytes
    bool yflip = false;   // the last row comes first
    bool handled = false; // a handler sets it
};

/// The engine: creates every manager in its order, and runs each frame through them.
///
/// A frame is `beginFrame`, the input, then `updateAndRender`. Everything runs on the main thread but the registered
/// tasks, which run on the workers.
class cGameEngine : public cFrameSchedule
{
public:
    explicit cGameEngine(int flags);
    ~cGameEngine();

    /// The first step of its end, for an owner with things that must outlive the states but not the managers.
    void endStates();

    void SetResourcePaths();

    /// Waits for what the last frame left running.
    void beginFrame();
    void updateAndRender(float dt);

    /// Rebuilds everything on the graphics device after its context was lost: one phase a call, true when done.
    bool resetGraphicsDevice(int& phase);

    void setWindowSize(uint32_t width, uint32_t height);
    void setBgfxResetFlags(uint32_t flags);
    uint32_t getWindowWidth() const { return mWindowWidth; }
    uint32_t getWindowHeight() const { return mWindowHeight; }
    uint32_t getBgfxResetFlags() const { return mBgfxResetFlags; }

    /// Hands a picture to whoever asked for it; false when nobody did.
    bool processScreenShot(const char* filePath, uint32_t width, uint32_t height, uint32_t pitch, const void* data,
                           uint32_t size, bool yflip);

    StateManager mStateManager;
    cEvent<> mTextEvent;            // textures that show text should be drawn anew
    cEvent<bool> mDeviceResetEvent; // true before the graphics device goes, false when it is back
    cEvent<sScreenshotData*> mScreenshotEvent;
    std::unique_ptr<cFileWatcher> mFileWatcher;
    float mFrameTime = 0.0f; // seconds; of the frame being run

private:
    void initBgfx();

    std::unique_ptr<BgfxCallback> mBgfxCallback;
    uint32_t mWindowWidth = 960;
    uint32_t mWindowHeight = 640;
    uint32_t mBgfxResetFlags = 0;
};

} // namespace Zelk
