#pragma once

#include "engine/render/h3dext.h"
#include "h3d-bgfx/hbResource.h"
#include "pyro/CPyroFile.h"

namespace h3dPyro
{

/// A file of particle effects.
class PyroResource final : public h3dBgfx::Resource
{
public:
    PyroResource(const std::string& name, uint32_t flags) : Resource(H3DEXTPyro::RESOURCE_TYPE, name, flags) {}

    void release() override { mFile.reset(); }
    bool load(const char* data, int size) override;
    void reset(bool before) override; // keeps the effects, so that those in the scene go on

    PyroParticles::CPyroFile* getFile() const { return mFile.get(); } // null: not loaded

private:
    std::unique_ptr<PyroParticles::CPyroFile> mFile;
};

} // namespace h3dPyro
