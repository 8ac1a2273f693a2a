#include "tests/support/LoopbackAudio.h"

#include "platform/jni/JniBridge.h"

#define STB_VORBIS_HEADER_ONLY
#include <stb/stb_vorbis.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>

using namespace Zelk;

// Which device there is shows in the environment before the first sound, so every test has a process of its own.

namespace
{

class AudioDevice : public testing::Test
{
protected:
    AudioDevice() { GTEST_FLAG_SET(death_test_style, "threadsafe"); }
    ~AudioDevice() override { std::filesystem::remove(mRecording); }

    const std::string mRecording = testing::TempDir() + "recording_" + info()->name();

private:
    static const testing::TestInfo* info() { return testing::UnitTest::GetInstance()->current_test_info(); }
};

void wait(int milliseconds)
{
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

/// Ends the process well when nothing failed in it.
[[noreturn]] void end()
{
    std::_Exit(testing::Test::HasFailure() ? 1 : 0);
}

void goToBackgroundAndReturn(const std::string& recording, const std::string& sound)
{
    const auto size = [&] { return std::filesystem::file_size(recording); };
    cFileManager files;
    cAudioEngine audio;
    const weak_ptr<cSoundSource> playing = audio.playSound2D(sound, 0);
    audio.update();
    wait(150);
    EXPECT_GT(size(), 10'000u);

    audio.handleApplicationPause();
    const auto paused = size();
    wait(600);
    audio.update();
    EXPECT_EQ(size(), paused);
    EXPECT_TRUE(playing) << "it has not ended meanwhile";

    audio.handleApplicationResume();
    wait(600);
    audio.update();
    EXPECT_FALSE(playing) << "it went on to its end";
    end();
}

void playWithoutDevice()
{
    cFileManager files;
    cAudioEngine audio;
    const auto siren = audio.playSound3D("sounds/siren.wav", eSoundFlag::Loop);
    siren->setPosition(1.0f, 2.0f, 3.0f);
    audio.setListenerPosition(0.0f, 0.0f, 0.0f);
    audio.setReverb(nullptr);
    audio.handleApplicationPause();
    audio.handleApplicationResume();
    audio.update();
    siren->stop();
    end();
}

void startJava()
{
    JavaVMOption classPath = {const_cast<char*>("-Djava.class.path=java"), nullptr};
    JavaVMInitArgs arguments{JNI_VERSION_1_4, 1, &classPath, false};
    JavaVM* vm = nullptr;
    JNIEnv* env = nullptr;
    ASSERT_EQ(JNI_CreateJavaVM(&vm, reinterpret_cast<void**>(&env), &arguments), JNI_OK);
    setJavaVM(vm);
    cJavaStatic("com/wreckhaven/shell/Main", "loadLibrary", "(Ljava/lang/String;)V").callVoid("libwreckhaven_shell.so");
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
        while (getLength() < length)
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

    /// Whether there is anything but silence a moment from now.
    bool isHeard() const
    {
        constexpr size_t MOMENT = 50'000;
        const size_t now = getLength() + MOMENT;
        waitFor(now + MOMENT);
        return std::ranges::any_of(read(now, MOMENT), [](float sample) { return std::abs(sample) > 0.001f; });
    }

private:
    std::string mPath;
};

void playMusic(const std::string& path)
{
    startJava();
    cFileManager files;
    cAudioEngine audio;
    audio.setMusicVolume(0.5f);
    audio.playMusic("music/main_menu.ogg", true);

    int channels = 0, rate = 0;
    short* song = nullptr;
    const size_t length = 2 * stb_vorbis_decode_filename("assets/music/main_menu.ogg", &channels, &rate, &song);
    const cRecording recording(path);
    recording.waitFor(length + 60'000);
    const std::vector<float> first = recording.read(0, 60'000), second = recording.read(length, 60'000);
    for (size_t i = 0; i < first.size(); i++)
    {
        ASSERT_NEAR(first[i], float(song[i]) / 32768 / 2, 1e-4f) << i;
        ASSERT_NEAR(second[i], first[i], 1e-4f) << "it begins again without a gap";
    }

    EXPECT_TRUE(recording.isHeard());
    audio.mute();
    EXPECT_FALSE(recording.isHeard());
    audio.unMute();
    EXPECT_TRUE(recording.isHeard());
    audio.pauseMusic();
    EXPECT_FALSE(recording.isHeard());
    audio.playMusic("music/main_menu.ogg", false);
    EXPECT_TRUE(recording.isHeard());
    EXPECT_GT(recording.getLength(), length) << "the same track goes on";

    audio.playMusic("music/paradise.ogg", true);
    EXPECT_LT(recording.getLength(), length) << "another one begins";
    EXPECT_TRUE(recording.isHeard());
    audio.playMusic("music/missing.ogg", true);
    end();
}

} // namespace

TEST_F(AudioDevice, StandsStillInTheBackground)
{
    const std::string settings = writeFile("wave.conf", "[wave]\nfile = " + mRecording + "\n");
    const std::string sound = writeFile("half_a_second.wav", makeTone(0.5f));
    setenv("ALSOFT_DRIVERS", "wave", 1);
    setenv("ALSOFT_CONF", settings.c_str(), 1);
    EXPECT_EXIT(goToBackgroundAndReturn(mRecording, sound), testing::ExitedWithCode(0), "");
}

TEST_F(AudioDevice, MayBeMissing)
{
    setenv("ALSOFT_DRIVERS", "nothing", 1);
    EXPECT_EXIT(playWithoutDevice(), testing::ExitedWithCode(0),
                "^D/soundlib: no this\n[^\n]*No sound device[^\n]*\n$");
}

TEST_F(AudioDevice, PlaysMusicThroughJava)
{
    setenv("ALSOFT_DRIVERS", "null", 1);
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", mRecording.c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "1", 1);
    EXPECT_EXIT(playMusic(mRecording), testing::ExitedWithCode(0),
                "The music music/missing.ogg cannot be played: it is no Ogg Vorbis file.\n$");
}
