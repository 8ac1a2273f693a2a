/*
 * Runs whole engine lifetimes against different OpenAL Soft backends, chosen through environment
 * variables. EXPECT_EXIT runs each scenario in a child process that inherits those variables, so
 * they must be set before it. A scenario finishes with end(), and the parent checks exit code 0
 * and, in two tests, what was written to stderr.
 */
#include "tests/support/AudioDevice.h"
#include "tests/support/LoopbackAudio.h"

using namespace Zelk;

namespace
{

void goToBackgroundAndReturn(const std::string& recording, const std::string& sound)
{
    // The wave backend writes what it mixes into this file, so growth means that the device is
    // running.
    const auto size = [&] { return std::filesystem::file_size(recording); };
    sGameContent content;
    cAudioEngine audio;
    const weak_ptr<cSoundSource> playing = audio.playSound2D(sound, 0);
    audio.update();
    wait(150);
    EXPECT_GT(size(), 10'000u);

    audio.handleApplicationPause();
    const auto paused = size();
    // Longer than the half-second sound, which would have ended by now had it gone on.
    wait(600);
    audio.update();
    EXPECT_EQ(size(), paused);
    EXPECT_TRUE(playing) << "it has not ended meanwhile";

    audio.handleApplicationResume();
    wait(600);
    // The source that ended is dropped here, so the weak pointer is checked after this call.
    audio.update();
    EXPECT_FALSE(playing) << "it went on to its end";
    end();
}

void playWithoutDevice()
{
    sGameContent content;
    cAudioEngine audio;
    // Even without a device a source comes back, and the calls below use it without a null check.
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

void keepSoundBeyondEngine()
{
    sGameContent content;
    auto audio = std::make_unique<cAudioEngine>();
    shared_ptr<cSoundSource> siren = audio->playSound3D("sounds/siren.wav", eSoundFlag::Loop);
    audio->update();
    audio.reset();
    siren->setVolume(0.5f);
    // The pair 0, 0 asks for the engine's common range, at a time when the engine is already gone.
    siren->setAttenuation(0.0f, 0.0f);
    siren->setReverbEnabled(true);
    siren->stop();
    // Lets go of the last reference while the process still runs, so the source's destruction is
    // tested too.
    siren = nullptr;
    end();
}

void playMusic(const std::string& path)
{
    startJava();
    sGameContent content;
    cAudioEngine audio;
    audio.setMusicVolume(0.5f);
    audio.playMusic("music/main_menu.ogg", true);

    stb_vorbis* track = stb_vorbis_open_filename("assets/music/main_menu.ogg", nullptr, nullptr);
    // Samples are counted per channel; times 2 gives interleaved stereo values, the unit of the
    // positions in the recording.
    const size_t length = 2 * stb_vorbis_stream_length_in_samples(track);
    const cRecording recording(path);
    const size_t start = recording.findMusic();
    // Waits for one full pass plus the 60,000 values of the second pass that are compared below.
    recording.waitFor(start + length + 60'000);
    const std::vector<float> song = readTrack("music/main_menu.ogg", 60'000);
    const std::vector<float> first = recording.read(start, song.size());
    const std::vector<float> second = recording.read(start + length, song.size());
    for (size_t i = 0; i < song.size(); i++)
    {
        // Half of the decoded value, because the music volume is 0.5.
        ASSERT_NEAR(first[i], song[i] / 2, 1e-4f) << i;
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
    // A recording longer than one pass shows that the same path continued the paused track; a
    // different path below must bring the length under one pass.
    EXPECT_GT(recording.getLength(), length) << "the same track goes on";

    cJavaInstance player;
    player.bind("com/utils/AudioHelper");
    const jmethodID setInBackground = player.getMethod("setInBackground", "(Z)V");
    player.callVoid(setInBackground, true);
    // Asked for in the background, this stays silent at first and takes effect on the return to
    // the foreground.
    audio.resumeMusic();
    EXPECT_FALSE(recording.isHeard()) << "whatever the game does there";
    player.callVoid(setInBackground, false);
    EXPECT_TRUE(recording.isHeard());

    audio.playMusic("music/paradise.ogg", true);
    EXPECT_LT(recording.getLength(), length) << "another one begins";
    EXPECT_TRUE(recording.isHeard());
    // Comes last because the parent expects its message at the very end of stderr.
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
    // The pattern spans stderr from start to end, so the calls made without a device may add no
    // third line.
    EXPECT_EXIT(playWithoutDevice(), testing::ExitedWithCode(0),
                "^D/soundlib: no this\n[^\n]*No sound device[^\n]*\n$");
}

TEST_F(AudioDevice, MayGoBeforeItsSounds)
{
    setenv("ALSOFT_DRIVERS", "null", 1);
    EXPECT_EXIT(keepSoundBeyondEngine(), testing::ExitedWithCode(0), "");
}

TEST_F(AudioDevice, PlaysMusicThroughJava)
{
    // The null backend gives OpenAL no audible output; the music is checked in its own recording.
    setenv("ALSOFT_DRIVERS", "null", 1);
    recordMusic();
    EXPECT_EXIT(playMusic(mRecording), testing::ExitedWithCode(0),
                "The music music/missing.ogg cannot be played: it is no Ogg Vorbis file.\n$");
}
