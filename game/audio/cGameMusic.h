#pragma once

#include <string>
#include <vector>

/// The game's tracks: the menus have their own, and every run gets the next of the others. All of them loop.
class cGameMusic
{
public:
    cGameMusic();
    ~cGameMusic();

    void addMusic(const char* fileName) { mTracks.emplace_back(fileName); }
    void setMenuMusic(const char* fileName) { mMenuTrack = fileName; }

    /// Ends the set-up: the first run starts after a random track.
    void done();
    void reset() { mIndex = 0; }

    void playMusic();
    void nextMusic();
    void nextRandomMusic(); // never the one that plays now, unless there is no other
    void playMenuMusic();
    void stopMusic();
    void pauseMusic();

private:
    std::vector<std::string> mTracks;
    std::string mMenuTrack;
    size_t mIndex = 0;
};
