/*
 * Builds the application on an offscreen context and drives it frame by frame through its shell.
 * Tests push input into the director's queue, step the shell and count what is left in the queue.
 * They also cover a stay in the background and an end during a device reset.
 */
#include "game/app/cApplication.h"

#include "engine/frame/cGameEngine.h"
#include "game/app/MyApplication.h"
#include "platform/director/cDirector.h"
#include "platform/director/cGLView.h"
#include "tests/support/GpuFixture.h"
#include "tests/support/sGameContent.h"

using namespace Zelk;

/// The whole game in front of a surface in memory, as a shell without Java would run it.
class cApplicationTest : public testing::Test
{
protected:
    cApplicationTest()
    {
        useGameContent();
        cGLView::get().setFrameSize(320.0f, 240.0f);
        new cApplication(0);
        mShell->applicationDidFinishLaunching();
    }

    bool frame()
    {
        const bool whole = mShell->step(1.0f / 60.0f);
        bgfx::frame();
        return whole;
    }

    static void press(uint32_t key) { cDirector::get().pushEvent({.type = eShellEvent::KeyDown, .code = key}); }

    // Empties the queue as it counts, so the next check starts from nothing.
    static int takeEvents()
    {
        int count = 0;
        for (sShellEvent event; cDirector::get().popEvent(event);)
            count++;
        return count;
    }

    // Declared before the shell, so it is made first and destroyed last.
    cOffscreenContext mContext;
    std::unique_ptr<MyApplication> mShell = std::make_unique<MyApplication>();
};

TEST_F(cApplicationTest, FramesTakeTheInputAndEndAtTheMenu)
{
    const StateManager& states = cSingleton<cGameEngine>::mSingleton->mStateManager;
    EXPECT_STREQ(states.getState(), "splash");
    for (int i = 0; i < 40; i++)
        EXPECT_TRUE(frame());
    EXPECT_STREQ(states.getState(), "menu");

    // The frame takes 291 and stops at the empty event, so 292 is the one event left.
    press(291);
    cDirector::get().pushEvent({}); // an empty event ends the frame
    press(292);
    EXPECT_FALSE(frame());
    EXPECT_EQ(takeEvents(), 1);

    mShell->applicationDidEnterBackground();
    // In the background input is still taken from the queue, but a step of 0.125 seconds leaves
    // the engine's frame time as it was.
    press(291);
    EXPECT_TRUE(frame());
    EXPECT_EQ(takeEvents(), 0);
    const float before = cSingleton<cGameEngine>::mSingleton->mFrameTime;
    mShell->step(0.125f);
    EXPECT_EQ(cSingleton<cGameEngine>::mSingleton->mFrameTime, before);
}

TEST_F(cApplicationTest, MayEndWhileALostDeviceIsRebuilt)
{
    for (int i = 0; i < 40; i++)
        frame();
    mShell->mResetArmed = true;
    frame();
}
