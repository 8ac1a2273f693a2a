/*
 * Builds settings files byte by byte and checks which of them cConfig accepts and what it reads
 * from them. signedFile() puts a valid digest behind any body, so a test can choose between a
 * broken digest and broken content under a good one. RECORDS holds one record of each type and an
 * unknown one, to be put behind a head of either form.
 */
#include "engine/io/cConfig.h"

#include "engine/core/MD5.h"

#include <gtest/gtest.h>

using namespace Zelk;
using namespace std::string_literals;

namespace
{

/// A copy of the settings as it lies in storage. These bytes are out in the world: the format cannot change.
shared_ptr<cFile> signedFile(const std::string& body)
{
    // The digest runs over salt, body and a fixed ending, but just the body and the 32 hex digits
    // go into the file.
    const std::string digested = "salt" + body + "w7Rq2LxN";
    const std::string bytes = body + MD5().update(digested.data(), digested.size()).finalize().hexdigest();
    shared_ptr<cFile> file = new cFile;
    bytes.copy(file->allocate(static_cast<uint32_t>(bytes.size())), bytes.size());
    file->setLoaded(true);
    return file;
}

// A length counts the whole record, with its 8 bytes of tag and length: INTR has 8, then 5 for
// cars with its zero and 4 for the number, which makes 17 or 0x11. Numbers lie lowest byte first,
// so FE FF FF FF is -2. The s at the end applies to all the joined pieces and keeps their zeros.
const std::string RECORDS = "FLOT\x10\0\0\0fov\0\0\0\x20\x40"
                            "INTR\x11\0\0\0cars\0\xFE\xFF\xFF\xFF"
                            "NEW?\x09\0\0\0?" // from a later version
                            "STRG\x10\0\0\0name\0Zo\0"
                            "BLOB\x13\0\0\0save\0\2\0\0\0\0\1"s;

} // namespace

TEST(cConfig, ReadsBothFormsOfTheFile)
{
    const std::pair<std::string, uint32_t> heads[] = {{"2CFG\7\0\0\0"s, 7}, {"ZCFG", 0}};
    for (const auto& [head, savedCounter] : heads)
    {
        SCOPED_TRACE(head);
        cConfig config("config.dat", "salt");
        // Starting at 99 shows that the counter is also set, to 0, for the form that has none.
        uint32_t counter = 99;
        EXPECT_TRUE(config.checkFile(signedFile(head + RECORDS), &counter));
        EXPECT_EQ(counter, savedCounter);
        ASSERT_TRUE(config.processFile(signedFile(head + RECORDS)));

        EXPECT_EQ(config.getFloat("fov", 0.0f), 2.5f);
        EXPECT_EQ(config.getInt("cars", 0), -2);
        const char* name;
        ASSERT_TRUE(config.getString("name", &name));
        EXPECT_STREQ(name, "Zo");
        const void* data;
        uint32_t size;
        ASSERT_TRUE(config.getBlob("save", &data, &size));
        EXPECT_EQ(std::string(static_cast<const char*>(data), size), "\0\1"s);
    }
}

TEST(cConfig, RefusesWhatIsNotItsOwn)
{
    cConfig config("config.dat", "salt");
    const shared_ptr<cFile> foreign = signedFile("3CFG\1\0\0\0"s + RECORDS);
    EXPECT_FALSE(config.processFile(foreign));
    EXPECT_FALSE(config.processFile(nullptr));
    EXPECT_FALSE(config.processFile(new cFile));

    const shared_ptr<cFile> file = signedFile("2CFG\1\0\0\0"s + RECORDS);
    EXPECT_FALSE(cConfig("config.dat", "pepper").processFile(file));
    for (uint32_t i = 0; i < file->getSize(); ++i) // the digest counts as written: lower case
    {
        char& byte = file->getData()[i];
        // Turns a letter into its other case. Each byte is put back afterwards, and the last check
        // proves that the file was good apart from it.
        byte ^= 0x20;
        EXPECT_FALSE(config.processFile(file)) << i;
        byte ^= 0x20;
    }
    EXPECT_TRUE(config.processFile(file));
}

TEST(cConfig, SurvivesDamageThatWasSigned)
{
    const std::string whole = "2CFG\1\0\0\0"s + RECORDS;
    for (size_t length = 0; length < whole.size(); ++length)
        cConfig("config.dat", "salt").processFile(signedFile(whole.substr(0, length)));
    // Signed after the damage, so the digest fits and the parser itself has to cope with lengths
    // such as 0x18 or 0x90 in place of 0x10.
    for (size_t i = 0; i < whole.size(); ++i)
        for (const int bits : {0x01, 0x08, 0x80, 0xFF})
        {
            std::string damaged = whole;
            damaged[i] = static_cast<char>(damaged[i] ^ bits);
            cConfig("config.dat", "salt").processFile(signedFile(damaged));
        }

    cConfig config("config.dat", "salt"); // a record of length 0 ends the file, what came before it stays
    // A length includes its own header, so stepping on by 0 would leave the reader at the same
    // record for ever.
    EXPECT_TRUE(config.processFile(signedFile("2CFG\1\0\0\0INTR\x11\0\0\0cars\0\3\0\0\0INTR\0\0\0\0rest"s)));
    EXPECT_EQ(config.getInt("cars", 0), 3);
}

TEST(cConfig, EachTypeHasItsOwnTable)
{
    cConfig config("config.dat", "salt");
    config.setFloat("x", 1.5f);
    config.setString("x", "text");
    int number = 7;
    EXPECT_FALSE(config.getInt("x", &number));
    EXPECT_EQ(number, 7);
    // An empty blob is still an entry: it is found, with size 0.
    config.setBlob("x", "", 0);
    uint32_t size = 7;
    EXPECT_TRUE(config.getBlob("x", nullptr, &size));
    EXPECT_EQ(size, 0u);
    config.removeFloat("x");
    EXPECT_EQ(config.getFloat("x", 0.5f), 0.5f);
    EXPECT_TRUE(config.getString("x", nullptr));
}
