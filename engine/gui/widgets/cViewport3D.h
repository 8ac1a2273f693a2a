#pragma once

#include "engine/gui/cWidget.h"

namespace Zelk
{

class cRenderNodeCamera;

/// Brings the 3D scene to the screen: renders its camera when the GUI is drawn.
///
/// The camera alone decides which part of the window the scene fills; position and size of the widget mean nothing to
/// it. All 3D images lie under all other widgets.
class cViewport3D : public cWidget
{
    CLASS_DECL2(cViewport3D, "cWidget")

public:
    cViewport3D() { setAnchorPoint({0.5f, 0.5f}); }
    explicit cViewport3D(cRenderNodeCamera* camera); // must outlive the widget

    void draw(cGuiRenderer* renderer) override;

private:
    cRenderNodeCamera* mCamera = nullptr;
};

} // namespace Zelk
