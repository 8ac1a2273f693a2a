/*
 * Keeps a text and its font, measures them, and turns them into quads at the first draw. A change
 * of text or font empties mQuads, which makes the next draw build them again. Colour, opacity and
 * material are read from the widget at each draw, so changing them costs no rebuilding.
 */
#include "engine/gui/text/cTextLine.h"

#include "engine/gui/cGuiManager.h"
#include "engine/gui/cWidget.h"
#include "engine/gui/text/cFont.h"

namespace Zelk
{

cTextLine::cTextLine() = default;
cTextLine::~cTextLine() = default;

void cTextLine::setText(const std::string& text)
{
    mText = text;
    mQuads.clear();
}

void cTextLine::setFont(cFont* font)
{
    mFont = font;
    mQuads.clear();
}

void cTextLine::setFont(const char* file)
{
    setFont(cSingleton<cGuiManager>::mSingleton->loadFont(file).get());
}

const char* cTextLine::getFontFilename() const
{
    return mFont ? mFont->getName().c_str() : "";
}

cFont* cTextLine::getFontToUse() const
{
    return mFont ? mFont.get() : cWidget::getGlobalFont();
}

sGuiVec2 cTextLine::getSize() const
{
    const cFont* font = getFontToUse();
    if (!font || mText.empty())
        return {};
    return {float(font->getWidth(mText.c_str(), uint32_t(mText.size()))), float(font->getHeight())};
}

void cTextLine::draw(cGuiRenderer* renderer, const cWidget& widget)
{
    const cFont* font = getFontToUse();
    if (!font || !font->getImage() || mText.empty())
        return;
    if (mQuads.empty())
    {
        // The size in bytes is enough room, because a character takes at least one byte.
        mQuads.resize(mText.size());
        font->processString(mText.c_str(), mQuads.data(), uint32_t(mQuads.size()));
    }
    renderer->draw(mQuads.data(), uint32_t(mQuads.size()), font->getImage(), widget.getColor(), widget.getOpacity(),
                   widget._getMaterialToUse());
}

} // namespace Zelk
