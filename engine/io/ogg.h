#pragma once

#include "engine/io/bytes.h"

#include <array>
#include <cstdint>
#include <string>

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

struct sOggPage
{
    bool continues = false;    // the packet that the page before left open
    std::string_view segments; // a byte for each, its size; one below 255 ends a packet
    std::string_view content;
};

/// Moves past one page. False, and nothing moves, when it is cut off or damaged.
inline bool takeOggPage(std::string_view& file, sOggPage& page)
{
    std::string_view rest = file, header;
    if (!file.starts_with("OggS") || !takeBytes(rest, 27, header) ||
        !takeBytes(rest, uint8_t(header[26]), page.segments))
        return false;
    size_t size = 0;
    for (const char segment : page.segments)
        size += uint8_t(segment);
    if (!takeBytes(rest, size, page.content))
        return false;

    uint32_t checksum;
    std::memcpy(&checksum, &header[22], sizeof checksum);
    if (checksum != getOggChecksum(file.substr(0, file.size() - rest.size())))
        return false;
    page.continues = header[5] & 1;
    file = rest;
    return true;
}

/// The packet with which these pages begin. Empty when it has no end.
inline std::string getFirstOggPacket(std::string_view pages)
{
    std::string packet;
    for (sOggPage page; takeOggPage(pages, page) && !page.segments.empty() && page.continues != packet.empty();)
    {
        for (const uint8_t size : page.segments)
        {
            packet += page.content.substr(0, size);
            page.content.remove_prefix(size);
            if (size < 255)
                return packet;
        }
    }
    return "";
}

/// Whether the comment header of a Vorbis stream holds all the texts that it announces.
inline bool isWholeVorbisComment(std::string_view packet)
{
    std::string_view text;
    const auto takeText = [&] {
        uint32_t length;
        return takeValue(packet, length) && takeBytes(packet, length, text);
    };
    uint32_t count;
    if (!takeBytes(packet, 7, text) || !takeText() || !takeValue(packet, count)) // signature, vendor, count
        return false;
    while (count > 0 && takeText())
        count--;
    return count == 0;
}

/// An Ogg Vorbis file up to its first damaged page, and nothing of one whose comment header lies. Decoders get no more
/// than this: one wrong byte in a header can crash them.
inline std::string_view getWholeOggPages(std::string_view file)
{
    std::string_view rest = file;
    sOggPage page;
    if (!takeOggPage(rest, page) || !isWholeVorbisComment(getFirstOggPacket(rest)))
        return file.substr(0, 0);
    while (takeOggPage(rest, page))
        ;
    return file.substr(0, file.size() - rest.size());
}

} // namespace Zelk
