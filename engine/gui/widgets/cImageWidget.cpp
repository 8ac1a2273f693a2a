/*
 * Holds the image and notifies derived classes through onImageChanged() once the new one is in
 * place, whether it came as an object or as a file.
 */
#include "engine/gui/widgets/cImageWidget.h"

#include "engine/gui/cGuiManager.h"

namespace Zelk
{

void cImageWidget::setImage(cImage* image)
{
    mImage = image;
    onImageChanged();
}

void cImageWidget::setImage(const char* file)
{
    setImage(cSingleton<cGuiManager>::mSingleton->loadImage(file).get());
}

sGuiVec2 cImageWidget::getImageSize() const
{
    return mImage ? sGuiVec2{float(mImage->getWidth()), float(mImage->getHeight())} : sGuiVec2();
}

// Needs an image, since its size is the divisor. A part 32 wide at x 64 of a 128 wide image spans
// 0.5 to 0.75.
sGuiRenderQuad cImageWidget::makeQuad(const sGuiRectangle& part, const sGuiVec2& position) const
{
    const sGuiVec2 size = getImageSize();
    return {position.x,
            position.y,
            part.x / size.x,
            part.y / size.y,
            position.x + part.width,
            position.y + part.height,
            (part.x + part.width) / size.x,
            (part.y + part.height) / size.y};
}

} // namespace Zelk
