/*
 * Carries a change of state through in steps counted in updates, behind a picture that covers the
 * screen. `show` puts the window up and delays the first update until the fade-in is over; that
 * update raises the tear-down event, and the fifth frees unused resources and raises the build
 * event. From then on each update asks the renderer whether something is still unloaded, and when
 * nothing is, `finish` fades the window out. Handlers must be added before these events are
 * raised.
 */
#include "game/app/windows/cLoadingWindow.h"

#include "engine/render/cRenderRoot.h"
#include "game/app/widgets/animations.h"
#include "game/app/widgets/layout.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

// Seconds.
static constexpr float FADE_TIME = 0.3f;
static constexpr float COVER_TIME = 0.4f; // the fade-in is over by then
static constexpr float FADE_OUT_DELAY = 0.1f, REMOVAL_DELAY = 0.5f;
static constexpr float LOAD_BUDGET = 0.1f, NO_LOAD_BUDGET = -1.0f; // of each frame, so that the wheel keeps turning

// Between these two updates, what the leaving side has let go is freed.
static constexpr int TEAR_DOWN_UPDATE = 1, BUILD_UPDATE = 5;

static constexpr float WHEEL_SPEED = 3.0f; // radians a second

static cRenderRoot& renderRoot()
{
    return *cSingleton<cRenderRoot>::mSingleton;
}

cLoadingWindow::cLoadingWindow() : cDockLayout(eDockLayout::FitWidth, DESIGN_SIZE, true) {}

void cLoadingWindow::show(eLoadingWindowMode::Enum mode)
{
    makeModal(this);
    // A request to skip the fade holds for one window: the exchange sets the flag back to true.
    addPicture(this, std::exchange(sNeedFade, true));
    if (mode == eLoadingWindowMode::Career && userData().getCurrentDay() >= 1)
        fadeIn(
            addLabel(this, formatText("DAY %d", userData().getCurrentDay()), FONT_TEXT, {.at = {DESIGN_CENTER.x, 130}}),
            0.0f, FADE_TIME);

    setStateEnabled(eWidgetState::NotCountedOnTop, true);
    guiRoot()->addChild(this, eLayer::Loading);
    guiManager().mActionQueue.schedule({this, &cLoadingWindow::update}, this, COVER_TIME, false);
}

void cLoadingWindow::addPicture(cDockLayout* layout, bool fade)
{
    cWidget* background =
        addSprite(layout, "images/main_bg.png", {.at = layout->mWindowMin, .anchor = ANCHOR_BOTTOM_LEFT});
    const sGuiVec2 window = layout->mWindowMax - layout->mWindowMin, image = background->getContentSize();
    background->setScaleXY({window.x / image.x, window.y / image.y});
    cWidget* title = addSprite(layout, "images/title.png", {.at = {DESIGN_CENTER.x, centerOf(layout).y}});
    cWidget* label = addLabel(layout, "LOADING", FONT_TEXT, {.at = {DESIGN_CENTER.x, 80}});
    addSprite(layout, "images/loading/loading_indicator.png", {.at = {DESIGN_CENTER.x, 44}})
        ->runAction(new cGuiRepeatForever(new cGuiLinearBy(1.0f, getPropertyRotation(), WHEEL_SPEED)));

    if (fade)
        for (cWidget* widget : {background, title, label})
            fadeIn(widget, 0.0f, FADE_TIME);
}

void cLoadingWindow::update(float dt)
{
    mUpdateCount++;
    if (mUpdateCount == TEAR_DOWN_UPDATE)
        beginTearDown();
    else if (mUpdateCount == BUILD_UPDATE)
        beginBuilding();
    else if (mUpdateCount > BUILD_UPDATE && !mFinished && !renderRoot().hasUnloadedResource())
        finish();
}

// The first update came after `COVER_TIME`; scheduling again with no interval makes the following
// ones come every frame.
void cLoadingWindow::beginTearDown()
{
    cEventQueue& queue = guiManager().mActionQueue;
    queue.unSchedule({this, &cLoadingWindow::update});
    queue.schedule({this, &cLoadingWindow::update}, this, 0.0f, false);
    mDeinitEvent.raiseNow();
}

void cLoadingWindow::beginBuilding()
{
    // Freed before the entering side builds, so that the resources of both sides need not be held
    // together.
    guiManager().releaseUnusedResources();
    renderRoot().mLoadBudget = LOAD_BUDGET;
    mInitEvent.raiseNow();
}

void cLoadingWindow::finish()
{
    // Updates go on until the window is removed, and this keeps them from finishing a second time.
    mFinished = true;
    FadeOutHier(this, FADE_OUT_DELAY, FADE_TIME, false, false);
    // The fade ends after 0.1 + 0.3 = 0.4 seconds, so removal at 0.5 doesn't cut it short.
    runAction(after(REMOVAL_DELAY, new cGuiRemove));
    renderRoot().mLoadBudget = NO_LOAD_BUDGET;
    setEventHandler({}, nullptr);
    mFinishedEvent.raiseNow();
}
