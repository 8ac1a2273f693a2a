#pragma once

#include "engine/io/bytes.h"

#include <array>
#include <cstdint>

namespace Zelk
{

/// The checksum of an Ogg page, in which the four bytes that hold it count as zero.
inline uint32_t getOggChecksum(std::string_view page)
{
    static constexpr auto TABLE = [] {
        std::array<uint32_t, 256> sums{};
        for (uint32_t byte = 0; byte < 256; byte++)
        {
            sums[byte] = byte << 24;
            for (int bit = 0; bit < 8; bit++)
                sums[byte] = sums[byte] << 1 ^ (sums[byte] >> 31 ? 0x04c11db7 : 0);
        }
        return sums;
    }();
    uint32_t sum = 0;
    for (size_t i = 0; i < page.size(); i++)
        sum = sum << 8 ^ TABLE[sum >> 24 ^ (i >= 22 && i < 26 ? 0 : uint8_t(page[i]))];
    return sum;
}

/// Moves past one page. False, and nothing moves, when it is cut off or damaged.
inline bool skipOggPage(std::string_view& file)
{
    std::string_view rest = file, header, segments, content;
    if (!file.starts_with("OggS") || !takeBytes(rest, 27, header) || !takeBytes(rest, uint8_t(header[26]), segments))
        return false;
    size_t size = 0;
    for (const char segment : segments)
        size += uint8_t(segment);
    if (!takeBytes(rest, size, content))
        return false;

    uint32_t checksum;
    std::memcpy(&checksum, &header[22], sizeof checksum);
    if (checksum != getOggChecksum(file.substr(0, file.size() - rest.size())))
        return false;
    file = rest;
    return true;
}

/// An Ogg file up to its first damaged page. Decoders get no more than this: one wrong byte in a header can crash them.
inline std::string_view getWholeOggPages(std::string_view file)
{
    std::string_view rest = file;
    while (skipOggPage(rest))
        ;
    return file.substr(0, file.size() - rest.size());
}

} // namespace Zelk
