#pragma once

#include "engine/gui/widgets/cImageWidget.h"

namespace Zelk
{

/// Shows a whole image at its size in pixels, which is also the size of the widget. Takes no input.
class cSprite : public cImageWidget
{
    CLASS_DECL2(cSprite, "cWidget")

public:
    cSprite() { setActive(false); }
    explicit cSprite(const char* imageFile);
    explicit cSprite(cImage* image);

    void draw(cGuiRenderer* renderer) override;

protected:
    void onImageChanged() override;
};

} // namespace Zelk
