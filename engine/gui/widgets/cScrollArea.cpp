/*
 * Scrolls a canvas of children behind a fixed frame. Touch events move the canvas directly while
 * update() measures the finger's speed; after the release update() lets the canvas coast, or
 * brings it to a point of the snap grid. All these movements pass through _setVirtualPosition(),
 * which applies the limits and shifts the anchor. The area handles an event before its children
 * do, so that it can spoil a release that ended a drag.
 */
#include "engine/gui/widgets/cScrollArea.h"

#include "engine/core/scalar.h"
#include "engine/gui/cGuiManager.h"
#include "engine/gui/drawing/cGuiRenderer.h"
#include "engine/gui/sGuiEvent.h"

namespace Zelk
{

namespace
{

constexpr float FAR_AWAY = -1000000.0f;

/// Friction: strong at speed, and enough at the end to come to a stop.
void slowDown(sGuiVec2& velocity, float dt)
{
    // Above a speed of 5 the first term wins: at 100 the amount is 200 per second, at 3 it is the
    // constant 10.
    velocity.dampen(std::max(2.0f * velocity.length(), 10.0f) * dt);
}

} // namespace

void cScrollArea::registerClass()
{
    addClass().property("VirtualPosition", &cScrollArea::getVirtualPosition, &cScrollArea::setVirtualPosition);
}

cScrollArea::cScrollArea(const sGuiVec2& size)
{
    setContentSize(size);
    cSingleton<cGuiManager>::mSingleton->mActionQueue.schedule({this, &cScrollArea::update}, this, 0.0f, false);
}

void cScrollArea::setVirtualContentSize(const sGuiVec2& size, bool setLimits)
{
    mVirtualContentSize = size;
    if (setLimits)
        calculateVirtualPositionMinMax();
}

void cScrollArea::calculateVirtualPositionMinMax()
{
    // A canvas of 1000 in a frame of 300 scrolls from 0 to 700.
    setVirtualPositionMinMax({}, mVirtualContentSize - getContentSize());
}

void cScrollArea::setVirtualPositionMinMax(const sGuiVec2& min, const sGuiVec2& max)
{
    mVirtualPositionMin = min;
    // A canvas smaller than its frame would give a maximum below the minimum, which std::clamp
    // does not allow. Raising it to the minimum makes that axis immovable. The current position is
    // not touched here; the new limits take effect with the next movement.
    mVirtualPositionMax = {std::max(min.x, max.x), std::max(min.y, max.y)};
}

sGuiVec2 cScrollArea::clampToLimits(const sGuiVec2& position) const
{
    return {std::clamp(position.x, mVirtualPositionMin.x, mVirtualPositionMax.x),
            std::clamp(position.y, mVirtualPositionMin.y, mVirtualPositionMax.y)};
}

void cScrollArea::setVirtualPosition(const sGuiVec2& position)
{
    _setVirtualPosition(position);
    // Ends coasting and approach, which would otherwise carry the canvas away from the new
    // position in the next update.
    mVelocity = {};
    mApproaching = false;
}

/// The anchor does the scrolling: it lies at the virtual position, and so do the children.
void cScrollArea::_setVirtualPosition(const sGuiVec2& position)
{
    mVirtualPosition = clampToLimits(position);
    const sGuiVec2 size = getContentSize();
    // The anchor is a fraction of the frame: position 150 in a width of 300 gives 0.5. An almost
    // empty frame divides by 1 instead.
    setAnchorPoint(
        {mVirtualPosition.x / (size.x < 0.1f ? 1.0f : size.x), mVirtualPosition.y / (size.y < 0.1f ? 1.0f : size.y)});
}

void cScrollArea::setVirtualPositionAnimated(const sGuiVec2& position)
{
    // The velocity gives the canvas a push, and the approach covers what is left at the snap
    // speed. The overload with a factor does not start an approach itself.
    setVirtualPositionAnimated(position, 2.0f);
    mApproaching = true;
}

void cScrollArea::setVirtualPositionAnimated(const sGuiVec2& position, float factor)
{
    mTargetPosition = position;
    mVelocity = (position - mVirtualPosition) * factor;
}

void cScrollArea::setSnapGridOptions(const sGuiVec2& spacing, const sGuiVec2& offset, float speed)
{
    mSnapGrid = spacing;
    mSnapOffset = offset;
    mSnapSpeed = speed;
}

sGuiVec2 cScrollArea::getNearestSnapPosition(const sGuiVec2& point) const
{
    const auto snap = [](float value, float spacing, float offset) {
        // Spacing 0 leaves the axis free. With spacing 100 and offset 20 the grid lies at -20, 80,
        // 180 and so on: 120 becomes 100 * floor(1.9) - 20 = 80.
        return spacing == 0.0f ? value : spacing * std::floor((value + offset) / spacing + 0.5f) - offset;
    };
    return {snap(point.x, mSnapGrid.x, mSnapOffset.x), snap(point.y, mSnapGrid.y, mSnapOffset.y)};
}

void cScrollArea::update(float dt)
{
    if (mTrackedTouch != -1)
    {
        // Smoothed, so that the last trembling of a finger does not decide where the canvas goes.
        mVelocity = mVelocity * 0.8f + (mPreviousTouchPosition - mTouchPosition) * (0.2f / std::max(dt, 0.001f));
        // Moved on here and not in moveTouch(), so that several moves between two updates add up
        // to one distance.
        mPreviousTouchPosition = mTouchPosition;
        return;
    }
    // With a snap grid the canvas does not coast freely; it moves once endTouch() or an animated
    // call has chosen a target.
    if (mSnapGrid == sGuiVec2() || mApproaching)
        coast(dt);
    if (mApproaching)
        approach(dt);
}

void cScrollArea::coast(float dt)
{
    slowDown(mVelocity, dt);
    _setVirtualPosition(mVirtualPosition + mVelocity * dt);
}

void cScrollArea::approach(float dt)
{
    // The target is stored as it was given and snapped here, so changed grid options apply to an
    // approach under way.
    const sGuiVec2 goal = getNearestSnapPosition(mTargetPosition);
    const float step = mSnapSpeed * dt;
    _setVirtualPosition({moveTowards(mVirtualPosition.x, goal.x, step), moveTowards(mVirtualPosition.y, goal.y, step)});
}

sGuiVec2 cScrollArea::getFramePoint(const sGuiEvent& event) const
{
    // Measured from the anchor, which stays at the corner of the frame however far the canvas is
    // scrolled. Otherwise the canvas moving under the finger would distort the distances of a
    // drag.
    return convertToNodeSpaceAR({event.x, event.y});
}

bool cScrollArea::isInFrame(const sGuiVec2& point) const
{
    return isInBox(point, {}, getContentSize());
}

bool cScrollArea::handleEvent(sGuiEvent& event)
{
    if (!event.isTouch())
        return false;
    const sGuiVec2 point = getFramePoint(event);
    if (event.kind == eGuiEvent::TouchBegan)
    {
        if (!isInFrame(point))
            return false;
        // A further finger that lands in the frame takes over; events of the earlier one are then
        // ignored.
        beginTouch(event.code, point);
        return true;
    }
    if (event.code != mTrackedTouch)
        return false;
    if (event.kind == eGuiEvent::TouchMoved)
        moveTouch(point);
    else
        endTouch(event);
    return true;
}

void cScrollArea::beginTouch(int finger, const sGuiVec2& point)
{
    mTrackedTouch = finger;
    mTouchPosition = mPreviousTouchPosition = mTouchStart = point;
    mVelocity = {};
    mDragging = false;
    mApproaching = false;
}

void cScrollArea::moveTouch(const sGuiVec2& point)
{
    const sGuiVec2 range = mVirtualPositionMax - mVirtualPositionMin;
    const sGuiVec2 way = point - mTouchStart;
    // Counts just the axes that have room to scroll, so a sideways swipe over a purely vertical
    // list remains a tap for the children.
    if ((std::abs(way.x) > scrollThreshold && range.x > 0.01f) ||
        (std::abs(way.y) > scrollThreshold && range.y > 0.01f))
        mDragging = true;
    if (mDragging)
        _setVirtualPosition(mVirtualPosition + mTouchPosition - point);
    // Also kept up to date before the drag begins, so the canvas starts with the latest step and
    // does not jump by the whole threshold.
    mTouchPosition = point;
}

void cScrollArea::endTouch(sGuiEvent& event)
{
    mTrackedTouch = -1;
    if (mDragging)
        event.x = event.y = FAR_AWAY; // the children get the event next
    // A touch stops an approach, perhaps between two grid points. Such a canvas has to be sent on
    // even if the finger did not drag it.
    const bool rests = !mDragging && getNearestSnapPosition(mVirtualPosition) == mVirtualPosition;
    mDragging = false;
    if (mSnapGrid == sGuiVec2() || rests)
        return;

    // Where the canvas would come to rest decides on the point of the grid.
    constexpr float STEP = 0.05f;
    mTargetPosition = mVirtualPosition;
    // Plays the coasting through in advance. The friction takes at least 10 * 0.05 = 0.5 per step,
    // which brings the loop to an end.
    for (sGuiVec2 velocity = mVelocity; velocity.length() > 0.1f;)
    {
        slowDown(velocity, STEP);
        mTargetPosition += velocity * STEP;
    }
    mTargetPosition = clampToLimits(mTargetPosition);
    mApproaching = true;
}

bool cScrollArea::handleEventHier(sGuiEvent& event)
{
    // Children outside the frame are clipped away and must not be pressed there. Moves and
    // releases still reach them, so that a press begun inside can be finished.
    const bool isHidden =
        mState & eWidgetState::ClipToFrame && event.kind == eGuiEvent::TouchBegan && !isInFrame(getFramePoint(event));
    // Has to precede the children, because endTouch() may change the event's position.
    const bool taken = handleEvent(event);
    if (isHidden)
        return false;
    size_t remaining = getChildCount();
    return offerToChildren(event, remaining, false) || taken;
}

void cScrollArea::drawHier(cGuiRenderer* renderer)
{
    mState &= ~eWidgetState::HappenedMask;
    const bool clips = mState & eWidgetState::ClipToFrame && getParent();
    sGuiRectanglei scissor;
    // The area needs a parent to clip, since getScissor() converts through it. An empty rectangle
    // means that nothing would be seen, so the children are skipped.
    if (!getVisible() || (clips && !getScissor(scissor)))
        return;
    if (clips)
        renderer->setScissor(&scissor);
    renderer->pushTransform(eGuiTransform::Model);
    transform(renderer);
    drawWithChildren(renderer);
    renderer->popTransform(eGuiTransform::Model);
    if (clips)
        renderer->setScissor(nullptr);
}

bool cScrollArea::getScissor(sGuiRectanglei& scissor) const
{
    // Taken in the parent's space, because the area's own space shifts as it scrolls.
    const sGuiVec2 a = getParent()->convertToWorldSpace(getPosition());
    const sGuiVec2 b = getParent()->convertToWorldSpace(getPosition() + getContentSize());
    scissor.x = int(std::min(a.x, b.x));
    scissor.y = int(std::min(a.y, b.y));
    // Both edges are cut to whole numbers before subtracting: 10.7 to 50.2 gives x 10 and width
    // 40.
    scissor.width = int(std::max(a.x, b.x)) - scissor.x;
    scissor.height = int(std::max(a.y, b.y)) - scissor.y;
    return scissor.width > 0 && scissor.height > 0;
}

} // namespace Zelk
