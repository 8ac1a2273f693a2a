#pragma once

#include "engine/gui/cWidget.h"

namespace Zelk
{

/// Window onto a larger canvas, on which the children lie. A finger drags the canvas; let go, it coasts, or settles on
/// the nearest point of a grid.
///
/// Children get every touch, too. Once a touch has become a drag they see it end far away, so no button fires.
class cScrollArea : public cWidget
{
    CLASS_DECL2(cScrollArea, "cWidget")

public:
    static constexpr float scrollThreshold = 30.0f; // how far a finger moves before the canvas follows

    explicit cScrollArea(const sGuiVec2& size = {});

    void setVirtualContentSize(const sGuiVec2& size, bool setLimits);
    void calculateVirtualPositionMinMax(); // from the sizes of canvas and window
    void setVirtualPositionMinMax(const sGuiVec2& min, const sGuiVec2& max);

    // The point of the canvas in the bottom-left corner of the window.
    sGuiVec2 getVirtualPosition() const { return mVirtualPosition; }
    void setVirtualPosition(const sGuiVec2& position);  // and stays there
    void _setVirtualPosition(const sGuiVec2& position); // leaves the motion alone
    void setVirtualPositionAnimated(const sGuiVec2& position);
    /// Only a push towards the position, with `factor` times the way a second.
    void setVirtualPositionAnimated(const sGuiVec2& position, float factor);

    /// A spacing of 0 lets that axis coast. Speed: units a second on the way to a point of the grid.
    void setSnapGridOptions(const sGuiVec2& spacing, const sGuiVec2& offset, float speed);
    sGuiVec2 getNearestSnapPosition(const sGuiVec2& point) const;

    sGuiVec2 mVelocity; // of the virtual position, units a second
    bool mDragging = false;
    int mTrackedTouch = -1; // the finger that holds the canvas; -1: none

    void drawHier(cGuiRenderer* renderer) override;
    bool handleEventHier(sGuiEvent& event) override;
    bool handleEvent(sGuiEvent& event) override;

private:
    void update(float dt);
    void coast(float dt);
    void approach(float dt);
    void beginTouch(int finger, const sGuiVec2& point);
    void moveTouch(const sGuiVec2& point);
    void endTouch(sGuiEvent& event);
    sGuiVec2 clampToLimits(const sGuiVec2& position) const;
    sGuiVec2 getFramePoint(const sGuiEvent& event) const; // from the window's corner, whatever the canvas does
    bool isInFrame(const sGuiVec2& point) const;
    bool getScissor(sGuiRectanglei& scissor) const; // false: nothing of the window can be seen

    sGuiVec2 mTouchPosition; // in the window
    sGuiVec2 mTouchStart;
    sGuiVec2 mPreviousTouchPosition; // a frame ago

    sGuiVec2 mVirtualContentSize;
    sGuiVec2 mVirtualPosition;
    sGuiVec2 mVirtualPositionMin;
    sGuiVec2 mVirtualPositionMax;

    sGuiVec2 mSnapGrid;
    sGuiVec2 mSnapOffset;
    float mSnapSpeed = 100.0f;
    sGuiVec2 mTargetPosition;
    bool mApproaching = false; // the target
};

} // namespace Zelk
