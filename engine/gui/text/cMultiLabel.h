#pragma once

#include "engine/gui/cWidget.h"
#include "engine/gui/drawing/cGuiRenderer.h"
#include "engine/gui/text/localization.h"

#include <string>
#include <vector>

namespace Zelk
{

namespace eMultiLabelAlign
{
enum Enum
{
    Left = 0,
    Center = 1,
    Right = 2,
};
}

/// Text that is broken into lines of a greatest width. Takes no input.
///
/// Colours stand in the text: "#FF8000" for what follows, "#BASE" or "{#C1}" for the widget's own again, "{#C2}" for
/// the second one. "##" and "{{" are the plain characters.
class cMultiLabel : public cWidget
{
    CLASS_DECL2(cMultiLabel, "cWidget")

public:
    cMultiLabel();
    cMultiLabel(const cLocalizedString& text, float maxWidth, const char* fontFile);
    cMultiLabel(const cLocalizedString& text, float maxWidth, cFont* font);
    cMultiLabel(const cLocalizedString& text, float maxWidth, std::nullptr_t = nullptr); // the font of all widgets

    void setText(const cLocalizedString& text) { setLocalizedText(text.c_str()); }
    void setTextIfChanged(const cLocalizedString& text);
    void setLocalizedText(const char* text); // as it is, without a look-up
    const char* getLocalizedText() const { return mText.c_str(); }
    void setFont(cFont* font);
    void setFont(const char* file);
    void setFontFilename(const char* file) { setFont(file); }
    const char* getFontFilename() const;

    void setMaxWidth(float width);
    float getMaxWidth() const { return mMaxWidth; }
    void setMaxWidthIsContentWidth(bool on); // the widget is that wide even when its lines are not
    bool getMaxWidthIsContentWidth() const { return mMaxWidthIsContentWidth; }
    void setMaxLineCount(unsigned count); // 0: no limit
    void setAlignment(eMultiLabelAlign::Enum alignment);
    void setSecondColor(const sGuiColor3f& color) { mSecondColor = color; }

    void draw(cGuiRenderer* renderer) override;

    int getLaidOutLength() const { return mLaidOutLength; } // bytes of the text on all lines
    int mVisibleChars = -1;                                 // only that many of them are drawn; -1: all

private:
    struct sLine
    {
        int length; // bytes
        float width;
    };
    struct sLook
    {
        sGuiColor3f color;
        sGuiColor3f secondColor;
        float opacity = 1.0f;
        bool operator==(const sLook&) const = default;
    };

    cFont* getFontToUse() const;
    void processText();
    void _updateContentSize();
    sLine breakLine(const cFont& font, const char* text) const;
    void buildVertices(const cFont& font);
    void buildLine(const cFont& font, int first, const sLine& line, float y);

    shared_ptr<cFont> mFont;
    std::string mText;
    float mMaxWidth = 100.0f;
    bool mMaxWidthIsContentWidth = false;
    unsigned mMaxLineCount = 0;
    eMultiLabelAlign::Enum mAlignment = eMultiLabelAlign::Left;
    sGuiColor3f mSecondColor;

    // Made from the above.
    std::string mShownText;        // without the colour codes
    std::vector<uint32_t> mColors; // of each byte
    sLook mColoredWith;            // what the colours were made for
    std::vector<sLine> mLines;
    int mLaidOutLength = 0;
    std::vector<sGuiVertex> mVertices; // four for each byte laid out; empty until the text is drawn
};

} // namespace Zelk
