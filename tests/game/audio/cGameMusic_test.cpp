#include "game/audio/cGameMusic.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/io/cFileManager.h"
#include "tests/support/AudioDevice.h"

using namespace Zelk;

namespace
{

const std::vector<std::string> TRACKS = {"music/bigwheels.ogg", "music/country.ogg", "music/paradise.ogg",
                                         "music/letsdrive.ogg", "music/thunder.ogg", "music/main_menu.ogg"};
constexpr int MENU = 5;

/// Which track is heard, or -1.
int findTrack(const std::string& recording)
{
    static const std::vector<std::vector<float>> beginnings = [] {
        std::vector<std::vector<float>> all;
        for (const std::string& track : TRACKS)
            all.push_back(readTrack(track, 5000));
        return all;
    }();
    const cRecording music(recording);
    const auto found = std::ranges::find(beginnings, music.read(music.findMusic(), 5000));
    return found == beginnings.end() ? -1 : int(found - beginnings.begin());
}

void playAll(const std::string& recording)
{
    startJava();
    cFileManager files;
    cAudioEngine audio;
    cGameMusic music;
    music.nextMusic(); // nothing to play yet
    music.nextRandomMusic();
    for (int track = 0; track < MENU; track++)
        music.addMusic(TRACKS[track].c_str());
    music.setMenuMusic(TRACKS[MENU].c_str());
    music.done();

    music.playMenuMusic();
    EXPECT_EQ(findTrack(recording), MENU);
    music.playMusic();
    int track = findTrack(recording);
    for (int run = 0; run < MENU; run++)
    {
        music.nextMusic();
        EXPECT_EQ(findTrack(recording), (track + 1) % MENU);
        track = (track + 1) % MENU;
    }
    for (int run = 0; run < 8; run++)
    {
        music.nextRandomMusic();
        const int next = findTrack(recording);
        EXPECT_NE(next, track);
        track = next;
    }
    music.reset();
    music.playMusic();
    EXPECT_EQ(findTrack(recording), 0);
    end();
}

} // namespace

using cGameMusicTest = AudioDevice;

TEST_F(cGameMusicTest, EveryRunHasTheNextTrackAndTheMenuItsOwn)
{
    setenv("ALSOFT_DRIVERS", "null", 1);
    recordMusic();
    EXPECT_EXIT(playAll(mRecording), testing::ExitedWithCode(0), "");
}
