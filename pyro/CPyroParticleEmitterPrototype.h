#pragma once

#include "pyro/CPyroParticleLayerPrototype.h"

#include <string>

namespace PyroParticles
{

/// An emitter as its file describes it. All running emitters of that kind share it.
class CPyroParticleEmitterPrototype
{
public:
    void read(Engine::CArchive& file, const tShapes& shapes, int depth);

    const std::string& GetName() const { return mName; }
    const std::vector<CPyroParticleLayerPrototype>& getLayers() const { return mLayers; }
    float getLife() const { return mLife; } // seconds of emission
    bool isEndless() const { return mIsEndless; }

    // The size of the area where particles are born, along the emitter's life.
    const CPyroParticleParam& getWidth() const { return mWidth; }
    const CPyroParticleParam& getHeight() const { return mHeight; }

private:
    std::string mName;
    std::vector<CPyroParticleLayerPrototype> mLayers;
    CPyroParticleParam mWidth, mHeight;
    float mLife = 0.0f;
    bool mIsEndless = false;
};

using tEmitterPrototypes = std::vector<std::shared_ptr<const CPyroParticleEmitterPrototype>>;

/// A count, then so many emitters. Depth: how many others they lie inside of.
tEmitterPrototypes readEmitters(Engine::CArchive& file, const tShapes& shapes, int depth);

} // namespace PyroParticles
