/*
 * Drives whole frames of an engine that draws offscreen, and checks what happens around the
 * drawing: tasks registered for a frame, shared screenshots, and texts written again after the
 * device was lost. Small objects serve as handlers and record how often they were called or what
 * they were given.
 */
#include "engine/frame/cGameEngine.h"

#include "engine/frame/cGameEngine_interface.h"
#include "tests/support/EngineFixture.h"

#include <atomic>
#include <thread>

class cGameEngineTest : public EngineFixture
{};

/// Something that a frame does beside its drawing.
struct sWork : cSmartPtrBase
{
    void run()
    {
        // Lets a test keep the task running for as long as it wants.
        while (held)
            std::this_thread::yield();
        runs++;
    }

    // Atomic, because the test changes and reads these while a worker may be in run.
    std::atomic<bool> held = false;
    std::atomic<int> runs = 0;
};

TEST_F(cGameEngineTest, TasksRunBeforeTheDrawingOrBesideIt)
{
    sWork mesh, physics, orphan;
    physics.held = true;
    mEngine.registerTask(eGameEngineTask::Physics, &physics, {&physics, &sWork::run});
    mEngine.registerTask(eGameEngineTask::BeforeDraw, &mesh, {&mesh, &sWork::run});
    {
        const sWork owner;
        // The owner dies before the frame, so the task must be dropped although its target,
        // orphan, is still alive.
        mEngine.registerTask(eGameEngineTask::BeforeDraw, &owner, {&orphan, &sWork::run});
    }

    mEngine.updateAndRender(0.01f); // draws while the physics still runs
    EXPECT_EQ(mesh.runs, 1);
    physics.held = false;
    // Waits for the physics of the previous frame, so it must be released first or this would
    // never return.
    mEngine.beginFrame();
    EXPECT_EQ(physics.runs, 1);
    EXPECT_EQ(orphan.runs, 0);

    frame();
    EXPECT_EQ(mesh.runs + physics.runs, 2); // each was for one frame
}

/// Keeps the picture that it is given.
struct sAlbum
{
    void take(const void* pixels, int width, int height)
    {
        const auto* bytes = static_cast<const uint8_t*>(pixels);
        // Four bytes per pixel; size_t keeps the product from being calculated as int.
        picture = {width, height, {bytes, bytes + size_t(width) * height * 4}};
    }

    sPicture picture;
};

TEST_F(cGameEngineTest, ASharedScreenshotStandsUpright)
{
    const int width = cOffscreenEngine::WIDTH, height = cOffscreenEngine::HEIGHT;
    constexpr bgfx::ViewId SKY = 7;
    // The color is given as red, green, blue, alpha, while the picture's bytes start with blue:
    // E0, 60, 20.
    bgfx::setViewClear(SKY, BGFX_CLEAR_COLOR, 0x2060E0FF);
    // Only the upper third is painted, so a picture that is upside down would show the color at
    // the bottom.
    bgfx::setViewRect(SKY, 0, 0, width, height / 3);
    bgfx::touch(SKY);

    sAlbum replaced, album;
    takeShareScreenshot({&replaced, &sAlbum::take});
    // A second request before the frame replaces the first, whose handler is never called.
    takeShareScreenshot({&album, &sAlbum::take});
    bgfx::frame();
    bgfx::frame();
    // Views keep their settings, so this one is put back for the tests that follow.
    bgfx::resetView(SKY);

    ASSERT_EQ(album.picture.width, width);
    ASSERT_EQ(album.picture.height, height);
    const sPicture::sPixel top = album.picture.at(5, 5);
    EXPECT_TRUE(top.isNear({0xE0, 0x60, 0x20})) << top; // blue comes first
    EXPECT_FALSE(album.picture.at(5, height - 5).isNear(top));
    EXPECT_EQ(replaced.picture.width, 0);
    EXPECT_FALSE(mEngine.processScreenShot("another", width, height, width * 4, nullptr, 0, false));
}

TEST_F(cGameEngineTest, TextsInTexturesAreWrittenAnewAfterALostDevice)
{
    sWork sign;
    mEngine.mTextEvent.addHandler({&sign, &sWork::run}, &sign);
    cOffscreenEngine::loseDevice();
    EXPECT_EQ(sign.runs, 1);
}
