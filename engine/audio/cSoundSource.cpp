/*
 * Wraps one OpenAL source id, taken from the audio engine on construction and given back on
 * destruction. Every OpenAL call on it is skipped while the id is 0, so a sound that got no source
 * still keeps its volume and play state but is silent. Volume and default distances are combined
 * with the engine's settings at the moment of the call, so later changes there reach the source
 * only when the setters run again.
 */
#include "engine/audio/cSoundSource.h"

#include "engine/audio/cAudioEngine.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/efx.h>

namespace Zelk
{

cSoundSource::cSoundSource(shared_ptr<cSoundBuffer> buffer, uint32_t flags)
    : mBuffer(std::move(buffer)), mSource(cAudioEngine::getSoundSourceID()), mFlags(flags)
{
    set(AL_LOOPING, flags & eSoundFlag::Loop ? AL_TRUE : AL_FALSE);
    set(AL_SOURCE_RELATIVE, flags & eSoundFlag::Positional ? AL_FALSE : AL_TRUE);
    set(AL_BUFFER, int(mBuffer->getBuffer()));
    // (0, 0) takes over the engine's distances.
    setAttenuation(0.0f, 0.0f);
    setVolume(1.0f);
}

cSoundSource::~cSoundSource()
{
    cAudioEngine::releaseSoundSourceID(mSource);
}

void cSoundSource::play()
{
    control(alSourcePlay, true);
}

void cSoundSource::stop()
{
    control(alSourceStop, false);
}

void cSoundSource::pause()
{
    control(alSourcePause, false);
}

void cSoundSource::control(void (*command)(ALuint), bool plays)
{
    // A direct command replaces a start that `playSoon` left pending.
    mStartPending = false;
    mPlaying = plays;
    if (mSource)
        command(mSource);
}

void cSoundSource::playSoon()
{
    mStartPending = true;
    // Set ahead of the real start; a `checkPlaying` before it would turn this false again.
    mPlaying = true;
}

void cSoundSource::checkPlaying()
{
    // Also the answer for id 0, so a sound without a source counts as over at the first check. A
    // paused one counts as not playing, too.
    ALint state = AL_STOPPED;
    if (mSource)
        alGetSourcei(mSource, AL_SOURCE_STATE, &state);
    mPlaying = state == AL_PLAYING;
}

void cSoundSource::setPosition(float x, float y, float z)
{
    if (mSource)
        alSource3f(mSource, AL_POSITION, x, y, z);
}

void cSoundSource::setPitch(float pitch)
{
    set(AL_PITCH, pitch);
}

void cSoundSource::setVolume(float volume)
{
    // Kept without the engine's share or muting, so `getVolume` returns what the caller set.
    mVolume = volume;
    const cAudioEngine* engine = cSingleton<cAudioEngine>::mSingleton;
    if (!engine)
        return; // whoever still holds a sound then is about to go, too

    // Loop | Positional is 3, masked with 5 it leaves 1, so it can be muted; Loop | NeverMuted
    // leaves 5 and can't.
    const bool canBeMuted = (mFlags & (eSoundFlag::Loop | eSoundFlag::NeverMuted)) == eSoundFlag::Loop;
    set(AL_GAIN, canBeMuted && engine->areLoopedSoundsMuted() ? 0.0f : volume * engine->getSoundSourceVolume());
}

void cSoundSource::setAttenuation(float referenceDistance, float maximumDistance)
{
    mOwnAttenuation = referenceDistance > 0.0f || maximumDistance > 0.0f;
    if (mOwnAttenuation)
        setDistances(referenceDistance, maximumDistance);
    else if (const cAudioEngine* engine = cSingleton<cAudioEngine>::mSingleton)
        setDistances(engine->getReferenceDistance(), engine->getMaximumDistance());
}

void cSoundSource::setReverbEnabled(bool enabled)
{
    const cAudioEngine* engine = cSingleton<cAudioEngine>::mSingleton;
    if (mSource && engine && engine->getEffectSlot())
        alSource3i(mSource, AL_AUXILIARY_SEND_FILTER, enabled ? int(engine->getEffectSlot()) : AL_EFFECTSLOT_NULL, 0,
                   AL_FILTER_NULL);
}

void cSoundSource::set(ALenum property, float value)
{
    if (mSource)
        alSourcef(mSource, property, value);
}

void cSoundSource::set(ALenum property, int value)
{
    if (mSource)
        alSourcei(mSource, property, value);
}

void cSoundSource::setDistances(float reference, float maximum)
{
    set(AL_REFERENCE_DISTANCE, reference);
    set(AL_MAX_DISTANCE, maximum);
}

} // namespace Zelk
