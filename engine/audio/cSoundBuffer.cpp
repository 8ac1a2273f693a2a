#include "engine/audio/cSoundBuffer.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/io/bytes.h"
#include "engine/io/cFileManager.h"
#include "engine/io/ogg.h"

#define STB_VORBIS_HEADER_ONLY
#include <stb/stb_vorbis.h>

#include <cstdlib>
#include <memory>

namespace Zelk
{

namespace
{

struct sSamples
{
    ALenum format = 0;
    ALsizei frequency = 0;
    std::string_view data;                                                    // whole frames
    std::unique_ptr<short, decltype(&std::free)> decoded{nullptr, std::free}; // owns the data, unless the file does
};

/// The "fmt " chunk. False for what OpenAL cannot play.
bool readWavFormat(std::string_view chunk, sSamples& samples, uint32_t& frameSize)
{
    struct
    {
        uint16_t encoding, channels;
        uint32_t frequency, bytesPerSecond;
        uint16_t frameSize, bits;
    } header;
    constexpr uint16_t PCM = 1;
    if (!takeValue(chunk, header) || header.encoding != PCM)
        return false;

    const auto is = [&](int channels, int bits) { return header.channels == channels && header.bits == bits; };
    samples.format = is(1, 8)    ? AL_FORMAT_MONO8
                     : is(1, 16) ? AL_FORMAT_MONO16
                     : is(2, 8)  ? AL_FORMAT_STEREO8
                     : is(2, 16) ? AL_FORMAT_STEREO16
                                 : 0;
    samples.frequency = ALsizei(header.frequency);
    frameSize = uint32_t(header.channels) * header.bits / 8;
    return samples.format != 0;
}

bool readWav(std::string_view file, sSamples& samples)
{
    if (file.size() <= 12 || !file.starts_with("RIFF") || file.substr(8, 4) != "WAVE")
        return false;
    file.remove_prefix(12);

    uint32_t frameSize = 0;
    struct
    {
        char id[4];
        uint32_t size;
    } chunk;
    while (takeValue(file, chunk))
    {
        const std::string_view content = file.substr(0, chunk.size); // a cut file keeps what it has
        file.remove_prefix(content.size());
        if (chunk.size % 2 != 0 && file.starts_with('\0')) // some writers forget to pad
            file.remove_prefix(1);

        const std::string_view id(chunk.id, sizeof chunk.id);
        if (id == "data")
            samples.data = content;
        else if (id == "fmt " && !readWavFormat(content, samples, frameSize))
            return false;
    }
    if (!frameSize || !samples.data.data())
        return false;
    samples.data.remove_suffix(samples.data.size() % frameSize); // OpenAL takes nothing else
    return true;
}

bool readVorbis(std::string_view file, sSamples& samples)
{
    file = getWholeOggPages(file);
    int channels = 0;
    short* decoded = nullptr;
    const int frames = stb_vorbis_decode_memory(reinterpret_cast<const unsigned char*>(file.data()), int(file.size()),
                                                &channels, &samples.frequency, &decoded);
    samples.decoded.reset(decoded);
    if (frames <= 0)
        return false;
    samples.data = {reinterpret_cast<const char*>(decoded), size_t(frames) * channels * sizeof(short)};
    samples.format = channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16;
    return channels == 1 || channels == 2;
}

} // namespace

void cSoundBuffer::load()
{
    if (alGetError() != AL_NO_ERROR)
        cLogger::logInternal(eLogSeverity::CodeError, "this should be already cleared");

    const shared_ptr<cFile> file = cSingleton<cFileManager>::mSingleton->load(mName.c_str());
    if (!file->isLoaded())
    {
        cLogger::logInternal(eLogSeverity::AssetError, "Sound File not found: %s", mName.c_str());
        return;
    }
    const std::string_view bytes(file->getData(), file->getSize());
    sSamples samples;
    if (!readWav(bytes, samples) && !readVorbis(bytes, samples))
    {
        cLogger::logInternal(eLogSeverity::AssetError, "Unsupported audio format: %s", mName.c_str());
        return;
    }

    unload();
    mBuffer = cAudioEngine::getSoundBufferID();
    alBufferData(mBuffer, samples.format, samples.data.data(), ALsizei(samples.data.size()), samples.frequency);
    if (alGetError() != AL_NO_ERROR)
        unload();
}

void cSoundBuffer::unload()
{
    cAudioEngine::releaseSoundBufferID(std::exchange(mBuffer, 0));
}

} // namespace Zelk
