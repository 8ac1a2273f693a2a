/*
 * Decodes one UTF-8 character and steps past it. The lead byte tells how many bytes follow, and
 * each of them adds six bits: 0xC3 0xA9 gives 3 * 64 + 41 = 0xE9.
 */
#include "engine/gui/text/utf8.h"

const char* utf8Codepoint(const char* text, uint32_t& codepoint)
{
    // Even a terminating zero is stepped over, so callers must test for it first.
    const auto lead = uint8_t(*text++);
    codepoint = UINT32_MAX;
    if (lead < 0x80)
    {
        codepoint = lead;
        return text;
    }

    int continuations = 0;
    uint32_t value = 0;
    if ((lead & 0xe0) == 0xc0)
    {
        continuations = 1;
        value = lead & 0x1f;
    }
    else if ((lead & 0xf0) == 0xe0)
    {
        continuations = 2;
        value = lead & 0x0f;
    }
    else if (lead >= 0xf0 && lead <= 0xf4)
    {
        continuations = 3;
        value = lead & 0x07;
    }
    else
    {
        return text;
    }

    for (; continuations > 0; continuations--, text++)
    {
        if (!*text)
            return text;
        value = value << 6 | (uint8_t(*text) & 0x3f);
    }
    if (value < 0xd800 || value > 0xdfff) // halves of longer characters stand for nothing
        codepoint = value;
    return text;
}
