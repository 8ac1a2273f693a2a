#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>

/// Digest after RFC 1321. It guards saved data against damage, not against people.
class MD5
{
public:
    MD5& update(const void* data, size_t size);
    MD5& finalize(); // nothing can be added afterwards

    const std::array<uint8_t, 16>& digest() const { return mDigest; } // after finalize
    std::string hexdigest() const;                                    // 32 lower-case digits

private:
    void transform(const uint8_t block[64]);

    uint32_t mState[4] = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    uint64_t mLength = 0;     // bytes taken in so far
    uint8_t mBuffer[64] = {}; // the block that is not full yet
    std::array<uint8_t, 16> mDigest = {};
};
