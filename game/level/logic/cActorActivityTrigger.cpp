#include "game/level/logic/cActorActivityTrigger.h"

#include "engine/frame/cGameEngine.h"
#include "engine/render/cRenderNodeCamera.h"
#include "game/app/widgets/actions.h"
#include "game/app/widgets/layout.h"
#include "game/audio/sounds.h"
#include "game/level/logic/surroundings.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr const char* MARKER_FILES[] = {
    "models/gameobjects/cross_searching.h3d",
    "models/gameobjects/cross_activate.h3d",
    "models/gameobjects/cross_reload.h3d",
};
static constexpr float LABEL_DIMMED = 0.75f; // opacity
static constexpr float LABEL_BOUNCE = 1.2f;  // scale

static int toPercent(float share)
{
    return int(share * 100.0f);
}

static cEventQueue& mainQueue()
{
    return cSingleton<cGameEngine>::mSingleton->mMainQueue;
}

void cActorActivityTrigger::registerClass()
{
    using T = cActorActivityTrigger;
    cClassInfo& info = addClass();
    info.property("StayTimerEventDelay", &T::getStayTimerEventDelay, &T::setStayTimerEventDelay);
    info.property("ProgressEventPercent", &T::getProgressEventPercent, &T::setProgressEventPercent);
    info.property("ActivityName", &T::getActivityName, &T::setActivityName);
    info.property("GroundMarkHeightOffset", &T::getGroundMarkHeightOffset, &T::setGroundMarkHeightOffset)
        .setGroup("Marker");
    info.property("MarkType", &T::getMarkType, &T::setMarkType)
        .setGroup("Marker")
        .editorEnum({{"Search", eMarkType::Search}, {"Activate", eMarkType::Activate}, {"Reload", eMarkType::Reload}});
    info.event("StayTimerFinished", &T::mStayTimerFinishedEvent);
    info.event("Progress", &T::mProgressEvent);
}

cActorActivityTrigger::cActorActivityTrigger() = default;
cActorActivityTrigger::~cActorActivityTrigger() = default;

void cActorActivityTrigger::create(cGameWorld* world)
{
    cActorTrigger::create(world);
    if (size_t(mMarkType) < std::size(MARKER_FILES))
        mMarker.emplace(*world, MARKER_FILES[mMarkType]);
    placeMarker();

    // That queue runs after the camera has moved. From `update` the label would trail a frame behind.
    mainQueue().schedule({this, &cActorActivityTrigger::updateActivityUIPos}, this, 0.0f, /*once*/ false);
}

void cActorActivityTrigger::destroy()
{
    cActorTrigger::destroy();
    mMarker.reset();
    if (mLabel)
        mLabel->removeFromParent();
    mLabel.reset();
    mainQueue().unSchedule(cEventQueue::tCall(this, &cActorActivityTrigger::updateActivityUIPos));
}

void cActorActivityTrigger::update(float dt)
{
    if (mMarker)
        mMarker->show(getActive());
    if (mLabel && !getActive())
        mLabel->setVisible(false);
    if (getActive() && !mWorld->mEditMode)
    {
        const bool playing = isInRunningGame(*this);
        if (mWasInside && !(playing && mInside))
            hideActivityUI(/*animated*/ false);
        if (!playing)
            return;
        if (mInside && mStayTimer > 0.0f)
            work(dt);
    }
    blink(dt);
    cActorTrigger::update(dt);
}

void cActorActivityTrigger::setPosition(const vec3& position)
{
    cActorTrigger::setPosition(position);
    placeMarker();
}

void cActorActivityTrigger::activate(const std::string& text)
{
    mStayTimer = mStayTime;
    setActive(true);
}

void cActorActivityTrigger::deactivate(const std::string& text)
{
    mStayTimer = 0.0f;
    setActive(false);
}

void cActorActivityTrigger::setGroundMarkHeightOffset(float offset)
{
    mGroundMarkHeightOffset = offset;
    placeMarker();
}

// --- the activity ---------------------------------------------------------------------------------------------------

void cActorActivityTrigger::work(float dt)
{
    const int percentBefore = toPercent(getProgress());
    mStayTimer -= dt;
    if (percentBefore < mProgressEventPercent && mProgressEventPercent <= toPercent(getProgress()))
        mProgressEvent.raise(mWorld);

    showActivityUI(mActivityName, getProgress());
    if (mStayTimer <= 0.0f)
        finish();
}

void cActorActivityTrigger::finish()
{
    hideActivityUI(/*animated*/ true);
    mStayTimerFinishedEvent.raise(mWorld);
    playSound("sounds/activity.wav");

    if (mRemoveAfterFinish)
    {
        mMarker.reset();
        removeFromWorld();
    }
    else
        mStayTimer = mStayTime;
}

// --- the cross ------------------------------------------------------------------------------------------------------

void cActorActivityTrigger::placeMarker()
{
    if (mMarker)
        mMarker->place(mPosition, mGroundMarkHeightOffset);
}

void cActorActivityTrigger::blink(float dt)
{
    constexpr float HALF = 0.5f; // of a second, and of the texture

    mBlinkTime = std::fmod(mBlinkTime + dt, 1.0f);
    if (mMarker)
        mMarker->setLocalTime(mBlinkTime < HALF ? 0.0f : HALF);
}

// --- the label ------------------------------------------------------------------------------------------------------

void cActorActivityTrigger::showActivityUI(const std::string& name, float progress)
{
    const cGameWorldZoduzoruzi* world = getGameplayWorld(*this);
    if (!world || !world->getHudRoot())
        return;
    if (!mLabel)
        mLabel = addWidget(world->getHudRoot(), new cLabel(NO_TEXT), {.z = 1});

    mLabel->setOpacity(1.0f);
    mLabel->setVisible(placeLabel());
    mLabel->setTextIfChanged(formatText("%s %d%%", name.c_str(), toPercent(saturate(progress))));
}

void cActorActivityTrigger::hideActivityUI(bool animated)
{
    if (!mLabel)
        return;
    if (!animated)
        mLabel->setOpacity(LABEL_DIMMED);
    else if (!mRemoveAfterFinish)
        mLabel->runAction(
            new cGuiSequence({AnimateBounceScale(LABEL_BOUNCE), new cGuiSet(cWidget::getPropertyVisible(), false)}));
    else
    {
        mLabel->runAction(new cGuiSequence({AnimateBounceScale(LABEL_BOUNCE), new cGuiRemove}));
        mLabel.reset(); // it outlives the trigger
    }
}

void cActorActivityTrigger::updateActivityUIPos(float dt)
{
    if (mLabel)
        placeLabel();
}

bool cActorActivityTrigger::placeLabel()
{
    const cGameWorldZoduzoruzi& world = *getGameplayWorld(*this);
    sGuiVec2 point;
    if (!world.mView.getCamera().project(mPosition, point.x, point.y))
        return false;
    mLabel->setPosition(world.getHudRoot()->convertToNodeSpace(point * guiManager().getWindowSize()));
    return true;
}
