#pragma once

#include "engine/gui/widgets/cAnimSprite.h"

/// A tile that one finger at a time drags around its parent.
class cDraggableSprite : public Zelk::cAnimSprite
{
public:
    /// A box of the size `extent` around the sprite's position is kept within `bounds`; both in the parent's units.
    cDraggableSprite(const char* imageFile, const Zelk::sGuiVec2& tileSize, const Zelk::sGuiVec2& extent,
                     const Zelk::sGuiRectangle& bounds);

    bool handleEvent(Zelk::sGuiEvent& event) override;
    bool isInside(const Zelk::sGuiVec2& point) const; // in the sprite's own space

private:
    static constexpr int NO_TOUCH = -1;

    void dragTo(const Zelk::sGuiVec2& point);

    Zelk::sGuiVec2 mExtent;
    Zelk::sGuiRectangle mBounds;
    int mTouchId = NO_TOUCH;
    Zelk::sGuiVec2 mLastTouchPoint; // in the parent's space
};
