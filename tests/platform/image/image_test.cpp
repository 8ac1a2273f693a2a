#include "platform/image/image.h"

#include <gtest/gtest.h>

/// A square TGA file that ends after its first pixel.
static std::vector<uint8_t> makeTga(int side)
{
    const auto low = uint8_t(side), high = uint8_t(side >> 8);
    return {0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, low, high, low, high, 32, 8, 10, 20, 30, 255};
}

TEST(Image, AFewBytesCannotAskForGigabytes)
{
    const std::vector<uint8_t> honest = makeTga(1), greedy = makeTga(20'000);
    const sDecodedImage dot = decodeImage(honest.data(), honest.size(), 4);
    ASSERT_TRUE(dot.pixels);
    EXPECT_EQ(*dot.pixels, 30);

    const sDecodedImage refused = decodeImage(greedy.data(), greedy.size(), 4);
    EXPECT_FALSE(refused.pixels);
    EXPECT_STREQ(refused.failure, "too large");
}
