/*
 * Times named nodes, ends frames by hand and reads the results back from the profiler's history.
 * Begin and end, or a raw count and time, add to the current frame; ProfileNextFrame closes it and
 * makes it the last one in the history. This state is global and is never reset between tests, so
 * nodes, log and frames of earlier tests remain.
 */
#include "engine/core/cTimer.h"
#include "engine/core/profiler.h"

#include <gtest/gtest.h>

#include <chrono>
#include <string>
#include <thread>

using namespace Zelk;

namespace
{

/// The profiler lives as long as the process, so every test looks at frames of its own.
class ProfilerTest : public testing::Test
{
protected:
    // Closes the frame that an earlier test may have written to, so the new test starts with an
    // empty one.
    ProfilerTest() { ProfileNextFrame(); }

    static void work(int node, int milliseconds)
    {
        ProfileBegin(node);
        std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
        ProfileEnd(node);
    }

    const sProfileFrame& endFrame()
    {
        ProfileNextFrame();
        // The frame just closed is the newest, at count - 1.
        return *getFrame(ProfileGetFrameCount() - 1);
    }

    cTimer mTimer;
    int mPhysics = ProfileNodeID("physics");
    int mDrawing = ProfileNodeID("drawing");
};

} // namespace

TEST_F(ProfilerTest, AFrameTellsWhenEachNodeRanAndHowLong)
{
    work(mPhysics, 2);
    work(mDrawing, 5);
    work(mPhysics, 2);
    const sProfileFrame& frame = endFrame();
    const sProfileNodeInfo& physics = frame.nodes[mPhysics];
    const sProfileNodeInfo& drawing = frame.nodes[mDrawing];

    EXPECT_EQ(physics.count, 2);
    EXPECT_EQ(drawing.count, 1);
    EXPECT_GE(physics.total, 0.004f);
    EXPECT_GE(drawing.total, 0.005f);
    // Drawing starts only after the first physics run, which slept for at least 2 ms. Sleeping may
    // take longer but not shorter, so only lower bounds are checked.
    EXPECT_GE(drawing.firstBegin, physics.firstBegin + 0.002f);
    EXPECT_GE(physics.lastEnd, drawing.lastEnd + 0.002f); // its last run counts, its first begin
    EXPECT_GE(frame.time, physics.lastEnd);

    EXPECT_EQ(endFrame().nodes[mPhysics].count, 0); // the next frame starts from nothing
}

TEST_F(ProfilerTest, TheHistoryStandsStillWhilePaused)
{
    ProfileRaw(mPhysics, 3, 0.25f);
    ProfileNextFrame();
    const sProfileFrame* last = getFrame(ProfileGetFrameCount() - 1);

    ProfilePause();
    ProfileRaw(mPhysics, 9, 0.5f);
    ProfileNextFrame();
    // The same address means that no frame was added, and the count of 3 that the 9 was not added
    // to the old one.
    EXPECT_EQ(getFrame(ProfileGetFrameCount() - 1), last);
    EXPECT_EQ(last->nodes[mPhysics].count, 3);

    ProfileResume();
    EXPECT_EQ(endFrame().nodes[mPhysics].count, 0); // what came meanwhile is lost
}

TEST_F(ProfilerTest, OnlyTheLongestEntriesStayInTheLog)
{
    const std::string longText(500, 'x');
    // Odd i gives i, even i gives 13 - i, so 1, 3, 5, 7, 9 and 11 each come twice and in mixed
    // order. The eight longest add up to 64.
    for (int i = 1; i <= 12; i++)
        ProfileLog("load", longText.c_str(), cTimer::convertToPC(i % 2 ? i : 13 - i));
    ProfileNextFrame();

    int count = 0;
    const sProfileFrameLogInfo* log = ProfileGetLog(ProfileGetFrameCount() - 1, count);
    ASSERT_EQ(count, 8);
    float sum = 0.0f;
    for (int i = 0; i < count; i++)
        sum += log[i].seconds;
    EXPECT_FLOAT_EQ(sum, 11 + 11 + 9 + 9 + 7 + 7 + 5 + 5); // 1 and 3 came twice, too
    // The text is cut to fit its array, with one character left for the terminating zero.
    EXPECT_EQ(std::string(log[0].text).size(), sizeof log[0].text - 1);
}

TEST_F(ProfilerTest, AThreadTimesItsNodeWhileFramesEnd)
{
    constexpr int RUNS = 20000, FRAMES = 400; // all fit into the history
    const int node = ProfileNodeID("worker");
    std::thread worker([node] {
        for (int i = 0; i < RUNS; i++)
        {
            ProfileBegin(node);
            ProfileEnd(node);
        }
    });
    for (int i = 0; i < FRAMES; i++)
        ProfileNextFrame();
    worker.join();
    // Collects the runs that came after the loop's last frame, so the sum over the history must be
    // exact.
    ProfileNextFrame();

    int runs = 0;
    for (int i = 0; i < ProfileGetFrameCount(); i++)
        runs += getFrame(i)->nodes[node].count;
    EXPECT_EQ(runs, RUNS);
}

TEST_F(ProfilerTest, NodesAreFoundByNameAndLimited)
{
    EXPECT_EQ(ProfileNodeID("physics"), mPhysics);
    EXPECT_STREQ(ProfileNodeName(mDrawing), "drawing");

    int node = 0;
    // Adds new names until one is refused with a negative number. The table then stays full, and
    // only names already in it can be found.
    for (int i = 0; node >= 0; i++)
        node = ProfileNodeID(("node " + std::to_string(i)).c_str());
    EXPECT_EQ(ProfileNodeCount(), sProfileFrame::MAX_NODES);
    EXPECT_EQ(ProfileNodeName(sProfileFrame::MAX_NODES), nullptr);
    for (int invalid : {-1, sProfileFrame::MAX_NODES})
    {
        // A refused node's number may be passed on without a check: these calls must ignore it.
        ProfileBegin(invalid);
        ProfileEnd(invalid);
        ProfileRaw(invalid, 1, 1.0f);
    }
}
