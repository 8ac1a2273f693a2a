#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Zelk
{
class cFont;
}

/// Writing into a picture in memory with a font of the GUI. Measures are pixels.

struct sLetteringLine
{
    std::string text;
    int width = 0; // without the spaces at its end
};

/// Breaks at line ends, between words, and within a word that is too long by itself. There is always one line.
std::vector<sLetteringLine> breakLines(const Zelk::cFont& font, const std::string& text, int maxWidth);

/// Four bytes a pixel with alpha last, the bottom row first.
struct sCanvas
{
    uint8_t* pixels;
    int width, height;
};

/// In the middle of the canvas. Letters that don't fit whole are left out, and all of a font that keeps no copy of its
/// page in memory.
void drawLettering(const Zelk::cFont& font, const std::string& text, const sCanvas& canvas);
