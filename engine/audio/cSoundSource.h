#pragma once

#include "engine/audio/cSoundBuffer.h"

namespace Zelk
{

namespace eSoundFlag
{
enum Enum : uint32_t
{
    Loop = 1,
    Positional = 2, // has a place in the world; else it sounds the same from everywhere
    NeverMuted = 4, // keeps sounding while loops are muted
};
}

/// One playing of a sound. The audio engine makes it and keeps it while it plays; who wants to move, change or stop it
/// keeps it, too. OpenAL has a limited number of sources (256 on most devices): beyond it a sound is silent.
class cSoundSource : public cSmartPtrBase
{
public:
    cSoundSource(shared_ptr<cSoundBuffer> buffer, uint32_t flags);
    ~cSoundSource() override;

    void play(); // goes on after a pause
    void stop();
    void pause();

    /// For the engine's `playSound`: starts with the next update, when the caller has placed it.
    void playSoon();
    bool isStartPending() const { return mStartPending; }

    /// As of the last `checkPlaying`, which asks OpenAL.
    bool isPlaying() const { return mPlaying; }
    void checkPlaying();

    void setPosition(float x, float y, float z);
    void setPitch(float pitch); // 1 is the file's own

    /// The source's share of the engine's volume. 1 is loudest.
    void setVolume(float volume);
    float getVolume() const { return mVolume; }

    /// Full volume up to the first distance, silence from the second on. With (0, 0) the engine's own hold again.
    void setAttenuation(float referenceDistance, float maximumDistance);
    bool hasOwnAttenuation() const { return mOwnAttenuation; }

    /// Sends the sound to the engine's reverb, too.
    void setReverbEnabled(bool enabled);

private:
    void control(void (*command)(ALuint), bool plays);
    void set(ALenum property, float value);
    void set(ALenum property, int value);
    void setDistances(float reference, float maximum);

    shared_ptr<cSoundBuffer> mBuffer;
    ALuint mSource = 0; // 0 when OpenAL had none left
    uint32_t mFlags;
    float mVolume = 1.0f;
    bool mStartPending = false;
    bool mPlaying = false;
    bool mOwnAttenuation = false;
};

} // namespace Zelk
