#pragma once

#include "pyro/CPyroParticleEmitter.h"

namespace PyroParticles
{

class CPyroParticleLibrary;

/// A loaded effect file: emitters to choose from, and the pictures of their particles. Running emitters share its data
/// and may outlive it; they just show nothing without its textures.
class CPyroFile
{
public:
    explicit CPyroFile(const CPyroParticleLibrary& library) : mLibrary(library) {}
    ~CPyroFile() { DestroyTextures(); }
    bool read(Engine::CArchive& file); // false: it is no effect file, or a broken one

    // The pictures on the graphics device. After that was lost they are invalidated first.
    void CreateTextures();
    void InvalidateTextures();
    void DestroyTextures();

    int GetFileEmitters() const { return int(mEmitters.size()); }
    const CPyroParticleEmitterPrototype* GetFileEmitter(int index) const; // null when there are fewer

    /// Starts an emitter; null when there is none of that name.
    std::unique_ptr<CPyroParticleEmitter> CreateEmitter(const std::string& name);

private:
    const CPyroParticleLibrary& mLibrary;
    tShapes mShapes;
    tEmitterPrototypes mEmitters;
    uint32_t mCreated = 0; // emitters, so that no two look the same
};

} // namespace PyroParticles
