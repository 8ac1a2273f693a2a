/*
 * Schedules calls on a small clock object and checks which of them each process() makes, by the
 * values the clock writes down. A call consists of an object and a method, and comes with an
 * owner, an interval, a flag for running once and, for some, an argument. The clock also changes
 * the queue from inside a call, which must neither disturb the running round nor hit other
 * entries.
 */
#include "engine/core/cEvent.h"
#include "engine/core/cEventQueue.h"

#include <gtest/gtest.h>

#include <memory>

using namespace Zelk;

namespace
{

/// Writes down when it was called.
struct sClock : cSmartPtrBase
{
    sClock(cEventQueue& queue, std::vector<float>& times) : queue(queue), times(times) {}

    void tick(float dt) { times.push_back(dt); }
    void tickWithArgument(float dt, cSmartPtrBase* argument)
    {
        // Writes the argument instead of dt, so that otherwise equal calls can be told apart. The
        // cast relies on a cEventParam<float> having been scheduled.
        times.push_back(static_cast<cEventParam<float>*>(argument)->mValue);
    }
    void tickOnceWithArgument(float dt, cSmartPtrBase* argument)
    {
        tickWithArgument(dt, argument);
        queue.unSchedule({this, &sClock::tickOnceWithArgument});
    }
    void tickOnce(float dt)
    {
        tick(dt);
        queue.unSchedule({this, &sClock::tickOnce});
    }
    void tickAndGoOn(float dt)
    {
        tick(dt);
        for (int i = 0; i < 100; i++) // enough to move the list
            queue.schedule({this, &sClock::tick}, this, 0.0f, true);
    }

    cEventQueue& queue;
    std::vector<float>& times;
};

class EventQueue : public testing::Test
{
protected:
    using tTimes = std::vector<float>;

    tTimes process(float dt)
    {
        mTimes.clear();
        mQueue.process(dt);
        return mTimes;
    }

    // The queue and the list come before mClock, which holds references to both.
    cEventQueue mQueue;
    tTimes mTimes;
    sClock mClock{mQueue, mTimes};
};

} // namespace

TEST_F(EventQueue, FiresWhenMoreThanTheIntervalHasPassed)
{
    mQueue.schedule({&mClock, &sClock::tick}, &mClock, 0.5f, false);
    for (int round = 0; round < 2; round++)
    {
        // Four steps make exactly 0.5, which is not more than the interval; the fifth fires with
        // the 0.625 gathered. The second round needs five steps again, so the surplus of 0.125 is
        // not carried over.
        for (int i = 0; i < 4; i++)
            EXPECT_EQ(process(0.125f), tTimes{});
        EXPECT_EQ(process(0.125f), tTimes{0.625f});
    }
}

TEST_F(EventQueue, WithoutAnIntervalFiresEveryRound)
{
    mQueue.scheduleNonManaged({&mClock, &sClock::tick}, 0.0f, false);
    // With interval 0 even a step of 0 fires, unlike the strict comparison used for longer
    // intervals.
    EXPECT_EQ(process(0.0f), tTimes{0.0f});
    EXPECT_EQ(process(0.2f), tTimes{0.2f});
}

TEST_F(EventQueue, WhatACallSchedulesWaitsForTheNextRound)
{
    mQueue.schedule({&mClock, &sClock::tickAndGoOn}, &mClock, 0.0f, true);
    EXPECT_EQ(process(0.1f).size(), 1u);
    // The 100 calls added during the first round run here, once each, and are then gone.
    EXPECT_EQ(process(0.1f).size(), 100u);
    EXPECT_EQ(process(0.1f).size(), 0u);
}

TEST_F(EventQueue, ACallMayUnscheduleItself)
{
    mQueue.schedule({&mClock, &sClock::tickOnce}, &mClock, 0.0f, false);
    EXPECT_EQ(process(0.1f).size(), 1u);
    EXPECT_EQ(process(0.1f).size(), 0u);
}

TEST_F(EventQueue, ACallThatUnschedulesItselfSparesItsEqual)
{
    // Both entries have the same object and method. The first one, unscheduling itself while it
    // runs, must not remove the second.
    for (const float argument : {1.0f, 2.0f})
        mQueue.schedule({&mClock, &sClock::tickOnceWithArgument}, &mClock, 0.0f, true,
                        new cEventParam<float>(argument));
    EXPECT_EQ(process(0.1f), (tTimes{1.0f, 2.0f}));
}

TEST_F(EventQueue, UnschedulesTheFirstOfTwoEqualCalls)
{
    const cEventQueue::tCall tick(&mClock, &sClock::tick);
    mQueue.schedule(tick, &mClock, 0.15f, false);
    mQueue.schedule(tick, &mClock, 0.0f, false);
    mQueue.unSchedule(tick);
    // 0.1 would not be enough for the interval of 0.15, so a call here proves that the earlier
    // entry was the one removed.
    EXPECT_EQ(process(0.1f), tTimes{0.1f});
}

TEST_F(EventQueue, UnschedulesACallWithAnArgumentAndLetsGoOfIt)
{
    const cEventQueue::tCallWithArgument tick(&mClock, &sClock::tickWithArgument);
    // Weak pointers do not keep the arguments alive; from schedule() on the queue does, so first
    // goes with its entry while second stays.
    const weak_ptr<cEventParam<float>> first(new cEventParam<float>(1.0f)), second(new cEventParam<float>(2.0f));
    mQueue.schedule(tick, &mClock, 0.0f, false, first.get());
    mQueue.schedule(tick, &mClock, 0.0f, false, second.get());
    mQueue.unSchedule(tick);
    EXPECT_EQ(process(0.1f), tTimes{2.0f});
    EXPECT_FALSE(first);
    EXPECT_TRUE(second);
}

TEST_F(EventQueue, ACallEndsWithItsOwner)
{
    auto owner = std::make_unique<sClock>(mQueue, mTimes);
    mQueue.schedule({&mClock, &sClock::tick}, owner.get(), 0.0f, false);
    // Without an owner this call is not made: the counts below are 1 for mClock alone and 2 with
    // the resumed owner.
    mQueue.schedule({&mClock, &sClock::tick}, nullptr, 0.0f, false);
    mQueue.schedule({&mClock, &sClock::tick}, &mClock, 0.0f, false);
    mQueue.pauseSchedules(owner.get());
    EXPECT_EQ(process(0.1f).size(), 1u);
    mQueue.resumeSchedules(owner.get());
    EXPECT_EQ(process(0.1f).size(), 2u);
    // Destroying the owner ends its call, although the object being called, mClock, is still
    // there.
    owner.reset();
    EXPECT_EQ(process(0.1f).size(), 1u);
}

TEST_F(EventQueue, KeepsTheArgumentUntilTheCallIsMade)
{
    const weak_ptr<cEventParam<float>> argument(new cEventParam<float>(7.0f));
    mQueue.schedule({&mClock, &sClock::tickWithArgument}, &mClock, 0.15f, true, argument.get());
    EXPECT_EQ(process(0.1f), tTimes{});
    EXPECT_TRUE(argument);
    // The time adds up to 0.2, more than 0.15, so the call is made, and the queue then lets go of
    // the argument.
    EXPECT_EQ(process(0.1f), tTimes{7.0f});
    EXPECT_FALSE(argument);
}
