/*
 * Drives the director with a clock that the tests move by hand, and checks the frame times,
 * pauses, steady runs and text events that come out of it. Each measureFrame call stands for one
 * frame.
 */
#include "platform/director/cDirector.h"

#include "engine/core/cTimer.h"

#include <gtest/gtest.h>

/// A director with a clock. The longest frame is the one whose time a test knows exactly.
class Director : public testing::Test
{
protected:
    static constexpr float LONGEST = 0.2f;

    // The clock is held by static calls and would otherwise stay held for later tests.
    void TearDown() override { Zelk::cTimer::releaseClock(); }

    float drawLongFrame()
    {
        // Slightly more than the limit, so the result is cut to exactly LONGEST.
        Zelk::cTimer::advanceClock(0.21);
        return director.measureFrame();
    }

    float drawFrameWithoutTime()
    {
        director.setNextFrameTimeZero();
        return director.measureFrame();
    }

    Zelk::cTimer timer;
    cDirector director;
};

TEST_F(Director, FrameTimesAreCutAndSmoothed)
{
    drawFrameWithoutTime();
    EXPECT_EQ(drawLongFrame(), LONGEST);
    EXPECT_EQ(timer.mFrameTime, LONGEST);

    director.setDeltaTimeSmoothing(true);
    // Smoothing averages three frames and starts from zeros, without the long frame above. The 0.2
    // seconds count as a third in three results and have left the average by the fourth.
    EXPECT_NEAR(drawLongFrame(), LONGEST / 3, 1e-5f);
    EXPECT_NEAR(drawFrameWithoutTime(), LONGEST / 3, 1e-5f);
    EXPECT_NEAR(drawFrameWithoutTime(), LONGEST / 3, 1e-5f);
    EXPECT_EQ(drawFrameWithoutTime(), 0.0f);
}

TEST_F(Director, TheFirstFrameAfterAPauseIsShort)
{
    struct sListener : Zelk::cSmartPtrBase
    {
        void hear() { heard++; }
        int heard = 0;
    } listener;
    director.mPauseEvent.addHandler({&listener, &sListener::hear}, &listener);

    director.setDeltaTimeSmoothing(true);
    director.pause();
    // The second call changes nothing and must not raise the event again.
    director.pause();
    EXPECT_EQ(listener.heard, 1);

    drawLongFrame();
    drawLongFrame();
    director.resume();
    // One long frame among the three averaged would already give LONGEST / 3, so the time spent in
    // the pause must not be counted.
    EXPECT_LT(director.measureFrame(), LONGEST / 3);
}

TEST_F(Director, InASteadyRunAllClocksAgree)
{
    director.setDeltaTimeSmoothing(true);
    director.setSteadyFrameTime(1.0f / 60.0f);
    const uint64_t start = timer.getPC();
    const int64_t unixStart = timer.getUnixTime();

    double gameTime = drawFrameWithoutTime();
    for (int frame = 0; frame < 3600; frame++)
        gameTime += director.measureFrame();

    // 3600 frames of 1/60 second make 60 seconds. The clocks below are compared with the summed
    // frame times, and Unix time, in whole seconds, may be off by one.
    EXPECT_NEAR(gameTime, 60.0, 0.1);
    EXPECT_NEAR(Zelk::cTimer::getPCDifference(start, timer.getPC()), gameTime, 1e-4);
    EXPECT_NEAR(double(timer.getUnixTime() - unixStart), gameTime, 1.0);
}

TEST_F(Director, LongTextsComeInPieces)
{
    director.pushText("twenty bytes of text");
    // An event carries at most 8 bytes here, so 20 bytes come as 8, 8 and 4. The length is in
    // value.
    for (const std::string expected : {"twenty b", "ytes of ", "text"})
    {
        sShellEvent event;
        ASSERT_TRUE(director.popEvent(event));
        EXPECT_EQ(event.type, eShellEvent::Text);
        EXPECT_EQ(std::string(event.text, event.value), expected);
    }
}
