#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string>

/// What the reader and the writer of package archives share. All integers are little-endian and lie unaligned:
///
///     header      sHeader
///     directory   u32 raw size, Brotli stream; the first words scrambled, the size included
///     data        the entries that the directory does not hold, in its order; the first words of each scrambled
///
/// The raw directory: i32 count, then for each entry i32 name length, name, u32 stored size, u8 flags and, for an
/// entry with `EntryInDirectory`, its bytes. Offsets follow from the sizes.
namespace Zelk::package
{

constexpr char MAGIC[4] = {'Z', 'P', 'A', 'K'};
constexpr uint32_t VERSION = 2;
constexpr uint32_t MASK = 0x5EC7A93B; // scrambles by XOR, so that the files don't show at a glance
constexpr uint32_t ALIGNMENT = 16;
constexpr const char* DIGEST_TEXT = "wreckhaven"; // what `pack` puts before the digested bytes

enum eFlag : uint32_t
{
    AlignedData = 2, // every entry's data begins at a multiple of `ALIGNMENT` in the file
};

enum eEntryFlag : uint8_t
{
    EntryInDirectory = 0x40, // neither scrambled nor compressed
    EntryCompressed = 0x80,  // u32 raw size, Brotli stream
};

struct sHeader
{
    char magic[4];
    uint32_t version;
    uint32_t reserved;
    uint8_t digest[16]; // MD5 of the publisher's text and everything that follows this field
    uint32_t flags;
    uint32_t directorySize; // as stored, scrambled
};
static_assert(sizeof(sHeader) == 36);
constexpr size_t DIGESTED_FROM = offsetof(sHeader, flags);

/// Scrambles or unscrambles a block: its first four whole words, or as many as it has.
inline void obfuscate(void* block, size_t size)
{
    char* bytes = static_cast<char*>(block);
    for (size_t i = 0; i < std::min<size_t>(4, size / 4); ++i)
    {
        uint32_t word;
        std::memcpy(&word, bytes + 4 * i, 4);
        word ^= MASK;
        std::memcpy(bytes + 4 * i, &word, 4);
    }
}

/// Bytes between `position` and the next aligned one.
constexpr uint32_t padding(uint64_t position)
{
    return static_cast<uint32_t>(-position % ALIGNMENT);
}

/// The name under which an entry is stored and found. Only the plain letters have a lower case here.
inline std::string entryName(std::string path)
{
    for (char& c : path)
        if (c >= 'A' && c <= 'Z')
            c = static_cast<char>(c - 'A' + 'a');
    return path;
}

} // namespace Zelk::package
