/*
 * Measures ever longer prefixes of a text until one is wider than the given position or the text
 * ends.
 */
#include "engine/gui/text/cFont.h"

namespace Zelk
{

unsigned cFont::getStringIndexAt(const char* text, int x) const
{
    const auto length = unsigned(std::strlen(text));
    unsigned index = 0;
    while (index < length && getWidth(text, index) <= x)
        index++;
    return index;
}

} // namespace Zelk
