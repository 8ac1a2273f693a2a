#include "platform/image/image.h"

#include <gtest/gtest.h>

#include <string>

static sDecodedImage decode(const std::string& file)
{
    return decodeImage(file.data(), file.size(), 4);
}

/// A square TGA file that ends after its first pixel.
static std::string makeTga(int side)
{
    const char low = char(side), high = char(side >> 8);
    return {0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, low, high, low, high, 32, 8, 10, 20, 30, '\xff'};
}

TEST(Image, AFewBytesCannotAskForGigabytes)
{
    const sDecodedImage dot = decode(makeTga(1));
    ASSERT_TRUE(dot.pixels);
    EXPECT_EQ(*dot.pixels, 30);

    const sDecodedImage refused = decode(makeTga(20'000));
    EXPECT_FALSE(refused.pixels);
    EXPECT_STREQ(refused.failure, "too large");
}

/// Each of them has broken or hung a decoder.
TEST(Image, HostileFilesAreRefusedAtOnce)
{
    const std::string overfullTable = "\xff\xd8\xff\xc4" + std::string("\x0f\xf3\0", 3) + std::string(16 * 256, '\xff');
    const std::string endlessRuns =
        "#?RADIANCE\nFORMAT=32-bit_rle_rgbe\n\n-Y 99 +X 99\n" + std::string("\2\2\0\x63", 4);
    for (const std::string& file : {std::string("P6 4096 4096 65535\n"), overfullTable, endlessRuns})
        EXPECT_FALSE(decode(file).pixels) << file.substr(0, 10);
}
