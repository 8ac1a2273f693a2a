/*
 * Reads emitters from an effect file in the order in which it stores them. Values that nobody here
 * needs are still stepped over, since the next read starts where the last one ended. Emitters hold
 * layers and layers hold emitters again, so `readEmitters` and the two `read` methods call each
 * other, and depth counts the levels.
 */
#include "pyro/CPyroParticleEmitterPrototype.h"

namespace PyroParticles
{

void CPyroParticleEmitterPrototype::read(Engine::CArchive& file, const tShapes& shapes, int depth)
{
    CPyroParticleParam::skip(file, 12);
    mWidth.read(file);
    // A radius of 3 becomes a width and a height of 6.
    if (file.version >= 0x25000)
    {
        mHeight.read(file);
    }
    else // a radius
    {
        mWidth.scale(2.0f);
        mHeight = mWidth;
    }
    CPyroParticleParam::skip(file, 2);
    file.skipValues(2);
    CPyroParticleParam::skip(file, 1);

    constexpr size_t SMALLEST_LAYER = 300;
    mLayers.resize(size_t(file.readCount(SMALLEST_LAYER)));
    for (CPyroParticleLayerPrototype& layer : mLayers)
        layer.read(file, shapes, depth);

    mName = file.readString();
    mLife = file.readFloat();
    file.skipValues(3);
    mIsEndless = file.readFlag();
    file.skipValues(file.version >= 0x25000 ? 6 : 5);
    CPyroParticleParam::skip(file, 3);
    file.skipValues((file.version >= 0x16000 ? 1 : 0) + (file.version >= 0x24000 ? 1 : 0));
}

tEmitterPrototypes readEmitters(Engine::CArchive& file, const tShapes& shapes, int depth)
{
    constexpr size_t SMALLEST_EMITTER = 160;
    constexpr int DEEPEST = 8; // a broken file must not exhaust the stack

    tEmitterPrototypes emitters(size_t(file.readCount(SMALLEST_EMITTER)));
    // A layer at depth 8 still reads its inner list at depth 9, so an empty list has to pass
    // there.
    if (depth > DEEPEST && !emitters.empty())
        file.reject();
    for (auto& emitter : emitters)
    {
        // Emitters that were not reached stay null.
        if (!file.isValid())
            break;
        const auto read = std::make_shared<CPyroParticleEmitterPrototype>();
        read->read(file, shapes, depth);
        emitter = read;
    }
    return emitters;
}

} // namespace PyroParticles
