/*
 * Compares MD5 digests with known values, hashing each text in one call and again byte by byte,
 * which must not change the result.
 */
#include "engine/core/MD5.h"

#include <gtest/gtest.h>

TEST(MD5, MatchesKnownDigests)
{
    // Padding adds at least 9 bytes: 55 + 9 fills one 64-byte block, 56 needs a second and 120 a
    // third.
    const std::pair<std::string, const char*> cases[] = {
        {"", "d41d8cd98f00b204e9800998ecf8427e"},
        {"message digest", "f96b697d7cb7938d525a2f31aaf161d0"},
        {std::string(55, 'a'), "ef1772b6dff9a122358552954ad0df65"}, // the last that fits into one block
        {std::string(56, 'a'), "3b0c8ac703f828b04c6c197006d17218"},
        {std::string(120, 'a'), "5f61c0ccad4cac44c75ff505e1f1e537"},
    };
    for (const auto& [text, digest] : cases)
    {
        EXPECT_EQ(MD5().update(text.data(), text.size()).finalize().hexdigest(), digest);

        MD5 inPieces;
        for (const char c : text)
            inPieces.update(&c, 1);
        EXPECT_EQ(inPieces.finalize().hexdigest(), digest);
        EXPECT_EQ(inPieces.digest()[0], std::stoi(std::string(digest, 2), nullptr, 16));
    }
}
