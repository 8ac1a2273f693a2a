#pragma once

#include "engine/core/StateManager.h"
#include "engine/core/cEvent.h"
#include "engine/core/cEventQueue.h"
#include "engine/core/cTaskManager.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace Zelk
{

class BgfxCallback;
class cFileWatcher;

/// When a task that is registered for the frame runs.
namespace eGameEngineTask
{
enum Enum
{
    BeforeDraw = 0, // finished before the frame draws
    Physics = 1,    // overlaps the drawing, finished when the next frame begins
};
}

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
class cGameEngine
{
public:
    enum eFlags
    {
        ThreadedTasks = 1, // without it worlds step their physics inline
    };

    explicit cGameEngine(int flags);
    ~cGameEngine();

    void SetResourcePaths();

    /// Waits for what the last frame left running.
    void beginFrame();
    void updateAndRender(float dt);

    /// Runs `body` in this frame, unless its owner is gone by then.
    void registerTask(eGameEngineTask::Enum kind, const cWeakPtrBase* owner, const fastdelegate::FastDelegate0<>& body)
    {
        mTasks.push_back({kind, cWeakRef(owner), body});
    }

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

    int mFlags = 0;
    StateManager mStateManager;
    cEventQueue mMainQueue;         // processed after the updates
    cEventQueue mAfterRenderQueue;  // processed at the very end of the frame
    cEvent<> mTextEvent;            // textures that show text should be drawn anew
    cEvent<bool> mDeviceResetEvent; // true before the graphics device goes, false when it is back
    cEvent<sScreenshotData*> mScreenshotEvent;
    float mFrameTime = 0.0f; // seconds; of the frame being run

private:
    struct sTask
    {
        eGameEngineTask::Enum kind;
        cWeakRef owner;
        fastdelegate::FastDelegate0<> body;
    };

    void initBgfx();
    void runTasks(); // the frame's registered tasks, on the workers

    tTask mPendingTasks = 0;   // the group that overlaps the drawing
    std::vector<sTask> mTasks; // for this frame only
    std::unique_ptr<cFileWatcher> mFileWatcher;
    std::unique_ptr<BgfxCallback> mBgfxCallback;
    uint32_t mWindowWidth = 960;
    uint32_t mWindowHeight = 640;
    uint32_t mBgfxResetFlags = 0;
};

} // namespace Zelk
