#pragma once

#include "engine/gui/drawing/cGuiResource.h"
#include "pyro/CPyroFile.h"

namespace Zelk
{

/// A file of particle effects for the GUI, in which one unit of the effect is one GUI unit.
class cParticle2DFile : public cGuiResource
{
public:
    explicit cParticle2DFile(const char* name) : cGuiResource(eGuiResourceType::Particle2D, name) {}

    bool load(const void* data, uint32_t size) override;
    bool unload() override;
    bool reuploadDeviceResources() override;

    /// Starts an emitter: the file's first one when no name is given. Null when there is none.
    std::unique_ptr<PyroParticles::CPyroParticleEmitter> createEmitter(const char* name);
    int getFileEmitterCount() const { return mFile ? mFile->GetFileEmitters() : 0; }
    const char* getFileEmitterName(int index) const; // null when there are fewer

private:
    std::unique_ptr<PyroParticles::CPyroFile> mFile;
};

} // namespace Zelk
