#include "engine/gui/widgets/cSprite9Patch.h"

namespace Zelk
{

void cSprite9Patch::registerClass()
{
    cClassInfo& info = addClass();
    info.property("ImageFilename", &cSprite9Patch::getImageFilename, &cSprite9Patch::setImageFilename)
        .addFlags(IMAGE_FILE_FLAG);
}

cSprite9Patch::cSprite9Patch(const char* imageFile, const sGuiVec2& size) : cSprite9Patch()
{
    setImage(imageFile);
    setContentSize(size);
}

cSprite9Patch::cSprite9Patch(cImage* image, const sGuiVec2& size) : cSprite9Patch()
{
    setImage(image);
    setContentSize(size);
}

void cSprite9Patch::draw(cGuiRenderer* renderer)
{
    const sGuiVec2 size = getContentSize();
    draw(renderer, mImage.get(), _getMaterialToUse(), {0.0f, 0.0f, size.x, size.y}, getColor(), getOpacity());
}

void cSprite9Patch::draw(cGuiRenderer* renderer, cImage* image, cGuiMaterial* material, const sGuiRectangle& rectangle,
                         const sGuiColor3f& color, float opacity)
{
    if (!image)
        return;
    // The four grid lines each way, and the texture coordinates of the three bands between them.
    const auto [left, bottom, width, height] = rectangle;
    const float cornerWidth = std::min(width, float(image->getWidth())) / 2.0f;
    const float cornerHeight = std::min(height, float(image->getHeight())) / 2.0f;
    const float x[4] = {left, left + cornerWidth, left + width - cornerWidth, left + width};
    const float y[4] = {bottom, bottom + cornerHeight, bottom + height - cornerHeight, bottom + height};
    constexpr float S[4] = {0.0f, 0.5f, 0.5f, 1.0f};
    constexpr float T[4] = {1.0f, 0.5f, 0.5f, 0.0f}; // image rows run downward

    sGuiRenderQuad quads[9];
    for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
            quads[row * 3 + column] = {x[column],     y[row],     S[column],     T[row + 1],
                                       x[column + 1], y[row + 1], S[column + 1], T[row]};
    renderer->draw(quads, std::size(quads), image, color, opacity, material);
}

} // namespace Zelk
