#pragma once

#include <cstdint>

namespace Zelk
{

/// A chunk's tag from its four letters, in the order in which a file shows them: `chunkTag("LVLH")`.
constexpr uint32_t chunkTag(const char (&letters)[5])
{
    uint32_t tag = 0;
    for (int i = 3; i >= 0; --i)
        tag = tag << 8 | static_cast<uint8_t>(letters[i]);
    return tag;
}

} // namespace Zelk
