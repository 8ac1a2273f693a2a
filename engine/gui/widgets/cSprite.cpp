#include "engine/gui/widgets/cSprite.h"

namespace Zelk
{

void cSprite::registerClass()
{
    cClassInfo& info = addClass();
    info.property("ImageFilename", &cSprite::getImageFilename, &cSprite::setImageFilename).addFlags(IMAGE_FILE_FLAG);
}

cSprite::cSprite(const char* imageFile) : cSprite()
{
    setImage(imageFile);
}

cSprite::cSprite(cImage* image) : cSprite()
{
    setImage(image);
}

void cSprite::onImageChanged()
{
    if (mImage)
        setContentSize(getImageSize());
}

void cSprite::draw(cGuiRenderer* renderer)
{
    if (!mImage)
        return;
    const sGuiVec2 size = getImageSize();
    const sGuiRenderQuad quad = {0.0f, 0.0f, 0.0f, 0.0f, size.x, size.y, 1.0f, 1.0f};
    renderer->draw(&quad, 1, mImage.get(), getColor(), getOpacity(), _getMaterialToUse());
}

} // namespace Zelk
