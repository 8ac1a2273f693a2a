#pragma once

#include "engine/gui/cWidget.h"

namespace Zelk
{

/// How a layout fits its design canvas into the safe area of the window.
namespace eDockLayout
{
enum Enum
{
    Unscaled = 0, // stays where it is
    Unscaled1 = 1,
    CanvasOnly = 2, // stays where it is, and counts as the window itself
    FitHeight = 3,
    FitWidth = 4,
    FitCenterX = 5, // whole canvas, centred on the bottom edge
    FitCorner = 6,  // whole canvas, in the bottom-left corner
    FitCenter = 7,  // whole canvas, centred
    FitWidthCenterY = 8,
};
}

/// Maps a design canvas of fixed size onto the window, whatever that measures. Children are laid out in units of the
/// canvas; those that belong to an edge of the screen take their place from the corners below. Follows the window.
class cDockLayout : public cWidget
{
    CLASS_DECL2(cDockLayout, "cWidget")

public:
    cDockLayout();
    cDockLayout(eDockLayout::Enum mode, const sGuiVec2& baseVirtualSize, bool useSafeArea);

    void updateLayout();

    void setMode(eDockLayout::Enum mode) { setModeInt(mode); }
    void setModeInt(int mode);
    int getModeInt() const { return mMode; }
    void setBaseVirtualSize(const sGuiVec2& size);
    sGuiVec2 getBaseVirtualSize() const { return mBaseVirtualSize; }

    // Results, in the layout's own units. The safe area is the window without the display's cut-outs.
    sGuiVec2 mSafeMin;
    sGuiVec2 mSafeMax;
    sGuiVec2 mWindowMin;
    sGuiVec2 mWindowMax;

private:
    void onWindowSizeChanged() { updateLayout(); }

    sGuiVec2 mBaseVirtualSize;
    int mMode; // eDockLayout; other numbers leave scale and position alone
    bool mUseSafeArea;
};

} // namespace Zelk
