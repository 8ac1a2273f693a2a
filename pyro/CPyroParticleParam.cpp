/*
 * Reads curves as lists of keys and gives their value at a position. Curves of numbers and of
 * colours both leave the search for the surrounding keys to `sSection`. `skip` has to pass over
 * exactly as many bytes as `read` takes, or whatever follows in the archive is misread.
 */
#include "pyro/CPyroParticleParam.h"

#include <algorithm>

namespace PyroParticles
{

namespace
{

/// The keys around a position, and how far it is from the first to the second.
template <class T>
struct sSection
{
    sSection(const std::vector<T>& keys, float position)
    {
        // Needs at least one key, and keys in rising order. Before the first key and from the last
        // one on both pointers meet at the same key, so the curve stays level there.
        const auto after = std::ranges::find_if(keys, [position](const T& key) { return key.position > position; });
        next = after == keys.end() ? &keys.back() : &*after;
        last = after == keys.begin() ? next : &*std::prev(after);
        // The first key lies at or before the position and the second behind it, so the divisor is
        // above 0 even when keys share a position. Between keys at 0.2 and 0.6, position 0.3 gives
        // 0.25.
        if (next != last)
            fraction = (position - last->position) / (next->position - last->position);
    }

    float mix(float a, float b) const { return a + (b - a) * fraction; }

    const T* last;
    const T* next;
    float fraction = 0.0f;
};

/// Newer files keep five more values with each key, for the program that edits them.
size_t getExtraKeyValues(const Engine::CArchive& file)
{
    return file.version >= 0x16000 ? 5 : 0;
}

} // namespace

void CPyroParticleParam::read(Engine::CArchive& file)
{
    const size_t extra = getExtraKeyValues(file);
    // A key takes 8 bytes, or 28 with the extra values.
    mKeys.resize(size_t(file.readCount(8 + 4 * extra)));
    for (sKey& key : mKeys)
    {
        key.position = file.readFloat();
        key.value = file.readFloat();
        file.skipValues(extra);
    }
    file.readFlag();
}

void CPyroParticleParam::skip(Engine::CArchive& file, int count)
{
    const size_t keySize = 8 + 4 * getExtraKeyValues(file);
    for (int i = 0; i < count; i++)
    {
        file.skipBytes(size_t(file.readCount(keySize)) * keySize);
        file.readFlag();
    }
}

float CPyroParticleParam::at(float position) const
{
    if (mKeys.empty())
        return 0.0f;
    const sSection section(mKeys, position);
    return section.mix(section.last->value, section.next->value);
}

void CPyroParticleParam::scale(float factor)
{
    // Lines between keys scale along with their ends, so this scales the whole curve.
    for (sKey& key : mKeys)
        key.value *= factor;
}

void CPyroParticleColorParam::read(Engine::CArchive& file)
{
    // Five floats in memory as in the file: colour keys have no extra values in any version.
    mKeys.resize(size_t(file.readCount(sizeof(sKey))));
    for (sKey& key : mKeys)
    {
        key.position = file.readFloat();
        for (float& channel : key.color)
            channel = file.readFloat();
    }
    file.skipValues(1);
    file.readFlag();
}

CPyroParticleColorParam::tColor CPyroParticleColorParam::at(float position) const
{
    if (mKeys.empty())
        return {1.0f, 1.0f, 1.0f, 1.0f};
    const sSection section(mKeys, position);
    tColor color;
    for (size_t i = 0; i < color.size(); i++)
        color[i] = section.mix(section.last->color[i], section.next->color[i]);
    return color;
}

} // namespace PyroParticles
