/*
 * Computes scale and position of the layout from the window, its safe area and the size of the
 * canvas, then expresses the corners of the window and of the safe area in the layout's own units.
 * All of it happens in updateLayout(), which runs on construction, after a change of mode or base
 * size, and when the window changes its size.
 */
#include "engine/gui/widgets/cDockLayout.h"

#include "engine/gui/cGuiManager.h"

namespace Zelk
{

void cDockLayout::registerClass()
{
    cClassInfo& info = addClass();
    info.property("BaseVirtualSize", &cDockLayout::getBaseVirtualSize, &cDockLayout::setBaseVirtualSize);
    info.property("ModeInt", &cDockLayout::getModeInt, &cDockLayout::setModeInt);
}

cDockLayout::cDockLayout()
    : cDockLayout(eDockLayout::Unscaled, cSingleton<cGuiManager>::mSingleton->getWindowSize(), true)
{}

cDockLayout::cDockLayout(eDockLayout::Enum mode, const sGuiVec2& baseVirtualSize, bool useSafeArea)
    : mBaseVirtualSize(baseVirtualSize), mMode(mode), mUseSafeArea(useSafeArea)
{
    updateLayout();
    cSingleton<cGuiManager>::mSingleton->mWindowSizeEvent.addHandler({this, &cDockLayout::onWindowSizeChanged}, this);
}

void cDockLayout::updateLayout()
{
    const cGuiManager& gui = *cSingleton<cGuiManager>::mSingleton;
    const sGuiVec2 base = mBaseVirtualSize;
    const sGuiVec4 insets = mUseSafeArea ? gui.getSafeAreaInsets() : sGuiVec4();
    sGuiVec2 window = gui.getWindowSize();
    // The insets are used as x left, y right, z top and w bottom, with y pointing up.
    sGuiVec2 safeMin = {insets.x, insets.w};
    sGuiVec2 safeMax = {window.x - insets.y, window.y - insets.z};
    const sGuiVec2 safe = safeMax - safeMin;
    // Both sides of the base size are divisors, so the modes that fit need them to be other than
    // 0.
    const float fitWidth = safe.x / base.x;
    const float fitHeight = safe.y / base.y;
    // The smaller ratio keeps the whole canvas visible. A base of 1000x500 in a safe area of
    // 2000x1500 gives 2 and 3, so the scale is 2; FitCenter then shares out the 500 units left in
    // height, 250 below and 250 above.
    const float fit = std::min(fitWidth, fitHeight);

    const auto place = [this](float scale, float x, float y) {
        setScale(scale);
        setPosition({x, y});
    };
    setAnchorPoint({0.0f, 0.0f});
    switch (mMode)
    {
    case eDockLayout::Unscaled:
    case eDockLayout::Unscaled1: setScale(1.0f); break;
    case eDockLayout::CanvasOnly:
        setScale(1.0f);
        // The corners below are then derived from the canvas size instead of the window.
        window = safeMax = base;
        safeMin = {};
        break;
    case eDockLayout::FitHeight: place(fitHeight, safeMin.x, safeMin.y); break;
    case eDockLayout::FitWidth: place(fitWidth, safeMin.x, safeMin.y); break;
    case eDockLayout::FitCenterX: place(fit, safeMin.x + (safe.x - base.x * fit) / 2.0f, safeMin.y); break;
    case eDockLayout::FitCorner: place(fit, safeMin.x, safeMin.y); break;
    case eDockLayout::FitCenter:
        place(fit, safeMin.x + (safe.x - base.x * fit) / 2.0f, safeMin.y + (safe.y - base.y * fit) / 2.0f);
        break;
    case eDockLayout::FitWidthCenterY: // centred in the whole window, not in its safe area
        place(fitWidth, safeMin.x, safeMin.y + (window.y - base.y * fitWidth) / 2.0f);
        break;
    }

    // Must be fetched after scale and position are set, because the corners are converted with it.
    const sGuiTransform toLayout = getWorldToNodeTransform();
    mSafeMin = toLayout.transform(safeMin);
    mSafeMax = toLayout.transform(safeMax);
    mWindowMin = toLayout.transform({0.0f, 0.0f});
    mWindowMax = toLayout.transform(window);
    setContentSize(mSafeMax - mSafeMin);
}

void cDockLayout::setModeInt(int mode)
{
    // A number without a case keeps the last scale and position, but the corners are still
    // computed anew.
    mMode = mode;
    updateLayout();
}

void cDockLayout::setBaseVirtualSize(const sGuiVec2& size)
{
    mBaseVirtualSize = size;
    updateLayout();
}

} // namespace Zelk
