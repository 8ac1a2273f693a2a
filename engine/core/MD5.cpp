/*
 * Computes an MD5 digest from data that arrives in pieces of any size. `update` collects bytes
 * into 64-byte blocks, `transform` mixes each full block into the four state words, and `finalize`
 * sends padding and length through the same path before it writes the digest. Until then the
 * digest is all zeros.
 */
#include "engine/core/MD5.h"

#include <algorithm>
#include <bit>
#include <cstring>

// What each round adds: the integer part of 2^32 * abs(sin(i + 1)).
static constexpr uint32_t SINES[64] = {
    0xd76aa478, 0xe8c7b756, 0x242070db, 0xc1bdceee, 0xf57c0faf, 0x4787c62a, 0xa8304613, 0xfd469501,
    0x698098d8, 0x8b44f7af, 0xffff5bb1, 0x895cd7be, 0x6b901122, 0xfd987193, 0xa679438e, 0x49b40821,
    0xf61e2562, 0xc040b340, 0x265e5a51, 0xe9b6c7aa, 0xd62f105d, 0x02441453, 0xd8a1e681, 0xe7d3fbc8,
    0x21e1cde6, 0xc33707d6, 0xf4d50d87, 0x455a14ed, 0xa9e3e905, 0xfcefa3f8, 0x676f02d9, 0x8d2a4c8a,
    0xfffa3942, 0x8771f681, 0x6d9d6122, 0xfde5380c, 0xa4beea44, 0x4bdecfa9, 0xf6bb4b60, 0xbebfbc70,
    0x289b7ec6, 0xeaa127fa, 0xd4ef3085, 0x04881d05, 0xd9d4d039, 0xe6db99e5, 0x1fa27cf8, 0xc4ac5665,
    0xf4292244, 0x432aff97, 0xab9423a7, 0xfc93a039, 0x655b59c3, 0x8f0ccc92, 0xffeff47d, 0x85845dd1,
    0x6fa87e4f, 0xfe2ce6e0, 0xa3014314, 0x4e0811a1, 0xf7537e82, 0xbd3af235, 0x2ad7d2bb, 0xeb86d391,
};
// One row per 16 steps, its four values used in turn.
static constexpr int SHIFTS[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

MD5& MD5::update(const void* data, size_t size)
{
    const uint8_t* bytes = static_cast<const uint8_t*>(data);
    while (size > 0)
    {
        // The length also tells the fill level: with 60 bytes waiting and 10 coming in, 4 complete
        // the block and 6 start the next.
        const size_t filled = mLength % sizeof mBuffer;
        const size_t taken = std::min(size, sizeof mBuffer - filled);
        std::memcpy(mBuffer + filled, bytes, taken);
        bytes += taken;
        size -= taken;
        mLength += taken;
        if (mLength % sizeof mBuffer == 0)
            transform(mBuffer);
    }
    return *this;
}

MD5& MD5::finalize()
{
    static constexpr uint8_t PADDING[64] = {0x80};
    // Read before the padding, which `update` adds to mLength as well.
    const uint64_t bits = mLength * 8;
    const size_t filled = mLength % 64;
    // At least 1 byte, so the 0x80 mark is always there, and at most 64: 55 waiting bytes take 1,
    // 56 take 64.
    update(PADDING, filled < 56 ? 56 - filled : 120 - filled); // leaves room for the length at the block's end

    uint8_t length[8];
    for (int i = 0; i < 8; i++)
        length[i] = uint8_t(bits >> (8 * i));
    update(length, sizeof length);

    // Low byte first: digest byte 5 is bits 8 to 15 of mState[1].
    for (int i = 0; i < 16; i++)
        mDigest[i] = uint8_t(mState[i / 4] >> (8 * (i % 4)));
    return *this;
}

std::string MD5::hexdigest() const
{
    std::string text;
    for (const uint8_t byte : mDigest)
    {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

void MD5::transform(const uint8_t block[64])
{
    uint32_t words[16];
    // Built byte by byte, so the result doesn't depend on the machine's byte order.
    for (int i = 0; i < 16; i++)
        words[i] = block[4 * i] | block[4 * i + 1] << 8 | block[4 * i + 2] << 16 | uint32_t(block[4 * i + 3]) << 24;

    // Copies; mState keeps the old values for the additions at the end.
    auto [a, b, c, d] = mState;
    for (int i = 0; i < 64; i++)
    {
        uint32_t mixed;
        int word;
        // Each group of 16 steps has its own mixing function and order of words; step 17 gives 5 *
        // 17 + 1 = 86, which is word 6 after the modulo.
        switch (i / 16)
        {
        case 0: mixed = (b & c) | (~b & d), word = i; break;
        case 1: mixed = (b & d) | (c & ~d), word = 5 * i + 1; break;
        case 2: mixed = b ^ c ^ d, word = 3 * i + 5; break;
        default: mixed = c ^ (b | ~d), word = 7 * i; break;
        }
        const uint32_t rotated = std::rotl(a + mixed + SINES[i] + words[word % 16], SHIFTS[i / 16][i % 4]);
        a = d;
        d = c;
        c = b;
        b += rotated;
    }
    mState[0] += a;
    mState[1] += b;
    mState[2] += c;
    mState[3] += d;
}
