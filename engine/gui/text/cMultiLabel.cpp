/*
 * Splits a text with colour codes into plain bytes and one colour for each byte, breaks it into
 * lines no wider than a maximum, and draws it from a cached vertex array. A new text goes through
 * processText and then _updateContentSize. A new font, width, line limit or alignment needs only
 * the second step, and a new colour only the first, which draw notices by itself. Each of these
 * empties mVertices, and the next draw fills it again. Colours, lines and vertices are all counted
 * in bytes of mShownText, so their indexes must stay in step.
 */
#include "engine/gui/text/cMultiLabel.h"

#include "engine/gui/cGuiManager.h"
#include "engine/gui/text/cFont.h"
#include "engine/gui/text/utf8.h"

namespace Zelk
{

namespace
{

// Red goes to the lowest byte and opacity to the highest: (1, 0.5, 0) at opacity 1 gives 255, 127,
// 0, 255, which is 0xff007fff.
uint32_t packColor(float r, float g, float b, float opacity)
{
    const auto pack = [](float value) { return uint32_t(std::clamp(value, 0.0f, 1.0f) * 255.0f); };
    return pack(r) | pack(g) << 8 | pack(b) << 16 | pack(opacity) << 24;
}

/// Reads "#FF8000"; false when it is something else.
bool readHexColor(std::string_view text, uint32_t& rgb)
{
    if (text.size() < 7 || text[0] != '#')
        return false;
    for (const char c : text.substr(1, 6))
        if (!std::isxdigit(uint8_t(c)))
            return false;
    // The six digits are copied because a view has no terminating zero; strtoul would read on into
    // hex digits that follow, as in "#FF8000AB".
    rgb = uint32_t(std::strtoul(std::string(text.substr(1, 6)).c_str(), nullptr, 16));
    return true;
}

int getCharacterLength(const char* text)
{
    uint32_t codepoint;
    return int(utf8Codepoint(text, codepoint) - text);
}

/// What a character adds to a line: its advance, and its kerning with the one before.
float getAdvance(const cFont& font, const char* previous, const char* character, int length)
{
    // For the first character of a line `previous` equals `character`, so `alone` is empty and the
    // result is the plain width.
    const std::string alone(previous, character);
    const std::string both(previous, character + length);
    return float(font.getWidth(both.c_str(), uint32_t(both.size())) -
                 font.getWidth(alone.c_str(), uint32_t(alone.size())));
}

} // namespace

void cMultiLabel::registerClass()
{
    cClassInfo& info = addClass();
    info.property("LocalizedText", &cMultiLabel::getLocalizedText, &cMultiLabel::setLocalizedText);
    info.property("MaxWidth", &cMultiLabel::getMaxWidth, &cMultiLabel::setMaxWidth);
    info.property("FontFilename", &cMultiLabel::getFontFilename, &cMultiLabel::setFontFilename).setGroup("Appearance");
    info.property("MaxWidthIsContentWidth", &cMultiLabel::getMaxWidthIsContentWidth,
                  &cMultiLabel::setMaxWidthIsContentWidth);
}

cMultiLabel::cMultiLabel()
{
    setAnchorPoint({0.5f, 0.5f});
    setActive(false);
}

cMultiLabel::cMultiLabel(const cLocalizedString& text, float maxWidth, const char* fontFile) : cMultiLabel()
{
    // The width and font are set before the text, so the lines are broken only once; without a
    // text setFont just sets an empty size.
    mMaxWidth = std::max(maxWidth, 0.0f);
    setFont(fontFile);
    setText(text);
}

cMultiLabel::cMultiLabel(const cLocalizedString& text, float maxWidth, cFont* font) : cMultiLabel()
{
    mMaxWidth = std::max(maxWidth, 0.0f);
    setFont(font);
    setText(text);
}

// A plain nullptr would fit the overloads for a file and for a font equally well. This one takes
// it and chooses the font.
cMultiLabel::cMultiLabel(const cLocalizedString& text, float maxWidth, std::nullptr_t)
    : cMultiLabel(text, maxWidth, static_cast<cFont*>(nullptr))
{}

void cMultiLabel::setTextIfChanged(const cLocalizedString& text)
{
    if (text.c_str() != mText)
        setText(text);
}

void cMultiLabel::setLocalizedText(const char* text)
{
    // The order matters, as _updateContentSize breaks mShownText, which processText makes.
    mText = text;
    processText();
    _updateContentSize();
}

void cMultiLabel::setFont(cFont* font)
{
    mFont = font;
    _updateContentSize();
}

void cMultiLabel::setFont(const char* file)
{
    setFont(cSingleton<cGuiManager>::mSingleton->loadFont(file).get());
}

const char* cMultiLabel::getFontFilename() const
{
    return mFont ? mFont->getName().c_str() : "";
}

cFont* cMultiLabel::getFontToUse() const
{
    return mFont ? mFont.get() : getGlobalFont();
}

void cMultiLabel::setMaxWidth(float width)
{
    // A width of 0 still shows the text, since breakLine puts at least one character on a line.
    mMaxWidth = std::max(width, 0.0f);
    _updateContentSize();
}

void cMultiLabel::setMaxWidthIsContentWidth(bool on)
{
    mMaxWidthIsContentWidth = on;
    _updateContentSize();
}

void cMultiLabel::setMaxLineCount(unsigned count)
{
    mMaxLineCount = count;
    _updateContentSize();
}

void cMultiLabel::setAlignment(eMultiLabelAlign::Enum alignment)
{
    // The alignment does not change the line breaks, but the call also empties mVertices, which
    // hold the old positions.
    mAlignment = alignment;
    _updateContentSize();
}

/// Takes the colour codes out of the text and gives every byte its colour.
void cMultiLabel::processText()
{
    // Remembered so that draw can tell when the colours are out of date.
    mColoredWith = {getColor(), mSecondColor, getOpacity()};
    mShownText.clear();
    mColors.clear();
    mVertices.clear();

    const auto [color, second, opacity] = mColoredWith;
    const uint32_t baseColor = packColor(color.r, color.g, color.b, opacity);
    const uint32_t secondColor = packColor(second.r, second.g, second.b, opacity);
    uint32_t current = baseColor;
    for (std::string_view rest = mText; !rest.empty();)
    {
        size_t codeLength = 0;
        uint32_t rgb = 0;
        // Tested before the codes, so that "##FF8000" is shown as "#FF8000": the first sign is
        // dropped, the second is copied below as a plain byte, and the digits after it no longer
        // look like a code.
        if (rest.starts_with("##") || rest.starts_with("{{"))
        {
            rest.remove_prefix(1); // the second one is shown
        }
        else if (rest.starts_with("#BASE") || rest.starts_with("{#C1}"))
        {
            codeLength = 5;
            current = baseColor;
        }
        else if (rest.starts_with("{#C2}"))
        {
            codeLength = 5;
            current = secondColor;
        }
        else if (readHexColor(rest, rgb))
        {
            codeLength = 7;
            // The code has red in its highest byte, the vertices have it in the lowest, so red and
            // blue change places. At full opacity FF8000 becomes 0xff0080ff.
            current = (rgb >> 16 & 0xff) | (rgb & 0xff00) | (rgb & 0xff) << 16 | (baseColor & 0xff000000);
        }
        if (codeLength == 0)
        {
            // Text and colours grow together, byte by byte. The codes are plain ASCII and cannot
            // begin inside a UTF-8 character of several bytes.
            mShownText += rest.front();
            mColors.push_back(current);
            codeLength = 1;
        }
        rest.remove_prefix(codeLength);
    }
}

/// Breaks the text into lines.
void cMultiLabel::_updateContentSize()
{
    mLines.clear();
    mLaidOutLength = 0;
    mVertices.clear();
    const cFont* font = getFontToUse();
    if (!font || mShownText.empty())
    {
        setContentSize({});
        return;
    }
    float width = 0.0f;
    // Every round takes at least one byte, so the loop ends. At the line limit the rest of the
    // text stays out of mLaidOutLength and is not drawn.
    while (size_t(mLaidOutLength) < mShownText.size() && (mMaxLineCount == 0 || mLines.size() < mMaxLineCount))
    {
        const sLine line = breakLine(*font, mShownText.c_str() + mLaidOutLength);
        mLines.push_back(line);
        mLaidOutLength += line.length;
        width = std::max(width, line.width);
    }
    const auto count = int(mLines.size());
    // Row spacing lies only between lines: three lines of height 20 with a spacing of 4 make 3 *
    // 20 + 2 * 4 = 68.
    const int height = count * font->getHeight() + (count - 1) * font->getRowSpacing();
    setContentSize(roundDownToEven({mMaxWidthIsContentWidth ? mMaxWidth : width, float(height)}));
}

/// The line that begins here: up to a line break, else as many words as fit, else as many characters, but at least one.
cMultiLabel::sLine cMultiLabel::breakLine(const cFont& font, const char* text) const
{
    // With characters 10 wide and a maximum of 40, "ab cd" reaches a pen of 50 at "d". The result
    // is then `beforeWord`, saved at "c": 3 bytes with the space, but a width of 20 without it.
    // The next line begins at "c".
    sLine line = {0, 0.0f};
    sLine beforeWord = {0, 0.0f}; // what remains when the current word does not fit
    float pen = 0.0f;             // the width with the spaces at the end
    bool spacePending = false;
    bool broken = false;
    const char* previous = text;
    while (text[line.length])
    {
        const char* character = text + line.length;
        if (broken && *character != '\r')
            break;
        const int length = getCharacterLength(character);
        pen += getAdvance(font, previous, character, length);
        previous = character;

        if (*character == '\n' || *character == '\r')
        {
            broken = true;
        }
        else if (*character == ' ')
        {
            spacePending = true;
        }
        else
        {
            if (spacePending)
                beforeWord = line;
            // Without an earlier word to go back to, the line ends between two characters. The
            // first character is accepted at any width, or the caller would never get on.
            if (pen > mMaxWidth && line.length > 0)
                return beforeWord.length > 0 ? beforeWord : line;
            spacePending = false;
            // Only visible characters move the width on, so spaces at the end and line breaks
            // count in the length but do not shift an aligned line.
            line.width = pen;
        }
        line.length += length;
    }
    return line;
}

void cMultiLabel::draw(cGuiRenderer* renderer)
{
    const cFont* font = getFontToUse();
    if (!font || !font->getImage() || mLaidOutLength == 0 || mVisibleChars == 0)
        return;
    // Colour and opacity can change without a call to this class. New colours leave mShownText as
    // it was, so the lines remain valid and only the vertices are built again.
    if (mColoredWith != sLook{getColor(), mSecondColor, getOpacity()})
        processText();
    if (mVertices.empty())
        buildVertices(*font);
    // The count is in bytes. The quad of a longer character sits at its first byte, so a cut
    // within the character still shows it whole.
    const int shown = mVisibleChars < 0 ? mLaidOutLength : std::min(mVisibleChars, mLaidOutLength);
    renderer->setMaterial(_getMaterialToUse());
    renderer->setLayerImage(0, font->getImage());
    renderer->setColor(1.0f, 1.0f, 1.0f, getOpacity());
    renderer->draw(eGuiPrimitive::Quads, mVertices.data(), uint32_t(shown) * 4, sGuiVertex::FORMAT);
}

void cMultiLabel::buildVertices(const cFont& font)
{
    mVertices.resize(size_t(mLaidOutLength) * 4);
    const int rowHeight = font.getHeight() + font.getRowSpacing();
    int first = 0;
    // y grows upwards and the last line stands at 0: three rows of height 24 begin at 48, 24 and
    // 0.
    int y = rowHeight * (int(mLines.size()) - 1);
    for (const sLine& line : mLines)
    {
        buildLine(font, first, line, float(y));
        first += line.length;
        y -= rowHeight;
    }
}

void cMultiLabel::buildLine(const cFont& font, int first, const sLine& line, float y)
{
    // Lines are aligned within the maximum width, in whole pixels. A line of 61 in 100 leaves 39,
    // so it starts at 39 on the right or at 19 in the centre.
    const float room = mMaxWidth - line.width;
    const float x = mAlignment == eMultiLabelAlign::Right    ? std::floor(room)
                    : mAlignment == eMultiLabelAlign::Center ? std::floor(room * 0.5f)
                                                             : 0.0f;
    // The font reads to the end of a text, so it gets the line alone.
    const std::string text = mShownText.substr(size_t(first), size_t(line.length));
    std::vector<sGuiRenderQuad> quads(text.size());
    font.processString(text.c_str(), quads.data(), uint32_t(quads.size()));

    // A character of several bytes has one quad; the rest of its bytes show nothing.
    const sGuiRenderQuad* quad = quads.data();
    // `at` counts bytes and `quad` counts characters: after a character of two bytes, the second
    // quad belongs to byte 2 and thus to vertices 8 to 11 of the line.
    for (int at = 0; at < line.length; at += getCharacterLength(text.c_str() + at), quad++)
    {
        const uint32_t color = mColors[size_t(first + at)];
        sGuiVertex* vertex = &mVertices[size_t(first + at) * 4];
        vertex[0] = {x + quad->x0, y + quad->y0, color, quad->s0, quad->t1};
        vertex[1] = {x + quad->x1, y + quad->y0, color, quad->s1, quad->t1};
        vertex[2] = {x + quad->x0, y + quad->y1, color, quad->s0, quad->t0};
        vertex[3] = {x + quad->x1, y + quad->y1, color, quad->s1, quad->t0};
    }
}

} // namespace Zelk
