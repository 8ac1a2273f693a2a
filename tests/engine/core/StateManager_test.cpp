/*
 * Drives a StateManager with three states that write their callbacks into one journal, and
 * compares that text after each round. Changes, pushes and pops are queued and carried out by
 * update(), which then updates the state on top. The order of the entries is therefore the order
 * of the calls.
 */
#include "engine/core/StateManager.h"

#include <gtest/gtest.h>

using namespace Zelk;

namespace
{

class States : public testing::Test
{
protected:
    /// Writes down what happens to it.
    struct sState : IBaseState
    {
        sState(States& test, const char* name) : test(test), name(name) {}
        void onEnter(const char* previous, const char* parameter) override
        {
            note("+", previous);
            test.mJournal += *parameter ? std::string("(") + parameter + ")" : "";
            // The exchange empties mAfterEnter before the function runs, so it runs once even if
            // it causes another onEnter.
            if (test.mAfterEnter)
                std::exchange(test.mAfterEnter, {})();
        }
        void update(float) override { note("", ""); }
        void onExit(const char* next) override { note("-", next); }
        void onOverride(const char* next) override { note("^", next); }
        void onResume(const char* previous) override { note("v", previous); }
        // An entry is a name, a mark and the other state: + entered, - left, ^ covered, v
        // uncovered, no mark for an update. No other state is written as 0, so " a+0 a" means that
        // a was entered from nothing and then updated.
        void note(const char* what, const char* other)
        {
            test.mJournal += " " + name + what + (strcmp(other, g_szInvalidState) ? other : "0");
        }

        States& test;
        std::string name;
    };

    States()
    {
        mStates.init();
        // The order matters: a is registered first and so becomes the state that the first
        // update() enters.
        for (sState* state : {&a, &b, &c})
            mStates.registerState(state->name.c_str(), state);
    }

    std::string update(float dt = 0.1f)
    {
        mJournal.clear();
        mStates.update(dt);
        return mJournal;
    }

    std::string mJournal;
    std::function<void()> mAfterEnter; // runs inside the next `onEnter`
    // Declared before mStates and thus destroyed after it, so the manager's pointers stay valid
    // for its whole life.
    sState a{*this, "a"}, b{*this, "b"}, c{*this, "c"};
    StateManager mStates;
};

} // namespace

TEST_F(States, TheFirstRegisteredIsEnteredFirst)
{
    mStates.changeState("a");
    EXPECT_EQ(update(), " a+0 a");
    EXPECT_FALSE(mStates.registerState("a", &b));
    EXPECT_EQ(mStates.getStateClass("a"), &a);
}

TEST_F(States, ChangesPushesAndPops)
{
    update();
    mStates.changeState("b", "career");
    EXPECT_STREQ(mStates.getState(), "a");
    EXPECT_EQ(update(), " a-b b+a(career) b");
    mStates.pushState("c");
    EXPECT_EQ(update(), " b^c c+b c b");
    // Asks for more than was pushed; the bottom state b stays.
    mStates.popState(3);
    EXPECT_EQ(update(), " c-b bvc b");
    mStates.pushState("c");
    mStates.pushState("a");
    mStates.popAllStates();
    EXPECT_EQ(update(), " b^c c+b c^a a+c a-c cva c-b bvc b");
    EXPECT_FALSE(mStates.isStateChangePending());
}

TEST_F(States, ACommandThatIsNotDueHoldsBackTheRest)
{
    update();
    mStates.changeState("b", "", 2.0f);
    mStates.changeState("c");
    // After 1 of 2 seconds neither change runs, although c has no delay of its own. At exactly 2
    // both run in order.
    EXPECT_EQ(update(1.0f), " a");
    EXPECT_EQ(update(1.0f), " a-b b+a b-c c+b c");
}

TEST_F(States, AStateMayReplaceTheQueueWhileItIsEntered)
{
    update();
    mStates.changeState("b");
    mStates.changeState("a");
    // The last argument drops what is still queued, so the waiting change to a does not happen.
    mAfterEnter = [&] { mStates.changeState("c", "", 0.0f, true); };
    EXPECT_EQ(update(), " a-b b+a b-c c+b c");
}

TEST_F(States, AnUnknownNameRunsNothingUntilTheNextChange)
{
    update();
    mStates.changeState("editor");
    testing::internal::CaptureStderr();
    EXPECT_EQ(update(), " a-editor");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "I/zgame: Invalid state name : editor\n");
    mStates.changeState("b");
    // The unknown name still counts as the previous state, although no object belongs to it.
    EXPECT_EQ(update(), " b+editor b");
    // A name of 64 characters is not accepted, and b simply goes on.
    mStates.changeState(std::string(64, 'x').c_str());
    EXPECT_EQ(update(), " b");
}

TEST_F(States, TermLeavesEveryStateFromTheTop)
{
    update();
    mStates.pushState("b");
    update();
    mJournal.clear();
    mStates.term();
    // State a is left without being resumed first, and both are told that no state follows.
    EXPECT_EQ(mJournal, " b-0 a-0");
    EXPECT_FALSE(mStates.registerState("a", &a));
}
