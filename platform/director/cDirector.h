#pragma once

#include "engine/core/cEvent.h"
#include "platform/director/sShellEvent.h"

#include <cstdint>
#include <deque>
#include <string>

/// Paces the game: measures every frame, tells Java how often to draw, and keeps the player's input until the
/// application asks for it. Created on first use. Main thread only.
class cDirector
{
public:
    static cDirector& get();

    void pushEvent(const sShellEvent& event) { mEvents.push_back(event); }
    void pushText(const std::string& utf8); // in as many events as it needs
    bool popEvent(sShellEvent& event);      // the oldest; false when there is none

    /// In the background only a few frames a second are drawn.
    void pause();
    void resume();

    void setAnimationInterval(double seconds);

    /// With smoothing a frame's time is the mean of the last three, which hides the display's jitter.
    void setDeltaTimeSmoothing(bool smooth) { mSmoothing = smooth; }

    /// The next frame takes no time, however long it was in the making.
    void setNextFrameTimeZero() { mNextFrameTimeZero = true; }

    /// From now on every frame takes this many seconds, and only frames move the clock. 0 measures them again.
    void setSteadyFrameTime(float seconds);

    /// Begins a frame and returns its time in seconds.
    float measureFrame();

    Zelk::cEvent<> mPauseEvent;
    Zelk::cEvent<> mResumeEvent;

private:
    std::deque<sShellEvent> mEvents; // oldest first
    double mInterval = 1.0 / 60.0;   // seconds from frame to frame
    double mIntervalBeforePause = mInterval;
    bool mPaused = false;

    uint64_t mLastFrame = 0;                       // performance counter
    float mPreviousTime = 0.0f, mOlderTime = 0.0f; // seconds, unsmoothed
    bool mSmoothing = false;
    bool mNextFrameTimeZero = false;
    float mSteadyFrameTime = 0.0f; // seconds; 0 when frames are measured
};
