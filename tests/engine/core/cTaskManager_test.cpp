/*
 * Runs small tasks that write letters into a shared journal and checks the order in which parents,
 * children and dependencies let them go. A task is opened with beginAdd, may be given children
 * while it is open, and can complete only after finishAdd and after its children are done. Most
 * tests run with no, one and four workers, since the order must not depend on who does the work.
 * The others cover calls queued for the main thread, a change of main thread, and leaving the
 * process while workers are busy.
 */
#include "engine/core/cTaskManager.h"

#include <gtest/gtest.h>

#include <atomic>
#include <string>
#include <thread>

using namespace Zelk;

namespace
{

/// A task that writes its letter into a journal shared by all.
struct sWriter
{
    void write()
    {
        // Workers and waiting threads may write at the same time.
        const std::lock_guard lock(mutex);
        journal += letter;
    }

    static inline std::mutex mutex;
    // Outlives each test, so the fixture and the tests clear it before they write.
    static inline std::string journal;
    char letter;
};

class TaskManager : public testing::TestWithParam<int>
{
protected:
    TaskManager() { sWriter::journal.clear(); }

    tTask add(sWriter& writer, tTask parent, tTask dependency = 0)
    {
        const tTask task = mTasks.beginAdd({&writer, &sWriter::write}, parent, dependency);
        mTasks.finishAdd(task);
        return task;
    }

    cTaskManager mTasks{GetParam()};
    sWriter a{'a'}, b{'b'}, c{'c'};
};

} // namespace

// With 0 there are no workers, and the thread that waits has to do the work itself.
INSTANTIATE_TEST_SUITE_P(Workers, TaskManager, testing::Values(0, 1, 4));

TEST_P(TaskManager, AGroupStartsAfterTheOneItDependsOn)
{
    for (int frame = 0; frame < 300; frame++)
    {
        sWriter::journal.clear();
        const tTask first = mTasks.beginAdd({}, 0, 0);
        const tTask second = mTasks.beginAdd({}, 0, first);
        for (int i = 0; i < 5; i++)
        {
            // The dependent group gets its child first, so the expected order cannot come from the
            // order of adding.
            add(b, second);
            add(a, first);
        }
        mTasks.finishAdd(first);
        mTasks.finishAdd(second);
        // Odd frames wait for the second group directly, which must bring the first one along;
        // even frames take them one by one.
        mTasks.wait(frame % 2 ? second : first);
        mTasks.wait(second);
        ASSERT_EQ(sWriter::journal, "aaaaabbbbb");
        ASSERT_FALSE(mTasks.isOpen(first));
    }
}

TEST_P(TaskManager, WaitingHelpsWithEverythingThatHoldsTheTaskUp)
{
    const tTask group = mTasks.beginAdd({}, 0, 0);
    const tTask first = add(a, group);
    mTasks.finishAdd(group);
    const tTask second = add(b, 0, group);
    // c has no dependency of its own. It is held up by its parent, which depends on b, which
    // depends on the group of a, so waiting for c has to work through the whole chain.
    const tTask last = add(c, mTasks.beginAdd({}, 0, second));
    mTasks.wait(last);
    EXPECT_EQ(sWriter::journal, "abc");
    EXPECT_FALSE(mTasks.isOpen(first));
}

TEST_P(TaskManager, AParentStaysOpenForItsChildren)
{
    const tTask parent = mTasks.beginAdd({&a, &sWriter::write}, 0, 0);
    const tTask child = mTasks.beginAdd({&b, &sWriter::write}, parent, 0);
    mTasks.finishAdd(parent);
    EXPECT_TRUE(mTasks.isOpen(parent));
    mTasks.finishAdd(child);
    mTasks.wait(parent);
    EXPECT_FALSE(mTasks.isOpen(child));
    // Only the number of letters is checked, as parent and child may run in either order.
    EXPECT_EQ(sWriter::journal.size(), 2u);

    // Their slots serve other tasks now, which old handles neither see nor touch.
    const tTask next = mTasks.beginAdd({}, 0, 0);
    const tTask other = mTasks.beginAdd({}, 0, 0);
    // Waiting for an outdated handle returns at once, finishing it changes nothing, and it can
    // still be named as a parent. None of this may close next or other, which are still open.
    mTasks.wait(parent);
    mTasks.finishAdd(parent);
    mTasks.finishAdd(child);
    add(c, parent);
    EXPECT_TRUE(mTasks.isOpen(next) && mTasks.isOpen(other));
    mTasks.finishAdd(next);
    mTasks.finishAdd(other);
    EXPECT_FALSE(mTasks.isOpen(next) || mTasks.isOpen(other));
}

