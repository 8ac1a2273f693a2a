#pragma once

#include "engine/gui/widgets/cImageWidget.h"

namespace Zelk
{

/// Stretches an image to the size of the widget. The image's quarters keep their shape in the corners, and what lies
/// between them repeats its middle lines.
///
/// Takes no input, nor do its children: a panel that carries buttons needs `setActive(true)`.
class cSprite9Patch : public cImageWidget
{
    CLASS_DECL2(cSprite9Patch, "cWidget")

public:
    cSprite9Patch() { setActive(false); }
    cSprite9Patch(const char* imageFile, const sGuiVec2& size);
    cSprite9Patch(cImage* image, const sGuiVec2& size);

    void draw(cGuiRenderer* renderer) override;

    /// For other widgets with a panel behind them.
    static void draw(cGuiRenderer* renderer, cImage* image, cGuiMaterial* material, const sGuiRectangle& rectangle,
                     const sGuiColor3f& color, float opacity);
};

} // namespace Zelk
