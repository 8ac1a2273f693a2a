/*
 * Parses a particle effect file out of memory and creates its textures, which a reset destroys and
 * makes anew while the parsed effects live on.
 */
#include "engine/render/PyroResource.h"

#include "engine/render/ExtPyro.h"
#include "engine/render/cParticleFileIO.h"
#include "h3d-bgfx/hbModules.h"

namespace h3dPyro
{

bool PyroResource::load(const char* data, int size)
{
    if (!Resource::load(data, size))
        return false;
    cParticleFileIO stream(data, size);
    mFile = ExtPyro::mParticleLibrary.LoadPyroFile(stream);
    if (!mFile)
    {
        h3dBgfx::Modules::_engineLog->writeError("Pyro resource '%s': Invalid file", getName().c_str());
        return false;
    }
    mFile->CreateTextures();
    return true;
}

void PyroResource::reset(bool before)
{
    if (!mFile)
        return;
    // The same file object serves before and after, so pointers from getFile() outlast the reset.
    if (before)
        mFile->DestroyTextures();
    else
        mFile->CreateTextures();
}

} // namespace h3dPyro
