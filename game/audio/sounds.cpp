/*
 * Passes sounds on to one of two places: a kind goes to the sound table, which may drop it, a file
 * straight to the audio engine, which gives back the source.
 */
#include "game/audio/sounds.h"

#include "engine/audio/cAudioEngine.h"

using namespace Zelk;

void playSound(eSoundTypes::Enum kind, const vec3& position)
{
    if (cSoundMgr* table = cSingleton<cSoundMgr>::mSingleton) // made at the end of the boot
        table->playSound(kind, position);
}

void playSound(eSoundTypes::Enum kind)
{
    // Until the table is made, the request is dropped.
    if (cSoundMgr* table = cSingleton<cSoundMgr>::mSingleton)
        table->playSound2D(kind);
}

shared_ptr<cSoundSource> playSound(const std::string& file, const vec3& position, uint32_t flags)
{
    shared_ptr<cSoundSource> source = cSingleton<cAudioEngine>::mSingleton->playSound3D(file, flags);
    source->setPosition(position.x, position.y, position.z);
    return source;
}

shared_ptr<cSoundSource> playSound(const std::string& file, uint32_t flags)
{
    return cSingleton<cAudioEngine>::mSingleton->playSound2D(file, flags);
}
