/*
 * Passes text and font on to mText and then fits the widget's content size to what mText measures,
 * so a new setter for either has to end with _updateContentSize as well.
 */
#include "engine/gui/text/cLabel.h"

namespace Zelk
{

void cLabel::registerClass()
{
    cClassInfo& info = addClass();
    info.property("LocalizedText", &cLabel::getLocalizedText, &cLabel::setLocalizedText);
    info.property("FontFilename", &cLabel::getFontFilename, &cLabel::setFontFilename).setGroup("Appearance");
}

cLabel::cLabel()
{
    setAnchorPoint({0.5f, 0.5f});
    setActive(false);
}

cLabel::cLabel(const cLocalizedString& text, const char* fontFile) : cLabel()
{
    mText.setFont(fontFile);
    setText(text);
}

cLabel::cLabel(const cLocalizedString& text, cFont* font) : cLabel()
{
    mText.setFont(font);
    setText(text);
}

// A plain nullptr would fit both the file name and the font pointer; this overload settles the
// ambiguity.
cLabel::cLabel(const cLocalizedString& text, std::nullptr_t) : cLabel(text, static_cast<cFont*>(nullptr)) {}

void cLabel::setTextIfChanged(const cLocalizedString& text)
{
    if (text.c_str() != mText.getText())
        setText(text);
}

void cLabel::setLocalizedText(const char* text)
{
    mText.setText(text);
    _updateContentSize();
}

void cLabel::setFont(cFont* font)
{
    mText.setFont(font);
    _updateContentSize();
}

void cLabel::setFont(const char* file)
{
    mText.setFont(file);
    _updateContentSize();
}

void cLabel::_updateContentSize()
{
    // Even sizes keep the centre anchor on whole pixels: a width of 101 becomes 100, half of which
    // is 50.
    setContentSize(roundDownToEven(mText.getSize()));
}

} // namespace Zelk
