#pragma once

#include "engine/gui/cWidget.h"
#include "engine/gui/text/cTextLine.h"
#include "engine/gui/text/localization.h"

namespace Zelk
{

/// One line of text, as large as the text. Takes no input.
class cLabel : public cWidget
{
    CLASS_DECL2(cLabel, "cWidget")

public:
    cLabel();
    cLabel(const cLocalizedString& text, const char* fontFile);
    cLabel(const cLocalizedString& text, cFont* font);
    cLabel(const cLocalizedString& text, std::nullptr_t = nullptr); // the font of all widgets

    void setText(const cLocalizedString& text) { setLocalizedText(text.c_str()); }
    void setTextIfChanged(const cLocalizedString& text); // spares the measuring
    void setLocalizedText(const char* text);             // as it is, without a look-up
    const char* getLocalizedText() const { return mText.getText().c_str(); }
    void setFont(cFont* font);
    void setFont(const char* file);
    void setFontFilename(const char* file) { setFont(file); }
    const char* getFontFilename() const { return mText.getFontFilename(); }

    void draw(cGuiRenderer* renderer) override { mText.draw(renderer, *this); }

private:
    void _updateContentSize();

    cTextLine mText;
};

} // namespace Zelk
