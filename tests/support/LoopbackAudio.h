#pragma once

#include "engine/audio/cAudioEngine.h"
#include "tests/support/sGameContent.h"
#include "tests/support/tempFiles.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>
#include <dlfcn.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <fstream>
#include <string>
#include <vector>

/// Whether the sound "card" is the test itself, which asks OpenAL for every sample.
inline bool gLoopback = false;
inline ALCdevice* gLoopbackDevice = nullptr;

// These two stand before OpenAL's own, so that the engine opens its device as always.

template <class T>
T* findOriginal(const char* name)
{
    return reinterpret_cast<T*>(dlsym(RTLD_NEXT, name));
}

extern "C" [[gnu::used]] inline ALCdevice* alcOpenDevice(const ALCchar* name)
{
    gLoopbackDevice = gLoopback ? alcLoopbackOpenDeviceSOFT(nullptr) : nullptr;
    return gLoopback ? gLoopbackDevice : findOriginal<ALCdevice*(const ALCchar*)>("alcOpenDevice")(name);
}

extern "C" [[gnu::used]] inline ALCcontext* alcCreateContext(ALCdevice* device, const ALCint* attributes)
{
    static constexpr ALCint RENDERED[] = {ALC_FORMAT_CHANNELS_SOFT,
                                          ALC_STEREO_SOFT,
                                          ALC_FORMAT_TYPE_SOFT,
                                          ALC_FLOAT_SOFT,
                                          ALC_FREQUENCY,
                                          44100,
                                          ALC_HRTF_SOFT,
                                          ALC_FALSE,
                                          0};
    return findOriginal<ALCcontext*(ALCdevice*, const ALCint*)>("alcCreateContext")(device,
                                                                                    gLoopback ? RENDERED : attributes);
}

/// What was heard for a while.
struct sHeard
{
    float left = 0.0f, right = 0.0f; // highest peaks
    float hertz = 0.0f;              // of a plain tone

    bool isSilent() const { return left < 1e-4f && right < 1e-4f; }
};

template <class T>
std::string bytesOf(T value)
{
    return {reinterpret_cast<const char*>(&value), sizeof value};
}

inline std::string makeChunk(const char* id, const std::string& content)
{
    return id + bytesOf(uint32_t(content.size())) + content;
}

inline std::string makeFormat(int channels, int bits, int encoding = 1)
{
    const int frame = channels * bits / 8;
    return makeChunk("fmt ", bytesOf(uint16_t(encoding)) + bytesOf(uint16_t(channels)) + bytesOf(uint32_t(44100)) +
                                 bytesOf(uint32_t(44100 * frame)) + bytesOf(uint16_t(frame)) + bytesOf(uint16_t(bits)));
}

inline std::string makeWav(const std::string& chunks)
{
    return "RIFF" + bytesOf(uint32_t(chunks.size() + 4)) + "WAVE" + chunks;
}

/// A tone at full volume, 16 bits.
inline std::string makeTone(float seconds, float hertz = 441.0f, int channels = 1)
{
    std::string samples;
    for (int i = 0; i < int(seconds * 44100); i++)
    {
        for (int channel = 0; channel < channels; channel++)
            samples += bytesOf(int16_t(std::lround(32767 * std::sin(2 * M_PI * hertz * i / 44100))));
    }
    return makeWav(makeFormat(channels, 16) + makeChunk("data", samples));
}

/// While there is one, an audio engine that is made plays for it alone, and no further than it listens.
class cEar
{
public:
    static constexpr int RATE = 44100;

    cEar() { gLoopback = true; }
    ~cEar() { gLoopback = false; }

    /// Appends both channels in turn.
    void listen(float seconds, std::vector<float>& samples) const
    {
        const size_t heard = samples.size(), frames = size_t(std::lround(seconds * RATE));
        samples.resize(heard + frames * 2);
        alcRenderSamplesSOFT(gLoopbackDevice, &samples[heard], ALCsizei(frames));
    }
};

/// An audio engine whose every sample is heard. The listener sits at the origin and looks along -Z.
class LoopbackAudio : public testing::Test
{
protected:
    /// Lets the game run for that long.
    sHeard listen(float seconds = 0.1f)
    {
        constexpr float FRAME = 1.0f / 50;
        std::vector<float> samples;
        for (float time = 0.0f; time < seconds; time += FRAME)
        {
            mAudio.update();
            mEar.listen(FRAME, samples);
        }
        return measure(samples);
    }

private:
    static sHeard measure(const std::vector<float>& samples)
    {
        sHeard heard;
        int rises = 0;
        size_t first = 0, last = 0;
        for (size_t i = 0; i < samples.size(); i += 2)
        {
            heard.left = std::max(heard.left, std::abs(samples[i]));
            heard.right = std::max(heard.right, std::abs(samples[i + 1]));
            if (i > 0 && samples[i - 2] + samples[i - 1] < 0 && samples[i] + samples[i + 1] >= 0)
            {
                first = rises++ == 0 ? i : first;
                last = i;
            }
        }
        if (rises > 1)
            heard.hertz = float(rises - 1) * 44100 * 2 / float(last - first);
        return heard;
    }

    cEar mEar;

protected:
    sGameContent mContent;
    Zelk::cAudioEngine mAudio;
};
