#pragma once

#include "engine/core/cSmartPtr.h"

#include <AL/al.h>

#include <string>

namespace Zelk
{

/// One sound file, decoded into OpenAL's memory and shared by every source that plays it. PCM in WAV files (mono or
/// stereo, 8 or 16 bits) is taken as it is, anything else has to be Ogg Vorbis. Only mono sounds have a place in the
/// world: OpenAL plays stereo the same from everywhere.
class cSoundBuffer : public cSmartPtrBase
{
public:
    explicit cSoundBuffer(std::string name) : mName(std::move(name)) {}
    ~cSoundBuffer() override { unload(); }

    /// After a failure, which is logged, the buffer stays empty and its sources are silent.
    void load();
    void unload();

    ALuint getBuffer() const { return mBuffer; } // 0 while empty

private:
    std::string mName;
    ALuint mBuffer = 0;
};

} // namespace Zelk
