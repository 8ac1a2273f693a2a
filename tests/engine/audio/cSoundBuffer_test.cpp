/*
 * Writes whole, cut and damaged sound files, loads them through the engine or a cSoundBuffer and
 * compares the number of bytes that reached OpenAL. Input that is merely cut short still yields
 * its intact part, while an unusable header or format yields buffer 0 and a log line. Stderr is
 * captured around the loads, so that the tests can also check how often a failure is reported.
 */
#include "engine/io/ogg.h"
#include "tests/support/LoopbackAudio.h"

#include <sstream>

using namespace Zelk;

namespace
{

class cSoundBufferTest : public LoopbackAudio
{
protected:
    /// Bytes that OpenAL got; -1 for an empty buffer.
    int load(const std::string& path)
    {
        const ALuint buffer = mAudio.loadBuffer(path)->getBuffer();
        ALint size = -1;
        // 0 is OpenAL's name for no buffer and has no size to ask for, so -1 remains and differs
        // from a buffer of 0 bytes.
        if (buffer)
            alGetBufferi(buffer, AL_SIZE, &size);
        return size;
    }
};

} // namespace

TEST_F(cSoundBufferTest, WavFilesComeInManyShapes)
{
    const std::string format = makeFormat(1, 16);
    const std::string data = makeChunk("data", std::string(400, 'x'));
    // Three bytes are an odd length, after which RIFF wants a padding byte; files with and without
    // it must both lead to the data chunk.
    const std::string odd = makeChunk("LIST", "odd");
    // The cut file keeps 8 bytes of chunk header and 101 of data, and whole 2-byte frames make
    // that 100. The huge chunk's size plus its 8-byte header is 2^32, which wraps to 0 in 32 bits,
    // so a reader that steps by that sum would stand still.
    struct
    {
        const char* name;
        std::string chunks;
        int size;
    } files[] = {
        {"plain", format + data, 400},
        {"data first", data + format, 400},
        {"padded chunk", format + odd + '\0' + data, 400},
        {"unpadded chunk", format + odd + data, 400},
        {"cut in a frame", (format + data).substr(0, format.size() + 8 + 101), 100},
        {"stereo, 8 bits", makeFormat(2, 8) + data, 400},
        {"huge chunk", format + data + "junk" + bytesOf(0xFFFFFFF8u), 400},
        {"24 bits", makeFormat(1, 24) + data, -1},
        {"compressed", makeFormat(1, 16, 2) + data, -1},
        {"three channels", makeFormat(3, 16) + data, -1},
        {"no format", data, -1},
        {"cut format", data + format.substr(0, 20), -1},
        {"no data", format, -1},
    };
    for (const auto& file : files)
    {
        testing::internal::CaptureStderr();
        const std::string path = writeFile(std::string(file.name) + ".wav", makeWav(file.chunks));
        EXPECT_EQ(load(path), file.size) << file.name;
        const std::string log = testing::internal::GetCapturedStderr();
        EXPECT_EQ(std::ranges::count(log, '\n'), file.size < 0 ? 1 : 0) << log;
        EXPECT_EQ(log.find("Unsupported audio format: " + path) != log.npos, file.size < 0) << log;
    }
}

TEST_F(cSoundBufferTest, OggFilesPlayAsFarAsTheyAreWhole)
{
    const std::string song = readFile("assets/music/main_menu.ogg");
    const int whole = load(writeFile("whole.ogg", song));
    // More than 30 seconds at 44100 frames of 4 bytes each.
    EXPECT_GT(whole, 44100 * 4 * 30);

    const int half = load(writeFile("half.ogg", song.substr(0, song.size() / 2)));
    EXPECT_NEAR(float(half) / float(whole), 0.5f, 0.1f);

    std::string scratched = song;
    // One flipped bit breaks the checksum of the page in the middle, so decoding must stop exactly
    // where the file cut at that byte stops.
    scratched[song.size() / 2] ^= 1;
    EXPECT_EQ(load(writeFile("scratched.ogg", scratched)), half);
}

TEST_F(cSoundBufferTest, FilesWithADamagedHeaderAreRefused)
{
    const std::string song = readFile("assets/music/main_menu.ogg").substr(0, 20'000);
    ASSERT_GT(load(writeFile("beginning.ogg", song)), 0);
    testing::internal::CaptureStderr();
    // Tries 308 positions; XOR with 0xFF is sure to change the byte. The check above shows that
    // the same beginning loads when undamaged.
    for (size_t at = 0; at < 4000; at += 13)
    {
        std::string damaged = song;
        damaged[at] ^= 0xFF;
        cSoundBuffer buffer(writeFile("damaged.ogg", damaged));
        buffer.load();
        EXPECT_EQ(buffer.getBuffer(), 0u) << at;
    }
    testing::internal::GetCapturedStderr();
}

TEST_F(cSoundBufferTest, WhatCannotBePlayedIsLoggedOnceAndSilent)
{
    const std::string nothing = writeFile("nothing.ogg", "");
    const std::string text = writeFile("text.ogg", "a song, a song");
    // Skipping 60 bytes removes the first Ogg page, which holds the Vorbis identification header,
    // and the start of the next one.
    const std::string headless = writeFile("headless.ogg", readFile("assets/music/main_menu.ogg").substr(60, 50'000));
    for (const std::string& path : {std::string("missing.wav"), nothing, text, headless})
    {
        testing::internal::CaptureStderr();
        // Asking twice for the same path must still give one log line, so the failure has to be
        // remembered.
        mAudio.playSound3D(path, eSoundFlag::Loop);
        mAudio.playSound2D(path, 0);
        EXPECT_TRUE(listen().isSilent());
        const std::string log = testing::internal::GetCapturedStderr();
        EXPECT_EQ(std::ranges::count(log, '\n'), 1) << log;
        EXPECT_NE(log.find(path), log.npos) << log;
    }
}

TEST_F(cSoundBufferTest, ACommentHeaderThatLiesIsRefusedDespiteItsChecksum)
{
    std::string song = readFile("assets/music/main_menu.ogg").substr(0, 20'000);
    // The search starts at 1 to pass the page at offset 0; the second page begins with the comment
    // header.
    const size_t page = song.find("OggS", 1), nextPage = song.find("OggS", page + 1);
    // The vendor text follows its 4-byte little-endian length, of which the next line reads the
    // low byte, so it has to be shorter than 256 bytes.
    const size_t vendor = song.find("\3vorbis") + 7;
    song.replace(vendor + 4 + uint8_t(song[vendor]), 4, bytesOf(100'000u)); // the number of comments
    // The checksum sits at offset 22 of the page and must be computed after the count was changed.
    // Both replacements swap 4 bytes for 4, so the offsets found before still hold.
    song.replace(page + 22, 4, bytesOf(getOggChecksum(song.substr(page, nextPage - page))));
    EXPECT_EQ(load(writeFile("liar.ogg", song)), -1);
}
