/*
 * Draws text into an RGBA picture in memory by copying glyphs from the font's page image.
 * `drawLettering` has `breakLines` split the text to the canvas's width less the margins, then
 * centres the block and each line in it. The font turns a line into quads, and `drawGlyph` cuts
 * each quad out of the page and blends it onto the canvas pixel by pixel. Layout counts rows from
 * the top while the canvas stores the bottom row first, so rows are flipped on writing.
 */
#include "game/level/logic/lettering.h"

#include "engine/gui/drawing/cGuiRenderer.h"
#include "engine/gui/drawing/cImage.h"
#include "engine/gui/text/cFont.h"
#include "engine/gui/text/utf8.h"

#include <cstring>
#include <optional>

using namespace Zelk;

static constexpr int MARGINS = 10; // pixels, left and right together
static constexpr int CHANNELS = 4, ALPHA = 3;

/// Moves `text` on to the start of the next line.
static sLetteringLine takeLine(const cFont& font, const char*& text, int maxWidth)
{
    sLetteringLine line;
    // The line up to its last run of spaces, to fall back on when the word after them doesn't fit.
    std::optional<sLetteringLine> wholeWords;
    const char* next = text;
    while (*next && *next != '\n' && *next != '\r')
    {
        if (*next == ' ')
        {
            // Spaces are taken without measuring, so those at a line's end may hang over the edge.
            // A letter after them measures them along.
            line.text += *next++;
            continue;
        }
        if (line.text.ends_with(' '))
            wholeWords = line;

        uint32_t letter;
        next = utf8Codepoint(next, letter);
        const std::string longer(text, next);
        const int width = font.getWidth(longer.c_str(), uint32_t(longer.size()));
        // The first letter is taken even if it is too wide, so that each call moves on and
        // `breakLines` comes to an end. With room for "one t", the text "one two" fails at the
        // "w", falls back to "one " and leaves "two" for the next call.
        if (width > maxWidth && !line.text.empty())
        {
            line = wholeWords.value_or(line);
            text += line.text.size();
            return line;
        }
        line = {longer, width};
    }

    // At the end of the text it stays on the closing zero, which ends the loop in `breakLines`.
    text = *next ? next + 1 : next;
    text += std::strspn(text, "\r");
    return line;
}

std::vector<sLetteringLine> breakLines(const cFont& font, const std::string& text, int maxWidth)
{
    std::vector<sLetteringLine> lines;
    const char* rest = text.c_str();
    // Empty text still gives one empty line, but a line end that closes the text adds none.
    do
        lines.push_back(takeLine(font, rest, maxWidth));
    while (*rest);
    return lines;
}

static void blendPixel(const uint8_t* source, uint8_t* destination)
{
    const int alpha = source[ALPHA];
    if (alpha == 0)
        return;
    // Dividing by 256 instead of 255 darkens slightly: an opaque 255 arrives as 254.
    for (int i = 0; i < CHANNELS; i++)
        destination[i] = uint8_t((alpha * source[i] + (255 - alpha) * destination[i]) / 256);
}

/// With its top left corner at that column, and that row from the canvas's top.
static void drawGlyph(const cImage& page, const sGuiRenderQuad& glyph, int left, int top, const sCanvas& canvas)
{
    const int width = int(glyph.x1 - glyph.x0), height = int(glyph.y1 - glyph.y0);
    const int pageLeft = int(std::lround(glyph.s0 * float(page.getWidth())));
    const int pageTop = int(std::lround(glyph.t0 * float(page.getHeight())));
    // This check keeps the reading inside the page, the next one the writing inside the canvas. A
    // glyph that fails is dropped whole, not cropped.
    if (pageLeft < 0 || pageTop < 0 || pageLeft + width > page.getWidth() || pageTop + height > page.getHeight())
        return;
    if (left < 0 || top < 0 || left + width >= canvas.width || top + height >= canvas.height)
        return;

    for (int y = 0; y < height; y++)
    {
        const uint8_t* source = page.getBuffer() + ((pageTop + y) * page.getWidth() + pageLeft) * CHANNELS;
        // On a canvas 64 rows high, the first row of a glyph at top 10 goes to row 64 - 1 - 10 =
        // 53 in memory.
        uint8_t* destination = canvas.pixels + ((canvas.height - 1 - top - y) * canvas.width + left) * CHANNELS;
        for (int x = 0; x < width; x++)
            blendPixel(source + x * CHANNELS, destination + x * CHANNELS);
    }
}

void drawLettering(const cFont& font, const std::string& text, const sCanvas& canvas)
{
    const cImage* page = font.getImage();
    // `blendPixel` reads four bytes a pixel, so a page in another format can't be used.
    if (!page || !page->getBuffer() || page->getFormat() != eImageFormat::Rgba8)
        return;

    const std::vector<sLetteringLine> lines = breakLines(font, text, canvas.width - MARGINS);
    const int lineHeight = font.getHeight() + font.getRowSpacing();
    // Negative when the lines are higher than the canvas; `drawGlyph` then leaves out what sticks
    // out.
    int lineTop = (canvas.height - lineHeight * int(lines.size())) / 2;

    for (const sLetteringLine& line : lines)
    {
        std::vector<sGuiRenderQuad> glyphs(line.text.size());
        font.processString(line.text.c_str(), glyphs.data(), uint32_t(glyphs.size()));
        const int lineLeft = (canvas.width - line.width) / 2;
        // The quad's y grows upwards and y1 is its upper edge, so the font's height less y1 is the
        // glyph's distance from the top of the line.
        for (const sGuiRenderQuad& glyph : glyphs)
            drawGlyph(*page, glyph, lineLeft + int(glyph.x0), lineTop + font.getHeight() - int(glyph.y1), canvas);
        lineTop += lineHeight;
    }
}