TEST_P(TaskManager, AnyThreadMayAddAndWait)
{
    // Being static, it can be used by the tasks' lambdas without a capture.
    static std::atomic<int> done;
    done = 0;
    const auto work = [this] {
        for (int i = 0; i < 200; i++)
        {
            const tTask group = mTasks.beginAdd([] { done++; }, 0, 0);
            for (int child = 0; child < 4; child++)
                mTasks.finishAdd(mTasks.beginAdd([] { done++; }, group, 0));
            mTasks.finishAdd(group);
            mTasks.wait(group);
        }
    };
    std::thread other(work);
    work();
    other.join();
    // Two threads, 200 rounds each, one group and four children per round: 2000 runs.
    EXPECT_EQ(done, 2 * 200 * 5);
}

TEST(TaskManagerPriority, WithoutWorkersDependentsComeLast)
{
    sWriter::journal.clear();
    cTaskManager tasks(0);
    sWriter a{'a'}, b{'b'}, c{'c'};
    const tTask done = tasks.beginAdd({}, 0, 0);
    const tTask group = tasks.beginAdd({}, 0, 0);
    // c is added first but has a dependency, so it comes after a and b, even though that
    // dependency is finished before the group is.
    for (const auto& [writer, dependency] : {std::pair(&c, done), std::pair(&a, 0u), std::pair(&b, 0u)})
        tasks.finishAdd(tasks.beginAdd({writer, &sWriter::write}, group, dependency));
    tasks.finishAdd(done);
    tasks.finishAdd(group);
    tasks.wait(group);
    EXPECT_EQ(sWriter::journal, "abc");
}

TEST(TaskManagerThreads, TheMainThreadMayChange)
{
    cTaskManager tasks(0);
    const unsigned here = tasks.getThreadID();
    unsigned before = 0, after = 1, hereMeanwhile = 0;
    std::thread other([&] {
        before = tasks.getThreadID();
        tasks.setCurrentThreadAsMainThread();
        after = tasks.getThreadID();
    });
    // The join also makes the values written by the other thread readable here.
    other.join();
    hereMeanwhile = tasks.getThreadID();
    tasks.setCurrentThreadAsMainThread();
    EXPECT_EQ(here, 0u);
    EXPECT_NE(before, 0u);
    EXPECT_EQ(after, 0u);
    EXPECT_NE(hereMeanwhile, 0u);
    EXPECT_EQ(tasks.getThreadID(), 0u);
}

TEST(TaskManagerThreads, CallsForTheMainThreadRunInOrderAndOnlyThere)
{
    cTaskManager tasks(0);
    std::string journal;
    std::thread([&] {
        runOnMainThread([&] {
            journal += 'a';
            // Queued while the queue is being worked off, so it waits for the next call of
            // runMainThreadTasks: "ab" first, then "abc".
            runOnMainThread([&] { journal += 'c'; });
        });
        runOnMainThread([&] { journal += 'b'; });
    }).join();
    EXPECT_EQ(journal, "");
    tasks.runMainThreadTasks();
    EXPECT_EQ(journal, "ab");
    tasks.runMainThreadTasks();
    EXPECT_EQ(journal, "abc");
}

TEST(TaskManagerDeathTest, TheProcessEndsWhileWorkersRun)
{
    // Runs the test program anew for the child instead of only forking it, which is unreliable
    // once threads exist.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto leave = [] {
        cTaskManager* tasks = new cTaskManager(4); // nobody destroys the engine at exit
        for (int i = 0; i < 1000; i++)
            tasks->finishAdd(tasks->beginAdd([] { runOnMainThread([] {}); }, 0, 0));
        // Runs the destructors of static objects while the workers may still be busy; the exit
        // code must be 0 nevertheless.
        std::exit(0);
    };
    EXPECT_EXIT(leave(), testing::ExitedWithCode(0), "");
}
