/*
 * Free functions that put calls into the running engine's queues and fetch a picture for sharing.
 * takeShareScreenshot stores the taker and requests a picture under a fixed name; when it arrives
 * through the screenshot event, processShareScreenshot knows it by that name, puts its rows in
 * order and calls the taker. The engine must exist during these calls.
 */
#include "engine/frame/cGameEngine_interface.h"

#include "engine/frame/cGameEngine.h"

#include <bgfx/bgfx.h>

using namespace Zelk;

static cGameEngine& engine()
{
    return *cSingleton<cGameEngine>::mSingleton;
}

void eventQueueSchedule(const cEventQueue::tCallWithArgument& call, cWeakPtrBase* owner, float interval, bool once,
                        cSmartPtrBase* argument)
{
    engine().mMainQueue.schedule(call, owner, interval, once, argument);
}

void eventQueueScheduleNonManaged(const cEventQueue::tCallWithArgument& call, float interval, bool once,
                                  cSmartPtrBase* argument)
{
    engine().mMainQueue.scheduleNonManaged(call, interval, once, argument);
}

void eventQueueUnSchedule(const cEventQueue::tCallWithArgument& call)
{
    engine().mMainQueue.unSchedule(call);
}

void eventQueueAfterRenderScheduleNonManaged(const cEventQueue::tCallWithArgument& call, float interval, bool once,
                                             cSmartPtrBase* argument)
{
    engine().mAfterRenderQueue.scheduleNonManaged(call, interval, once, argument);
}

void eventQueueAfterRenderSchedule(void (*call)(float, cSmartPtrBase*), float interval, bool once)
{
    eventQueueAfterRenderScheduleNonManaged(call, interval, once, nullptr);
}

// --- the picture that is shared -------------------------------------------------------------------------------------

static const char SHARE_SCREENSHOT[] = "share_screenshot";
// Holds one taker at a time: a new request replaces one that is still waiting.
static fastdelegate::FastDelegate3<const void*, int, int> gPendingShare;

static void processShareScreenshot(sScreenshotData* picture)
{
    if (std::strcmp(picture->filePath, SHARE_SCREENSHOT) != 0)
        return;
    picture->handled = true;
    if (!gPendingShare)
        return;

    // Emptied before the call, so that a taker may request the next picture itself without losing
    // it.
    const auto taker = std::exchange(gPendingShare, {});
    const uint32_t rowSize = picture->width * 4;
    if (picture->pitch == rowSize && !picture->yflip)
    {
        taker(picture->data, int(picture->width), int(picture->height));
        return;
    }

    // Rows are packed without padding: at a width of 100 each takes 400 bytes, and with a pitch of
    // 512 the last 112 are left out.
    std::vector<char> pixels(size_t(rowSize) * picture->height);
    for (uint32_t row = 0; row < picture->height; row++)
    {
        // With a height of 3 and yflip, rows 0, 1, 2 come from 2, 1, 0.
        const uint32_t from = picture->yflip ? picture->height - 1 - row : row;
        std::memcpy(&pixels[size_t(row) * rowSize],
                    static_cast<const char*>(picture->data) + size_t(from) * picture->pitch, rowSize);
    }
    // The buffer ends with this function, so the taker has to copy what it wants to keep.
    taker(pixels.data(), int(picture->width), int(picture->height));
}

void takeShareScreenshot(const fastdelegate::FastDelegate3<const void*, int, int>& taker)
{
    static bool subscribed = false;
    if (!subscribed)
        engine().mScreenshotEvent.addHandler(processShareScreenshot, &gDummyEventTarget);
    subscribed = true;

    gPendingShare = taker;
    bgfx::requestScreenShot(BGFX_INVALID_HANDLE, SHARE_SCREENSHOT);
}
