#pragma once

#include "platform/jni/JniBridge.h"

#include <gtest/gtest.h>

#define STB_VORBIS_HEADER_ONLY
#include <stb/stb_vorbis.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>
#include <vector>

/// Audio devices are chosen by the environment before the first sound, so every test plays in a process of its own:
///
///     setenv("ALSOFT_DRIVERS", "null", 1);
///     EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
class AudioDevice : public testing::Test
{
protected:
    AudioDevice() { GTEST_FLAG_SET(death_test_style, "threadsafe"); }
    ~AudioDevice() override { std::filesystem::remove(mRecording); }

    const std::string mRecording = testing::TempDir() + "recording_" + info()->name();

    /// What Java's player plays goes to the recording.
    void recordMusic()
    {
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", mRecording.c_str(), 1);
        setenv("SDL_DISKAUDIODELAY", "1", 1);
    }

private:
    static const testing::TestInfo* info() { return testing::UnitTest::GetInstance()->current_test_info(); }
};

inline void wait(int milliseconds)
{
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

/// Ends the process well when nothing failed in it, else with a list for the process that waits for it.
[[noreturn]] inline void end()
{
    const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
    for (int i = 0; i < result.total_part_count(); i++)
        std::fprintf(stderr, "line %d: %s\n", result.GetTestPartResult(i).line_number(),
                     result.GetTestPartResult(i).message());
    std::_Exit(result.Failed() ? 1 : 0);
}

inline void startJava()
{
    JavaVMOption classPath = {const_cast<char*>("-Djava.class.path=java"), nullptr};
    JavaVMInitArgs arguments{JNI_VERSION_1_4, 1, &classPath, false};
    JavaVM* vm = nullptr;
    JNIEnv* env = nullptr;
    ASSERT_EQ(JNI_CreateJavaVM(&vm, reinterpret_cast<void**>(&env), &arguments), JNI_OK);
    setJavaVM(vm);
    cJavaStatic("com/wreckhaven/shell/Main", "loadLibrary", "(Ljava/lang/String;)V").callVoid("libwreckhaven_shell.so");
}

/// How a track begins, both channels in turn.
inline std::vector<float> readTrack(const std::string& track, size_t count)
{
    std::vector<float> samples(count);
    stb_vorbis* file = stb_vorbis_open_filename(("assets/" + track).c_str(), nullptr, nullptr);
    stb_vorbis_get_samples_float_interleaved(file, 2, samples.data(), int(count));
    stb_vorbis_close(file);
    return samples;
}

/// What the music player plays, written to a file much faster than an ear would have it.
class cRecording
{
public:
    explicit cRecording(std::string path) : mPath(std::move(path)) {}

    /// Samples of both channels in turn.
    size_t getLength() const { return std::filesystem::file_size(mPath) / sizeof(float); }

    void waitFor(size_t length) const
    {
        for (int i = 0; i < 60'000 && getLength() < length; i++)
            wait(1);
    }

    std::vector<float> read(size_t first, size_t count) const
    {
        std::vector<float> samples(count);
        std::ifstream file(mPath, std::ios::binary);
        file.seekg(std::streamoff(first * sizeof(float)));
        file.read(reinterpret_cast<char*>(samples.data()), std::streamsize(count * sizeof(float)));
        return samples;
    }

    /// Where the first track begins. Before it is started, the open device plays silence.
    size_t findMusic() const
    {
        for (size_t at = 0; at < 100 * BLOCK; at += BLOCK)
        {
            waitFor(at + BLOCK);
            const std::vector<float> block = read(at, BLOCK);
            const auto sound = std::ranges::find_if(block, [](float sample) { return sample != 0.0f; });
            if (sound != block.end())
                return (at + size_t(sound - block.begin())) / 2 * 2;
        }
        return 0;
    }

    /// Whether there is anything but silence a moment from now.
    bool isHeard() const
    {
        const size_t soon = getLength() + 3 * BLOCK;
        waitFor(soon + 3 * BLOCK);
        return std::ranges::any_of(read(soon, 3 * BLOCK), [](float sample) { return std::abs(sample) > 0.001f; });
    }

private:
    static constexpr size_t BLOCK = 20'000;

    std::string mPath;
};
