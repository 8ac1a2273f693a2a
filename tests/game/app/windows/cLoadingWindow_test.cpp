/*
 * Shows loading windows on a bare screen and checks the order of their events, what they cover and
 * what they say. show() attaches three handlers before it opens the window, and each appends a
 * word to mSteps, so one comparison tells both which events have fired and in what order. The
 * tests move time on with wait(), then tap what lies beneath or compare pictures.
 */
#include "game/app/windows/cLoadingWindow.h"

#include "engine/render/cRenderResource.h"
#include "engine/render/cRenderRoot.h"
#include "game/data/save/cUserData.h"
#include "tests/support/ScreenFixture.h"

class LoadingWindow : public ScreenFixture
{
protected:
    cLoadingWindow* show(eLoadingWindowMode::Enum mode = eLoadingWindowMode::Default)
    {
        auto* window = new cLoadingWindow;
        window->mDeinitEvent.addHandler({this, &LoadingWindow::tearDown}, this);
        window->mInitEvent.addHandler({this, &LoadingWindow::build}, this);
        window->mFinishedEvent.addHandler({this, &LoadingWindow::finish}, this);
        window->show(mode);
        return window;
    }
    void tearDown() { mSteps += "down "; }
    void build() { mSteps += "up "; }
    void finish() { mSteps += "done"; }

    cRenderRoot& mRender = *cSingleton<cRenderRoot>::mSingleton;
    std::string mSteps;
};

TEST_F(LoadingWindow, CoversTheScreenThenTearsDownBuildsAndWaitsForTheRenderer)
{
    cWidget* beneath = addTestButton(guiRoot(), DESIGN_CENTER, 1);
    const weak_ptr<cWidget> window = show();
    wait(0.39f);
    EXPECT_EQ(mSteps, "");
    wait(4 * FRAME);
    EXPECT_EQ(mSteps, "down ");
    wait(FRAME);
    EXPECT_EQ(mSteps, "down up ");
    EXPECT_GT(mRender.mLoadBudget, 0.0f);

    // A pipeline that has not been loaded yet holds the window: a whole second later there is
    // still no "done", and the tap on the button beneath is swallowed.
    const cRenderResPipeline waiting("benchmark.pipeline");
    wait(1.0f);
    tap(beneath);
    EXPECT_EQ(mSteps, "down up ");
    EXPECT_TRUE(mPressed.empty());

    mRender.loadResources(0.0f);
    // One frame after the load the button beneath works again, although the window may take up to
    // 0.55 s more to vanish.
    wait(FRAME);
    tap(beneath);
    EXPECT_EQ(mPressed, std::vector{1});
    EXPECT_LT(mRender.mLoadBudget, 0.0f);
    wait(0.55f);
    EXPECT_FALSE(window.get());
    EXPECT_EQ(mSteps, "down up done");
}

TEST_F(LoadingWindow, WithoutAFadeItHidesEverythingAtOnceEvenWhatComesLater)
{
    for (const uint32_t width : {320, 426, 534})
    {
        sEngine->setWindowSize(width, 240);
        // Set anew on each pass because one shown window uses it up, which the last check relies
        // on.
        cLoadingWindow::sNeedFade = false;
        cWidget* window = show();
        const sPicture alone = look();
        cWidget* later = addDimmer(guiRoot(), 1.0f, eLayer::Popup);
        later->setColor(COLOR_GREEN);
        EXPECT_TRUE(look() == alone) << width;
        window->removeFromParent();
        later->removeFromParent();
    }
    EXPECT_EQ(show()->getChild(0)->getOpacity(), 0.0f); // the next one fades again
}

TEST_F(LoadingWindow, TellsTheDayOnceTheStoryHasBegun)
{
    cUserData save;
    EXPECT_EQ(readTexts(show(eLoadingWindowMode::Career)), "LOADING|");
    save.nextDay();
    EXPECT_EQ(readTexts(show(eLoadingWindowMode::Career)), "LOADING|DAY 1|");
    // The mode decides as well as the day: Survival tells no day on the same save.
    EXPECT_EQ(readTexts(show(eLoadingWindowMode::Survival)), "LOADING|");
}
