#pragma once

#include "platform/director/sShellEvent.h"

#include <array>
#include <cstdint>

struct sFrameSize
{
    float width, height; // pixels
};

/// Parts of the screen's edges that a camera or a rounded corner may hide.
struct sInsets
{
    float left = 0.0f, right = 0.0f, top = 0.0f, bottom = 0.0f;
};

/// The surface the game is drawn on, and the fingers on it. Created on first use. Main thread only.
class cGLView
{
public:
    static constexpr int MAX_TOUCHES = 5;

    static cGLView& get();

    sFrameSize getFrameSize() const { return mFrameSize; }
    void setFrameSize(float width, float height) { mFrameSize = {width, height}; }

    sInsets getSafeAreaInsets() const;                                // whole pixels
    void setCutout(const sInsets& fractions) { mCutout = fractions; } // of the frame's width and height

    // Each finger that Java reports holds the lowest free slot until it leaves; further fingers are not seen.
    // The director gets an event for every finger that is.
    void touchBegan(int64_t pointer, float x, float y);
    void touchMoved(int64_t pointer, float x, float y);
    void touchEnded(int64_t pointer, float x, float y);
    void touchCancelled(int64_t pointer, float x, float y);

private:
    struct sFinger
    {
        bool down = false;
        int64_t pointer = 0;
    };

    sFinger* findFinger(int64_t pointer);
    void liftFinger(eShellEvent::Enum type, int64_t pointer, float x, float y);
    void pushTouch(eShellEvent::Enum type, const sFinger& finger, float x, float y);

    sFrameSize mFrameSize{0.0f, 0.0f};
    sInsets mCutout;
    std::array<sFinger, MAX_TOUCHES> mFingers; // by slot
};
