/*
 * Runs actions on widgets and checks what they did or how often they called back. Nothing is
 * drawn: mGui.update() alone moves time on, so a test decides how long a frame is. run() starts an
 * action, feeds it frame times in turn and leaves in mCalls the count that onCall() raised. Other
 * tests call update() themselves to look at values halfway through a tween, a pause or a removal.
 */
#include "engine/gui/guiactions.h"

#include "engine/gui/cGuiManager.h"
#include "engine/gui/guitweens.h"

#include <gtest/gtest.h>

using namespace Zelk;

namespace
{

/// A widget whose actions run, and a count of what they called.
class ActionTest : public testing::Test
{
protected:
    void run(cGuiAction* action, const std::vector<float>& frames, float atLeast)
    {
        mCalls = 0;
        mWidget->runAction(action);
        // dt gets its value in the body before the loop adds it. mFrame is not set back between
        // runs, so a list of several frame times may be entered at a different place.
        for (float time = 0.0f, dt; time < atLeast; time += dt)
        {
            dt = frames[mFrame++ % frames.size()];
            mGui.update(dt);
        }
    }

    cGuiFiniteTimeAction* call() { return new cGuiActionCallback({this, &ActionTest::onCall}, &mOwner); }
    void onCall(cWidget* widget, float t)
    {
        // A callback has no length of its own, so it is called with its progress already at 1.
        EXPECT_EQ(widget, mWidget.get());
        EXPECT_EQ(t, 1.0f);
        mCalls++;
    }

    cGuiManager mGui;
    shared_ptr<cWidget> mWidget = new cWidget;
    cWeakPtrBase mOwner;
    int mCalls = 0;
    size_t mFrame = 0;
};

} // namespace

TEST_F(ActionTest, NestedActionsCallExactlyTheirCountAtAnyFrameTimes)
{
    const auto seq = [](auto... actions) { return new cGuiSequence({actions...}); };
    const auto wait = [](float seconds) { return new cGuiDelay(seconds); };

    // The last field is how often call() must fire. The repeated repeats, for instance, come to 3
    // x 3 + 1 = 10, and the five without length must all happen though no time passes between
    // them.
    struct
    {
        const char* name;
        std::function<cGuiAction*()> make;
        int calls;
    } const trees[] = {
        {"alone", [&] { return call(); }, 1},
        {"between delays", [&] { return seq(wait(0.3f), call(), wait(0.7f)); }, 1},
        {"last of a nested sequence", [&] { return seq(wait(0.1f), seq(wait(0.3f), call()), seq(wait(0.7f), call())); },
         2},
        {"nested three deep", [&] { return seq(seq(seq(wait(0.123f), call()), wait(0.1f), call()), call()); }, 3},
        {"repeated", [&] { return new cGuiRepeat(7, seq(wait(0.1f), call())); }, 7},
        {"repeated repeats",
         [&] { return seq(new cGuiRepeat(3, new cGuiRepeat(3, seq(call(), wait(0.05f)))), call()); }, 10},
        {"repeated without length", [&] { return new cGuiRepeat(5, call()); }, 5},
        {"never", [&] { return new cGuiRepeat(0, call()); }, 0},
        {"eased", [&] { return new cGuiEaseInOut(seq(wait(0.3f), call(), wait(0.4f), call()), 2.0f); }, 2},
        {"side by side",
         [&] {
             return new cGuiActionGroup({seq(wait(0.9f), call()), seq(call(), wait(0.2f)), call()});
         },
         3},
        {"timeline",
         [&] {
             // Entries keep their own start whatever the order they are added in: the calls fall
             // at 0.5, 0 + 0.7 and 0.9 seconds.
             auto* timeline = new cGuiTimeline;
             timeline->add(0.5f, call());
             timeline->add(0.0f, seq(wait(0.7f), call()));
             timeline->add(0.9f, call());
             return timeline;
         },
         3},
    };
    // A frame of no length must not repeat a call, and one of 5 seconds must make all of them in a
    // single step.
    const std::vector<float> frameTimes[] = {
        {1.0f / 60}, {1.0f / 30, 0.0f, 0.017f}, {0.1f}, {0.0123f, 0.31f, 0.001f}, {5.0f}, {1.0f / 3}, {0.7f, 0.1f}};

    for (const auto& [name, make, calls] : trees)
        for (const auto& frames : frameTimes)
        {
            // The longest tree takes 0.1 + 0.3 + 0.7 = 1.1 seconds, so 2 seconds finish it and
            // leave time for a call too many to show.
            run(make(), frames, 2.0f);
            EXPECT_EQ(mCalls, calls) << name << " at " << frames.front();
        }
}

