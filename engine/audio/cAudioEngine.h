#pragma once

#include "engine/audio/cSoundSource.h"
#include "engine/core/cSingleton.h"

#include <AL/alc.h>
#include <AL/efx-presets.h>

#include <cfloat>
#include <string>
#include <unordered_map>
#include <vector>

namespace Zelk
{

/// Everything that makes a sound goes through here: effects, which OpenAL plays, and music, which is the Java side's.
/// A sound is fired and forgotten, or kept to move, change or stop it:
///
///     audio.playSound2D("sounds/button.wav", 0);
///     mSiren = audio.playSound3D("sounds/siren.wav", eSoundFlag::Loop);
///
/// A machine without a sound card stays silent and plays on. Main thread only.
class cAudioEngine
{
public:
    cAudioEngine();
    ~cAudioEngine();

    /// Once a frame: starts the sounds that were asked for, and lets go of those that have ended.
    void update();

    // In the background the whole device stands still.
    void handleApplicationPause();
    void handleApplicationResume();

    /// A new source, never null, which starts with the next update. Until then it can be placed and made quieter. While
    /// effects are turned down to nothing it waits if somebody keeps it, else it is dropped.
    shared_ptr<cSoundSource> playSound2D(const std::string& fileName, uint32_t flags);
    shared_ptr<cSoundSource> playSound3D(const std::string& fileName, uint32_t flags);
    shared_ptr<cSoundSource> playSound(cSoundBuffer* buffer, uint32_t flags);

    /// Reads a file once. A file that cannot be played gives an empty buffer, and isn't read again either.
    cSoundBuffer* loadBuffer(const std::string& fileName);
    void releaseUnusedBuffers();

    // --- volume of the effects ---

    void setSoundSourceVolume(float volume); // the player's choice, whatever is silent meanwhile
    float getSoundSourceVolume() const { return mMuted || mEffectsMuted ? 0.0f : mSoundVolume; } // as it is heard

    /// Silences all effects, while a run is paused.
    void muteEffects();
    void unmuteEffects();

    /// Silences engines, sirens and the like, apart from sources that are never muted.
    void muteLoopedSounds();
    void unmuteLoopedSounds();
    bool areLoopedSoundsMuted() const { return mLoopedSoundsMuted; }

    /// Silences effects and music, while an advertisement plays.
    void mute();
    void unMute();

    // --- the listener and the room ---

    void setListenerPosition(float x, float y, float z);
    void setListenerOrientation(float forwardX, float forwardY, float forwardZ, float upX, float upY, float upZ);
    void setListenerVelocity(float x, float y, float z);

    /// For every source without an attenuation of its own: full volume up to the first distance, silence from the
    /// second on, a straight line between them.
    void setSourceAttenuation(float referenceDistance, float maximumDistance);
    float getReferenceDistance() const { return mReferenceDistance; }
    float getMaximumDistance() const { return mMaximumDistance; }

    /// What sources with reverb are heard in. Null is the open air.
    void setReverb(const EFXEAXREVERBPROPERTIES* preset);
    ALuint getEffectSlot() const { return mEffectSlot; } // 0 on a device without effects

    // --- music: one track at a time ---

    /// Asked for the track that it has already, or for null, the player only goes on with what it has.
    void playMusic(const char* fileName, bool loop);
    void stopMusic();
    void pauseMusic();
    void resumeMusic();
    void setMusicVolume(float volume);
    bool isPlayingExternalMusic() const { return false; } // the player's own music from another application

    // --- OpenAL's names, 0 when it has none left; releasing 0 does nothing ---

    static ALuint getSoundBufferID();
    static void releaseSoundBufferID(ALuint buffer);
    static ALuint getSoundSourceID();
    static void releaseSoundSourceID(ALuint source);

private:
    void openDevice();
    void platformInit();
    void applyVolume();

    ALCdevice* mDevice = nullptr; // null without a sound card
    ALCcontext* mContext = nullptr;
    std::unordered_map<std::string, shared_ptr<cSoundBuffer>> mBuffers; // by file name
    std::vector<shared_ptr<cSoundSource>> mSources;                     // pending, playing, or kept by others

    float mSoundVolume = 1.0f;
    bool mMuted = false;
    bool mEffectsMuted = false;
    bool mLoopedSoundsMuted = false;

    float mReferenceDistance = 1.0f;
    float mMaximumDistance = FLT_MAX;
    ALuint mReverb = 0; // made on first use
    ALuint mEffectSlot = 0;

    std::string mMusic; // the track that the player has; empty when stopped
    float mMusicVolume = 1.0f;
};

} // namespace Zelk
