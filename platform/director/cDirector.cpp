#include "platform/director/cDirector.h"

#include "engine/core/cTimer.h"
#include "platform/director/javaClasses.h"
#include "platform/jni/JniBridge.h"

using Zelk::cTimer;

static constexpr double BACKGROUND_INTERVAL = 0.25; // seconds
static constexpr double LONGEST_FRAME = 0.2;        // seconds; after a longer one the game runs late, not in leaps

static cJavaStatic gSetAnimationInterval(JAVA_RENDERER, "setAnimationInterval", "(D)V");

static uint64_t now()
{
    const cTimer* timer = cSingleton<cTimer>::mSingleton;
    return timer ? timer->getPC() : 0;
}

cDirector& cDirector::get()
{
    static auto* director = new cDirector; // lives as long as the process: others may still ask at its end
    return *director;
}

void cDirector::pushText(const std::string& utf8)
{
    for (size_t start = 0; start < utf8.size(); start += sShellEvent::MAX_TEXT)
    {
        sShellEvent event{.type = eShellEvent::Text};
        event.value = int32_t(utf8.copy(event.text, sShellEvent::MAX_TEXT, start));
        pushEvent(event);
    }
}

bool cDirector::popEvent(sShellEvent& event)
{
    if (mEvents.empty())
        return false;
    event = mEvents.front();
    mEvents.pop_front();
    return true;
}

void cDirector::pause()
{
    if (mPaused)
        return;
    mPauseEvent.raiseNow();
    mIntervalBeforePause = mInterval;
    setAnimationInterval(BACKGROUND_INTERVAL);
    mPaused = true;
}

void cDirector::resume()
{
    if (!mPaused)
        return;
    mResumeEvent.raiseNow();
    setAnimationInterval(mIntervalBeforePause);
    mOlderTime = mPreviousTime = 0.0f; // the slow frames of the background don't stretch the next ones
    mPaused = false;
}

void cDirector::setAnimationInterval(double seconds)
{
    mInterval = seconds;
    mLastFrame = now(); // the next frame's time begins here
    gSetAnimationInterval.callVoid(seconds);
}

void cDirector::setSteadyFrameTime(float seconds)
{
    mSteadyFrameTime = seconds;
    if (seconds > 0.0f)
        cTimer::advanceClock(0.0);
    else
        cTimer::releaseClock();
}

float cDirector::measureFrame()
{
    const uint64_t start = now();
    float time = mSteadyFrameTime;
    if (time == 0.0f && start > mLastFrame) // the clock may have been set back
        time = float(std::min(cTimer::getPCDifference(mLastFrame, start), LONGEST_FRAME));
    if (std::exchange(mNextFrameTimeZero, false))
        time = 0.0f;
    mLastFrame = start;

    if (mSmoothing)
    {
        const float mean = (mOlderTime + mPreviousTime + time) * 0.33333f;
        mOlderTime = mPreviousTime;
        mPreviousTime = time;
        time = mean;
    }
    if (mSteadyFrameTime > 0.0f)
        cTimer::advanceClock(time);
    if (cTimer* timer = cSingleton<cTimer>::mSingleton)
        timer->mFrameTime = time;
    return time;
}