TEST_F(ActionTest, TweensMoveTheirProperty)
{
    const auto opacity = cWidget::getPropertyOpacity();
    const auto position = cWidget::getPropertyPosition();
    mWidget->setOpacity(0.8f);
    mWidget->runAction(new cGuiLinearTo(1.0f, opacity, 0.0f));
    // EaseIn with 2.0 has come 0.25 x 0.25 = 1/16 of the way after a quarter second. Both By
    // actions move the position at once, and neither may undo the other's part.
    mWidget->runAction(new cGuiLinearBy(1.0f, position, {100.0f, 0.0f}, eGuiEaseFunction::EaseIn, 2.0f));
    mWidget->runAction(new cGuiLinearBy(0.9f, position, {0.0f, 50.0f}));
    mGui.update(0.25f);
    EXPECT_FLOAT_EQ(mWidget->getOpacity(), 0.6f);
    EXPECT_NEAR(mWidget->getPosition().x, 100.0f / 16, 1e-4f);
    // With the first step these add up to 1.23 seconds, past the end of the tweens, which must
    // still stop exactly there.
    for (float dt : {0.1f, 0.33f, 0.05f, 0.5f})
        mGui.update(dt);
    EXPECT_EQ(mWidget->getOpacity(), 0.0f);
    EXPECT_NEAR(mWidget->getPosition().x, 100.0f, 1e-3f);
    EXPECT_NEAR(mWidget->getPosition().y, 50.0f, 1e-3f);
}

TEST_F(ActionTest, AWidgetAnimatesOnAfterItsActionsWereStoppedFromInsideAStep)
{
    struct sStopper
    {
        static void stop(cWidget* widget, float) { widget->stopAllActions(); }
    };
    run(new cGuiDelay(1.0f), {0.1f}, 0.1f);
    // Stops the delay that is still running, and itself, while the actions are being stepped.
    run(new cGuiActionCallback(&sStopper::stop), {0.1f}, 0.1f);
    run(call(), {0.1f}, 0.1f);
    EXPECT_EQ(mCalls, 1);
}

TEST_F(ActionTest, OneOfSeveralIsStoppedByItsTag)
{
    mWidget->runAction(new cGuiLinearTo(1.0f, cWidget::getPropertyOpacity(), 0.0f));
    mWidget->runAction(new cGuiLinearTo(1.0f, cWidget::getPropertyScale(), 2.0f))->mTag = 5;
    mGui.update(0.25f);
    // Opacity goes on to 0.5, while scale stays a quarter of the way from 1 to 2.
    mWidget->stopActionByTag(5);
    mGui.update(0.25f);
    EXPECT_EQ(mWidget->getOpacity(), 0.5f);
    EXPECT_EQ(mWidget->getScale(), 1.25f);
}

TEST_F(ActionTest, RemovingTheWidgetEndsItsActions)
{
    const shared_ptr<cWidget> root = new cWidget;
    weak_ptr<cWidget> watched;
    {
        const shared_ptr<cWidget> child = new cWidget;
        root->addChild(child.get());
        watched = child;
        // The 9 seconds left after the removal must not keep the widget alive. The weak pointer
        // can show that, as the test's own reference ends with the block.
        child->runAction(new cGuiSequence({new cGuiDelay(0.5f), new cGuiRemove, new cGuiDelay(9.0f)}));
    }
    mGui.update(0.4f);
    EXPECT_TRUE(watched);
    mGui.update(0.4f);
    EXPECT_FALSE(watched);
    EXPECT_EQ(root->getChildCount(), 0u);
}

TEST_F(ActionTest, PausedWidgetsGoOnWhereTheyWere)
{
    auto* child = mWidget->addChild(new cWidget);
    for (cWidget* widget : {mWidget.get(), child})
        widget->runAction(new cGuiLinearTo(1.0f, cWidget::getPropertyOpacity(), 0.0f));
    // false pauses the widget alone, true its children as well. So the child gets a quarter second
    // before the second pause, and after resuming both go on from there: 1 to 0.75 and 0.75 to
    // 0.5.
    mWidget->pauseSchedules(false);
    mGui.update(0.25f);
    mWidget->pauseSchedules(true);
    mGui.update(0.25f);
    EXPECT_EQ(mWidget->getOpacity(), 1.0f);
    EXPECT_EQ(child->getOpacity(), 0.75f);
    mWidget->resumeSchedules(true);
    mGui.update(0.25f);
    EXPECT_EQ(mWidget->getOpacity(), 0.75f);
    EXPECT_EQ(child->getOpacity(), 0.5f);
}

TEST_F(ActionTest, ANullEndsAListOfActions)
{
    // The closing null is not run as an action; the two calls before it make the count.
    run(new cGuiSequence({call(), call(), nullptr}), {0.1f}, 1.0f);
    EXPECT_EQ(mCalls, 2);
    run(new cGuiActionGroup({call(), nullptr}), {0.1f}, 1.0f);
    EXPECT_EQ(mCalls, 1);
}
