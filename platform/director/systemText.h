#pragma once

#include <cstdint>
#include <vector>

/// A text as the system's own font shows it: white on nothing.
struct sSystemText
{
    int width = 0; // pixels; 0 when there is nothing to see, or no Java to ask
    int height = 0;
    std::vector<uint8_t> rgba; // premultiplied, the top row first
};

/// For texts with characters that the game's fonts lack. The size is the font's, in pixels.
sSystemText drawSystemText(const char* text, int size);
