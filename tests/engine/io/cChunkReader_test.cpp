/*
 * Writes nested chunks into memory, reads them back and checks the bytes between, the fallbacks at
 * the end of a chunk and the behaviour on damaged input. writeLevel() and walk() belong together:
 * walk() reads the values of a car in the order they were written, and its caller has to take the
 * leading zero first. The writer gives out its data once the chunks are closed.
 */
#include "engine/io/cChunkReader.h"
#include "engine/io/cChunkWriter.h"

#include <gtest/gtest.h>

#include <string>

using namespace Zelk;

namespace
{

/// A level in small: a leading zero, then chunks in chunks with every kind of value.
void writeLevel(cChunkWriter& writer)
{
    writer.writeInt32(0);
    writer.writeChunkBegin(chunkTag("CARS"));
    for (int i = 0; i < 2; ++i)
    {
        writer.writeChunkBegin(chunkTag("CAR "));
        writer.writeString(i ? "bus" : "taxi");
        writer.writeFloat(2.5f);
        writer.writeInt64(-1);
        writer.writeUInt32(5);
        // Five bytes are no whole word, so the integer after them comes back right only if writer
        // and reader step over the data alike.
        writer.writeData("wheel", 5);
        writer.writeInt32(i);
        writer.writeChunkEnd();
    }
    writer.writeChunkEnd();
    writer.writeChunkBegin(chunkTag("END "));
    writer.writeChunkEnd();
}

/// Everything the reader finds, whatever the tree looks like.
std::string walk(cChunkReader& reader)
{
    std::string journal;
    uint32_t tag, size;
    // Ends when the current chunk has no further one in it, which brings the inner call for CARS
    // back to its caller.
    while (reader.readChunkBegin(&tag, &size))
    {
        journal += std::string(reinterpret_cast<const char*>(&tag), 4) + "(";
        if (tag == chunkTag("CAR "))
        {
            journal += reader.readString("?");
            journal += reader.readFloat(0.0f) == 2.5f && reader.readInt64(0) == -1 ? "+" : "-";
            const uint32_t length = reader.readUInt32(0);
            // A length beyond the end of the chunk gives null, and then no string is built from
            // it.
            if (const void* data = reader.readData(length))
                journal += std::string(static_cast<const char*>(data), length);
            journal += std::to_string(reader.readInt32(-1));
        }
        else if (tag == chunkTag("CARS"))
            journal += walk(reader);
        reader.readChunkEnd();
        journal += ")";
    }
    return journal;
}

} // namespace

TEST(cChunkReader, ReadsWhatWasWritten)
{
    cChunkWriter writer;
    writeLevel(writer);
    cChunkReader reader(writer.getData(), writer.getDataSize(), true);
    EXPECT_EQ(reader.readInt32(7), 0);
    EXPECT_EQ(walk(reader), "CARS(CAR (taxi+wheel0)CAR (bus+wheel1))END ()");
}

TEST(cChunkReader, TheBytesShowTheTagsAndWholeWords)
{
    cChunkWriter writer;
    writer.writeChunkBegin(chunkTag("LVLH"));
    writer.writeInt32(7);
    EXPECT_EQ(writer.getData(), nullptr); // a chunk is open
    EXPECT_EQ(writer.getDataSize(), 0u);
    writer.writeChunkEnd();
    writer.writeChunkEnd(); // one too many changes nothing
    writer.writeChunkBegin(chunkTag("TEXT"));
    writer.writeString("abc");
    writer.writeString("abcd");
    writer.writeChunkEnd();
    const std::string bytes(static_cast<const char*>(writer.getData()), writer.getDataSize());
    // Each size counts the content without the 8 bytes of tag and size. The octal 14 is 12: abc
    // with its zero fills one word, abcd with its zero needs two. The chunks of 12 and 20 bytes
    // make 32, a length given by hand because the literal contains zeros.
    EXPECT_EQ(bytes, std::string("LVLH\4\0\0\0\7\0\0\0TEXT\14\0\0\0abc\0abcd\0\0\0\0", 32));
}

TEST(cChunkReader, MissingValuesReadAsTheirFallback)
{
    cChunkWriter writer;
    writer.writeChunkBegin(chunkTag("ONE "));
    for (int i = 1; i <= 3; ++i)
        writer.writeInt32(i);
    writer.writeChunkEnd();
    writer.writeChunkBegin(chunkTag("TWO "));
    writer.writeInt32(4);
    writer.writeChunkEnd();

    cChunkReader reader(writer.getData(), writer.getDataSize(), true);
    ASSERT_TRUE(reader.readChunkBegin(nullptr, nullptr));
    EXPECT_EQ(reader.readInt32(0), 1);
    reader.readChunkEnd(); // skips the rest
    ASSERT_TRUE(reader.readChunkBegin(nullptr, nullptr));
    EXPECT_EQ(reader.readInt32(0), 4);
    EXPECT_EQ(reader.readInt32(5), 5);
    EXPECT_EQ(reader.readInt64(6), 6);
    EXPECT_STREQ(reader.readString("none"), "none");
    EXPECT_EQ(reader.readData(1), nullptr);
    // Added to a position in 32 bits, this length would wrap around to a smaller one and seem to
    // fit.
    EXPECT_EQ(reader.readData(0xFFFFFFFF), nullptr);
    EXPECT_FALSE(reader.readChunkBegin(nullptr, nullptr));

    for (int i = 0; i < 3; ++i) // the chunk, the buffer, and one too many
        reader.readChunkEnd();
    EXPECT_EQ(reader.getChunkRemaining(), 0u);
    EXPECT_EQ(reader.readInt32(8), 8);
}

TEST(cChunkReader, SurvivesDamageOfEveryByte)
{
    cChunkWriter writer;
    writeLevel(writer);
    const std::string whole(static_cast<const char*>(writer.getData()), writer.getDataSize());
    const auto read = [](const std::string& bytes) {
        const std::vector<char> exact(bytes.begin(), bytes.end()); // the sanitizer sees every step beside it
        cChunkReader reader(exact.data(), static_cast<uint32_t>(exact.size()), true);
        reader.readInt32(0);
        walk(reader);
    };
    for (size_t length = 0; length < whole.size(); ++length)
        read(whole.substr(0, length));
    // The four patterns flip the lowest bit, the bit worth one word in a size, the top bit and the
    // whole byte. Nothing is compared: the reads just have to come to an end.
    for (size_t i = 0; i < whole.size(); ++i)
        for (const int bits : {0x01, 0x04, 0x80, 0xFF})
        {
            std::string damaged = whole;
            damaged[i] = static_cast<char>(damaged[i] ^ bits);
            read(damaged);
        }
}
