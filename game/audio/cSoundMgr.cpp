/*
 * Starts recurring effects by kind. The manager's table leads from a kind to its sound type, which
 * looks for a free slot, picks a file and has the audio engine play it. The slots hold weak
 * pointers, so they don't keep a source alive and come free when it goes.
 */
#include "game/audio/cSoundMgr.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/io/cJsonFile.h"

#include <algorithm>
#include <cstdlib>

using namespace Zelk;

bool cSoundType::play(const vec3& position)
{
    const shared_ptr<cSoundSource> source = start(eSoundFlag::Positional);
    if (source)
        source->setPosition(position.x, position.y, position.z);
    return bool(source);
}

bool cSoundType::play2D()
{
    return bool(start(0));
}

shared_ptr<cSoundSource> cSoundType::start(uint32_t flags)
{
    const auto slot = std::ranges::find_if(mPlaying, [](const auto& source) { return !source; });
    if (mVariants.empty())
        return nullptr;
    if (slot == mPlaying.end())
    {
        // Voices end by the device's clock. Were the dice not cast either way, no seed could repeat a run.
        std::ignore = std::rand();
        return nullptr;
    }

    const sVariant& variant = pickVariant();
    cAudioEngine& audio = *cSingleton<cAudioEngine>::mSingleton;
    const shared_ptr<cSoundSource> source = audio.playSound(audio.loadBuffer(variant.fileName), flags);
    source->setVolume(variant.volume);
    *slot = source;
    return source;
}

const cSoundType::sVariant& cSoundType::pickVariant()
{
    // No index equals the initial SIZE_MAX, so the first roll stands. A repeat moves on by one:
    // with 3 files and 2 played last, a roll of 2 gives 0. A single file wraps back to itself.
    size_t variant = std::rand() % mVariants.size();
    if (variant == mLastVariant)
        variant = (variant + 1) % mVariants.size();
    mLastVariant = variant;
    return mVariants[variant];
}

cSoundMgr::cSoundMgr()
{
    cSingleton<cSoundMgr>::mSingleton = this;
}

cSoundMgr::~cSoundMgr()
{
    cSingleton<cSoundMgr>::mSingleton = nullptr;
}

void cSoundMgr::loadTypes(const char* path)
{
    const cJsonFile table(path);
    for (const json_node sound : table.root())
    {
        const int id = sound.child("id").toInt();
        // The id indexes `mTypes` directly, so only 0 to 30 may pass. Entries under other names
        // are skipped too.
        if (std::strcmp(sound.name(), "snd") != 0 || id < 0 || id >= eSoundTypes::Count)
            continue;
        for (const json_node variant : sound)
        {
            if (std::strcmp(variant.name(), "sourcevariant") == 0)
                mTypes[id].addSoundVariant(variant.child("name").text(), variant.child("volume").toFloat());
        }
    }
}
