#include "game/app/widgets/cDraggableSprite.h"

#include "engine/gui/sGuiEvent.h"

using namespace Zelk;

/// One axis. What is too large for the range touches one of its ends.
static float keepWithin(float middle, float extent, float start, float length)
{
    const float lowest = start + extent / 2.0f, highest = start + length - extent / 2.0f;
    return middle < lowest ? lowest : std::min(middle, highest);
}

cDraggableSprite::cDraggableSprite(const char* imageFile, const sGuiVec2& tileSize, const sGuiVec2& extent,
                                   const sGuiRectangle& bounds)
    : cAnimSprite(imageFile, tileSize), mExtent(extent), mBounds(bounds)
{
    setActive(true);
}

bool cDraggableSprite::handleEvent(sGuiEvent& event)
{
    if (!event.isTouch())
        return false;
    const sGuiVec2 point = {event.x, event.y};
    if (event.kind == eGuiEvent::TouchBegan)
    {
        if (mTouchId != NO_TOUCH || !isInside(convertToNodeSpace(point)))
            return false;
        mTouchId = event.code;
        mLastTouchPoint = getParent()->convertToNodeSpace(point);
        return true;
    }

    if (event.code != mTouchId)
        return false;
    if (event.kind == eGuiEvent::TouchMoved)
        dragTo(getParent()->convertToNodeSpace(point));
    else
        mTouchId = NO_TOUCH;
    return true;
}

bool cDraggableSprite::isInside(const sGuiVec2& point) const
{
    return isInBox(point, {}, getContentSize());
}

void cDraggableSprite::dragTo(const sGuiVec2& point)
{
    const sGuiVec2 wanted = getPosition() + point - mLastTouchPoint;
    setPosition({keepWithin(wanted.x, mExtent.x, mBounds.x, mBounds.width),
                 keepWithin(wanted.y, mExtent.y, mBounds.y, mBounds.height)});
    mLastTouchPoint = point;
}
