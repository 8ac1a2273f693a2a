#pragma once

#include "engine/core/cSingleton.h"

#include <AL/alc.h>

namespace Zelk
{

/// Plays the game's sounds through OpenAL. A machine without a sound card stays silent and plays on.
class cAudioEngine
{
public:
    cAudioEngine();
    ~cAudioEngine();

    void update(); // once a frame

    // In the background the whole device stands still.
    void handleApplicationPause();
    void handleApplicationResume();

    void setSoundSourceVolume(float volume) { mSoundVolume = volume; }
    void setMusicVolume(float volume) { mMusicVolume = volume; }

private:
    ALCdevice* mDevice = nullptr;
    ALCcontext* mContext = nullptr;
    float mSoundVolume = 1.0f;
    float mMusicVolume = 1.0f;
};

} // namespace Zelk
