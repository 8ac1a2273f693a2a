// The music, for the Java class AudioHelper: one Ogg Vorbis file at a time, decoded while it plays.

#include "engine/io/ogg.h"
#include "platform/jni/JniBridge.h"

#include <SDL2/SDL.h>

#define STB_VORBIS_HEADER_ONLY
#include <stb/stb_vorbis.h>

#include <algorithm>
#include <fstream>
#include <iterator>

// Java finds these functions by their exported names, so renaming the class or a method on one
// side breaks the link.
#define MUSIC_NATIVE(result, method) extern "C" JNIEXPORT result JNICALL Java_com_utils_AudioHelper_##method

/// The audio thread reads all of this while the device is open.
static struct
{
    SDL_AudioDeviceID device = 0;
    // The decoder reads from here without a copy of its own, so this must not change while `file`
    // is open.
    std::string bytes; // of the file
    stb_vorbis* file = nullptr;
    int channels = 0;
    bool loop = false;
    float volume[2] = {1.0f, 1.0f}; // left, right
} gTrack;

/// Decodes the next samples. Less than asked for is the end of the file.
static int decode(float* samples, int count)
{
    // It takes the room in floats but returns frames: 1000 stereo frames are 2000 samples.
    const int frames = stb_vorbis_get_samples_float_interleaved(gTrack.file, gTrack.channels, samples, count);
    return frames * gTrack.channels;
}

// SDL calls this on its audio thread whenever the device needs more.
static void play(void*, Uint8* stream, int size)
{
    auto* samples = reinterpret_cast<float*>(stream);
    const int count = size / int(sizeof(float));
    int done = decode(samples, count);
    // The end may fall inside the buffer. Going on from the start at once leaves no gap, and a
    // very short file may go round several times.
    while (done < count && gTrack.loop)
    {
        stb_vorbis_seek_start(gTrack.file);
        const int more = decode(samples + done, count - done);
        if (more == 0)
            break; // nothing in it at all
        done += more;
    }
    // SDL expects the whole buffer to be written; what the file doesn't fill is silence.
    std::fill(samples + done, samples + count, 0.0f);
    // Channels alternate in the buffer. Even ones take the left volume and odd ones the right, so
    // mono follows the left.
    for (int i = 0; i < done; i++)
        samples[i] *= gTrack.volume[i % gTrack.channels % 2];
}

MUSIC_NATIVE(void, close)(JNIEnv*, jclass)
{
    // The device goes first: once it is closed, `play` no longer runs and the decoder can be
    // freed.
    if (gTrack.device)
        SDL_CloseAudioDevice(gTrack.device);
    gTrack.device = 0;
    if (gTrack.file)
        stb_vorbis_close(gTrack.file);
    gTrack.file = nullptr;
}

MUSIC_NATIVE(jstring, open)(JNIEnv*, jclass, jstring path, jboolean loop)
{
    // An earlier track has to be closed by now, since its decoder still reads these bytes.
    std::ifstream file(fromJavaString(path), std::ios::binary);
    gTrack.bytes.assign(std::istreambuf_iterator<char>(file), {});
    const std::string_view whole = Zelk::getWholeOggPages(gTrack.bytes);
    gTrack.file = stb_vorbis_open_memory(reinterpret_cast<const unsigned char*>(whole.data()), int(whole.size()),
                                         nullptr, nullptr);
    if (!gTrack.file)
        return toJavaString("it is no Ogg Vorbis file");
    const stb_vorbis_info info = stb_vorbis_get_info(gTrack.file);
    gTrack.channels = info.channels;
    gTrack.loop = loop;

    SDL_AudioSpec format = {};
    format.freq = int(info.sample_rate);
    // The floats that `play` writes, in the machine's own byte order.
    format.format = AUDIO_F32SYS;
    format.channels = Uint8(info.channels);
    format.samples = 2048;
    format.callback = play;
    // No changes to the format are allowed, so SDL converts for the hardware if it must. The
    // device starts paused and waits for `setPaused`.
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
        gTrack.device = SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
    return gTrack.device ? nullptr : toJavaString(SDL_GetError());
}

MUSIC_NATIVE(void, setPaused)(JNIEnv*, jclass, jboolean paused)
{
    if (gTrack.device)
        SDL_PauseAudioDevice(gTrack.device, paused);
}

MUSIC_NATIVE(void, setVolume)(JNIEnv*, jclass, jfloat left, jfloat right)
{
    // Keeps `play` from mixing a new left volume with an old right one. The volumes stay for the
    // next track.
    SDL_LockAudioDevice(gTrack.device);
    gTrack.volume[0] = left;
    gTrack.volume[1] = right;
    SDL_UnlockAudioDevice(gTrack.device);
}
