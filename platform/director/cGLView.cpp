/*
 * Turns the pointers that Java reports into numbered finger slots, and each touch it follows into
 * an event for the director. A touch that begins claims a slot, later reports find that slot by
 * their pointer while it is down, and lifting sends the last event before the slot is freed.
 */
#include "platform/director/cGLView.h"

#include "platform/director/cDirector.h"

cGLView& cGLView::get()
{
    static cGLView view;
    return view;
}

sInsets cGLView::getSafeAreaInsets() const
{
    // Rounded up, so that a part of a pixel still counts as covered: 0.03 of 1080 pixels is 32.4
    // and gives 33.
    return {std::ceil(mCutout.left * mFrameSize.width), std::ceil(mCutout.right * mFrameSize.width),
            std::ceil(mCutout.top * mFrameSize.height), std::ceil(mCutout.bottom * mFrameSize.height)};
}

void cGLView::touchBegan(int64_t pointer, float x, float y)
{
    // A pointer that is already down keeps its slot, and the second beginning gives no event.
    if (findFinger(pointer))
        return;
    const auto free =
        std::find_if(mFingers.begin(), mFingers.end(), [](const sFinger& finger) { return !finger.down; });
    if (free == mFingers.end())
        return;
    *free = {true, pointer};
    pushTouch(eShellEvent::TouchBegan, *free, x, y);
}

void cGLView::touchMoved(int64_t pointer, float x, float y)
{
    if (const sFinger* finger = findFinger(pointer))
        pushTouch(eShellEvent::TouchMoved, *finger, x, y);
}

void cGLView::touchEnded(int64_t pointer, float x, float y)
{
    liftFinger(eShellEvent::TouchEnded, pointer, x, y);
}

void cGLView::touchCancelled(int64_t pointer, float x, float y)
{
    liftFinger(eShellEvent::TouchCancelled, pointer, x, y);
}

cGLView::sFinger* cGLView::findFinger(int64_t pointer)
{
    for (sFinger& finger : mFingers)
        if (finger.down && finger.pointer == pointer)
            return &finger;
    return nullptr;
}

void cGLView::liftFinger(eShellEvent::Enum type, int64_t pointer, float x, float y)
{
    if (sFinger* finger = findFinger(pointer))
    {
        pushTouch(type, *finger, x, y);
        finger->down = false;
    }
}

void cGLView::pushTouch(eShellEvent::Enum type, const sFinger& finger, float x, float y)
{
    // The slot is the distance from the start of the array, so the finger must be an element of
    // mFingers and not a copy.
    const auto slot = uint32_t(&finger - mFingers.data());
    cDirector::get().pushEvent({.type = type, .code = slot, .x = x, .y = y});
}
