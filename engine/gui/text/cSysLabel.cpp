/*
 * Has the system draw a text into pixels, loads them into an image that belongs to this label, and
 * draws that image as one quad. A new text or font size makes the picture again at once, while
 * colour, opacity and shadow are applied only in draw. The image appears with the first picture
 * that has pixels and goes with an empty one or with the label.
 */
#include "engine/gui/text/cSysLabel.h"

#include "engine/gui/cGuiManager.h"
#include "platform/director/systemText.h"

namespace Zelk
{

namespace
{

constexpr char IMAGE_PREFIX[] = "SysLabelImage_";

} // namespace

void cSysLabel::registerClass()
{
    addClass();
}

cSysLabel::cSysLabel()
{
    setAnchorPoint({0.5f, 0.5f});
    setActive(false);
    setMaterial("premul.gmt"); // the system hands over premultiplied pixels
}

cSysLabel::cSysLabel(const char* text, unsigned fontSize) : cSysLabel()
{
    // Stored directly, so that the picture is made only once, by setFontSize.
    mText = text;
    setFontSize(int(fontSize));
}

cSysLabel::~cSysLabel()
{
    dropImage();
}

void cSysLabel::setText(const char* text)
{
    mText = text;
    _updateContent();
}

void cSysLabel::setFontSize(int size)
{
    mFontSize = size;
    _updateContent();
}

void cSysLabel::setDropShadowParams(float x, float y, float opacity)
{
    mShadowTransform = sGuiTransform::translation(x, y);
    mShadowOpacity = opacity;
}

void cSysLabel::_updateContent()
{
    const sSystemText picture = drawSystemText(mText.c_str(), mFontSize);
    if (picture.rgba.empty())
    {
        dropImage();
        return;
    }
    if (!mImage)
    {
        char name[64];
        // The label's address keeps the name apart from those of other living labels. The common
        // prefix lets dropImage find the image again.
        std::snprintf(name, sizeof name, "%s%p", IMAGE_PREFIX, static_cast<void*>(this));
        mImage = cSingleton<cGuiManager>::mSingleton->findOrAddImage(name);
    }
    mImage->unload();
    mImage->setBuffered(true); // there is no file to load it from after a graphics reset
    mImage->load(picture.rgba.data(), uint32_t(picture.rgba.size()), picture.width, picture.height,
                 eImageFormat::Rgba8);
    setContentSize(roundDownToEven({float(picture.width), float(picture.height)}));
}

void cSysLabel::dropImage()
{
    if (!mImage)
        return;
    // The label lets go of its own reference first, since the manager is asked to release only
    // what is unused. The manager itself may be gone by now.
    mImage.reset();
    if (cGuiManager* gui = cSingleton<cGuiManager>::mSingleton)
        gui->releaseUnusedResourcesWithPrefix(IMAGE_PREFIX);
}

void cSysLabel::draw(cGuiRenderer* renderer)
{
    if (!mImage)
        return;
    const sGuiRenderQuad quad = {0.0f, 0.0f, 0.0f, 0.0f, float(mImage->getWidth()), float(mImage->getHeight()),
                                 1.0f, 1.0f};
    // The shadow is the same picture in black, drawn first so that the text covers it. Its opacity
    // follows the label's: 0.5 on a label at 0.8 gives 0.4.
    if (mDropShadow)
    {
        renderer->pushTransform(eGuiTransform::Model);
        renderer->mulTransform(eGuiTransform::Model, mShadowTransform);
        renderer->draw(&quad, 1, mImage.get(), {0.0f, 0.0f, 0.0f}, mShadowOpacity * getOpacity(), _getMaterialToUse());
        renderer->popTransform(eGuiTransform::Model);
    }
    renderer->draw(&quad, 1, mImage.get(), getColor(), getOpacity(), _getMaterialToUse());
}

} // namespace Zelk
