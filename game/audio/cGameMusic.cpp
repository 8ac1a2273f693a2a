/*
 * Keeps an index into the track list and hands the chosen file to the audio engine, looped. The
 * next methods move the index before they start the track; with an empty list they leave whatever
 * plays alone.
 */
#include "game/audio/cGameMusic.h"

#include "engine/audio/cAudioEngine.h"

#include <cstdlib>

using namespace Zelk;

cGameMusic::cGameMusic()
{
    cSingleton<cGameMusic>::mSingleton = this;
}

cGameMusic::~cGameMusic()
{
    cSingleton<cGameMusic>::mSingleton = nullptr;
}

void cGameMusic::done()
{
    mIndex = mTracks.empty() ? 0 : std::rand() % mTracks.size();
}

void cGameMusic::playMusic()
{
    if (!mTracks.empty())
        cSingleton<cAudioEngine>::mSingleton->playMusic(mTracks[mIndex].c_str(), true);
}

void cGameMusic::nextMusic()
{
    mIndex = mIndex + 1 < mTracks.size() ? mIndex + 1 : 0;
    playMusic();
}

void cGameMusic::nextRandomMusic()
{
    // Steps 1 to size - 1 places ahead, so the same index can't come up: with 4 tracks at index 2,
    // the steps 1, 2 and 3 give 3, 0 and 1.
    if (mTracks.size() > 1)
        mIndex = (mIndex + 1 + std::rand() % (mTracks.size() - 1)) % mTracks.size();
    playMusic();
}

void cGameMusic::playMenuMusic()
{
    cSingleton<cAudioEngine>::mSingleton->playMusic(mMenuTrack.c_str(), true);
}

void cGameMusic::stopMusic()
{
    cSingleton<cAudioEngine>::mSingleton->stopMusic();
}

void cGameMusic::pauseMusic()
{
    cSingleton<cAudioEngine>::mSingleton->pauseMusic();
}
